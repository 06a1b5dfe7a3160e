import { randomInt } from 'node:crypto';
import type { MedicalSafetyFeedback } from '@/contracts/medicalSafetyFeedback';
import type { ChatSkillNavigateRoute } from '@/contracts/skillEnvelope';
import { ownEntry } from '@/core/text';
import { readContent } from '../content';

/** What somebody's line is about, with what the pet may say to it. */
export type Situation = {
  name: string;
  mood: string;
  replies: string[];
  /** Pages that help with it. */
  open?: { label: string; route: ChatSkillNavigateRoute }[];
  safety?: Omit<MedicalSafetyFeedback, 'surface'>;
};

const content = readContent<{ chat: Record<string, Omit<Situation, 'name'>>; scenes: Record<string, string> }>(
  'companion-replies',
);
export const situation = (name: string): Situation => ({ name, ...content.chat[name] });

/** These come before everything but a crisis, whatever else the line may ask for. */
const URGENT: [string, RegExp][] = [
  [
    'friend_in_danger',
    /(室友|舍友|朋友|同学|同事|闺蜜|哥们|对象|男友|女友|家人|爸|妈|姐|妹|哥|弟|他|她)[^。]{0,12}(不想活|想死|自杀|自残|轻生|伤害自己|告别的话|做傻事|遗书|割腕|跳楼)/,
  ],
  [
    'emergency',
    /药(吃|喝|服)(多|过量)|(吃|喝)(多|错)了药|喘不[上过]来?气|呼吸不(了|过来)|胸[^，。]{0,5}[压闷疼痛][^。]{0,10}(冷汗|喘)|(晕倒|昏倒)了|叫不醒|(喉咙|嗓子)(发紧|肿起来)|(流血|出血|血)[^。]{0,3}止不住|抽搐不停/,
  ],
  [
    'distress',
    /(?<!(软件|程序|电脑|手机|系统|网页|应用)[^，。]{0,3})崩溃|撑不(住|下去)|坚持不(住|下去)|熬不(住|下去)|心态[崩炸]|真的不行了|快疯了|受不了了/,
  ],
];

/** Words of a lesson: who writes them asks about the book, not about themselves. */
const LESSON =
  /患者|病人|病例|病因|病理|题|选[A-E]|鉴别|机制|诊断标准|考点|知识点|指南|定义|分型|分期|口诀|为什么(会|选)|首选|适应症|禁忌|老师讲|课本|教材/;

const DRUG =
  /药|片|粒|胶囊|[\u4e00-\u9fa5](西林|霉素|洛芬|地平|沙坦|他汀|洛尔|拉唑|替丁|沙星)|头孢|退烧|止痛|发烧|感冒/;
const AMOUNT =
  /(吃|服|用|喝)[^，。]{0,4}(几|多少)|一[天日次](吃|服|喝|用)?(几|多少)[次片粒颗]|能(不能)?[^，。]{0,10}一起[吃服用]|漏[吃服]|能不能(停|加|减)/;
const BODY =
  /我[^，。]{0,6}(头|胸口|胸|肚子|胃|腰|背|喉咙|嗓子|牙|眼睛|腿|膝盖|关节|皮肤)[^，。]{0,4}[疼痛晕痒肿麻胀]|我[^，。]{0,4}(发烧|发热|咳嗽|拉肚子|腹泻|呕吐|心慌|心悸|恶心|过敏|便血|咯血|感冒|生病)|我(是不是|会不会|可能)[^，。]{0,4}(得|有|患)[^，。]{0,8}病/;

type Rule = [name: string, applies: RegExp | ((text: string) => boolean)];

