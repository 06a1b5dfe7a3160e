import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { CharacterFace } from '@/components/CharacterFace';
import {
  Button,
  type ButtonProps,
  Chip,
  createThemedStyles,
  font,
  Icon,
  ModalLayer,
  ProgressBar,
  radius,
  shadow,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { skinVisualTheme } from '@/components/ui/skins';
import type { PetCatalogSkin } from '@/contracts/pet';
import { unlockDateLine } from '@/pet/unlockDate';
import { remainingUnlockDays, skinAnimations } from '@/pet/wardrobe';
import { skinRarityMeta } from '@/pet/wardrobeOrder';

type SheetProps = {
  equippedSkinId: string;
  busy: boolean;
  shareBusySkinId: string | null;
  unlockDates: Readonly<Record<string, string>>;
  onEquip(skinId: string): void;
  onShare?(skin: PetCatalogSkin): void;
  onOpenAchievements(): void;
  onOpenStudy(): void;
  onClose(): void;
};

type SkinPreviewModalProps = SheetProps & {
  /** The sheet is shown while there is one. */
  previewSkin?: PetCatalogSkin;
  previewPermanentOwned: boolean;
};

/** One outfit, large and in each of its states, with the one thing that can be done about it. */
export function SkinPreviewModal({ previewSkin, previewPermanentOwned, ...sheet }: SkinPreviewModalProps) {
  useAppTheme();
  return (
    <ModalLayer
      visible={previewSkin !== undefined}
      onRequestClose={sheet.onClose}
      animation="fade"
      label={previewSkin?.name}
      backdropLabel="关闭装扮预览"
      style={styles.place}
    >
      {previewSkin ? (
        <PreviewCard key={previewSkin.id} skin={previewSkin} owned={previewPermanentOwned} {...sheet} />
      ) : null}
    </ModalLayer>
  );
}

type PreviewProps = SheetProps & { skin: PetCatalogSkin; owned: boolean };

function PreviewCard(props: PreviewProps) {
  const { colors } = useAppTheme();
  const { skin, owned, onClose } = props;
  const [state, setState] = useState('idle');
  const rarity = skinRarityMeta(skin);
  return (
    <View
      style={[
        styles.card,
        rarity && { borderColor: rarity.border, shadowColor: rarity.color },
        skin.limited && styles.limitedCard,
      ]}
    >
      <View style={styles.header}>
        <Text accessibilityRole="header" style={[styles.name, rarity && { color: rarity.color }]}>
          {skin.name}
        </Text>
        {skin.limitedLabel ? <Text style={styles.limitedLabel}>{skin.limitedLabel}</Text> : null}
        <View style={styles.fill} />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`关闭${skin.name}预览`}
          hitSlop={8}
          onPress={onClose}
          style={styles.close}
        >
          <Icon name="close" size={20} color={colors.muted} />
        </Pressable>
      </View>
      <ScrollView showsVerticalScrollIndicator={false} style={styles.scroll} contentContainerStyle={styles.body}>
        <View
          style={[
            styles.stage,
            { backgroundColor: skinVisualTheme(skin.id).surfaceSoft },
            skin.limited && styles.limitedStage,
          ]}
        >
          <CharacterFace skinId={skin.id} animation={state} size={168} optimizedWardrobePreview />
        </View>
        {!owned && skin.trialEquippable ? <TrialNotice skin={skin} wearing={skin.id === props.equippedSkinId} /> : null}
        <View>
          <Text style={styles.sectionTitle}>状态预览</Text>
          <Text style={[styles.hint, styles.centred]}>点选动作，立即查看这一套的完整形象</Text>
        </View>
        <View style={styles.states}>
          {skinAnimations(skin.id).map(({ key, label }) => (
            <Chip
              key={key}
              label={label}
              accessibilityLabel={`预览${label}动作`}
              selected={key === state}
              onPress={() => setState(key)}
            />
          ))}
        </View>
        {skin.description ? <Text style={styles.description}>{skin.description}</Text> : null}
        {owned ? <UnlockHistory skin={skin} unlockedAt={props.unlockDates[skin.id]} /> : <UnlockProgress skin={skin} />}
      </ScrollView>
      <Actions {...props} />
    </View>
  );
}

