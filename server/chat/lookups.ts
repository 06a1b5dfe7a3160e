/*
 * Answers a short sentence by fixed patterns, from the user's own records, the question bank or a
 * list of pages. createLookups binds the stores once and returns lookUp, which tries the patterns
 * in a set order and hands the sentence to the first that fits; null means that nothing here
 * applies. Replies share the shape Said: a text, a mood and mostly a skill with cards and actions.
 * knowledge is exported by itself, since it reads only the written cards and needs neither user
 * nor database.
 */
import type { ChatSkillNavigateRoute } from '@/contracts/skillEnvelope';
import { oneLine } from '@/core/text';
import type { Db } from '../database';
import { knowledgeCards, type WrittenCard } from '../learning/knowledgeCards';
import { DAY, dayOf, weekdayOf, ZONE } from '../schedule/occurrences';
import { createSchedule } from '../schedule/store';
import { createTasks } from '../tasks';
import { createFacts, openPlans } from './facts';
import { cardQuestion, createPractice, topicOf } from './practice';
import { todayLine } from './quickReplies';
import { type Said, skill, words } from './said';
import { clockText, longDate, saidDay, saidMoment } from './saidTimes';
import { createSearch } from './search';
import { readTime } from './times';

/**
 * Limits the rows of a card only. The count in the reply is taken from the full list, so it may
 * say 12 above a card of 8.
 */
const MOST_ITEMS = 8;
const LONGEST_CARD_TITLE = 160;
const OWN_RECORDS = { label: '你的记录', provenance: 'account_data' } as const;

/**
 * The words after 日程, 课表 and 排班 are optional, so 日程 alone already asks for the agenda and does not
 * get as far as the page names.
 */
const AGENDA =
  /(有|上|排了?)(什么|哪些|几节|几个|啥)(课|安排|日程|班)|(日程|课表|排班)(是什么|有哪些|有什么|怎么样)?[?？]?$|(我的|[今明后]天|周.|周末)的?安排[?？]?$|有(没有)?(课|安排|班)[吗?？]/;
const PLANS =
  /(计划|待办|清单)(还)?(有哪些|有什么|剩|列表)|(有|还有|剩)(什么|哪些|几个)(计划|待办)|看看(我的)?(计划|待办)|(还有什么|哪些)没做完/;
const PROGRESS = /今天[^。]{0,4}(学|做|答|背)了(多少|什么|几)|(学习|今天的?)(进度|情况|记录|数据)|正确率(是|有)?多少/;
/**
 * Anchored at the start, so a sentence that merely mentions a 题 further on does not draw a
 * question.
 */
const QUESTION = /^(?:珀珀|请|帮我|给我|再|继续|[,，\s])*(?:考考?我|(?:出|来|抽|生成)[^。]{0,20}题)/;

const HELP =
  /你(能|会|可以)(做|干|帮我)?(什么|啥|嘛|哪些|干嘛)|^(珀珀|你)?怎么用[?？]?$|(有什么|哪些)功能|使用(说明|方法)/;
/** One of each kind, to be tapped. */
const EXAMPLES = ['明天下午三点提醒我交作业', '今天有什么安排', '考考我肺结核', '给我讲讲心衰', '今天学了多少'];

/** Pages by what people call them. The narrow names stand first. */
const PAGES: [RegExp, ChatSkillNavigateRoute][] = [
  [/错题/, '错题记忆复习'],
  [/记忆卡/, '记忆卡'],
  [/知识树/, '知识树'],
  [/思维导图|疾病导图/, '疾病思维导图'],
  [/流程图|图示/, '图示工坊'],
  [/记账|账本/, '记账'],
  [/收藏/, '收藏夹'],
  [/笔记/, '笔记'],
  [/日程|课表|排班/, '珀珀日程'],
  [/提醒设置/, '提醒设置'],
  [/计划|待办/, '任务'],
  [/足迹|日记/, '足迹'],
  [/专注|番茄钟/, '专注陪学'],
  [/成就/, '成就墙'],
  [/小屋|衣柜/, '珀珀小屋'],
  [/游戏/, '小游戏中心'],
  [/用药(学习)?卡|药物卡/, '用药学习卡'],
  [/计算器|临床工具|评分/, '临床工具'],
  [/病历模拟/, '病历模拟'],
  [/文档/, '文档工坊'],
  [/天气/, '天气关怀'],
  [/你记得我|记忆管理/, '记忆'],
  [/反馈|意见/, '反馈'],
  [/设置/, '设置'],
  [/题库|刷题|学习页/, '学习'],
];
const OPEN =
  /^(珀珀|请|帮我|[,，\s])*(打开|去|进入|跳到|我要去|我想看看?|带我去)|在哪(里|儿)?(看|找)?[?？]?$|怎么(打开|进|找|看|用|设置)/;
