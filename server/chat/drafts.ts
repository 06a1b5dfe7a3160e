/*
 * Turns a sentence into a draft of a reminder, plan, schedule entry or memory, using patterns and
 * no model. `draftFrom` finds the request and the time, `titleIn` keeps what is left as the title,
 * and one builder for each kind passes its wording to `offer`. Nothing is stored here: the draft
 * leaves with a token, and the card's buttons carry the same token.
 */
import type { ChatSkillAction, ChatSkillItem } from '@/contracts/skillEnvelope';
import { oneLine } from '@/core/text';
import { isSecret } from '../memory/notice';
import { type Draft, newToken } from './actions';
import { type Said, skill, words } from './said';
import { clockText, saidMoment, saidRepeat } from './saidTimes';
import { readTime, type SaidTime } from './times';

const HOUR = 60 * 60_000;
const LONGEST_TITLE = 100;

// ── What is asked for ────────────────────────────────────────────────────────────────────────────────────────────────

const REMEMBER = /^(?:珀珀|请|麻烦|帮我|你|一定|要|[,，\s])*(?:记住|记着)[:：,，\s]*(?<fact>.{4,})$/s;
/**
 * 叫我 counts only before 起, 去, 吃 or 喝, before punctuation or at the end, because the words are also
 * common in plain telling.
 */
const REMIND = /提醒(?:一下|下)?我?(?:一下|下)?|叫(?:一下)?我(?=起|去|吃|喝|[,，。]|$)|叫醒我|[设定订]?一?个?的?闹钟/;
const PLAN =
  /(?:[加添放写记列]+(?:到|进|入|个|一个|一条|条)*|新建|新增|创建)(?:我的)?(?:计划|待办|清单)(?:里|中|列表)?|(?:计划|待办)[:：]|^(?:珀珀|请|帮我|[,，\s])*记一下|[,，]\s*(?:帮我)?记一下[。.！!]*$/;
const SCHEDULE = /[加添放写排记]+(?:到|进|入|个|一个)*(?:我的|珀珀)?(?:日程|课表|排班)(?:表|本)?(?:里|中)?/;
/** Asks for a reminder only when it names a time. */
const MIND = /^(?:珀珀|[,，\s])*(?:记得|(?:别|不要)忘[了记]?|帮我安排|安排)(?!我)/;

/** Questions about reminders, things that are not to be done, and what somebody else has said. */
const NOT_ASKED = new RegExp(
  [
    '怎么|如何|怎样|为什么|谢谢.{0,4}提醒',
    '(?:别|不要|不用|不必|取消|关掉)(?!忘).{0,3}(?:提醒|叫我|闹钟)',
    '(?:老师|医生|护士|主任|爸|妈|同学|室友|朋友|师兄|师姐|学长|学姐|领导|组长|班长|他|她|们|谁)(?:刚|又|今天|总|老|一直)?(?:提醒|叫)了?我',
  ].join('|'),
);
/**
 * Needs an ending 吗 or question mark. It is asked only when no time was found, so "可以今晚提醒我背单词吗"
 * still becomes a reminder.
 */
const IS_QUESTION = /(?:会|能|可以|有没有|是不是).{0,12}[吗?？]+$/;

/**
 * 在 is dropped only before a space, such as the one `titleIn` leaves where the request stood;
 * otherwise it may belong to the title.
 */
