/*
 * Pins down the texts of the home page: number changes and news from two records of the pet, what
 * it says by itself, how long a bubble stays, and which plan is talked about. Most cases start
 * from one middling pet and override just the fields that matter. Where the wording hangs on
 * chance, Math.random is held at a fixed draw.
 */
import { afterEach, describe, expect, it, test, vi } from 'vitest';
import type { PetCatalog, PetProfile } from '@/contracts/pet';
import type { Task } from '@/contracts/task';
import { bubbleDisplayMs, pickDailyMoodLine, pickIdleMessage, pickWrongQuestionLine } from './chatter';
import { completionOf, statChanges } from './petChanges';
import { selectUpcomingPlan } from './upcomingPlan';

// Takes the spies off Math.random again, so a fixed draw can't leak into the next test.
afterEach(() => vi.restoreAllMocks());

/**
 * The blank name is on purpose: petNameOf trims it to nothing and falls back to 珀珀, the name in
 * the expected news.
 */
const pet = (changes: Partial<PetProfile> = {}) =>
  ({
    petName: ' ',
    satiety: 50,
    spirit: 50,
    stamina: 50,
    affection: 10,
    coins: 20,
    education: 'kindergarten',
    studyProgress: 1,
    ...changes,
  }) as PetProfile;
const catalog = { studyByEducation: {} } as PetCatalog;

describe('what changed about the pet', () => {
  // At most three numbers are told, in the order of STATS, so the coins of the second row (-15)
  // fall away. In the third, a gain of 0.4 rounds to 0 and leaves its place to the coins. Ended
  // work gives no numbers, as completionOf has the words for it.
  it.each([
    ['a meal', {}, { spirit: 53, satiety: 70, stamina: 60 }, '+3 心情  +20 饱腹  +10 精力'],
    ['a fourth number', {}, { spirit: 53, satiety: 70, stamina: 60, coins: 5 }, '+3 心情  +20 饱腹  +10 精力'],
    ['less than one', {}, { spirit: 50.4, coins: 15 }, '-5 金币'],
    ['work that ended', { isWorking: true }, { coins: 32 }, ''],
  ])('tells %s over its head', (_, before, after, told) => {
    expect(statChanges(pet(before), pet(after))).toBe(told);
  });

  // In the graduation row both branches run: the school news replaces the text about work, but the
  // +12 that was already pushed stays among the floats. A nap that ends is no completion, so it
  // brings neither text nor float.
  it.each([
    [
      'paid work',
      { isWorking: true },
      { coins: 32, affection: 11 },
      '珀珀带着小金币袋回来啦！+12 金币 · 默契度 +1',
      ['+12 金币'],
    ],
    ['work without pay', { isWorking: true }, {}, '珀珀打工回来啦，辛苦啦～', []],
    ['a lesson', { isStudying: true }, { studyProgress: 2 }, '自习完成，进度 +1 学时～', ['+1 学时']],
    [
      'a graduation that comes with pay',
      { isWorking: true },
      { coins: 32, education: 'preschool' as const },
      '🎓 恭喜毕业！珀珀升入了 学前班～',
      ['+12 金币'],
    ],
    ['a nap', { isResting: true }, { stamina: 90 }, null, []],
  ])('has news of %s', (_, before, after, text, floats) => {
    expect(completionOf(pet(before), pet(after), catalog)).toEqual({ text, floats });
  });
});