/** Only the page can do that. */
const CHANGE_REMINDER = /(取消|关掉|关闭|删掉|不用|不要|别再?|停止|改)(?!忘)[^，。]{0,6}(提醒|闹钟)/;
/**
 * Anchored at both ends: 现在几点了 asks for the time, while 几点上课 must not be answered with the clock.
 */
const CLOCK = /^(珀珀|[,，\s])*(现在|今天)?(是)?(几点|星期几|周几|几月几[号日]|几号|什么日子)(了|啊|呀|钟)*[?？]?$/;

/**
 * Built once when the module loads and shared by all users, as the cards do not depend on anybody.
 */
const searchCards = createSearch(knowledgeCards, ({ title, content }) => ({ head: title, text: content }));
/** What is asked about stands in the title, or nearly so. */
const IN_TITLE = 2;

/** A page that opens. */
export const pageActions = (pages: readonly { label: string; route: ChatSkillNavigateRoute }[]) =>
  pages.map(({ label, route }, index) => ({ id: `open-${index + 1}`, label, kind: 'navigate' as const, route }));

function page(sentence: string): Said | null {
  // The first pattern that fits wins, so the order of PAGES matters: a sentence with both 错题 and
  // 刷题 goes to the page for 错题.
  const found = PAGES.find(([name]) => name.test(sentence));
  // A name alone is a wish to go there, a longer sentence has to say so.
  const isName = found && sentence.replace(found[0], '').replace(/我的|[\s。，,.!！?？本页夹]/g, '') === '';
  // 错题本 passes as a name, because nothing but 本 is left once 错题 is taken out. A longer sentence
  // needs a phrase from OPEN, or it gets null.
  if (!found || !(isName || OPEN.test(sentence))) return null;
  return toPage(found[1], words('open'));
}

/**
 * Also used for changes to reminders, which is why the reply comes from the caller. The route 任务
 * is called 计划 on the button, but the action keeps the real route.
 */
function toPage(route: ChatSkillNavigateRoute, reply: string): Said {
  return {
    reply,
    mood: 'happy',
    skill: skill({
      id: 'open_page',
      label: '去看看',
      rule: `page:${route}`,
      actions: pageActions([{ label: `打开${route === '任务' ? '计划' : route}`, route }]),
      source: { label: '页面入口', provenance: 'system_help' },
    }),
  };
}

const help = (): Said => ({
  reply: words('help'),
  mood: 'happy',
  skill: skill({
    id: 'help',
    label: '可以这样跟我说',
    rule: 'help',
    actions: EXAMPLES.map((message, index) => ({
      id: `say-${index + 1}`,
      label: message,
      kind: 'send_message',
      message,
    })),
    source: { label: '珀珀会的事', provenance: 'system_help' },
  }),
});

