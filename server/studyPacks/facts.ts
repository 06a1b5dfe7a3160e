import { type Sentence, sentencesOf, withoutPageMarks } from './content';

/** "心衰是一组临床综合征。" says something of something. */
export type Fact = {
  subject: string;
  /** What joins the two, such as 是 or 禁用于. */
  link: string;
  rest: string;
  /** What the subject is, as far as its ending tells. */
  kind: string;
  /** Facts of one group say the same kind of thing: one could be mistaken for another. */
  group: string;
  /** The heading of the list or table that the fact stands in, empty when it has none. */
  place?: string;
  sentence: Sentence;
};

/** What is worth a card: a point and what the notes say of it. */
export type Point = { title: string; content: string; sentence: Sentence };

/** `isApart`: there is an empty line before it. */
type Line = Sentence & { isApart?: boolean };
type Row = { line: Line; cells: string[] };

const LINKS = [
  '是指|指的是|又称为?|也称|简称|俗称|称为|包括|包含|分为|表现为',
  '(?:禁|慎|适|常|可|首选)?用于|引起|导致|诱发|提示|(?:常|多)?见于|好发于|是',
  // On its own it is part of too many words.
  '(?<=表现|特征|特点|症状|体征|反应|副作用|病因|原因|诱因|并发症|产物|标准|药物|方法|部位|类型|首选|机制)为',
].join('|');
const ADVERBS = '主要|通常|一般|临床|可能|往往|常|多|均|都|易|可|也|不能?|未|仅';
/** "心律失常见于" is no "心律失" that is "常见于" somewhere, and "饱餐特别是" is nothing at all. */
const UNFINISHED = '[失异正反日增过平就但还或总凡若只而]|特别|尤其';
const FACT = new RegExp(
  `^([^，,：:、。（）()“”「」【】]{2,20}?)(?:[（(][^（）()]{1,30}[）)])?(?<!${UNFINISHED})((?:${ADVERBS})*(?:${LINKS}))(?!的|否)([^。！？!?；;]{3,120})[。！？!?；;]?$`,
  'u',
);
/** Words that only point at what was said before, or begin half a sentence; names of things may begin like them. */
const POINTING =
  /^(?!不稳定|不典型|不完全|不良|再生|应激|因子|可待因|可乐定|可的松|对乙酰|对氨基|对比剂|并发症|并殖)(?:这|那|其|它|该|此|本病|部分|多数|少数|患者|病人|以下|上述|如|因|所以|但|而|也|并|不|当|若|一旦|由|虽|同时|故|另|可|应|有[的些时]|我|你|大家|老师|考试|注意|在|对|从|以|按|与|和|或|即|则|还|又|再|最[常主重多]|常见|多见)/u;
const HALF = /[的了在对与和及或把被时后前]$/u;
/** Says nothing that tells one thing from another. */
const EMPTY = /本病|该病|上述|如下|^(?:以上|以下|(?:一种|一类|常见|重要).{0,9}(?:[，,]|$))/u;

/** What a thing is, by its ending: only things of one kind can be mixed up. */
const KINDS = Object.entries({
  treatment: '术|治疗|疗法|移植|介入|PCI',
  exam: '检查|试验|造影|镜|图|测定|活检|培养|导联|超声|显像|X线|CT|MRI',
  illness:
    '病|炎|症|征|癌|瘤|溃疡|衰竭|梗死|梗阻|出血|穿孔|休克|失常|颤动|扑动|阻滞|感染|血压|贫血|中毒|骨折|结石|硬化|栓塞|血栓|狭窄|增生|积液|水肿|哮喘|疝|不全|缺损|痛|破裂|肿大|困难',
  drug: '剂|药|药物|素|普利|沙坦|洛尔|地平|他汀|唑|嗪|啶|胺|[钠钾钙铋]|酸|匹林|西林|沙星|啡|酮|甘油|地高辛|韦|单抗|酯|醇|雷定|ACEI|ARB|CCB|ARNI',
  place: '动脉|静脉|神经|肌|骨|腺|韧带|瓣|窦|结|叶|管',
  matter: '酶|蛋白|抗体|抗原|因子|细胞|菌|病毒|受体',
}).map(([kind, endings]) => [kind, new RegExp(`(?:${endings})(?:患?者|病人|[A-Za-z\\dⅠ-Ⅻ]*)$`, 'u')] as const);
const kindOf = (subject: string) => KINDS.find(([, ending]) => ending.test(subject))?.[0] ?? '';

/** "恶性高血压的特征" is about the disease, and says of what kind the rest is. */
const SIDE =
  /^((?:(?!最|引起|导致|出现|发生|常见|的).){2,})(的[^的]{0,4}(?:特征|特点|表现|症状|体征|反应|副作用|病因|原因|诱因|并发症|机制|产物|治疗|药物?|检查))$/u;

