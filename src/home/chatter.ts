/*
 * Turns the pet's condition and the subjects at hand into one bubble of text. One random draw
 * decides whether a subject from the context is told; if none is, or its text equals the last one,
 * the pet speaks of itself. There a running activity goes before hunger, hunger before tiredness,
 * and these before a cheerful or calm mood. The day's greeting follows a similar order but picks
 * by a hash of the day. No state is kept here, so the caller must hand the last text back in, and
 * the finished bubble then sets its own time on screen.
 */
import type { PetProfile } from '@/contracts/pet';
import { pick } from '@/core/random';
import { mipoActiveActivity } from '@/pet/careRecovery';

/* What the pet says on the home page by itself, and how long it stays to be read. */

export type HomeBubbleKind = 'companion' | 'coach' | 'memory' | 'wrong' | 'plan' | 'bookkeeping' | 'status';
export type HomeBubble = { text: string; kind?: HomeBubbleKind };

/**
 * Null and a missing field mean the same to the code below: the subject is passed over.
 */
type Maybe<T> = T | null;

/** What there is to talk about. */
export type IdleContext = {
  learningCoach?: Maybe<{
    goalTitle: string;
    nodeName: string;
    activityType: string;
    masteryStatus: string;
    masteryScore: number | null;
    evidenceCount: number;
  }>;
  wrongQuestion?: Maybe<{ subject: string; question: string; answer: string; knowledgePoint?: string }>;
  memoryReview?: Maybe<{ todayDue: number }>;
  upcomingTask?: Maybe<{ description: string }>;
  examCountdown?: Maybe<{ label: string; daysLeft: number }>;
  recentBookkeeping?: Maybe<{ comment: string }>;
  personalMemory?: Maybe<{ content: string }>;
};

export const IDLE_MIN_DELAY_MS = 60_000;
export const IDLE_MAX_DELAY_MS = 180_000;
/**
 * Each call draws anew, from 60 seconds up to but not including 180.
 */
export const randomIdleDelay = () => IDLE_MIN_DELAY_MS + Math.random() * (IDLE_MAX_DELAY_MS - IDLE_MIN_DELAY_MS);

export function pickLearningCoachLine(coach: NonNullable<IdleContext['learningCoach']>): string {
  const { nodeName, masteryStatus, evidenceCount, activityType } = coach;
  // Missing evidence outweighs the status: 'weak' with a count of 0 still gets the starting line.
  // A status that none of the tests names ends at the review line.
  if (masteryStatus === 'no_evidence' || evidenceCount <= 0) {
    return `学习教练找到一个起点：${nodeName}。先做 10 道短练习建立掌握基线，完成后会按新结果调整。`;
  }
  if (masteryStatus === 'weak') {
    return `下一步建议巩固「${nodeName}」。现有学习证据显示这里较薄弱，点这里直接开始 10 题练习。`;
  }
  if (masteryStatus === 'learning') {
    const step = activityType === 'review_knowledge' ? '复习重点' : '做一组练习';
    return `「${nodeName}」正在掌握中，下一步继续${step}，完成后建议会自动重排。`;
  }
  return `学习教练建议下一步回顾「${nodeName}」，用一次短复习确认掌握是否稳定。`;
}

/**
 * The tests must stay in rising order, as each relies on the ones above having returned: 8 days
 * fails `<= 7` and gets the line for up to 30.
 */
function countdownLine({ label, daysLeft }: NonNullable<IdleContext['examCountdown']>): string {
  if (daysLeft < 0) return `「${label}」考完啦，好好休息一下，你辛苦了～`;
  if (daysLeft === 0) return `今天就是「${label}」考试日！深呼吸、正常发挥，珀珀为你加油🎉`;
  if (daysLeft === 1) return `明天就考「${label}」了！今晚早点睡，你准备得很好，别紧张💪`;
  if (daysLeft <= 7) return `离「${label}」只剩 ${daysLeft} 天！冲刺查漏补缺，今天再刷几道题吧🔥`;
  if (daysLeft <= 30) return `「${label}」还有 ${daysLeft} 天，进入冲刺期啦，保持节奏，我陪着你！`;
  if (daysLeft <= 100) return `距「${label}」考试 ${daysLeft} 天，稳扎稳打，今天也学一点点吧～`;
  return `距「${label}」还有 ${daysLeft} 天，慢慢积累别有压力，我们一起加油🌱`;
}

