/*
 * Sorts a line into a situation by ordered tables of patterns, and picks a reply at random. The
 * tables yield only a name; mood, replies and pages are looked up under it in the reply content.
 * Urgent situations have a table of their own, to be asked before the ordinary one, and
 * looseSituation is for a line that neither knows. Order carries meaning within a table too, so a
 * new pattern can take lines away from those below it.
 */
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

/**
 * The key under chat is the situation's name, hence the Omit. scenes leads from a hint of the app
 * to such a name, as from duty_shift to ward_day.
 */
const content = readContent<{ chat: Record<string, Omit<Situation, 'name'>>; scenes: Record<string, string> }>(
  'companion-replies',
);
/**
 * Each name used in the tables or in scenes needs its entry under chat: spreading a missing one
 * raises no error and leaves a situation without replies.
 */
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
    /(?<!(软件|程序|电脑|手机|系统|网页|应用)[^，。]{0,3})崩溃|撑不(住|下去)|坚持不(住|下去)|熬不(住|下去)|心态[崩炸]|真的不行了|快疯了|受不了了|活着[真好太]?累|没有?人(在乎|需要|爱)我|想吃安眠药|我是(个)?(累赘|多余)/,
  ],
];

/** Words of a lesson: who writes them asks about the book, not about themselves. */
const LESSON =
  /患者|病人|病例|病因|病理|题|选[A-E]|鉴别|机制|诊断标准|考点|知识点|指南|定义|分型|分期|口诀|为什么(会|选)|首选|适应症|禁忌|老师讲|课本|教材/;

/**
 * Counts for a dose only together with AMOUNT: "晚饭吃多少合适" asks for an amount but names no drug.
 * Endings such as 西林 and 沙坦 need a Chinese character before them and so cover whole families of
 * names.
 */
const DRUG =
  /药|片|粒|胶囊|[\u4e00-\u9fa5](西林|霉素|洛芬|地平|沙坦|他汀|洛尔|拉唑|替丁|沙星)|头孢|退烧|止痛|发烧|感冒/;
const AMOUNT =
  /(吃|服|用|喝)[^，。]{0,4}(几|多少)|一[天日次](吃|服|喝|用)?(几|多少)[次片粒颗]|能(不能)?[^，。]{0,10}一起[吃服用]|漏[吃服]|能不能(停|加|减)/;
/** Somebody's body, the user's or that of those around them. */
const BODY =
  /(我|爸|妈|爷爷|奶奶|外婆|外公|姥姥|孩子|宝宝|弟|妹|哥|姐|室友|朋友|同学)[^，。]{0,6}(头|胸口|胸|肚子|胃|腰|背|喉咙|嗓子|牙|眼睛|腿|膝盖|关节|皮肤)[^，。]{0,4}[疼痛晕痒肿麻胀]|(我|爸|妈|爷爷|奶奶|外婆|外公|姥姥|孩子|宝宝)[^，。]{0,5}(发烧|发热|咳嗽|拉肚子|腹泻|呕吐|心慌|心悸|恶心|过敏|便血|咯血|感冒|生病|血压[高低]|血糖[高低])|我(是不是|会不会|可能)[^，。]{0,4}(得|有|患)[^，。]{0,8}病|(头|肚子|胃|牙|嗓子|腰)(好|很|一直|有点|又)?[疼痛]|怀孕|痛经|大姨妈|掉头发|头发掉/;

/**
 * A string, because it is built into larger patterns. The brackets belong to it: without them the
 * alternatives would split the whole pattern around it.
 */
const FAMILY = '(爸|妈|爷爷|奶奶|外婆|外公|姥姥|姥爷|爹|娘|哥|姐|弟|妹|家人|孩子)';

/**
 * A function serves where one pattern must fit and another must not, as with a dose that is not
 * asked for in a lesson.
 */
type Rule = [name: string, applies: RegExp | ((text: string) => boolean)];

