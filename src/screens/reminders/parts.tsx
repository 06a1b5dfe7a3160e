import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import {
  Card,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  radius,
  SettingsDisclosure,
  spacing,
  useAppTheme,
} from '@/components/ui';

type SettingsCardProps = { icon?: IconName; title?: string; right?: ReactNode; children: ReactNode };

/** A card of the page, with what it is about at its head unless its first row says so. */
export function SettingsCard({ icon, title, right, children }: SettingsCardProps) {
  const { colors } = useAppTheme();
  return (
    <Card tone="solid" style={styles.card}>
      {title ? (
        <View style={styles.head}>
          {icon ? <Icon name={icon} size={iconSize.lg} color={colors.brand} /> : null}
          <Text accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
          {right}
        </View>
      ) : null}
      {children}
    </Card>
  );
}

/** Rows in a card reach from edge to edge. */
export const Rows = ({ children }: { children: ReactNode }) => (
  <View style={{ marginHorizontal: -spacing.lg }}>{children}</View>
);

/** A sentence below what it explains. */
export function Hint({ text }: { text: string }) {
  useAppTheme();
  return <Text style={styles.hint}>{text}</Text>;
}

/** A row that opens what there is to know. */
export const Explained = ({ title, text }: { title: string; text: string }) => (
  <View style={{ marginHorizontal: -spacing.lg, marginVertical: -spacing.sm }}>
    <SettingsDisclosure title={title}>
      <Hint text={text} />
    </SettingsDisclosure>
  </View>
);

/** A word of the pet on its own ground. */
export function GuideBox({ title, text }: { title: string; text: string }) {
  useAppTheme();
  return (
    <View style={styles.guide}>
      <Text style={styles.guideTitle}>{title}</Text>
      <Text style={styles.guideText}>{text}</Text>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.md },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  title: { flex: 1, fontSize: font.h3, lineHeight: 23, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  guide: { gap: spacing.xs, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.brandTint },
  guideTitle: { fontSize: font.body, lineHeight: 21, fontWeight: font.w_semibold, color: colors.brandDark },
  guideText: { fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
}));