function reviewLine(todayDue: number): string {
  // The caller lets any number above 0 through, so 0.4 would round to 0 and is raised to 1.
  const due = Math.max(1, Math.round(todayDue));
  return pick([
    `今天有 ${due} 道内容到了遗忘曲线复习时间，趁记忆还热的时候看一眼吧。`,
    `记忆复习队列里有 ${due} 道待巩固内容，复习后会自动安排下一次。`,
    `有 ${due} 道旧知识到了回顾节点，不用全做完，先复习几道也很好。`,
  ]);
}

export function pickWrongQuestionLine(wrong: NonNullable<IdleContext['wrongQuestion']>): string {
  // Lead and labels are drawn together as one row, so that their wording fits.
  const [lead, answer, point] = pick([
    [`还记得这道「${wrong.subject}」的题吗？`, '👉 答案：', '📌 考点：'],
    [`顺便帮你复习下「${wrong.subject}」这道：`, '👉 正确答案：', '📌 考点：'],
    [`「${wrong.subject}」这道之前没记牢——`, '👉 答案是：', '📌 考点：'],
    [`温柔提醒一下，「${wrong.subject}」还有道题欠你复习：`, '👉 答案：', '📌 考点：'],
  ]);
  // An empty answer or a missing knowledge point leaves a falsy entry, which the filter drops; no
  // label stands without its text.
  return [
    `${lead}"${wrong.question}"`,
    wrong.answer && answer + wrong.answer,
    wrong.knowledgePoint && point + wrong.knowledgePoint,
  ]
    .filter(Boolean)
    .join('\n');
}

const taskLine = (description: string) =>
  `${pick(['别忘了这件事：', '任务清单里还有一条没弄完——', '轻声提醒一下：', '要不要先处理一下这个：'])}"${description}"`;

/** Memories are kept in the user's words, so the pet quotes them: their 我 is not its own. */
export const pickMemoryLine = (content: string) =>
  `${pick(['我还记得，', '刚刚想起来，', '对了，'])}你说过：“${content}”`;

/** What it says in the middle of something. Nobody who sleeps is full of energy, and nobody at work sits beside you. */
const BUSY_LINES = {
  rest: ['让我再躺一小会儿……', '眯一下，等会儿就有精神了。', '你也歇歇眼睛，看看远处吧。'],
  study: ['这一页快看完啦。', '这里有点难，我再读一遍。', '我在看书呢，你也慢慢来。'],
  work: ['正忙着呢，忙完就回来找你。', '今天的活儿不难，放心吧。', '再努力一会儿，就能带金币回来了。'],
} as const;

/**
 * Each list needs at least two different lines, because the one said last is taken out before the
 * pick.
 */
const STATE_LINES = {
  hungry: [
    '肚子有点空空的，想吃点零食。',
    '闻到什么好吃的了吗？我有点饿。',
    '要是有零食就好了，饱腹度有点低。',
    '咕噜咕噜，想吃点小零食～',
    '有点想吃点甜的，你那有零食吗？',
    '补点能量再学效率更高哦。',
    '要不要一起想想吃点什么？',
    '补充点能量，元气满满再出发～',
  ],
  tired: [
    '有点犯困，眼皮子有点重。',
    '感觉精力不太够，要不要休息一下。',
    '精神有点低落，休息一下就好。',
    '打了个哈欠，好像该歇一歇了。',
    '脑子有点转不动，需要充充电。',
    '浑身软绵绵的，想窝着不动。',
    '今天有点累，你也别熬太久。',
    '感觉电量告急，休息一下就好。',
  ],
  happy: [
    '今天心情不错，一直想笑。',
    '学习间隙放松一下也很好。',
    '心情好得像要飘起来一样！',
    '今天状态不错，一起学点什么吧～',
    '今天感觉运气特别好。',
    '嘴角一直往上翘，忍不住。',
    '开心到想哼首歌。',
  ],
  calm: [
    '我在这里，安安静静地陪着你。',
    '要不要一起想想接下来做点什么。',
    '有点好奇你现在在忙什么。',
    '静静待着也挺好的。',
    '有需要的时候我就在这儿。',
    '在想一会儿要不要学点新东西。',
    '偶尔发发呆，脑子里也挺热闹的。',
  ],
} as const;

