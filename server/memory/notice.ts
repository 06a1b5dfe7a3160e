import { MEMORY_KINDS, type MemoryCandidate, type MemoryKind } from '@/contracts/memory';
import { isRecord, oneLine } from '@/core/text';
import { findCrisis } from '../ai/safety';

type Noticed = Omit<MemoryCandidate, 'id'>;

/** What tells one kind from the others, most telling first. */
const KINDS: [MemoryKind, RegExp][] = [
  ['important_date', /生日|纪念日|考试(时间|日期|是|在)|\d+月\d+[日号]/],
  ['identity', /我叫|叫我|我是|我(在|读)[^，。]{0,12}(专业|大学|学院|医院)|规培|专业|年级/],
  ['study', /复习|备考|考研|学习|背书|刷题|错题|科目|薄弱/],
  ['routine', /每(天|晚|周|早)|习惯|一般|通常|总是|作息/],
  ['preference', /喜欢|讨厌|偏好|爱吃|爱喝|不爱|不吃|最爱|希望你|害怕|怕/],
  ['temporary', /最近|这周|今天|明天|这几天|这个月|下周/],
];
export const kindOfMemory = (content: string): MemoryKind =>
  KINDS.find(([, signs]) => signs.test(content))?.[0] ?? 'general';

/** Never kept, wherever it comes from. */
const SECRET = /密码|口令|验证码|身份证|银行卡|信用卡|\d{15,}|(?<!\d)1[3-9]\d{9}(?!\d)/;
export const isSecret = (content: string) => SECRET.test(content);

/** The user's own words that say something lasting about them, and how sure that is. */
const TELLING: [RegExp, number][] = [
  [/^我的?(名字)?(叫|生日(是|在)?)[^，,。]{1,20}/, 0.9],
  [/^我(现在|目前)?(是|在读|就读于)[^，,。]{0,16}(专业|年级|学生|规培|实习|护士|医生)/, 0.8],
  [/^我(最|特别|比较|很|一直)?(喜欢|讨厌|不喜欢|爱吃|不吃|怕)[^，,。]{2,40}/, 0.7],
  [/^我(一般|通常|习惯|每天|每晚|每周)[^，,。]{2,40}/, 0.6],
  [/^我(正)?在(备考|准备)[^，,。]{2,30}/, 0.7],
];

export function noticeMemories(lines: readonly string[]): Noticed[] {
  return lines
    .flatMap((line) => line.split(/[。！!;；\n]+/))
    .map((sentence) => oneLine(sentence))
    .flatMap((sentence) => {
      if (/[?？吗呢]$/.test(sentence)) return [];
      const confidence = TELLING.find(([said]) => said.test(sentence))?.[1];
      return confidence ? [{ content: sentence, kind: kindOfMemory(sentence), confidence }] : [];
    })
    .filter(({ content }) => maySuggest(content));
}

const LONGEST_NOTICED = 120;
const maySuggest = (content: string) =>
  content.length <= LONGEST_NOTICED && !isSecret(content) && findCrisis(content) === null;

/** What a model has noticed, without what is of no known kind or must not be kept. */
export function readNoticed(value: unknown): Noticed[] {
  const memories = isRecord(value) && Array.isArray(value.memories) ? value.memories : [];
  return memories
    .filter(isRecord)
    .flatMap(({ content, kind, confidence }) => {
      const known = MEMORY_KINDS.find((each) => each === kind);
      const sure = typeof confidence === 'number' ? Math.min(1, Math.max(0, confidence)) : 0.5;
      return typeof content === 'string' && known ? [{ content: oneLine(content), kind: known, confidence: sure }] : [];
    })
    .filter(({ content }) => content !== '' && maySuggest(content))
    .slice(0, 5);
}

/** Who somebody is, dates, and whatever is not sure wait until the user says so. */
export const needsConsent = ({ kind, confidence }: Noticed) =>
  kind === 'identity' || kind === 'important_date' || confidence < 0.8;