/** What a fact is about, by the words that join it. The first that fits counts. */
const GROUPS: readonly [group: string, words: RegExp][] = [
  ['banned', /禁|慎用|不能?用于|不适/u],
  ['denied', /^不|^未|不能?[^的]{2}$/u],
  ['harm', /副作用|不良反应|毒性/u],
  ['cause', /病因|原因|诱因|机制/u],
  ['signs', /表现|症状|体征|特征|特点/u],
  ['treatment', /治疗|处理|首选|用药/u],
  ['use', /用于|适应证/u],
  ['finding', /诊断|检查/u],
  ['effect', /引起|导致|诱发|并发症/u],
  ['place', /见于|好发/u],
  ['meaning', /提示/u],
  ['name', /称/u],
  ['parts', /包|分/u],
  ['definition', /指|定义|概念/u],
];
/** What something is can be anything: only an end of the same words makes two alike. */
const groupOf = (words: string, rest: string) =>
  GROUPS.find(([, pattern]) => pattern.test(words))?.[0] ?? `is ${rest.split('，')[0].slice(-2)}`;

/** Labels that say nothing without the heading above them. */
const ASPECT =
  /^(?:定义|概念|(?:基本|主要|常见)?病因|诱因|发病机制|(?:主要)?临床表现|症状|体征|诊断(?:标准)?|(?:辅助|首选)?检查|(?:首选)?治疗|首选药物?|并发症|禁忌[证症]?|不良反应|副作用|适应[证症])$/u;
const GENERAL =
  /^(?:概述|概论|病理.*|分[类型级期]|鉴别.*|预[后防]|[总小]结|重点|要点|其他|注意.*|备注|说明|例题?|问|答|[QA])$/u;