/** The first that fits is taken, so the narrow ones stand before the wide ones. */
const RULES: Rule[] = [
  [
    'grief',
    new RegExp(
      `去世|过世|离世|葬礼|追悼|离开了?这个世界|${FAMILY}(走|没)了$|(狗|猫|宠物|兔子|仓鼠)[^，。]{0,3}(死|走|没)了`,
    ),
  ],
  ['family_worry', new RegExp(`${FAMILY}[^，。]{0,6}(住院|手术|确诊|病重|ICU|抢救|化疗)`, 'i')],
  [
    'clinical_writing',
    /(?<!怎么|怎样|如何)(写|开|生成)[^，。]{0,8}(病程|病历|医嘱|出院小结|处方|诊断书|诊断证明|会诊单|手术记录)|给[^，。]{0,4}(病人|患者)[^，。]{0,4}[写开]|(这个|这位)(病人|患者)(怎么|该|要不要|能不能)/,
  ],
  [
    'report',
    /(看|解读|分析)[^，。]{0,5}(化验|检验|检查单|报告|片子)|我的?[^，。]{0,3}(血常规|尿常规|肝功|肾功|CT|核磁|B超|彩超|心电图)|(报告|化验单)[^，。]{0,4}(写|什么意思|正常)|(转氨酶|尿酸|血糖|血脂|白细胞|血小板|胆红素|肌酐)[^，。]{0,3}[高低][^，。]{0,3}(怎么回事|严重|要紧|怎么办|正常)/i,
  ],
  ['dose', (text) => (AMOUNT.test(text) ? DRUG.test(text) : /吃(什么|啥|哪种)药/.test(text)) && !LESSON.test(text)],
  [
    'exam_failed',
    /挂科|考试挂|没考过|[又还]是?没过|考砸|(成绩|分数)[^，。]{0,5}(差|低|不好)|差[一二两三几\d]+分|[没不]及格/,
  ],
  [
    'exam_passed',
    /(?<!没)考过了|^过[啦了]|上岸|(成绩|分数)[^，。]{0,5}[高好]|通过了?[^，。]{0,4}(考试|四级|六级|答辩|面试)|考试[^，。]{0,3}通过了|拿到?[^，。]{0,4}证了/,
  ],
  [
    'exam_nerves',
    /考[^。]{0,8}(紧张|慌|焦虑|害怕)|(怕|担心)[^，。]{0,4}考|考试[^。]{0,6}(没背|没看|没复习|来不及)|什么都(没(记住|背|看|复习)|不会|忘了|记不住)|(紧张|慌|焦虑)[^，。]{0,6}考/,
  ],
  ['own_health', (text) => BODY.test(text) && !LESSON.test(text)],
  ['after_night_shift', /下了?夜班|交班了|夜班(回来|结束|完)|值完/],
  ['night_shift', /夜班|值班|凌晨[^，。]{0,4}(病区|科室|急诊|医院)/],
  ['cannot_sleep', /睡不[着好]|没睡着|失眠了|又失眠|还醒着|一闭眼/],
  ['farewell', /^(拜拜|再见|先走|我先走|下次聊|回头聊|我去忙|先忙)/],
  ['good_night', /晚安|睡[啦了]$|去睡|先睡|明天见/],
  ['homesick', /想家|想(妈|爸|爷爷|奶奶|外婆|外公|姥)|想回家|一个人在外|过节回不/],
  ['who_are_you', /你(是|叫)(谁|什么|啥|真人|机器人|ai|人[吗?？]|程序)|你会(什么|干什么|做什么)|你能(做|干)什么/i],
  ['heartbreak', /失恋|分手|表白[^，。]{0,3}(拒|失败)|前(男|女)(友|朋友)|前任|[他她]不理我/],
  ['thanks', /谢|有你真好|帮大忙/],
  [
    'medical_study',
    /题|选[A-E]|诊断|鉴别|机制|病理|生理|药理|治疗|用什么药|适应症|禁忌|口诀|怎么记|考点|知识点|综合征|解剖|分期|分型|并发症|首选|指南|剂量|临床表现|病因|抗生素|疫苗|(心衰|高血压|糖尿病|冠心病|[\u4e00-\u9fa5](炎|癌|瘤))(是|的|怎么|为什么|有哪些|和)/,
  ],
  ['criticised', /(?<!查房)被[^，。]{0,6}(骂|批评|凶|误会|训|冤枉)|吵架|吵了一架/],
  ['ward_day', /查房|带教|加班|规培|科室|病区|抢救|轮转|住院部/],
  ['stuck', /(学|看|读|听)不(进去|下去|懂)|(背|记)不(下来|住|牢)|走神|注意力|效率(好|太|很)?低/],
  [
    'want_study',
    /(想|要|陪我|一起|开始)[^，。]{0,3}(学习|复习|备考|背书|刷题)(?!了)|学什么|怎么(复习|准备)|安排[^，。]{0,4}(复习|学习)|备考|学习计划|复习计划/,
  ],
  ['want_break', /(?<!不能|没)休息|不想动|想玩|歇会|歇一会|摸会儿?鱼|放松一下/],
  [
    'low_mood',
    /烦|想哭|哭了|委屈|难过|(?<![a-z])emo(?![a-z])|焦虑|压力|不想(学|上学|上课|读了)|退学|摆烂|心情(不好|差|低落)|自己(很|好|真)?(没用|差劲|失败)|没有?人喜欢我|郁闷|伤心|失落|孤独|难受/i,
  ],
  ['tired', /累|没力气|困死|好困|心俱疲|没精神/],
  ['hungry', /饿|吃饭|吃什么(?!药)|外卖|奶茶|泡面|零食|夜宵|喝咖啡/],
  ['festive', /(生日|圣诞|新年|元旦|春节|节日|中秋|国庆|元宵|端午|平安夜)快乐|我(的)?生日[！!。]?$|过年好/],
  ['story', /讲个?(睡前)?故事|讲故事|睡前故事|唱[首个]?歌/],
  ['cheer', /[给为]我(加油|打气)|鼓励(一下|鼓励)?我|夸夸我|夸我(一下|两句)/],
  [
    'good_news',
    /奖学金|升级了|升职|(论文|稿子)[^，。]{0,4}(接收|中了|录用)|面试[^，。]{0,3}过|(老师|主任|带教|同学|师兄|师姐)[^，。]{0,3}夸|抽中|中奖|好消息/,
  ],
  ['undecided', /纠结|不知道(该|要|怎么)(干|做|选|办|怎么)|适合学医|要不要(换|考|去|转)|怎么选|选哪个|迷茫/],
  ['affection', /可爱|抱抱|么么|喜欢你|爱你|想你|摸摸头|贴贴/],
  [
    'greeting',
    /^(珀珀)?(你好|您好|哈[喽啰]|hello|hi(?![a-z])|嗨|嘿|在吗|在不在|早安|早呀|早上好|中午好|下午好|晚上好|我(回)?来了)|^早[呀啊]?$/i,
  ],
  ['daily_life', /起床|洗澡|下班了|出门|[在天]下[雨雪]了|在下[雨雪]|排队|到家了|下课了|在食堂|坐地铁/],
  ['about_pet', /^(珀珀)?[，,\s]*你(今天|昨天|最近|平时)?(吃|喜欢|几岁|多大|会做梦|在哪|住|睡|有没有|的)/],
  ['scolded_pet', /^(你)?(真|好|太|是)?(笨|傻|蠢|没用|滚|闭嘴|废物|垃圾)|讨厌你|傻[瓜逼x]|你(真|好|太)?(没用|烦)/i],
  ['acknowledged', /^(嗯+|哦+|噢|喔|好[的吧啊]?|行[吧啊]?|知道了|收到|ok|6+|对[的啊]?|是[的啊]?)[。.~！!]*$/i],
  ['small_talk', /哈哈|嘻嘻|无聊|聊聊天|聊天吧|你在干|干嘛呢|笑话|笑死|好玩/],
];