/**
 * Hunger is tested first, so satiety 20 with spirit 10 gives 'hungry'. The limits themselves count
 * as need, and null lets the callers go on to a mood with `??`.
 */
const needOf = ({ satiety, spirit, stamina }: PetProfile) =>
  satiety <= 22 ? 'hungry' : spirit <= 22 || stamina <= 18 ? 'tired' : null;

const isCheerful = ({ spirit }: PetProfile) => spirit >= 65;
const busyLines = (pet: PetProfile) => {
  const running = mipoActiveActivity(pet);
  return running && BUSY_LINES[running.key];
};

/** How the pet is, in other words than the last time. */
export function pickStateIdleLine(pet: PetProfile, last = ''): string {
  // 'happy' takes affection as well as spirit; the day's greeting asks for spirit alone.
  const mood = needOf(pet) ?? (pet.affection >= 60 && isCheerful(pet) ? 'happy' : 'calm');
  const lines: readonly string[] = busyLines(pet) ?? STATE_LINES[mood];
  return pick(lines.filter((line) => line !== last));
}

/**
 * The hash of the day is taken modulo a list's length, so adding, removing or moving a line
 * changes which greeting a day gets.
 */
const DAILY_LINES = {
  hungry: ['🍰 今天好像有点想吃零食～', '🍚 肚子有点空，想补充点能量。', '🍙 有点小饿，等下投喂一下呀。'],
  tired: ['😴 今天有点困，想多歇一会儿。', '🛌 感觉电量不太够，慢慢来吧。', '🌙 今天想偷点懒，你也别太拼～'],
  good: [
    '😊 今天特别有精神～',
    '🌱 今天心情很好，做点什么都顺。',
    '📚 今天状态不错，适合学一点点。',
    '✨ 今天感觉运气特别好！',
  ],
  calm: [
    '🌤 今天平平静静的，挺好。',
    '🩺 今天也要记得照顾好自己呀。',
    '🍵 想安安静静地陪着你。',
    '🌿 慢慢来，今天也一起加油。',
  ],
} as const;

function dayHash(dayKey: string): number {
  let hash = 0;
  // `Math.imul` keeps the product to 32 bits and `>>> 0` makes the sum unsigned, so the remainder
  // taken from it is never a negative index. For 'ab' it gives 31 * 97 + 98 = 3105, which picks
  // index 1 of four lines.
  for (let index = 0; index < dayKey.length; index++) hash = (Math.imul(31, hash) + dayKey.charCodeAt(index)) >>> 0;
  return hash;
}

/** The greeting of a day: the same all day for the same mood. */
export function pickDailyMoodLine(pet: PetProfile, dayKey: string): string {
  const lines = busyLines(pet) ?? DAILY_LINES[needOf(pet) ?? (isCheerful(pet) ? 'good' : 'calm')];
  return lines[dayHash(dayKey) % lines.length];
}

/**
 * The keys must equal the care's title exactly. Only own keys count, so a title like 'constructor'
 * finds nothing.
 */
const THANKS: Readonly<Record<string, readonly string[]>> = {
  摸头: ['嘿嘿，摸头的感觉真好～', '谢谢你摸摸我，好幸福！', '被摸头之后感觉信心满满！', '喜欢被这样摸头，谢谢你～'],
  休息: ['躺一会儿真舒服，谢谢你让我休息。', '闭上眼睛缓一缓，很快就恢复精神啦。', '休息真好，谢谢你的照顾～'],
  打工: ['谢谢你安排的这份工作。'],
};

