/*
 * Renders the underlined name of a legal document inside a sentence of consent and opens that
 * document when pressed.
 */
import { Pressable, Text } from 'react-native';
import { createThemedStyles, font, useAppTheme } from '@/components/ui';
import { openAppLegalDocument } from '@/legal/documents';

/**
 * The keys do double duty: they are the values that the type prop allows, and the one chosen is
 * passed on to openAppLegalDocument. A new document therefore needs an entry here.
 */
const NAMES = { privacy: '《隐私政策》', terms: '《用户协议》' } as const;

/** Opens a document above whatever asks for consent to it. */
export function LegalDocumentLink({ type }: { type: keyof typeof NAMES }) {
  useAppTheme();
  return (
    <Pressable
      accessibilityRole="link"
      hitSlop={{ top: 12, bottom: 12 }}
      onPress={() => openAppLegalDocument(type)}
      style={({ pressed }) => pressed && styles.pressed}
    >
      <Text style={styles.text}>{NAMES[type]}</Text>
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  pressed: { opacity: 0.6 },
  text: {
    color: colors.brand,
    fontSize: font.body,
    lineHeight: 24,
    fontWeight: font.w_semibold,
    textDecorationLine: 'underline',
  },
}));