function UnlockHistory({ skin, unlockedAt }: { skin: PetCatalogSkin; unlockedAt?: string }) {
  useAppTheme();
  return (
    <View style={styles.panel}>
      <Text style={styles.hint}>当时如何解锁</Text>
      {skin.unlockLabel ? <Text style={styles.panelTitle}>{skin.unlockLabel}</Text> : null}
      <Text style={styles.hint}>{unlockDateLine(unlockedAt, '早期记录暂未保存')}</Text>
    </View>
  );
}

function UnlockProgress({ skin }: { skin: PetCatalogSkin }) {
  useAppTheme();
  const { unlockProgressTarget: target, unlockProgressCurrent: current = 0, unlockProgressUnit = '' } = skin;
  if (!target) return null;
  return (
    <View style={styles.panel}>
      <View style={styles.between}>
        <Text style={styles.hint}>获取方式</Text>
        <Text style={styles.progressValue}>{`${current}/${target}${unlockProgressUnit}`}</Text>
      </View>
      <Text style={styles.panelTitle}>{skin.unlockLabel}</Text>
      <View style={styles.bar}>
        <ProgressBar label="获取进度" value={current} max={target} />
      </View>
      <Text style={styles.hint}>达到条件后自动加入衣柜，解锁后永久保留。</Text>
    </View>
  );
}

function TrialNotice({ skin, wearing }: { skin: PetCatalogSkin; wearing: boolean }) {
  const { colors } = useAppTheme();
  const days = remainingUnlockDays(skin);
  const rest =
    days === null
      ? '试穿不等于已获得，达成条件后才会永久归你。'
      : days === 0
        ? '今天的登录记完就满足条件了，届时会自动永久归你。'
        : `试穿不等于已获得。还要再连续登录 ${days} 天，它才会永久归你。`;
  return (
    <View style={[styles.panel, styles.trial]}>
      <View style={styles.trialHead}>
        <Icon name="alert-circle" size={18} color={colors.warning} />
        <Text style={[styles.panelTitle, styles.fill]}>
          {wearing ? '你正在试穿这套，它还不属于你' : '今天可以先穿上看看'}
        </Text>
      </View>
      <Text style={styles.trialText}>{rest}</Text>
      <Text style={styles.trialText}>
        中间断了一天，连续天数会从第 1 天重新开始；已经穿上的不会被收走，可以继续攒。
      </Text>
    </View>
  );
}

type SheetAction = Omit<ButtonProps, 'full'>;

/** What can be done about an outfit, the first thing first; nothing for one that comes by itself. */
function actionsFor({
  skin,
  owned,
  equippedSkinId,
  busy,
  shareBusySkinId,
  onClose,
  onEquip,
  onShare,
  onOpenStudy,
  onOpenAchievements,
}: PreviewProps): SheetAction[] {
  const { name } = skin;
  const worn = skin.id === equippedSkinId;
  // The sheet is gone before anything happens, so that notices and pages do not appear under it.
  const after = (action: () => void) => () => {
    onClose();
    action();
  };
  const wear = { disabled: busy || worn, onPress: after(() => onEquip(skin.id)) };

  if (owned) {
    const wearing: SheetAction = worn
      ? { ...wear, label: '当前穿戴', accessibilityLabel: `${name}已穿戴` }
      : { ...wear, label: '换上这套', accessibilityLabel: `换上${name}` };
    if (!onShare) return [wearing];
    const sharing: SheetAction = {
      variant: 'secondary',
      icon: 'share-social-outline',
      label: '分享解锁纪念',
      accessibilityLabel: `生成${name}解锁分享卡`,
      loading: shareBusySkinId === skin.id,
      disabled: shareBusySkinId !== null,
      onPress: after(() => onShare(skin)),
    };
    return [wearing, sharing];
  }
  if (skin.trialEquippable) {
    const texts = worn
      ? { label: '试穿中（还未归属）', accessibilityLabel: `${name}试穿中，尚未永久解锁` }
      : { label: '先试穿这套', accessibilityLabel: `先试穿${name}，尚未永久解锁` };
    return [{ ...wear, ...texts, icon: 'shirt-outline' }];
  }
  if (skin.educationLevel) {
    const reason = skin.lockedReason || skin.unlockLabel || '';
    const texts = { label: `${reason} · 去学习`, accessibilityLabel: `${reason}，去学习` };
    return [{ ...texts, icon: 'school-outline', onPress: after(onOpenStudy) }];
  }
  if (skin.unlockAchievementId) {
    const texts = { label: '查看解锁成就', accessibilityLabel: `查看${name}解锁成就` };
    return [{ ...texts, icon: 'trophy-outline', onPress: after(onOpenAchievements) }];
  }
  return [];
}

