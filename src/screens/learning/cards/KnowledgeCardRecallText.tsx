/*
 * Draws a text as a run of nested Text pieces, where masked pieces can be pressed. Which ids are
 * hidden or revealed is decided by the caller through two sets; a press only reports the id, and
 * the piece changes once the caller passes a new revealed set.
 */
import { type StyleProp, Text, type TextStyle } from 'react-native';
import { createThemedStyles, font, useAppTheme } from '@/components/ui';
import { buildKnowledgeCardRecallSegments, type KnowledgeCardRecallMask } from '@/knowledge/recallMasks';

type KnowledgeCardRecallTextProps = {
  text: string;
  masks: readonly KnowledgeCardRecallMask[];
  selectedMaskIds: ReadonlySet<string>;
  revealedMaskIds: ReadonlySet<string>;
  onReveal(maskId: string): void;
  style: StyleProp<TextStyle>;
};

/** A text with blanks that a press fills. */
export function KnowledgeCardRecallText({
  text,
  masks,
  selectedMaskIds,
  revealedMaskIds,
  onReveal,
  style,
}: KnowledgeCardRecallTextProps) {
  useAppTheme();
  return (
    <Text style={style}>
      {buildKnowledgeCardRecallSegments(text, masks, selectedMaskIds, revealedMaskIds).map((segment) => {
        const { key, maskId, revealed } = segment;
        // Pieces without a mask are plain text. The check also narrows maskId to a string for
        // onReveal below.
        if (maskId === undefined) return <Text key={key}>{segment.text}</Text>;
        // While hidden, the label leaves out the text, so a screen reader does not give the answer
        // away. A revealed piece can still be pressed, so onReveal must bear the same id twice.
        return (
          <Text
            key={key}
            accessibilityRole="button"
            accessibilityLabel={revealed ? `已揭晓：${segment.text}` : '被遮挡的内容，点按揭晓'}
            onPress={() => onReveal(maskId)}
            style={[styles.mask, revealed ? styles.revealed : styles.hidden]}
          >
            {segment.text}
          </Text>
        );
      })}
    </Text>
  );
}

const styles = createThemedStyles((colors) => ({
  mask: { fontWeight: font.w_bold },
  hidden: { color: colors.brandDark, backgroundColor: colors.brandTintStrong },
  revealed: { color: colors.brandDark, backgroundColor: colors.brandTint, textDecorationLine: 'underline' },
}));
