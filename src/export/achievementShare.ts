/*
 * Turns what a page knows of a milestone into a card of fixed size, written as one HTML page.
 * `createAchievementShareSnapshot` first cleans and cuts the loose input and fills gaps;
 * `achievementShareHtml` then takes that snapshot, escapes its texts and puts them into the
 * template. Long texts are fitted by an estimate of their height, which sets the `--scale` that
 * the style sheet multiplies its font sizes by. Sizes in the style sheet and in the estimate
 * therefore have to change together.
 */
import { blankControls, oneLine, takeUnits } from '@/core/text';
import { brandSignatureHtml, brandSignatureStyle, type ResolvedBrandSignature } from './brandSignature';
import { EXPORT_FONTS, escapeExportHtml } from './html';
import { wornColors } from './wornColors';

/**
 * The keys are the templates that a caller may choose. `graduation` also gets a diploma line, and
 * so less height for its words.
 */
const TEMPLATES = {
  badge: { eyebrow: '学习成就', seal: '这一程有迹可循' },
  title: { eyebrow: '新称号', seal: '稳稳成长，不必着急' },
  metric: { eyebrow: '今日里程碑', seal: '一点一点，也会走得很远' },
  graduation: { eyebrow: '毕业纪念', seal: '完成不是终点，是新的开始' },
} as const;
export type AchievementShareTemplate = keyof typeof TEMPLATES;

/** What a milestone card says. Every text is clean and short enough for its place. */
export type AchievementShareSnapshot = Readonly<{
  template: AchievementShareTemplate;
  /** What is shared, such as "skin:" and the outfit's id. */
  sourceId: string;
  title: string;
  subtitle: string;
  nickname: string;
  /**
   * Milliseconds since 1970, always finite and above zero.
   */
  achievedAt: number;
  icon: string;
  /** The big number, and what it counts. */
  value: string | null;
  /**
   * Appears on the card only together with a value.
   */
  unit: string | null;
}>;

/**
 * Everything but the template may be missing or of any type, because cleaning turns it into text
 * or a time.
 */
type Loose = { [Key in Exclude<keyof AchievementShareSnapshot, 'template'>]?: unknown };

const MILESTONE = '学习里程碑';

/**
 * Control characters become blanks before the lines are joined, so a text made only of them ends
 * up empty and gets `whenEmpty`. Cutting comes last, so that the limit counts the cleaned text. A
 * 0 survives as "0", since only null and undefined are replaced.
 */
function clean(value: unknown, count: number, whenEmpty: string): string {
  return takeUnits(oneLine(blankControls(String(value ?? ''))), count) || whenEmpty;
}

/** Takes whatever a page knows of a milestone; what is missing gets a text that is always true. */
export function createAchievementShareSnapshot(
  input: { template: AchievementShareTemplate } & Loose,
): AchievementShareSnapshot {
  // Keeps "not given" as null, where the other texts get a default. A blank value becomes '',
  // which the card leaves out just like null.
  const given = (value: unknown, count: number) => (value == null ? null : clean(value, count, ''));
  // A missing time gives NaN and null gives 0; both fail the check below and become the present
  // time.
  const achievedAt = Number(input.achievedAt);
  return Object.freeze({
    template: input.template,
    sourceId: clean(input.sourceId, 80, 'milestone'),
    title: clean(input.title, 64, MILESTONE),
    subtitle: clean(input.subtitle, 120, '认真走过的每一步，都值得被记住。'),
    nickname: clean(input.nickname, 24, '澄屿同学'),
    achievedAt: Number.isFinite(achievedAt) && achievedAt > 0 ? achievedAt : Date.now(),
    icon: clean(input.icon, 12, '🌱'),
    value: given(input.value, 24),
    unit: given(input.unit, 12),
  });
}

