import type { CareerProfile, CareerRank } from '@/contracts/career';

const TOP_LEVEL = 100;
/** What the first right answer to a question earns. */
const EXP_FOR_AN_ANSWER = 5;

export type CareerLevelCardData = {
  career: CareerProfile;
  /** The ladder of the career's role: undefined while it is on its way, null when it did not come. */
  ranks?: readonly CareerRank[] | null;
};

export type CareerRankRow = {
  title: string;
  levelLabel: string;
  status: '当前职称' | '下一目标' | '已达到' | '待达到';
  ink: string;
  background: string;
};

/** From the bottom of a ladder to its top. They stand on their own ground, so no skin changes them. */
export const CAREER_RANK_COLORS: readonly { ink: string; background: string }[] = [
  { ink: '#53665d', background: '#eef2ef' },
  { ink: '#306c50', background: '#eaf5ee' },
  { ink: '#27717a', background: '#e9f5f5' },
  { ink: '#286789', background: '#eaf3f9' },
  { ink: '#465a96', background: '#eef0fa' },
  { ink: '#75519b', background: '#f3edf9' },
  { ink: '#8b5928', background: '#fbf0e5' },
  { ink: '#a13f56', background: '#fbeef1' },
  { ink: '#806018', background: '#fff6d9' },
];

export const careerQuestionsToNext = (missingExp: number) =>
  Math.max(1, Math.ceil(Math.max(0, missingExp) / EXP_FOR_AN_ANSWER));

function wayUp({ level, title, nextTitle, levelProgress }: CareerProfile): string {
  if (level >= TOP_LEVEL) return `已是满级 LV${TOP_LEVEL}。`;
  const missing = Math.max(1, levelProgress.nextLevelExp) - Math.max(0, levelProgress.currentExp);
  const way = `再答对约 ${careerQuestionsToNext(missing)} 题就到 LV${level + 1}`;
  if (!nextTitle) return `${way}；「${title.title}」已是最高职称。`;
  return nextTitle.levelRequired <= level + 1
    ? `${way}，同时升为「${nextTitle.title}」。`
    : `${way}；到 LV${nextTitle.levelRequired} 升为「${nextTitle.title}」。`;
}

export function buildCareerLevelCard({ career }: CareerLevelCardData) {
  const rules = [
    '怎么攒经验',
    '· 每道题第一次作答才算：答对 +5，答错 +1',
    '· 难题加倍，简单题减半',
    '· 背诵、重做错题不算',
  ];
  return {
    title: `LV${career.level} · ${career.title.title}`,
    summary: [wayUp(career), '', ...rules].join('\n'),
  };
}

/** Sorts behind every level. */
const NO_LEVEL = Number.POSITIVE_INFINITY;

function levelLabel(at: number): string {
  if (at === 0) return '起始职称';
  return at > 0 && Number.isFinite(at) ? `LV${at}` : '等级待同步';
}

/** The ladder of the career's role, from the first title to the last. */
export function careerRankRows(career: CareerProfile, ranks: readonly CareerRank[]): CareerRankRow[] {
  const ladder = ranks
    .filter(({ title }) => title.trim())
    .map(({ title, levelRequired, expRequired }) => ({ title, at: levelRequired ?? expRequired ?? NO_LEVEL }))
    .sort((a, b) => a.at - b.at || 0);
  const here = ladder.findIndex(({ title }) => title === career.title.title);
  function statusAt(place: number): CareerRankRow['status'] {
    if (place === here) return '当前职称';
    if (ladder[place].title === career.nextTitle?.title) return '下一目标';
    return place < here ? '已达到' : '待达到';
  }
  const steps = Math.max(1, ladder.length - 1);
  return ladder.map(({ title, at }, place) => ({
    title,
    levelLabel: levelLabel(at),
    status: statusAt(place),
    ...CAREER_RANK_COLORS[Math.round((place * (CAREER_RANK_COLORS.length - 1)) / steps)],
  }));
}
