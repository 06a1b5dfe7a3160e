/*
 * Offers two ways on from a question that refers to something private: choose an item to go with
 * it, or word the question differently. The card only reports which button was pressed and leaves
 * the rest to its owner. It is a polite live region, so a screen reader can announce it without
 * cutting off what it is saying.
 */
import { Text, View } from 'react-native';
import type { PrivateReferenceSuggestion } from '@/chat/chatReferences';
import {
  Button,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  radius,
  shadow,
  spacing,
  useAppTheme,
} from '@/components/ui';

type PrivateReferenceSuggestionCardProps = {
  /**
   * Only the label is read. It completes both the title and the spoken name of the button: 日记
   * gives 选择要引用的日记.
   */
  suggestion: PrivateReferenceSuggestion;
  /**
   * Carries no item, so pressing the button does not yet settle what will be sent.
   */
  onChoose(): void;
  /**
   * The way on without handing over private content.
   */
  onRewrite(): void;
};

/** The question points at something private, which the pet sees only if the user hands it over. */
export function PrivateReferenceSuggestionCard({
  suggestion: { label },
  onChoose,
  onRewrite,
}: PrivateReferenceSuggestionCardProps) {
  const { colors } = useAppTheme();
  return (
    <View accessibilityLiveRegion="polite" style={styles.card}>
      <View style={styles.head}>
        <Icon name="shield-checkmark-outline" size={iconSize.lg} color={colors.brand} />
        <Text style={styles.title}>{`选择要引用的${label}`}</Text>
      </View>
      <Text style={styles.text}>珀珀不会自己翻看你的私人内容。只有你选中的那一条，才会随这次问题发送。</Text>
      <View style={styles.buttons}>
        <Button
          label="改写问题"
          accessibilityLabel="不引用私人内容，返回改写问题"
          size="sm"
          variant="ghost"
          onPress={onRewrite}
          style={styles.button}
        />
        <Button
          label="选择内容"
          accessibilityLabel={`选择要引用的${label}`}
          size="sm"
          onPress={onChoose}
          style={styles.button}
        />
      </View>
    </View>
  );
}

/**
 * Both buttons have `flex: 1` and so share the row equally; the title takes the room beside the
 * icon, which lets a long label wrap.
 */
const styles = createThemedStyles((colors) => ({
  card: {
    gap: spacing.sm,
    marginHorizontal: spacing.md,
    marginTop: spacing.sm,
    padding: spacing.md,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
    ...shadow.card,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  title: { flex: 1, fontSize: font.h3, lineHeight: 22, fontWeight: font.w_bold, color: colors.ink },
  text: { fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
  buttons: { flexDirection: 'row', gap: spacing.sm },
  button: { flex: 1 },
}));