/** A text as part of a file's name, before the renderer adds its own rules. */
export function achievementShareFileText(text: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: control characters are what is taken out
  return takeUnits(text.replace(/[\\/:*?"<>|\u0000-\u001f]/gu, '_').trim(), 56) || MILESTONE;
}

/**
 * Uses the device's time zone, so one moment can give different days on two devices. Months count
 * from 0, hence the + 1.
 */
function dayOf(time: number): string {
  const date = new Date(time);
  const two = (part: number) => String(part).padStart(2, '0');
  return `${String(date.getFullYear()).padStart(4, '0')}年${two(date.getMonth() + 1)}月${two(date.getDate())}日`;
}

/** How wide a text runs, in heights of its letters. */
const widthOf = (text: string) => [...text].reduce((sum, letter) => sum + (letter < '\u2e80' ? 0.62 : 1), 0);

/** Beside the pet, in pixels. The rule of a diploma takes its part of the height. */
const WORDS_WIDTH = 516;
/**
 * Pixels that the words may fill from the icon down to the metric.
 */
const WORDS_HEIGHT = { normal: 730, graduation: 620 };

/** How much smaller the words beside the pet are written, so that the longest too leave room for what stands below. */
function scaleOfWords({ template, title, subtitle, value, unit }: AchievementShareSnapshot): number {
  const room = template === 'graduation' ? WORDS_HEIGHT.graduation : WORDS_HEIGHT.normal;
  // Estimates the height at a scale. Smaller letters count twice: each line is lower, and fewer
  // lines may be needed.
  const height = (scale: number) => {
    const lines = (width: number) => Math.ceil((width * scale) / WORDS_WIDTH);
    // 75 is the title's 60px at line height 1.25, and 45 is the subtitle's 28px at 1.6, rounded
    // up. A change of those sizes in `style` must be made here too.
    const words = lines(widthOf(title) * 60) * 75 + lines(widthOf(subtitle) * 28) * 45;
    const metric = value ? lines(widthOf(value) * 112 + widthOf(unit ?? '') * 30) * 126 : 0;
    // The first part isn't scaled, as the icon and the margins keep their size in `style`.
    return 134 + (words + metric) * scale;
  };
  // Takes the largest scale that fits. A diploma with a title of 64 and a subtitle of 120 Chinese
  // characters and the value 100 needs about 695px at 0.7, over its 620; at 0.6 it needs about 543
  // and fits. When none fits, 0.5 is used without a check.
  return [1, 0.9, 0.8, 0.7, 0.6].find((scale) => height(scale) <= room) ?? 0.5;
}

/**
 * The words get 516px: 1080 less twice 76 of padding, 360 for the pet and 52 of gap. `WORDS_WIDTH`
 * has to follow when one of these changes. `main` hides what overflows, so words that are too tall
 * would cost the card its lower parts instead of making it longer.
 */
function style(): string {
  const { bg, ink, inkSoft, muted, white, brand, brandDark, brandTint, gold } = wornColors();
  return `
@page { size: 1080px 1350px; margin: 0; }
* { box-sizing: border-box; }
body { margin: 0; width: 1080px; height: 1350px; background: ${bg}; color: ${ink}; font-family: ${EXPORT_FONTS}; }
main { position: relative; width: 1080px; height: 1350px; padding: 84px 76px 52px; overflow: hidden; display: flex; flex-direction: column; background: linear-gradient(145deg, ${white} 0%, ${brandTint} 58%, #dcefe2 100%); }
.circle { position: absolute; border-radius: 50%; background: ${brand}; opacity: .06; }
.circle.high { width: 620px; height: 620px; top: -230px; right: -210px; }
.circle.low { width: 520px; height: 520px; bottom: -190px; left: -200px; }
.corner { position: absolute; top: 84px; right: 76px; font-size: 26px; color: ${brand}; letter-spacing: 4px; }
.eyebrow { font-size: 28px; font-weight: 700; letter-spacing: 10px; color: ${brand}; }
.hero { position: relative; display: flex; align-items: center; gap: 52px; margin-top: auto; }
.pet { flex: none; width: 360px; height: 360px; display: flex; align-items: center; justify-content: center; border-radius: 50%; border: 10px solid ${white}; background: rgba(255,255,255,.66); box-shadow: 0 18px 48px rgba(32,48,42,.1); }
.pet img { width: 330px; height: 330px; object-fit: contain; }
.words { flex: 1; min-width: 0; overflow-wrap: anywhere; }
.icon { font-size: 86px; line-height: 1.15; }
h1 { margin: 16px 0 0; font-size: calc(60px * var(--scale)); line-height: 1.25; font-weight: 900; color: ${brandDark}; }
.subtitle { margin: 18px 0 0; font-size: calc(28px * var(--scale)); line-height: 1.6; color: ${inkSoft}; }
.metric { display: flex; align-items: baseline; flex-wrap: wrap; gap: 14px; margin-top: 22px; }
.metric b { font-size: calc(112px * var(--scale)); line-height: 1; font-weight: 900; color: ${brandDark}; }
.metric span { font-size: calc(30px * var(--scale)); color: ${inkSoft}; }
.diploma { display: flex; align-items: center; gap: 28px; margin-top: 64px; font-size: 26px; letter-spacing: 6px; color: ${gold}; }
.diploma i { flex: 1; height: 2px; background: ${gold}; opacity: .6; }
.plate { position: relative; display: flex; justify-content: space-between; align-items: center; gap: 32px; margin-top: 72px; padding: 30px 38px; border-radius: 28px; background: rgba(255,255,255,.76); font-size: 30px; }
.plate b { min-width: 0; overflow-wrap: anywhere; }
.plate span { flex: none; font-size: 26px; color: ${muted}; }
.seal { position: relative; margin-top: 44px; text-align: center; font-size: 30px; letter-spacing: 4px; color: ${brand}; }
.brand { margin-top: auto; display: flex; justify-content: flex-end; }
${brandSignatureStyle()}
.brand .nv-brand-signature { border-radius: 24px; background: rgba(255,255,255,.7); }
.brand .nv-brand-signature--footer { width: auto; margin-top: 0; border-top: 0; }
.brand .nv-brand-signature__qr { width: 112px; height: 112px; }`;
}

/** The whole card, which loads nothing. It wears the colours that the app wears at this moment. */
export function achievementShareHtml({
  snapshot,
  signature,
  mascotDataUri,
}: {
  snapshot: AchievementShareSnapshot;
  signature: ResolvedBrandSignature;
  /**
   * Has to be a data: URI, because the page's content policy admits images from no other source.
   */
  mascotDataUri: string;
}): string {
  const { template, icon, title, subtitle, nickname, achievedAt, value, unit } = snapshot;
  const { eyebrow, seal } = TEMPLATES[template];
  // Snapshot texts are cleaned but not escaped, so each one must pass through this on its way into
  // the markup. Escaping them earlier would show the entities on the card.
  const text = escapeExportHtml;
  // The policy stands before the style and the image so that it already holds when they are read.
  // An empty value drops the whole metric block, in line with `scaleOfWords`, which then counts no
  // height for it.
  return [
    '<!doctype html><html lang="zh-CN"><head><meta charset="utf-8">',
    `<meta http-equiv="Content-Security-Policy" content="default-src 'none'; style-src 'unsafe-inline'; img-src data:; font-src data:">`,
    `<style>${style()}</style></head><body><main class="card-${template}">`,
    '<div class="circle high"></div><div class="circle low"></div><div class="corner">· 珀珀 ·</div>',
    `<div class="eyebrow">${eyebrow}</div>`,
    `<section class="hero"><div class="pet"><img src="${text(mascotDataUri)}" alt="珀珀"></div>`,
    `<div class="words" style="--scale: ${scaleOfWords(snapshot)}">`,
    `<div class="icon">${text(icon)}</div><h1>${text(title)}</h1><p class="subtitle">${text(subtitle)}</p>`,
    value ? `<div class="metric"><b>${text(value)}</b><span>${text(unit ?? '')}</span></div>` : '',
    '</div></section>',
    template === 'graduation' ? '<div class="diploma"><i></i>澄屿学习成长纪念<i></i></div>' : '',
    `<div class="plate"><b>${text(nickname)}</b><span>达成于 ${dayOf(achievedAt)}</span></div>`,
    `<div class="seal">${seal}</div>`,
    `<div class="brand">${brandSignatureHtml(signature, { mipoDataUri: mascotDataUri })}</div>`,
    '</main></body></html>',
  ].join('');
}
