import { Pressable, Text, View } from 'react-native';
import {
  accentWash,
  Button,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { AppImage } from '@/native/AppImage';
import type { PackagedFile } from '@/native/packagedFile.types';

type CareRowProps = {
  title: string;
  detail: string;
  /** The detail tells what is in the way. */
  warning?: boolean;
  picture?: PackagedFile;
  icon?: IconName;
  /** What the press does, at the end of the row. */
  sign?: IconName;
  highlighted?: boolean;
  /** Drawn faintly; a press still explains why. */
  dimmed?: boolean;
  onPress?(): void;
  /** A button of its own in place of a row that can be pressed. */
  button?: { label: string; secondary?: boolean; disabled: boolean; onPress(): void };
};

/** One thing that the pet can eat, learn, earn with or play with. */
export function CareRow(props: CareRowProps) {
  const { title, detail, warning, picture, icon, sign, highlighted, dimmed, onPress, button } = props;
  const { colors } = useAppTheme();
  const look = [styles.row, highlighted && { borderColor: colors.brand }, dimmed && styles.dimmed];
  const content = (
    <>
      <View style={[styles.well, { backgroundColor: accentWash(colors) }]}>
        {picture ? <AppImage source={picture} contentFit="contain" style={styles.picture} /> : null}
        {icon ? <Icon name={icon} size={22} color={colors.brand} /> : null}
      </View>
      <View style={styles.texts}>
        <Text style={styles.title}>{title}</Text>
        <Text style={[styles.detail, warning && styles.warning]}>{detail}</Text>
      </View>
      {button ? (
        <Button
          size="sm"
          variant={button.secondary ? 'secondary' : 'primary'}
          label={button.label}
          accessibilityLabel={`${button.label}${title}`}
          disabled={button.disabled}
          onPress={button.onPress}
        />
      ) : null}
      {sign ? <Icon name={sign} size={20} color={dimmed ? colors.faint : colors.brand} /> : null}
    </>
  );
  // A button within a row that can't be pressed would count as disabled, too.
  if (button) return <View style={look}>{content}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${title}，${detail}`}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [look, pressed && styles.pressed]}
    >
      {content}
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 68,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  dimmed: { opacity: 0.62 },
  pressed: { backgroundColor: colors.cardTint },
  well: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  picture: { width: 32, height: 32 },
  texts: { flex: 1, gap: 2 },
  title: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  detail: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  warning: { color: colors.warning },
}));
