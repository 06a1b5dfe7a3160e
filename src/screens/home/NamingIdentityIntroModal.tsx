import { Text, View } from 'react-native';
import { CharacterFace } from '@/components/CharacterFace';
import {
  Button,
  createThemedStyles,
  font,
  Icon,
  ModalLayer,
  radius,
  shadow,
  spacing,
  useAppTheme,
} from '@/components/ui';
import {
  NAMING_IDENTITY_ICONS,
  NAMING_IDENTITY_SHARED_NOTE,
  type NamingIdentity,
  namingIdentityPresentation,
} from '@/home/namingIdentity';

export type NamingIdentityIntroModalProps = {
  visible: boolean;
  identity: NamingIdentity | null;
  petName: string;
  skinId: string | null;
  onClose(): void;
};

/** The pet tells what the name plate means. */
export function NamingIdentityIntroModal({
  visible,
  identity,
  petName,
  skinId,
  onClose,
}: NamingIdentityIntroModalProps) {
  const { colors } = useAppTheme();
  if (!identity) return null;
  const { label, headline, mipoMessage, scope } = namingIdentityPresentation(identity);
  return (
    <ModalLayer
      visible={visible}
      onRequestClose={onClose}
      animation="fade"
      label={`${label}身份介绍`}
      backdropLabel="关闭身份介绍"
      style={styles.place}
    >
      <View style={styles.card}>
        <Text style={styles.small}>{`${petName}来介绍`}</Text>
        <CharacterFace skinId={skinId} animation="happy" size={118} animated={visible} />
        <Text style={styles.message}>{mipoMessage}</Text>
        <View style={styles.identity}>
          <Icon name={NAMING_IDENTITY_ICONS[identity]} size={24} color={colors.brand} />
          <View style={styles.fill}>
            <Text accessibilityRole="header" style={styles.title}>
              {label}
            </Text>
            <Text style={styles.small}>{headline}</Text>
          </View>
        </View>
        <Text style={styles.small}>{`${scope} ${NAMING_IDENTITY_SHARED_NOTE}`}</Text>
        <Button full label="知道啦" accessibilityLabel="知道了，关闭身份介绍" onPress={onClose} />
      </View>
    </ModalLayer>
  );
}

const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', padding: spacing.xl },
  card: {
    width: '100%',
    maxWidth: 400,
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.xl,
    borderRadius: radius.xl,
    backgroundColor: colors.bgSolid,
    ...shadow.float,
  },
  message: { fontSize: font.body, lineHeight: 23, textAlign: 'center', color: colors.ink },
  identity: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    alignSelf: 'stretch',
    padding: spacing.md,
    borderRadius: radius.lg,
    backgroundColor: colors.brandTint,
  },
  fill: { flex: 1 },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  small: { fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
}));
