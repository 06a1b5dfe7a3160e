export type PickerOption = {
  /** Handed back on selection; unique within one picker. */
  key: string;
  label: string;
  /** A second line, which is searched too. */
  sub?: string;
  disabled?: boolean;
};

const normalized = (text: string) => text.normalize('NFKC').toLocaleLowerCase();

/** The chosen option comes first until something is searched; then every word has to occur, in any order. */
export function filterPickerOptions(options: readonly PickerOption[], query: string, selected: string): PickerOption[] {
  const words = normalized(query).split(/\s+/u).filter(Boolean);
  if (words.length === 0) {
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