describe('what the pet says', () => {
  it('greets the same all day, by how it feels', () => {
    expect(pickDailyMoodLine(pet(), '2026-01-01')).toBe('🍵 想安安静静地陪着你。');
    // Hunger goes before fondness: a satiety of 22 decides the line although affection is at 90.
    expect(pickDailyMoodLine(pet({ satiety: 22, affection: 90 }), '2026-01-01')).toBe('🍰 今天好像有点想吃零食～');
  });

  it('gives each subject its share, and skips what it has nothing about', () => {
    const coach = { goalTitle: '', activityType: '', masteryStatus: 'stable', masteryScore: 80, evidenceCount: 3 };
    const all = {
      learningCoach: { ...coach, nodeName: '心电图' },
      examCountdown: { label: '期末', daysLeft: 3 },
      recentBookkeeping: { comment: '  ' },
    };
    const kindAt = (drawn: number, about = all) => {
      // Each call of Math.random within one pick gets this same number, not just the first.
      vi.spyOn(Math, 'random').mockReturnValue(drawn);
      return pickIdleMessage(pet(), about).kind;
    };
    // 0.11 and 0.13 lie on either side of the border between coach and plan, 0.13 and 0.16 on
    // either side of the next one. The blank bookkeeping comment takes no share.
    expect([0.11, 0.13, 0.16, 0.7].map((drawn) => kindAt(drawn))).toEqual(['coach', 'plan', 'companion', 'companion']);
  });

  it('says nothing that its own state, the calendar or its last words belie', () => {
    // With the draw held at 0, the answers below differ by what is passed in and not by chance.
    vi.spyOn(Math, 'random').mockReturnValue(0);
    const said = (state: Partial<PetProfile>, about = {}, last?: string) => pickIdleMessage(pet(state), about, last);
    expect(said({ isResting: true, affection: 90, spirit: 90 }).text).toBe('让我再躺一小会儿……');
    expect(said({ affection: 90 }).text).toBe('我在这里，安安静静地陪着你。');
    // An exam may still be mentioned three days after it; the next line shows that the fourth day
    // is too late.
    expect(said({}, { examCountdown: { label: '期末', daysLeft: -3 } }).kind).toBe('plan');
    expect(said({}, { examCountdown: { label: '期末', daysLeft: -4 } }).kind).toBe('companion');
    const about = { personalMemory: { content: '我怕黑' } };
    const first = said({}, about);
    expect(first.text).toBe('我还记得，你说过：“我怕黑”');
    // The memory is still there, but it was the last thing said, so the pet turns to something
    // else.
    const second = said({}, about, first.text);
    expect(second.kind).toBe('companion');
    expect(said({}, {}, second.text).text).not.toBe(second.text);
  });

  it('shows a wrong question with what is known of its answer', () => {
    const asked = { subject: '内科', question: '首选？', answer: '青霉素', knowledgePoint: '肺炎' };
    // One line for the question, and one each for the answer and the knowledge point when they are
    // known.
    expect(pickWrongQuestionLine(asked).split('\n')).toHaveLength(3);
    expect(pickWrongQuestionLine({ ...asked, answer: '', knowledgePoint: '' }).split('\n')).toHaveLength(1);
  });

  // The second text is 72 characters long, line breaks included. At a scale of 1.5 it gets 28,500
  // ms and not 36,000, so the scale does not multiply the whole time.
  it.each([
    ['companion', '字'.repeat(20), 1, 14_000],
    ['wrong', `${'字'.repeat(68)}\n字\n字`, 1, 24_000],
    ['wrong', `${'字'.repeat(68)}\n字\n字`, 1.5, 28_500],
    ['companion', '字'.repeat(1_000), 3, 180_000],
  ] as const)('leaves a %s message long enough to read', (kind, text, scale, ms) => {
    expect(bubbleDisplayMs({ kind, text }, scale)).toBe(ms);
  });
});

test('the plan that is due first is the one to talk about, unless it is no plan of the user', () => {
  const task = (id: string, changes: Partial<Task>) => ({ id, done: false, ...changes }) as Task;
  const tasks = [
    task('later', { dueAt: 9 }),
    task('overdue', { dueAt: 3, category: 'manual_task' }),
    task('same', { dueAt: 3 }),
    task('holiday', { dueAt: 1, category: 'holiday' }),
    task('link', { dueAt: 1, link: 'https://a.cn' }),
    task('done', { dueAt: 1, done: true }),
    task('some day', {}),
  ];
  // 'overdue' and 'same' are both due at 3, and the earlier in the list wins because only a
  // smaller dueAt replaces it. The three due at 1 are ruled out as holiday, link and done.
  expect(selectUpcomingPlan(tasks)?.id).toBe('overdue');
  expect(selectUpcomingPlan([])).toBeNull();
});
