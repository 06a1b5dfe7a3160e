/**
 * Searches a text for personal details by running each rule over the whole of it, so finds come
 * back rule by rule and not in the order of the text.
 */
export type PersonalDatum = { kind: string; match: string };

const RULES: readonly [kind: string, pattern: RegExp][] = [
  ['身份证号', /(?<!\d)\d{17}[\dXx](?!\d)/g],
  ['手机号', /(?<!\d)1[3-9]\d{9}(?!\d)/g],
  ['固定电话', /(?<!\d)0\d{2,3}-?\d{7,8}(?!\d)/g],
  ['邮箱', /[\w.+-]+@[\w-]+(?:\.[\w-]+)+/g],
  ['病历号', /(?:住院|病历|病案|门诊|就诊|床位?)号\s*[：:]?\s*[A-Za-z]?\d{2,}/g],
  ['姓名', /(?:患者|病人|家属|联系人)?姓名\s*[：:]\s*[\p{Script=Han}·]{2,6}/gu],
  ['住址', /(?:家庭)?(?:住址|地址)\s*[：:]\s*[^\s，。；;]{4,40}/g],
];
const MOST = 20;

/** What in a text could tell who somebody is. Each find once. */
export function personalDataIn(text: string): PersonalDatum[] {
  const found = RULES.flatMap(([kind, pattern]) => [...text.matchAll(pattern)].map(([match]) => ({ kind, match })));
  // Keyed by the matched text, so a number that occurs three times takes one of the 20 places.
  const first = new Map(found.map((datum) => [datum.match, datum]));
  return [...first.values()].slice(0, MOST);
}
