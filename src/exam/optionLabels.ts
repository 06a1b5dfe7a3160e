/** How options are named wherever they are listed. */
export const OPTION_LETTERS = ['A', 'B', 'C', 'D', 'E'] as const;

/** A letter, and a number from the sixth option on. */
export const optionLabel = (index: number): string => OPTION_LETTERS[index] ?? String(index + 1);

/** What an option's text may bring along: "A.", "Ｂ、", "c)". */
const OWN_LABEL = /^([A-Ja-jＡ-Ｊａ-ｊ])\s*([.．、,，:：)）])\s*(\S[\s\S]*)$/u;
const FIRST_LETTERS = 'ABCDEFGHIJ';

function readLabel(text: string) {
  const [, letter, separator, rest] = OWN_LABEL.exec(text) ?? [];
  return rest === undefined ? null : { letter: letter.normalize('NFKC').toUpperCase(), separator, rest };
}

/**
 * The options without letters of their own, so that the app can write its own. "E. coli" is no label, unless the whole
 * list is lettered from A on.
 */
export function optionTextsWithoutLabels(options: readonly string[]): string[] {
  const texts = options.map((option) => option.trim());
  const labels = texts.map(readLabel);
  const letters = labels.map((label) => label?.letter ?? '').sort();
  const isLettered = letters.length >= 2 && letters.join() === [...FIRST_LETTERS].slice(0, letters.length).join();
  return texts.map((text, at) => {
    const label = labels[at];
    if (!label) return text;
    const mayBeAName = /[.．]/u.test(label.separator) && /^[A-Za-z]/u.test(label.rest);
    return mayBeAName && !isLettered ? text : label.rest;
  });
}

/** One option of a question; `options` is the question's whole list. */
export function stripOptionPrefix(option: string | null | undefined, options?: readonly string[]): string {
  const text = String(option ?? '');
  const at = options?.indexOf(text) ?? -1;
  return options && at >= 0 ? optionTextsWithoutLabels(options)[at] : optionTextsWithoutLabels([text])[0];
}