const BEFORE =
  /^(?:珀珀|请|麻烦|我(?:需要|想|希望)|你|帮我|给我|替我|让|记得|(?:别|不要)忘[了记]?|能不能|可不可以|可以|能|把|在(?=\s)|[,，。、：:“”"\s])+/;
const AFTER = /(?:[,，]\s*(?:帮我|给我|请|好吗|可以吗|谢谢)|吗|[，,。.!！?？~～、“”"\s])+$/;

/** What is left of the sentence when the request and its time are taken out. */
function titleIn(sentence: string, request: RegExp): string {
  // The request goes first, so that filler words next to it come to the ends, where the later
  // patterns can reach them. The last step turns "有个讲座" into "讲座", and its lookahead keeps at
  // least two characters.
  const left = sentence
    .replace(request, ' ')
    .replace(BEFORE, '')
    .replace(AFTER, '')
    .replace(/^(?:我?[要有得])?[个场节次]?(?=.{2})/, '');
  return oneLine(left, LONGEST_TITLE);
}

// ── How it is shown ──────────────────────────────────────────────────────────────────────────────────────────────────

/** The time as the reply says it. */
const when = ({ at, repeat }: SaidTime, now: number) =>
  repeat === 'none' ? saidMoment(at, now) : saidRepeat(at, repeat);

function timeItems(time: SaidTime, now: number): ChatSkillItem[] {
  const { at, endAt, exact, repeat } = time;
  const until = endAt ? ` 到 ${clockText(endAt)}` : '';
  // Tells the user on the card that the hour was assumed, before they confirm it.
  const guessed = exact ? undefined : '没说几点，先按这个时间';
  if (repeat === 'none') return [{ label: '时间', value: saidMoment(at, now) + until, detail: guessed }];
  return [
    { label: '时间', value: when(time, now) + until, detail: guessed },
    { label: '第一次', value: saidMoment(at, now) },
  ];
}

/**
 * What differs between the kinds of draft. `open` becomes the third button, after confirm and
 * cancel.
 */
type Shown = {
  id: string;
  label: string;
  title: string;
  confirm: string;
  items?: ChatSkillItem[];
  open: ChatSkillAction;
};

/** Shows a draft on a card, to be confirmed or cancelled there. */
export function offer(draft: Draft, text: string, { id, label, title, confirm, items, open }: Shown): Said {
  // One token goes into the draft and both buttons; with different ones a button could not be
  // matched to its draft.
  const token = newToken();
  return {
    reply: text,
    mood: 'happy',
    draft: { token, draft },
    skill: skill({
      id,
      label,
      risk: 'draft_write',
      rule: draft.type,
      cards: [{ id: `draft-${draft.type}`, type: 'confirmation', title, items }],
      actions: [
        { id: 'confirm', label: confirm, kind: 'confirm', confirmationToken: token, style: 'primary' },
        { id: 'cancel', label: '取消', kind: 'cancel', confirmationToken: token },
        open,
      ],
      source: { label: '你刚才说的话', provenance: 'account_data' },
    }),
  };
}

const goTo = (label: string, route: '任务' | '珀珀日程' | '记忆'): ChatSkillAction => ({
  id: 'open',
  label,
  kind: 'navigate',
  route,
});

export const openSchedule = goTo('打开日程', '珀珀日程');

// ── From the sentence to the draft ───────────────────────────────────────────────────────────────────────────────────

function remember(fact: string): Said {
  const content = oneLine(fact).replace(/[。.!！]+$/, '');
  return offer({ type: 'save_memory', content }, words('memory', { title: oneLine(content, 60) }), {
    id: 'memory_draft',
    label: '长期记忆',
    title: content,
    confirm: '记住它',
    open: goTo('看看记忆', '记忆'),
  });
}

function planned(title: string): Said {
  return offer({ type: 'create_plan', title }, words('plan', { title }), {
    id: 'reminder_draft',
    label: '计划草稿',
    title,
    confirm: '加入计划',
    items: [{ label: '计划', value: '还没有时间', detail: '之后可以在计划页补上' }],
    open: goTo('打开计划', '任务'),
  });
}

function scheduled(title: string, time: SaidTime, now: number): Said {
  // Without a stated end the entry lasts an hour: a start at 14:00 gives an end at 15:00. The
  // default can use `startAt` because it is bound earlier in the same pattern.
  const { at: startAt, endAt = startAt + HOUR, repeat } = time;
  const draft = {
    type: 'create_schedule_event',
    title,
    startAt,
    endAt,
    repeat: repeat === 'weekly' ? repeat : 'none',
  } as const;
  // The card gets the filled-in end, so the user sees the assumed hour too.
  return offer(draft, words('schedule', { title, time: when(time, now) }), {
    id: 'schedule_draft',
    label: '日程草稿',
    title,
    confirm: '加入日程',
    items: timeItems({ ...time, endAt }, now),
    open: openSchedule,
  });
}

function reminded(title: string, time: SaidTime, now: number): Said {
  const draft = { type: 'create_reminder', title, dueAt: time.at, repeat: time.repeat } as const;
  return offer(draft, words('reminder', { title, time: when(time, now) }), {
    id: 'reminder_draft',
    label: '提醒草稿',
    title,
    confirm: '确认提醒',
    items: timeItems(time, now),
    open: goTo('去看看', '任务'),
  });
}

/** "明天六点叫我" says enough. */
const nameless = (sentence: string) => (/闹钟/.test(sentence) ? '闹钟' : /叫醒?我/.test(sentence) ? '起床' : '');

/** Null when the sentence asks for nothing that can be written down. */
export function draftFrom(sentence: string, now: number): Said | null {
  // Comes before every other pattern, since "怎么记住脑神经" or "别提醒我了" contain the words of a real
  // request.
  if (sentence.length > 300 || NOT_ASKED.test(sentence)) return null;
  const fact = REMEMBER.exec(sentence)?.groups?.fact;
  // A question or a secret is not offered as a memory, but the sentence goes on and may still
  // match a request below.
  if (fact && !/[?？吗]$/.test(fact) && !isSecret(fact)) return remember(fact);

  const time = readTime(sentence, now);
  // The first match wins, so a sentence that names the schedule is never taken for a mere plan.
  // `MIND` joins in only with a time: "记得后天带准考证" is a reminder, while 记得 alone asks for nothing.
  const request = [SCHEDULE, REMIND, PLAN, ...(time ? [MIND] : [])].find((asked) => asked.test(sentence));
  if (!request) return null;
  // A time carries a single repeat, so "每周一三五" gets a question back instead of a draft for one of
  // its days.
  if (/每(?:周|星期)[一二三四五六日天、和]{2,}|工作日/.test(sentence))
    return { reply: words('manyDays'), mood: 'curious' };
  // "明天六点半叫醒我" leaves no title of its own and falls back to 起床.
  const title = titleIn(time?.rest ?? sentence, request) || nameless(sentence);
  if (!title || (!time && IS_QUESTION.test(sentence))) return { reply: words('withoutTitle'), mood: 'curious' };
  if (!time) return planned(title);
  // At 10:30 a reminder for nine today is over and gets a reply that says so. Repeating times are
  // let through.
  if (time.at <= now && time.repeat === 'none') {
    return { reply: words('over', { time: saidMoment(time.at, now) }), mood: 'curious' };
  }
  // The schedule knows single days and weeks; whatever comes back otherwise is a plan.
  const fits = time.repeat === 'none' || time.repeat === 'weekly';
  // Compares the pattern object itself, so `request` must remain one of the shared constants. A
  // daily entry for the schedule ends up as a daily reminder.
  return request === SCHEDULE && fits ? scheduled(title, time, now) : reminded(title, time, now);
}