/** What the books say, from the cards that were written for learning. */
export function knowledge(sentence: string): Said | null {
  const [best] = searchCards(topicOf(sentence));
  // A card that scores below the threshold gives null rather than a loosely related text.
  if (!best || best.score < IN_TITLE) return null;
  const { id, title, contentSections, subject, sourceLabel, contentVersion } = best.item as WrittenCard;
  // Cards without sections get an empty body, and the title still stands.
  const body = (contentSections ?? []).map(({ heading, body }) => `【${heading}】${body}`).join('\n');
  return {
    reply: `${words('knowledge', { title })}\n\n> ${words('cardNotice')}`,
    mood: 'curious',
    skill: skill({
      id: 'knowledge_card',
      label: '知识卡',
      rule: `card:${id}`,
      cards: [{ id, type: 'knowledge', title, body, badge: subject }],
      actions: [
        { id: 'practise', label: '来一道相关的题', kind: 'send_message', message: `考考我${title}` },
        ...pageActions([{ label: '去学习页', route: '学习' }]),
      ],
      source: { label: sourceLabel ?? '澄屿知识卡', provenance: 'official_static', version: contentVersion },
    }),
  };
}

/** The days that a question about the schedule means. */
function rangeIn(sentence: string, now: number): { name: string; first: number; days: number } {
  const today = dayOf(now);
  // Days are plain numbers here. With Sunday as 0, a Wednesday is 3 and (3 + 6) % 7 = 2 days after
  // Monday, and a Sunday is 6 days after it, so the week ends on Sunday.
  const monday = today - ((weekdayOf(today) + 6) % 7);
  if (/周末/.test(sentence)) {
    // Saturday is Monday plus 5, or plus 12 for the next weekend. On a Sunday the current weekend
    // starts today and has 1 day left, since the first day never lies before today; on a Wednesday
    // it has both days.
    const saturday = monday + (/下个?周末/.test(sentence) ? 12 : 5);
    return { name: '周末', first: Math.max(saturday, today), days: Math.min(2, saturday + 2 - today) };
  }
  // The lookahead leaves 下周三 alone: that is a single day, for readTime to work out below.
  const week = /(下|这|本)个?(?:周|星期)(?![一二三四五六日天])/.exec(sentence)?.[1];
  if (week === '下') return { name: '下周', first: monday + 7, days: 7 };
  // The days already gone are left out. On a Wednesday, 2 days after Monday, 5 remain, today
  // included.
  if (week) return { name: '这周', first: today, days: monday + 7 - today };
  // A sentence in which no time can be read is about today.
  const first = dayOf(readTime(sentence, now)?.at ?? now);
  return { name: saidDay(first * DAY - ZONE, now), first, days: 1 };
}

