/*
 * Shows the state that useCardSpeech returns as companion and sends taps back to it. A status line
 * carries the feedback and, while busy, a spinner; below it come the buttons for the remedy's
 * actions and, once packOpen is set, the offline voice pack card. Nothing is stored here, so the
 * strip changes when the hook's state does.
 */
import { ActivityIndicator, Text, View } from 'react-native';
import { OfflineVoicePackCard } from '@/components/OfflineVoicePackCard';
import { Button, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import { SPEECH_REMEDY_LABELS } from '@/speech/remedies';
import type { SpeechCompanion } from './useCardSpeech';

/** What the voice is doing, and what can be done where it is silent. */
export function SpeechCompanionStatus({ feedback, remedy, packOpen, busy, applyRemedy, packChanged }: SpeechCompanion) {
  const { colors } = useAppTheme();
  // With neither text nor remedy the whole strip goes, and the pack card with it, even if packOpen
  // is still true. An empty feedback string counts as none.
  if (!feedback && !remedy) return null;
  // The status line is one accessible element, read by its label: the feedback is spoken, while a
  // remedy's title is seen but not part of that label.
  return (
    <View style={styles.strip}>
      <View
        accessible
        accessibilityLiveRegion="polite"
        accessibilityLabel={`珀珀语音陪伴，${feedback ?? ''}`}
        style={styles.line}
      >
        <View style={styles.avatar}>
          <Text allowFontScaling={false} style={styles.initial}>
            珀
          </Text>
        </View>
        <View style={styles.texts}>
          <Text style={styles.title}>{remedy?.title || '珀珀语音陪伴'}</Text>
          {feedback ? <Text style={styles.text}>{feedback}</Text> : null}
        </View>
        {busy ? <ActivityIndicator size="small" color={colors.brand} /> : null}
      </View>
      {remedy ? (
        <View style={styles.remedies}>
          {remedy.actions.map((action) => (
            <Button
              key={action}
              label={SPEECH_REMEDY_LABELS[action]}
              size="sm"
              variant="secondary"
              onPress={() => void applyRemedy(action)}
            />
          ))}
        </View>
      ) : null}
      {packOpen ? <OfflineVoicePackCard visible onStateChanged={() => void packChanged()} /> : null}
    </View>
  );
}

/**
 * The avatar is round because 17 is half of 34. The flex on texts lets long feedback wrap beside
 * it.
 */
const styles = createThemedStyles((colors) => ({
  strip: {
    gap: spacing.md,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  avatar: {
    width: 34,
    height: 34,
    borderRadius: 17,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.brand,
  },
  initial: { fontSize: 15, fontWeight: '700', color: colors.onBrand },
  texts: { flex: 1 },
  title: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.ink },
  text: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  remedies: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
}));
