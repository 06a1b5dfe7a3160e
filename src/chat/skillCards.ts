import type { ChatSkillAction, ChatSkillCard, ChatSkillEnvelope } from '@/contracts/skillEnvelope';
import { ownEntry } from '@/core/text';

/** How far a prepared write is. A token without a state waits for the user. */
export type SkillTokenState = 'busy' | 'confirmed' | 'cancelled';
export type SkillTokenStates = Readonly<Record<string, SkillTokenState>>;

export const isSettled = (state: SkillTokenState | undefined) => state === 'confirmed' || state === 'cancelled';

export const confirmationTokenOf = (action: ChatSkillAction): string | null =>
  action.kind === 'confirm' || action.kind === 'cancel' ? action.confirmationToken : null;

export function skillActionState(action: ChatSkillAction, states: SkillTokenStates): SkillTokenState | undefined {
  const token = confirmationTokenOf(action);
  return token === null ? undefined : ownEntry(states, token);
}

/** The state of the first write of the envelope that has one. */
export function skillConfirmationState({ actions }: ChatSkillEnvelope, states: SkillTokenStates) {
  for (const action of actions) {
    const state = skillActionState(action, states);
    if (state) return state;
  }
  return undefined;
}

/** What can still be pressed once the user has decided. */
export const remainingSkillActions = ({ actions }: ChatSkillEnvelope, state: SkillTokenState | undefined) =>
  isSettled(state) ? actions.filter((action) => confirmationTokenOf(action) === null) : actions;

// ── Weather ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export const isWeatherEnvelope = ({ intent }: ChatSkillEnvelope) =>
  intent.id.toLowerCase().includes('weather') || intent.label.includes('天气');

export const weatherDetailAction = ({ actions }: ChatSkillEnvelope) =>
  actions.find(
    (action) => action.id === 'open-weather-detail' || (action.kind === 'navigate' && action.route === '天气关怀'),
  );

/** Every text of the cards, wherever in them it stands. */
export function skillCardsText(value: unknown): string {
  if (typeof value === 'string') return value;
  return typeof value === 'object' && value !== null ? Object.values(value).map(skillCardsText).join(' ') : '';
}

// ── Bookkeeping ──────────────────────────────────────────────────────────────────────────────────────────────────────

/** What a draft of a ledger entry says under a label; the first item of that name counts. */
function draftValue(cards: readonly ChatSkillCard[], label: string): string | undefined {
  const item = cards.flatMap(({ items = [] }) => items).find((one) => one.label === label);
  return item?.value?.trim() || undefined;
}

export const bookkeepingDraft = ({ cards }: ChatSkillEnvelope) => ({
  type: draftValue(cards, '类型') ?? '支出',
  amount: draftValue(cards, '金额') ?? '待补充',
  category: draftValue(cards, '分类') ?? '未分类',
  account: draftValue(cards, '账户') ?? '默认账户',
  /** Only a transfer has one. */
  target: draftValue(cards, '转入账户'),
});

/** The main step first, then the ways to other pages, then the rest; each in the order received. */
export function inButtonOrder(actions: readonly ChatSkillAction[]): ChatSkillAction[] {
  const first = actions.filter(({ kind }) => kind === 'confirm');
  const second = actions.filter(({ kind }) => kind === 'navigate');
  return [...new Set([...first, ...second, ...actions])];
}

// ── Other writes ─────────────────────────────────────────────────────────────────────────────────────────────────────

export const confirmationCard = ({ cards }: ChatSkillEnvelope): ChatSkillCard | undefined =>
  cards.find(({ type }) => type === 'confirmation') ?? cards[0];

export type SkillDraftKind = 'footprint' | 'plan' | 'reminder' | 'other';

export function skillDraftKind(envelope: ChatSkillEnvelope): SkillDraftKind {
  if (envelope.intent.id === 'footprint_create_draft') return 'footprint';
  if (envelope.intent.id !== 'reminder_draft') return 'other';
  const labels = [...(confirmationCard(envelope)?.items ?? []), ...envelope.actions].map(({ label }) => label);
  return labels.some((label) => label.includes('计划')) ? 'plan' : 'reminder';
}
