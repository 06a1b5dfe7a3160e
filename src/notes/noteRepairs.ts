import { capturedFrom } from './capturedNote';

/** Two repairs for notes that earlier versions of the app have written. They add no word and take none that counts. */

/** Lines at even places, their line ends at odd ones, so that joining gives back the same text. */
const withLineEnds = (body: string) => body.split(/(\r?\n)/u);

const FENCE = /^ {0,3}(`{3,}|~{3,})(.*)$/u;
/** An option with the letter that it was given and the older one that stayed behind: "- ✅ A. B、胰岛素". */
const DOUBLE_LABEL = /^([-*][ \t]+(?:✅[ \t]*)?)([A-J])[.．][ \t]+([A-Ja-jＡ-Ｊａ-ｊ])[.．、：:）)][ \t]*(\S.*)$/u;

type Option = { at: number; repaired: string; letter: string; oldLetter: string };

function readOption(line: string | undefined, at: number): Option | null {
  const [, prefix, letter, old, text] = DOUBLE_LABEL.exec(line ?? '') ?? [];
  if (text === undefined) return null;
  return { at, letter, oldLetter: old.normalize('NFKC').toUpperCase(), repaired: `${prefix}${letter}. ${text}` };
}

/** Both rows of letters run from A on without a gap, the old one in any order. Anything else may be meant as it is. */
function isRelabelled(options: readonly Option[]): boolean {
  const expected = [...'ABCDEFGHIJ'].slice(0, options.length).join('');
  const old = options.map(({ oldLetter }) => oldLetter).sort();
  return options.length >= 2 && options.map(({ letter }) => letter).join('') === expected && old.join('') === expected;
}

export type OptionLabelRepair = {
  body: string;
  /** How many lines were mended. */
  changed: number;
  /** The first of them, before and after. */
  example: string;
};

/** Takes away the second letter before the options of imported wrong questions. */
export function repairImportedOptionLabels(body: string): OptionLabelRepair {
  const unchanged = { body, changed: 0, example: '' };
  if (!body.includes('错题整理')) return unchanged;
  const pieces = withLineEnds(body);
  let fence: string | null = null;
  let inSection = false;
  let changed = 0;
  let example = '';
  for (let at = 0; at < pieces.length; at += 2) {
    const line = pieces[at];
    const [, marks, rest] = FENCE.exec(line) ?? [];
    if (fence) {
      if (marks?.startsWith(fence) && !rest.trim()) fence = null;
      continue;
    }
    if (marks) {
      fence = marks;
      continue;
    }
    if (/^#{1,2}\s/u.test(line)) inSection = /^##\s+错题整理\s*·/u.test(line);
    if (!inSection) continue;
    const run: Option[] = [];
    for (
      let option = readOption(line, at);
      option;
      option = readOption(pieces[at + 2 * run.length], at + 2 * run.length)
    ) {
      run.push(option);
    }
    if (run.length === 0) continue;
    if (isRelabelled(run)) {
      example ||= `${line}\n→ ${run[0].repaired}`;
      changed += run.length;
      for (const option of run) pieces[option.at] = option.repaired;
    }
    at += 2 * (run.length - 1);
  }
  return changed > 0 ? { body: pieces.join(''), changed, example } : unchanged;
}

const NUMBERED_HEADING = '#{2,6}[ \\t]+\\d+[.、]';
const CALLOUT_TAG = '\\[!(?:NOTE|TIP|IMPORTANT|WARNING|CAUTION)\\]';
/** Blanks before something; those inside a heading such as "## 1. **病因**" belong to it. */
const gapBefore = (what: string) => new RegExp(`(?<![# \\t])[ \\t]+(?=${what})`, 'gu');

const INLINE_HEADINGS = new RegExp(`\\S[ \\t]+(?=${NUMBERED_HEADING})`, 'gu');
const BREAKS: readonly [gap: RegExp, lineEnds: string][] = [
  [gapBefore(NUMBERED_HEADING), '\n\n'],
  [gapBefore('-[ \\t]+(?:\\*\\*|[\\u3400-\\u9fff])'), '\n'],
  [gapBefore('\\d+[.)、][ \\t]+\\*\\*'), '\n'],
  [gapBefore(`>[ \\t]*${CALLOUT_TAG}`), '\n\n'],
];
const TAG = new RegExp(CALLOUT_TAG, 'u');

/** What a callout says stands on a line below its tag. */
function breakAfterTag(line: string): string {
  const quote = line.indexOf('>');
  const tag = quote < 0 ? null : TAG.exec(line.slice(quote));
  if (!tag) return line;
  const after = quote + tag.index + tag[0].length;
  return line.slice(0, after) + line.slice(after).replace(/(?<![ \t])[ \t]+>[ \t]+/u, '\n> ');
}

function repairLine(line: string): string {
  if ((line.match(INLINE_HEADINGS)?.length ?? 0) < 2) return line;
  const broken = BREAKS.reduce((text, [gap, lineEnds]) => text.replace(gap, lineEnds), line);
  return broken.split('\n').map(breakAfterTag).join('\n');
}

/** "<b", "</p" and a ">" somewhere behind it. */
function holdsTag(body: string): boolean {
  const start = body.search(/<\/?[a-z]/iu);
  return start >= 0 && body.indexOf('>', start) >= 0;
}

const lettersOf = (text: string) => text.replace(/\s+/gu, '');

/** Gives a chat or a collected text back the line breaks that it lost when it was saved, and changes nothing else. */
export function repairLegacyNoteLayout(body: string): { body: string; changed: boolean } {
  const unchanged = { body, changed: false };
  if (!['聊天', '收藏'].some((label) => body.includes(capturedFrom(label)))) return unchanged;
  if (/`|~~~/u.test(body) || holdsTag(body)) return unchanged;
  const repaired = withLineEnds(body).map(repairLine).join('');
  return repaired === body || lettersOf(repaired) !== lettersOf(body) ? unchanged : { body: repaired, changed: true };
}