const MARK = /^\s*(?:[-•·●*○◆■▲★☆✓→]+\s*|[(（]?(?:\d{1,2}|[一二三四五六七八九十]{1,3})[)）.、．](?!\d)\s*|[①-⑳]\s*)*/u;
const HEADINGS = [
  /^(?:第[\d一二三四五六七八九十]+[章节篇]|#{1,2}\s)/u,
  /^[一二三四五六七八九十]+、/u,
  /^[(（][一二三四五六七八九十]+[)）]/u,
  /^(?:\d{1,2}[.、．]|#{3,6}\s)/u,
];
const LABELLED = /^(?:【([^】]{2,18})】|([^：:，,。；;【】]{2,18})[：:])\s*(.{2,200})$/u;
const FEWEST_ROWS = 3;
const LONGEST_NAME = 26;

/** A line without its number or bullet, and without the full stop. */
const bareLine = ({ text }: Line) =>
  text
    .replace(/^#+\s*/u, '')
    .replace(MARK, '')
    .trim();
const stopped = (text: string) => text.replace(/[。；;！!]+$/u, '').trim();
const nameIn = (text: string) =>
  stopped(text)
    .replace(/[：:]$/u, '')
    .replace(/[（(][^（）()]*[）)]$/u, '')
    .trim();

function linesOf(text: string): Line[] {
  let end = 0;
  return [...text.matchAll(/[^\n]*\S[^\n]*/gu)].map(({ 0: line, index }) => {
    const isApart = index > end + 1;
    end = index + line.length;
    const said = line.trim();
    return { text: said, start: index + line.indexOf(said), isApart };
  });
}

type Labelled = { line: Line; label: string; said: string; isSide: boolean };

/** "病因：…" and "【病因】…" tell one side of the topic above; any other label is the name of a thing. */
function labelIn(line: Line): Labelled | null {
  const [, side, name, said = ''] = LABELLED.exec(bareLine(line)) ?? [];
  const label = (side ?? name ?? '').trim();
  return label ? { line, label, said, isSide: side !== undefined || ASPECT.test(label) } : null;
}

const cellsOf = ({ text }: Line) =>
  text
    .split(/\t+|[|｜]| {3,}/u)
    .map((cell) => cell.trim())
    .filter(Boolean);

/** Which kind of number or bullet a line begins with. */
const markOf = ({ text }: Line) =>
  (MARK.exec(text)?.[0] ?? '').replace(/[\d一二三四五六七八九十]+/gu, '1').replace(/[①-⑳]/u, '①');

/** The lines from one on that stand together and read alike. */
function run<T>(lines: readonly Line[], from: number, read: (line: Line) => T | null): T[] {
  const rows: T[] = [];
  for (let at = from; at < lines.length; at++) {
    const row = read(lines[at]);
    if (row === null || markOf(lines[at]) !== markOf(lines[from]) || (lines[at].isApart && at > from)) break;
    rows.push(row);
  }
  return rows;
}

/** What notes say, read out of their sentences, lists and tables. */
export function readNotes(text: string): { facts: Fact[]; points: Point[] } {
  const lines = linesOf(withoutPageMarks(text));
  const facts: Fact[] = [];
  const add = (fact: Omit<Fact, 'kind'>) => facts.push({ ...fact, kind: kindOf(fact.subject) });
  const points: Point[] = [];
  const topics: (string | undefined)[] = [];
  const captionOf = (at: number) => {
    const above = at > 0 ? bareLine(lines[at - 1]) : '';
    return above.length >= 2 && above.length <= LONGEST_NAME && !/[，。；]/u.test(above) ? nameIn(above) : '';
  };

  function readTable([head, ...rows]: readonly Row[], place: string) {
    for (const { line, cells } of rows) {
      const [subject, ...values] = cells;
      for (const [at, rest] of values.entries()) {
        const column = head.cells[at + 1];
        const group = `${head.line.start} ${at}`;
        add({ subject, link: `的${column}：`, rest, group, place, sentence: line });
      }
      const content = values.map((value, at) => `${head.cells[at + 1]}：${value}`).join('\n');
      points.push({ title: place ? `${place}：${subject}` : subject, content, sentence: line });
    }
  }

  /** False when none of them says something of something. */
  function readSentences(line: Line): boolean {
    const before = facts.length;
    for (const { text: said, start } of sentencesOf(line.text)) {
      const sentence = { text: said, start: line.start + start };
      const [, about = '', joint = '', end = ''] = FACT.exec(said.replace(MARK, '')) ?? [];
      if (!about || POINTING.test(about) || HALF.test(about) || EMPTY.test(end)) continue;
      const [, subject = about, side = ''] = SIDE.exec(about) ?? [];
      const [link, rest] = [side + joint, stopped(end)];
      add({ subject, link, rest, group: groupOf(link, rest), sentence });
      points.push({ title: /^是指?$/u.test(link) ? subject : `${subject}${link}？`, content: said, sentence });
    }
    return facts.length > before;
  }

  const rowIn = (line: Line): Row | null => {
    const cells = cellsOf(line);
    return cells.length >= 2 ? { line, cells } : null;
  };
  const entryIn = (line: Line) => {
    const found = labelIn(line);
    return found && !found.isSide && !GENERAL.test(found.label) ? found : null;
  };

  /** A heading is the topic of what follows; so is the name of a thing that stands alone. */
  function isHeading(line: Line): boolean {
    const bare = bareLine(line);
    if (bare.length > LONGEST_NAME || /[：:，。；【】]/u.test(bare)) return false;
    const name = nameIn(bare.replace(HEADINGS[0], ''));
    const isTopic = !ASPECT.test(name) && !GENERAL.test(name);
    const marked = HEADINGS.findIndex((heading) => heading.test(line.text));
    if (marked < 0 && !(isTopic && markOf(line) === '' && kindOf(name))) return false;
    const level = marked < 0 ? HEADINGS.length : marked;
    topics.splice(level);
    topics[level] = isTopic ? name : undefined;
    return true;
  }

  function readLabelled({ line, label, said, isSide }: Labelled) {
    const topic = topics.findLast(Boolean);
    const rest = stopped(said);
    if (isSide && topic && !GENERAL.test(label)) {
      const group = groupOf(label, label);
      add({ subject: topic, link: `的${label}：`, rest: rest.split('。')[0], group, sentence: line });
      points.push({ title: `${topic}的${label}`, content: said, sentence: line });
    } else if (!readSentences({ text: said, start: line.start + line.text.indexOf(said) }) && !GENERAL.test(label)) {
      if (!isSide && kindOf(label)) {
        add({ subject: label, link: '：', rest, group: `note ${kindOf(label)}`, sentence: line });
      }
      if (!ASPECT.test(label)) points.push({ title: label, content: said, sentence: line });
    }
  }

  for (let at = 0; at < lines.length; at++) {
    const line = lines[at];
    const rows = run(lines, at, rowIn);
    if (rows.length > 0) {
      const table = rows.filter(({ cells }) => !cells.every((cell) => /^[-:]+$/u.test(cell)));
      if (table.length > FEWEST_ROWS && table.every(({ cells }) => cells.length === table[0].cells.length))
        readTable(table, captionOf(at));
      at += rows.length - 1;
      continue;
    }
    if (isHeading(line)) continue;
    const entries = run(lines, at, entryIn);
    if (entries.length >= FEWEST_ROWS) {
      const place = captionOf(at);
      for (const { line: sentence, label, said } of entries) {
        add({ subject: label, link: '：', rest: stopped(said), group: `${line.start}`, place, sentence });
        points.push({ title: place ? `${place}：${label}` : label, content: stopped(said), sentence });
      }
      at += entries.length - 1;
      continue;
    }
    const labelled = labelIn(line);
    if (labelled) readLabelled(labelled);
    else readSentences(line);
  }
  return { facts, points };
}
