import type { Sentence } from './content';

/** "利尿剂用于减轻容量负荷。" says something of something. */
export type Fact = {
  subject: string;
  /** As it stands there, such as "常见于" or "禁用于"; a colon in notes. */
  verb: string;
  rest: string;
  /** What sort of thing is said: "常见于" and "好发于" are the same. */
  says: string;
  /** What the subject is, as far as its ending tells. */
  kind: string;
  sentence: Sentence;
};

const VERBS = {
  is: '是指|指的是|是(?!否)|称为|又称|属于',
  shows: '表现为',
  occurs: '见于|好发于|发生于|发生在|位于',
  helps: '用于|适用于',
  takes: '首选|选用',
  causes: '引起|导致|致(?!病|死)',
  holds: '包括|分为',
  signals: '提示',
  note: '：|:',
};
/** What a thing is, by its ending: only things of one kind can be mixed up. */
const KINDS = {
  treatment: '术|治疗|疗法|移植|介入|PCI',
  exam: '检查|试验|造影|镜|图|测定|活检|培养|导联|超声|显像|X线|CT|MRI',
  illness:
    '病|炎|症|征|癌|瘤|溃疡|衰竭|梗死|梗阻|出血|穿孔|休克|失常|颤动|扑动|阻滞|感染|血压|贫血|中毒|骨折|结石|硬化|栓塞|血栓|狭窄|增生|积液|水肿|哮喘|疝|不全|缺损|痛|破裂|肿大|困难',
  drug: '剂|药|药物|素|普利|沙坦|洛尔|地平|他汀|唑|嗪|啶|胺|[钠钾钙铋]|酸|匹林|西林|沙星|啡|酮|甘油|地高辛|韦|单抗',
  place: '动脉|静脉|神经|肌|骨|腺|韧带|瓣|窦|结|叶|管',
  matter: '酶|蛋白|抗体|抗原|因子|细胞|菌|病毒|受体',
};
const sorter = (table: Readonly<Record<string, string>>, after = '') => {
  const sorts = Object.entries(table).map(
    ([sort, endings]) => [sort, new RegExp(`(?:${endings})${after}$`, 'u')] as const,
  );
  return (text: string) => sorts.find(([, ending]) => ending.test(text))?.[0] ?? '';
};
const sortOfVerb = sorter(VERBS);
const kindOf = sorter(KINDS, '(?:患?者|病人|[A-Za-z\\dⅠ-Ⅻ]*)');

/** "心律失常见于" is no "心律失" that is "常见于" somewhere, and "饱餐特别是" is nothing at all. */
const UNFINISHED = '[失异正反日增过平就但还或总凡若只而]|特别|尤其';
const ADVERBS = '主要|通常|一般|临床|常|多|可|也|均|都|易|禁|不|仅';
const FACT = new RegExp(
  [
    '^([^，,：:、。（）()“”「」]{2,18}?)\\s*(?:[（(][^（）()]{1,30}[）)])?',
    `(?<!${UNFINISHED})((?:${ADVERBS})*(?:${Object.values(VERBS).join('|')}))`,
    '\\s*(.{4,120}?)[。！？!?；;]?$',
  ].join(''),
  'u',
);

/** Speaks of what was said before, or of nobody in particular. */
export const pointsBack = (text: string) =>
  /^(?:这|那|其|它|该|此|本|以下|上述|如果|因为|所以|但|而|也|并|不|无|有|部分|多数|少数|患者|病人)/u.test(text);
const EMPTY = /本病|该病|上述|以上|以下|如下|^(?:一种|一类|常见|重要).{0,9}(?:[，,]|$)/u;

export const factsIn = (sentences: readonly Sentence[]): Fact[] =>
  sentences.flatMap((sentence) => {
    const [, subject = '', verb = '', rest = ''] = FACT.exec(sentence.text) ?? [];
    if (!subject || pointsBack(subject) || EMPTY.test(rest) || rest.includes(subject)) return [];
    const kind = kindOf(subject);
    return !kind && subject.includes('的') ? [] : [{ subject, verb, rest, says: sortOfVerb(verb), kind, sentence }];
  });