/** What the pet can look up, in the user's records and in what was written for everybody. */
export function createLookups(db: Db, now: () => number) {
  const tasks = createTasks(db, now);
  const schedule = createSchedule(db);
  const factsOf = createFacts(db, now);
  const questionsFor = createPractice(db, now);

  function agenda(userId: string, sentence: string): Said {
    const { name, first, days } = rangeIn(sentence, now());
    // ZONE is taken off to get from a day number to the moment of local midnight. The range ends
    // one millisecond before the midnight after its last day.
    const from = first * DAY - ZONE;
    const found = schedule.occurrences(userId, from, from + days * DAY - 1);
    // Over several days a label has to name the day as well; within one day the start and end
    // times are enough.
    const items = found.slice(0, MOST_ITEMS).map(({ title, startAt, endAt, location }) => ({
      label: days > 1 ? saidMoment(startAt, now()) : `${clockText(startAt)}–${clockText(endAt)}`,
      value: title,
      detail: location || undefined,
    }));
    return {
      reply: words(found.length > 0 ? 'agenda' : 'agendaEmpty', { day: name, count: found.length }),
      mood: 'calm',
      skill: skill({
        id: 'schedule_agenda',
        label: '日程',
        rule: 'agenda',
        cards: items.length > 0 ? [{ id: 'agenda', type: 'list', title: `${name}的安排`, items }] : [],
        actions: pageActions([{ label: '打开日程', route: '珀珀日程' }]),
        source: OWN_RECORDS,
      }),
    };
  }

  function clock(): Said {
    const [date, time] = [longDate(now()), clockText(now())];
    return { reply: words('clock', { date, time }), mood: 'calm' };
  }

  function plans(userId: string): Said {
    const open = openPlans(tasks.list(userId));
    // openPlans has already put the next plan first, so the cut drops the latest ones and those
    // without a time.
    const items = open.slice(0, MOST_ITEMS).map(({ description, dueAt }) => ({
      label: oneLine(description, 60),
      value: dueAt ? saidMoment(dueAt, now()) : '还没有时间',
    }));
    return {
      reply: words(open.length > 0 ? 'plans' : 'plansEmpty', { count: open.length }),
      mood: 'calm',
      skill: skill({
        id: 'open_plans',
        label: '计划',
        rule: 'plans',
        cards: items.length > 0 ? [{ id: 'plans', type: 'list', title: '还没做完的计划', items }] : [],
        actions: pageActions([{ label: '打开计划', route: '任务' }]),
        source: OWN_RECORDS,
      }),
    };
  }

  function progress(userId: string): Said {
    const facts = factsOf(userId);
    const today = todayLine(facts);
    // The facts hold null for zero, so each value is filled up again. Accuracy depends on answers:
    // 3 answers, all wrong, show 0%, while no answers show a dash.
    const metrics = [
      { label: '答题', value: `${facts.answers ?? 0} 道` },
      { label: '正确率', value: facts.answers ? `${facts.accuracy ?? 0}%` : '—' },
      { label: '专注', value: `${facts.focusMinutes ?? 0} 分钟` },
      { label: '完成计划', value: `${facts.plansDone ?? 0} 项` },
    ];
    // Without a line for today the reply changes and the card goes with it, so no table of zeros
    // appears.
    return {
      reply: today ? words('progress', { today }) : words('progressEmpty'),
      mood: 'happy',
      skill: skill({
        id: 'today_progress',
        label: '今天的学习',
        rule: 'progress',
        cards: today ? [{ id: 'today', type: 'metrics', title: '到现在为止', metrics }] : [],
        actions: pageActions([{ label: '去学习页', route: '学习' }]),
        source: OWN_RECORDS,
      }),
    };
  }

  function practice(userId: string, sentence: string): Said {
    // The sentence is passed as a conversation of one message, so earlier messages have no say in
    // the topic.
    const { questions, request } = questionsFor(userId, [{ role: 'user', content: sentence }], 1);
    const [question] = questions;
    // A question of 160 characters still fits in the title; one of 161 moves to the body and a
    // fixed title takes its place.
    const isLong = question && question.question.length > LONGEST_CARD_TITLE;
    return {
      reply: question ? words('question', { subject: question.subject ?? '医学' }) : words('questionMissing'),
      mood: 'curious',
      skill: skill({
        // The app has a model write a question when this brings none.
        id: 'existing_question_preview',
        label: '题库抽题',
        rule: `question:${request.topic ?? 'any'}`,
        cards: question && [
          {
            id: `question-${question.sourceQuestionId}`,
            type: 'summary',
            title: isLong ? '读完病例再作答' : question.question,
            body: isLong ? question.question : undefined,
            badge: question.subject,
            practiceQuestion: cardQuestion(question),
          },
        ],
        source: { label: question?.sourceLabel ?? '澄屿题库', provenance: 'question_bank' },
      }),
    };
  }

  return function lookUp(userId: string, sentence: string): Said | null {
    // Longer texts are left alone, as a long message may contain any of these phrases by chance.
    if (sentence.length > 100) return null;
    if (HELP.test(sentence)) return help();
    if (CLOCK.test(sentence)) return clock();
    // Nothing is cancelled here: the reply only leads to the plans. 别忘了提醒我 does not count as a
    // cancellation, because the pattern refuses 忘 right after 别.
    if (CHANGE_REMINDER.test(sentence)) return toPage('任务', words('changeReminder'));
    if (QUESTION.test(sentence)) return practice(userId, sentence);
    if (PROGRESS.test(sentence)) return progress(userId);
    if (PLANS.test(sentence)) return plans(userId);
    if (AGENDA.test(sentence)) return agenda(userId, sentence);
    // Pages come last, as their names also occur in questions about records: 看看我的计划 has to list
    // the plans, not open a page.
    return page(sentence);
  };
}
