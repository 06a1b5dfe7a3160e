/*
 * Decides how an envelope is drawn: as a ledger entry, as a draft to confirm, or as a panel of
 * information cards. The two draft views get one confirmation state worked out from the envelope
 * and the token states, while the panel looks at the state of each action by itself. Token states
 * and practice answers belong to the owner; they come in as props, and presses go back through the
 * callbacks.
 */
import { Text } from 'react-native';
import {
  confirmationTokenOf,
  isSettled,
  isWeatherEnvelope,
  type SkillTokenStates,
  skillActionState,
  skillCardsText,
  skillConfirmationState,
  weatherDetailAction,
} from '@/chat/skillCards';
import { createThemedStyles, font, spacing, useAppTheme } from '@/components/ui';
import type { PracticeAnswerState } from '@/contracts/chat';
import {
  type ChatPracticeQuestion,
  type ChatSkillAction,
  type ChatSkillEnvelope,
  chatSkillSourceText,
} from '@/contracts/skillEnvelope';
import { weatherVisualFromText } from '@/weather/weatherVisuals';
import { BookkeepingEnvelopeCard } from './BookkeepingEnvelopeCard';
import { ConfirmationEnvelopeCard } from './ConfirmationEnvelopeCard';
import { SkillInfoCard } from './SkillInfoCard';
import { SkillButtons, SkillFrame } from './SkillParts';

export type SkillEnvelopeCardProps = {
  envelope: ChatSkillEnvelope;
  contentVersion?: string;
  /** While a reply is awaited nothing can be pressed. */
  sending: boolean;
  /** By confirmation token. */
  tokenStates: SkillTokenStates;
  /** By question id. */
  practiceAnswers: Readonly<Record<string, PracticeAnswerState>>;
  onAction(action: ChatSkillAction): void;
  /**
   * `option` counts from zero, so B is 1.
   */
  onPracticeSelect(question: ChatPracticeQuestion, option: number): void;
  onPracticeSubmit(question: ChatPracticeQuestion): void;
};

/** What a reply brings beside its words: things to know, to practise, or to have written down. */
export function SkillEnvelopeCard(props: SkillEnvelopeCardProps) {
  const { envelope, tokenStates } = props;
  const confirmationState = skillConfirmationState(envelope, tokenStates);
  // Has to come before the next check: a ledger entry with a confirm action would otherwise be
  // drawn as a general draft.
  if (envelope.intent.id === 'bookkeeping_entry') {
    return <BookkeepingEnvelopeCard {...props} confirmationState={confirmationState} />;
  }
  // The actions decide, not the type of the cards. An envelope with a `confirmation` card but no
  // confirm action goes to the panel.
  if (envelope.actions.some(({ kind }) => kind === 'confirm')) {
    return <ConfirmationEnvelopeCard {...props} confirmationState={confirmationState} />;
  }
  return <SkillPanel {...props} />;
}

/**
 * Keyed by the style of an action; one without a style is treated as secondary and gets the tint
 * look.
 */
const LOOKS = { primary: 'primary', danger: 'danger', secondary: 'tint' } as const;

function SkillPanel({
  envelope,
  sending,
  tokenStates,
  practiceAnswers,
  onAction,
  onPracticeSelect,
  onPracticeSubmit,
}: SkillEnvelopeCardProps) {
  useAppTheme();
  // The cards get the whole source to compare their own with, while the line at the foot leaves
  // out its version.
  const { cards, intent, source } = envelope;
  const isWeather = isWeatherEnvelope(envelope);
  // Stays undefined for other envelopes, and the filter below then removes nothing on its account.
  const detail = isWeather ? weatherDetailAction(envelope) : undefined;
  // Worked out once from the text of all the cards, so that each card of a report shows the same
  // weather.
  const weather = isWeather
    ? { visual: weatherVisualFromText(skillCardsText(cards)), openDetail: detail && (() => onAction(detail)) }
    : undefined;
  // Leaves out the detail action, which the cards offer themselves, and actions whose token is
  // settled. The first test compares by identity, so `detail` must be the very object from the
  // list. An action without a token stays.
  const actions = envelope.actions.filter(
    (action) => action !== detail && !(confirmationTokenOf(action) && isSettled(skillActionState(action, tokenStates))),
  );
  return (
    <SkillFrame label={`${intent.label}卡片`} style={styles.panel}>
      <Text style={styles.title}>{intent.label}</Text>
      {cards.map((card, at) => (
        <SkillInfoCard
          // biome-ignore lint/suspicious/noArrayIndexKey: the server may send an id twice
          key={at}
          card={card}
          envelopeSource={source}
          weather={weather}
          sending={sending}
          practiceAnswers={practiceAnswers}
          onPracticeSelect={onPracticeSelect}
          onPracticeSubmit={onPracticeSubmit}
        />
      ))}
      <SkillButtons
        actions={actions}
        look={({ style = 'secondary' }) => LOOKS[style]}
        sending={sending}
        tokenStates={tokenStates}
        onAction={onAction}
      />
      <Text style={styles.source}>
        {isWeather ? '和风天气' : chatSkillSourceText({ ...source, version: undefined })}
      </Text>
    </SkillFrame>
  );
}

/**
 * `panel` adds a coloured edge on the left to the frame.
 */
const styles = createThemedStyles((colors) => ({
  panel: { borderLeftWidth: 4, borderLeftColor: colors.info },
  title: { fontSize: font.body, lineHeight: 21, fontWeight: font.w_bold, color: colors.info },
  source: { fontSize: font.tiny, lineHeight: 16, paddingHorizontal: spacing.xs, color: colors.muted },
}));
