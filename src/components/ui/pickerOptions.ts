export type PickerOption = {
  /** Handed back on selection; unique within one picker. */
  key: string;
  label: string;
  /** A second line, which is searched too. */
  sub?: string;
  /** Options of one group stand together under its name. */
  group?: string;
  disabled?: boolean;
};

const normalized = (text: string) => text.normalize('NFKC').toLocaleLowerCase();

/**
 * The chosen option comes first until something is searched; then every word has to occur, in any order. Options in groups
 * keep their order.
 */
export function filterPickerOptions(options: readonly PickerOption[], query: string, selected: string): PickerOption[] {
  const words = normalized(query).split(/\s+/u).filter(Boolean);
  if (words.length === 0) {
    if (options.some(({ group }) => group)) return [...options];
    const isChosen = (option: PickerOption) => option.key === selected;
    return [...options.filter(isChosen), ...options.filter((option) => !isChosen(option))];
  }
  return options.filter(({ label, sub = '' }) => {
    const text = normalized(`${label} ${sub}`);
    return words.every((word) => text.includes(word));
  });
}

/** Narrow windows and large texts get one column. */
export const pickerColumns = (width: number, fontScale: number): 1 | 2 => (width < 360 || fontScale > 1.3 ? 1 : 2);

export type PickerGroup = { name?: string; options: PickerOption[] };

/** In the order in which the groups first appear. */
export function groupPickerOptions(options: readonly PickerOption[]): PickerGroup[] {
  const groups = new Map<string | undefined, PickerOption[]>();
  for (const option of options) groups.set(option.group, [...(groups.get(option.group) ?? []), option]);
  return [...groups].map(([name, held]) => ({ name, options: held }));
}

/** What stands side by side in a grid, line by line; a group's name has a line of its own. */
export function pickerLines(options: readonly PickerOption[], columns: number): (string | PickerOption[])[] {
  return groupPickerOptions(options).flatMap(({ name, options: held }) => [
    ...(name ? [name] : []),
    ...Array.from({ length: Math.ceil(held.length / columns) }, (_, line) =>
      held.slice(line * columns, (line + 1) * columns),
    ),
  ]);
}
