/** What students call a thing, and what books call it. */
const FULL_NAMES: [RegExp, string[]][] = [
  [/心衰/, ['心力衰竭']],
  [/呼衰/, ['呼吸衰竭']],
  [/肾衰/, ['肾衰竭']],
  [/慢阻肺|COPD/i, ['慢性阻塞性肺疾病', '慢阻肺']],
  [/甲亢/, ['Graves', '甲状腺功能亢进']],
  [/冠心病/, ['心绞痛', '心肌梗死']],
  [/心梗/, ['心肌梗死']],
  [/房颤/, ['心房颤动']],
  [/肺栓塞/, ['肺血栓栓塞']],
  [/酮症(?!酸)/, ['酮症酸中毒']],
  [/宫外孕/, ['输卵管妊娠']],
  [/(胃|十二指肠)溃疡/, ['消化性溃疡']],
  [/肾综/, ['肾病综合征']],
];
const namesOf = (text: string): string[] => {
  const known = FULL_NAMES.find(([name]) => name.test(text));
  return known ? known[1].map((full) => text.replace(known[0], full)) : [text];
};

/** Chinese has no gaps between words; two letters in a row are the smallest thing with a meaning. */
export function pairsOf(text: string): Set<string> {
  const pairs = new Set<string>();
  for (const run of text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? []) {
    const letters = [...run];
    for (let at = 1; at < letters.length; at++) pairs.add(letters[at - 1] + letters[at]);
  }
  return pairs;
}

type Document = { head: string; text: string };
/** A hit in the head says more about what a document is about than one in its text. */
const HEAD = 3;

/** Finds what is written about something. Rare words count more than common ones. */
export function createSearch<T>(items: readonly T[], documentOf: (item: T) => Document) {
  const known = items.map((item) => {
    const { head, text } = documentOf(item);
    return { item, head: pairsOf(head), text: pairsOf(text) };
  });
  const counts = new Map<string, number>();
  for (const { head, text } of known) {
    for (const pair of new Set([...head, ...text])) counts.set(pair, (counts.get(pair) ?? 0) + 1);
  }
  const weightOf = (pair: string) => Math.log(1 + items.length / (counts.get(pair) ?? 1));

  /** How much of what is asked stands in a document: 1 is all of it in the text, `HEAD` all of it in the head. */
  function coverage(asked: readonly string[], { head, text }: (typeof known)[number]): number {
    const whole = asked.reduce((sum, pair) => sum + weightOf(pair), 0);
    const found = asked.reduce(
      (sum, pair) => sum + weightOf(pair) * (head.has(pair) ? HEAD : text.has(pair) ? 1 : 0),
      0,
    );
    return whole > 0 ? found / whole : 0;
  }

  /** The best first. */
  return function search(query: string): { item: T; score: number }[] {
    const names = namesOf(query).map((name) => [...pairsOf(name)]);
    return known
      .map((each) => ({ item: each.item, score: Math.max(...names.map((asked) => coverage(asked, each))) }))
      .filter(({ score }) => score > 0)
      .sort((a, b) => b.score - a.score);
  };
}