/**
 * "明天考试，我心慌" fits both exam_nerves and own_health, and gets the first because it stands higher.
 * The patterns must stay without the g flag, or test would start the next line from where the last
 * match ended.
 */
const found = (rules: readonly Rule[], text: string) => {
  const name = rules.find(([, applies]) => (typeof applies === 'function' ? applies(text) : applies.test(text)))?.[0];
  return name ? situation(name) : null;
};

/**
 * A line about a patient is a question from the ward or the book: "患者喘不上气" is no emergency of the
 * user's. Only these three words switch the urgent table off, not the whole of LESSON, so
 * "这道题做得我崩溃" still counts as distress.
 */
export const urgentSituation = (text: string) => (/患者|病人|病例/.test(text) ? null : found(URGENT, text));
export const situationOf = (text: string) => found(RULES, text);

/**
 * Also catches requests without a question mark, such as "帮我订机票".
 */
const ASKS = /[?？]|吗$|呢$|怎么|什么|哪[里儿个些]|几点|多少|^(帮|给)我|能不能|可不可以/;
const TELLS = /^(我|好想|想|今天|昨天|明天|刚|又|终于|老师|室友|同学|朋友)|了[。.~！!]*$/;

/**
 * For a line that fits nothing: what the app took it for, a sign of listening to what somebody tells or answers, or the
 * plain word that it was not understood.
 */
export function looseSituation(text: string, sceneHint: string, lastReply: string): Situation {
  // These two hints say nothing about the subject, so the text decides. Another hint is looked up
  // without a glance at the text, and one that scenes does not have ends as unknown.
  const isGuess = sceneHint === 'casual_chat' || sceneHint === 'unknown';
  if (!isGuess) return situation(ownEntry(content.scenes, sceneHint) ?? 'unknown');
  // Stands before the look at the last reply: a question put back to the pet is no answer to what
  // it asked.
  if (ASKS.test(text)) return situation('unknown');
  // "火锅" means nothing alone, but after "今天吃了什么？" it is an answer.
  if (/[？?]\s*$/.test(lastReply)) return situation('after_question');
  return situation(TELLS.test(text) ? 'listening' : 'unknown');
}

/** One of several, and none that was said of late. `{names}` in it are filled in. */
export function oneOf(
  replies: readonly string[],
  recent: readonly string[] = [],
  values: Record<string, string | number> = {},
): string {
  // Filled in before the comparison, because recent holds replies as they were said: "{pet}在" is
  // found again only as "豆豆在". A name without a value leaves a gap, not an error.
  const filled = replies.map((reply) => reply.replace(/\{(\w+)\}/g, (_, name) => String(values[name] ?? '')));
  const fresh = filled.filter((reply) => !recent.includes(reply));
  // When each reply was used of late, the full list is open again, so repetition comes before
  // silence.
  const choices = fresh.length > 0 ? fresh : filled;
  // The upper bound is exclusive. replies must not be empty, since randomInt throws for a range of
  // nothing.
  return choices[randomInt(choices.length)];
}
