/**
 * Lists the three ways of practising together with the texts shown for each. `as const` keeps the
 * ids literal, so a lookup in MODES yields a PracticeMode, and `satisfies` rejects an entry whose
 * id is outside the union.
 */
export type PracticeMode = 'daily' | 'memorize' | 'exam';

/** In the order in which they are offered. */
export const MODES = [
  {
    id: 'daily',
    label: '日常刷题',
    icon: 'refresh-circle',
    hint: '每题即时批改',
    sub: '适合每天练习',
    time: '不限时间',
    startVerb: '开始刷题',
    help: '每题作答后立即批改、看解析，适合日常积累和查漏补缺。',
  },
  {
    id: 'memorize',
    label: '考点背诵',
    icon: 'book',
    hint: '先看答案再自测',
    sub: '强化记忆',
    time: '约15分钟',
    startVerb: '开始背诵',
    help: '直接展示答案和考点，自评「记住了/没记住」，适合快速强化记忆，不计入正式正确率。',
  },
  {
    id: 'exam',
    label: '模拟考场',
    icon: 'timer',
    hint: '计时交卷评分',
    sub: '正式测评',
    time: '按考试规则计时',
    startVerb: '开始考试',
    help: '开考前先组好整卷、全程计时，考试中不显示答案，交卷后统一评分，模拟真实考试。',
  },
] as const satisfies readonly ({ id: PracticeMode } & Record<string, string>)[];
