import { Text, View } from 'react-native';
import type { MipoChatAvatar } from '@/chat/mipoChatAvatar';
import { createThemedStyles, font, spacing, useAppTheme } from '@/components/ui';
import { MipoAvatar } from './MipoAvatar';
import { PetBubble } from './PetBubble';
import { TypingIndicator } from './TypingIndicator';

type ThinkingRowProps = {
  mipoAvatar: MipoChatAvatar;
  /**
   * Goes to TypingIndicator alone. The avatar, bubble and text are drawn whatever its value, so
   * the caller decides when the whole row appears.
   */
  awaitingReply: boolean;
  petName: string;
  /** What the pet is doing meanwhile. */
  text: string;
};

/** Stands where the reply will be. */
export function ThinkingRow({ mipoAvatar, awaitingReply, petName, text }: ThinkingRowProps) {
  useAppTheme();
  return (
    <View style={styles.row}>
      <MipoAvatar avatar={mipoAvatar} />
      <PetBubble style={styles.bubble}>
        <TypingIndicator awaitingReply={awaitingReply} petName={petName} />
        <Text style={styles.text}>{text}</Text>
      </PetBubble>
    </View>
  );
}

/** Marks a longer pause between two messages. */
export function TimeLabel({ text }: { text: string }) {
  useAppTheme();
  return <Text style={styles.time}>{text}</Text>;
}

/**
 * The bubble and its text may both shrink, so a long line wraps beside the avatar instead of
 * running out of the row.
 */
const styles = createThemedStyles((colors) => ({
  row: { flexDirection: 'row', marginVertical: spacing.sm },
  bubble: { flexDirection: 'row', alignItems: 'center', flexShrink: 1, gap: spacing.sm },
  text: { flexShrink: 1, fontSize: font.small, lineHeight: 20, color: colors.muted },
  time: {
    marginTop: spacing.md,
    marginBottom: spacing.xs,
    fontSize: font.tiny,
    lineHeight: 16,
    textAlign: 'center',
    color: colors.muted,
  },
}));