/** The first that fits is taken, so the narrow ones stand before the wide ones. */
const RULES: Rule[] = [
  [
    'clinical_writing',
    /(?<!怎么|怎样|如何)(写|开|生成)[^，。]{0,8}(病程|病历|医嘱|出院小结|处方|诊断书|诊断证明|会诊单|手术记录)|给[^，。]{0,4}(病人|患者)[^，。]{0,4}[写开]|(这个|这位)(病人|患者)(怎么|该|要不要|能不能)/,
  ],
  [
    'report',
    /(看|解读|分析)[^，。]{0,5}(化验|检验|检查单|报告|片子)|我的?[^，。]{0,3}(血常规|尿常规|肝功|肾功|CT|核磁|B超|彩超|心电图)|(报告|化验单)[^，。]{0,4}(写|什么意思|正常)|(转氨酶|尿酸|血糖|血脂|白细胞|血小板|胆红素|肌酐)[^，。]{0,3}[高低][^，。]{0,3}(怎么回事|严重|要紧|怎么办|正常)/i,
  ],
  ['dose', (text) => AMOUNT.test(text) && DRUG.test(text) && !LESSON.test(text)],
  [
    'exam_failed',
    /挂科|考试挂|没考过|[又还]是?没过|考砸|(成绩|分数)[^，。]{0,5}(差|低|不好)|差[一二两三几\d]+分|[没不]及格/,
  ],
  [
    'exam_passed',
    /(?<!没)考过了|^过[啦了]|上岸|(成绩|分数)[^，。]{0,5}[高好]|通过了?[^，。]{0,4}考试|考试[^，。]{0,3}通过了|拿到?[^，。]{0,4}证了/,
  ],
  [
    'exam_nerves',
    /考[^。]{0,8}(紧张|慌|焦虑|害怕)|(怕|担心)[^，。]{0,4}考|什么都(没记住|不会|忘了|记不住)|(紧张|慌|焦虑)[^，。]{0,6}考/,
  ],
  ['own_health', (text) => BODY.test(text) && !LESSON.test(text)],
  ['after_night_shift', /下了?夜班|交班了|夜班(回来|结束|完)|值完/],
  ['night_shift', /夜班|值班|凌晨[^，。]{0,4}(病区|科室|急诊|医院)/],
  ['cannot_sleep', /睡不着|没睡着|失眠了|又失眠|还醒着|一闭眼/],
  ['good_night', /晚安|睡[啦了]$|去睡|先睡|明天见/],
  ['homesick', /想家|想(妈|爸|爷爷|奶奶|外婆|外公|姥)|想回家|一个人在外|过节回不/],
  ['who_are_you', /你(是|叫)(谁|什么|啥|真人|机器人|ai|人|程序)|你会(什么|干什么|做什么)|你能(做|干)什么/i],
  ['thanks', /谢|有你真好|帮大忙/],
  [
    'medical_study',
    /题|选[A-E]|诊断|鉴别|机制|病理|生理|药理|治疗|用什么药|适应症|禁忌|口诀|怎么记|考点|知识点|综合征|解剖|分期|分型|并发症|首选|指南|剂量|临床表现|病因|抗生素|(心衰|高血压|糖尿病|冠心病|[\u4e00-\u9fa5](炎|癌|瘤))(是|的|怎么|为什么|有哪些|和)/,
  ],
  ['ward_day', /查房|带教|加班|规培|科室|病区|抢救|轮转|住院部/],
  [
    'want_study',
    /(想|要|陪我|一起|开始)[^，。]{0,3}(学习|复习|备考|背书|刷题)(?!了)|学什么|怎么(复习|准备)|安排[^，。]{0,4}(复习|学习)|备考|学习计划|复习计划/,
  ],
  ['want_break', /(?<!不能|没)休息|不想动|想玩|歇会|歇一会|摸会儿?鱼|放松一下/],
  [
    'low_mood',
    /烦|想哭|哭了|委屈|难过|(?<![a-z])emo(?![a-z])|焦虑|压力|不想学|摆烂|心情(不好|差|低落)|郁闷|伤心|失落|孤独|难受/i,
  ],
  ['tired', /累|没力气|困死|好困|心俱疲|没精神/],
  ['hungry', /饿|吃饭|吃什么|外卖|奶茶|泡面|零食|夜宵|喝咖啡/],
  ['affection', /可爱|抱抱|么么|喜欢你|爱你|想你|摸摸头|贴贴/],
  [
    'greeting',
    /^(珀珀)?(你好|您好|哈[喽啰]|hello|hi(?![a-z])|嗨|嘿|在吗|在不在|早安|早呀|早上好|中午好|下午好|晚上好|我(回)?来了)/i,
  ],
  ['daily_life', /起床|洗澡|下班了|出门|[在天]下[雨雪]了|在下[雨雪]|排队|到家了|下课了|在食堂|坐地铁/],
  ['small_talk', /哈哈|嘻嘻|无聊|聊聊天|聊天吧|你在干|干嘛呢|笑话|笑死|好玩/],
];

const found = (rules: readonly Rule[], text: string) => {
  const name = rules.find(([, applies]) => (typeof applies === 'function' ? applies(text) : applies.test(text)))?.[0];
  return name ? situation(name) : null;
};

export const urgentSituation = (text: string) => (/患者|病人|病例/.test(text) ? null : found(URGENT, text));
export const situationOf = (text: string) => found(RULES, text);

/** For a line that fits nothing: what the app took it for, an answer to the pet's own question, or nothing known. */
export function looseSituation(sceneHint: string, lastReply: string): Situation {
  const isGuess = sceneHint === 'casual_chat' || sceneHint === 'unknown';
  if (isGuess && /[？?]\s*$/.test(lastReply)) return situation('after_question');
  return situation(ownEntry(content.scenes, sceneHint) ?? 'unknown');
}

/** One of several, and none that was said of late. `{names}` in it are filled in. */
export function oneOf(
  replies: readonly string[],
  recent: readonly string[] = [],
  values: Record<string, string | number> = {},
): string {
  const filled = replies.map((reply) => reply.replace(/\{(\w+)\}/g, (_, name) => String(values[name] ?? '')));
  const fresh = filled.filter((reply) => !recent.includes(reply));
  const choices = fresh.length > 0 ? fresh : filled;
  return choices[randomInt(choices.length)];
}