/** What the pet says when some kinds of care begin; null with the others. */
export const pickActionLine = (title: string): string | null =>
  Object.hasOwn(THANKS, title) ? pick(THANKS[title]) : null;

/** An exam that is over is no news for long. */
const EXAM_NEWS_DAYS = 3;

/** The pet itself has the word where there is no news, or none but what it said last. */
export function pickIdleMessage(pet: PetProfile, about: IdleContext, last = ''): HomeBubble {
  // News that repeats the last text is not drawn again; a line about the pet takes its place.
  const news = pickNews(about);
  return news && news.text !== last ? news : { text: pickStateIdleLine(pet, last), kind: 'companion' };
}

/** Draws once: the earlier a subject stands, the smaller its share. */
function pickNews(about: IdleContext): HomeBubble | null {
  // The limits below are cumulative and share this draw, so a missing subject leaves its share to
  // the next one present. A draw of 0.2 passes coach and exam and takes the review; with nothing
  // due it goes to the wrong question. From 0.84 up there is no news.
  const drawn = Math.random();
  const { learningCoach, memoryReview, wrongQuestion, upcomingTask } = about;
  // An exam three days past still counts; at -4 this becomes false and the subject is skipped.
  const examCountdown = about.examCountdown && about.examCountdown.daysLeft >= -EXAM_NEWS_DAYS && about.examCountdown;
  // Trimming turns a comment of mere spaces into an empty string, which fails the test below.
  const comment = about.recentBookkeeping?.comment.trim();
  const memory = about.personalMemory?.content.trim();
  if (learningCoach && drawn < 0.12) return { text: pickLearningCoachLine(learningCoach), kind: 'coach' };
  if (examCountdown && drawn < 0.15) return { text: countdownLine(examCountdown), kind: 'plan' };
  if (memoryReview && memoryReview.todayDue > 0 && drawn < 0.3) {
    return { text: reviewLine(memoryReview.todayDue), kind: 'memory' };
  }
  if (wrongQuestion && drawn < 0.45) return { text: pickWrongQuestionLine(wrongQuestion), kind: 'wrong' };
  if (upcomingTask && drawn < 0.6) return { text: taskLine(upcomingTask.description), kind: 'plan' };
  if (comment && drawn < 0.72) return { text: comment, kind: 'bookkeeping' };
  if (memory && drawn < 0.84) return { text: pickMemoryLine(memory), kind: 'memory' };
  return null;
}

/** The least time on screen; a long text gets more. */
export const BUBBLE_DISPLAY_MS = 14_000;
/**
 * A floor replaces the general minimum and is not added to it. 'companion' has none and gets 14
 * seconds.
 */
const FLOORS: Partial<Record<HomeBubbleKind, number>> = {
  wrong: 24_000,
  coach: 26_000,
  memory: 20_000,
  plan: 17_000,
  bookkeeping: 18_000,
  status: 16_000,
};
const LONGEST_DISPLAY_MS = 180_000;

/**
 * At scale 1, 100 characters and 2 breaks take 6,000 + 18,000 + 2,400 = 26,400 ms; at scale 2 only
 * the part for the text doubles, giving 46,800.
 */
export function bubbleDisplayMs({ text, kind = 'companion' }: HomeBubble, scale = 1): number {
  const larger = Number.isFinite(scale) ? Math.min(2, Math.max(1, scale)) : 1;
  // Spreading counts code points, so an emoji stored as a surrogate pair counts once, not twice.
  const characters = [...text.replace(/\s/gu, '')].length;
  // Several line breaks in a row count as one, and those at either end not at all.
  const breaks = text.trim().split(/\n+/u).length - 1;
  const reading = Math.ceil(6_000 + (180 * characters + 1_200 * breaks) * larger);
  // The cap is applied last and so holds against both the floor and the reading time.
  return Math.min(LONGEST_DISPLAY_MS, Math.max(FLOORS[kind] ?? BUBBLE_DISPLAY_MS, reading));
}
