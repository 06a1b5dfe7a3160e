import { type StyleProp, Text, type TextStyle } from 'react-native';
import type { AssistantInlineRun } from '@/chat/assistantInlines';
import { createThemedStyles, font, useAppTheme } from '@/components/ui';

export type InlineLook = { style?: StyleProp<TextStyle>; selectable: boolean };
type InlineTextProps = InlineLook & { runs: readonly AssistantInlineRun[] };

/** One stretch of text with its bold and emphasised runs. */
export function InlineText({ runs, style, selectable }: InlineTextProps) {
  const { colors } = useAppTheme();
  return (
    <Text selectable={selectable} selectionColor={colors.brandSoft} style={style}>
      {runs.map(({ text, strong, emphasis }, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a run is known by its place alone
        <Text key={at} style={[strong && styles.strong, emphasis && styles.emphasis]}>
          {text}
        </Text>
      ))}
    </Text>
  );
}

const styles = createThemedStyles((colors) => ({
  strong: { color: colors.ink, fontWeight: font.w_bold },
  emphasis: { fontStyle: 'italic' },
}));