function Actions(props: PreviewProps) {
  useAppTheme();
  const actions = actionsFor(props);
  if (actions.length === 0) return <HowToGet text={props.skin.unlockLabel || '达到获取条件后自动解锁'} />;
  return (
    <View style={styles.actions}>
      {actions.map((action) => (
        <Button key={action.label} full {...action} />
      ))}
    </View>
  );
}

function HowToGet({ text }: { text: string }) {
  const { colors } = useAppTheme();
  return (
    <View style={[styles.actions, styles.howToGet]}>
      <Icon name="calendar-outline" size={18} color={colors.muted} />
      <Text style={styles.howToGetText}>{text}</Text>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', padding: spacing.lg },
  card: {
    width: '100%',
    maxWidth: 440,
    maxHeight: '90%',
    borderWidth: 1.5,
    borderColor: colors.line,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    ...shadow.float,
  },
  limitedCard: { borderWidth: 3, backgroundColor: '#F6FCF9' },
  limitedStage: { backgroundColor: '#E4F5F3', borderWidth: 1, borderColor: 'rgba(47,169,155,0.22)' },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingLeft: spacing.xl,
    paddingRight: spacing.md,
    paddingTop: spacing.md,
    paddingBottom: spacing.sm,
  },
  name: { flexShrink: 1, fontSize: font.h1, fontWeight: font.w_bold, color: colors.ink },
  limitedLabel: {
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: 7,
    overflow: 'hidden',
    fontSize: font.tiny,
    fontWeight: font.w_semibold,
    color: '#6B5310',
    backgroundColor: '#FFE9A8',
  },
  fill: { flex: 1 },
  close: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    backgroundColor: colors.cardTint,
  },
  scroll: { flexShrink: 1, flexGrow: 0 },
  body: { gap: spacing.md, paddingHorizontal: spacing.xl, paddingBottom: spacing.md },
  stage: {
    minHeight: 240,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.lg,
    overflow: 'hidden',
  },
  sectionTitle: { fontSize: font.h3, fontWeight: font.w_semibold, textAlign: 'center', color: colors.ink },
  hint: { fontSize: font.tiny, lineHeight: 18, color: colors.muted },
  centred: { textAlign: 'center' },
  states: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: spacing.sm },
  description: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  panel: { gap: 4, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.cardTint },
  panelTitle: { fontSize: font.body, lineHeight: 21, fontWeight: font.w_semibold, color: colors.ink },
  between: { flexDirection: 'row', justifyContent: 'space-between' },
  progressValue: { fontSize: font.small, fontWeight: font.w_bold, color: colors.brandDark },
  bar: { marginVertical: 4 },
  trial: { backgroundColor: colors.warningTint },
  trialHead: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  trialText: { fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
  actions: {
    gap: spacing.sm,
    paddingHorizontal: spacing.xl,
    paddingTop: spacing.md,
    paddingBottom: spacing.lg,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.line,
  },
  howToGet: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  howToGetText: { flexShrink: 1, fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
}));
