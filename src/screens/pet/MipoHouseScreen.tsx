import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { CharacterFace } from '@/components/CharacterFace';
import { ActivityCountdownText } from '@/components/pet/ActivityCountdownText';
import {
  Card,
  createThemedStyles,
  DataState,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Icon,
  type IconName,
  NavRow,
  ProgressBar,
  RowGroup,
  radius,
  Screen,
  spacing,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import { AppImage } from '@/native/AppImage';
import type { PackagedFile } from '@/native/packagedFile.types';
import { mipoActiveActivity } from '@/pet/careRecovery';
import { growthStageRows } from '@/pet/careRules';
import { educationLabel, growthStageLabel, moodLabel } from '@/pet/catalogPolicy';
import { HOME_ICONS } from '@/pet/homeIcons';
import type { PetStatKey } from '@/pet/statInfo';
import { AffectionSheet } from './house/AffectionSheet';
import { StatSheet } from './house/StatSheet';
import { stageColorAt } from './house/stageColors';
import { TitleChooser } from './house/TitleChooser';
import { LIMITED_TITLE, shownTitleKey } from './house/titles';
import { type House, useHouse } from './house/useHouse';

const ANIMATIONS = { rest: 'sleep', study: 'study', work: 'work' } as const;

/** The pet's own page: how it is, what it does and what all its numbers mean. */
export function MipoHouseScreen() {
  const navigation = useNavigation();
  const dialog = useAppDialog();
  const { page, savingTitle, selectLimitedTitle } = useHouse(dialog);
  const { data: house } = page;
  const [stat, setStat] = useState<PetStatKey | null>(null);
  const [open, setOpen] = useState<'affection' | 'titles' | null>(null);
  const close = () => setOpen(null);

  async function selectTitle(key: string | null) {
    if (await selectLimitedTitle(key)) close();
  }

  return (
    <GlassHeaderScreen title="珀珀小屋" onBack={navigation.goBack}>
      <Screen contentStyle={{ gap: spacing.md, paddingTop: HEADER_CONTENT_INSET }}>
        {house ? (
          <>
            <Hero house={house} onStat={setStat} />
            <Headlines house={house} onStat={setStat} onAffection={() => setOpen('affection')} />
            <TitleNote house={house} onPress={() => setOpen('titles')} />
            <Vitals house={house} onStat={setStat} />
          </>
        ) : (
          <DataState page={page} loading="珀珀正在收拾小屋…" failed="小屋暂时没有加载出来" />
        )}
      </Screen>
      {house ? (
        <>
          <StatSheet stat={stat} house={house} onClose={() => setStat(null)} />
          <AffectionSheet visible={open === 'affection'} house={house} onClose={close} />
          <TitleChooser
            visible={open === 'titles'}
            pet={house.pet}
            saving={savingTitle}
            onSelect={selectTitle}
            onClose={close}
          />
        </>
      ) : null}
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

type PartProps = { house: House; onStat(stat: PetStatKey): void };

function Hero({ house: { pet, catalog }, onStat }: PartProps) {
  const { colors } = useAppTheme();
  const focused = useIsFocused();
  const activity = mipoActiveActivity(pet);
  const stage = growthStageLabel(catalog, pet.level);
  const position = growthStageRows(catalog, pet.level).findIndex(({ current }) => current);
  const stageColor = position < 0 ? colors.brand : stageColorAt(position, colors);
  const progress = `${pet.exp}/${pet.nextLevelExp}`;
  return (
    <Card style={styles.hero}>
      <CharacterFace
        size={150}
        skinId={pet.equippedSkinId}
        animation={activity ? ANIMATIONS[activity.key] : 'idle'}
        animated={focused}
      />
      <Text accessibilityRole="header" style={styles.name}>
        {pet.petName || '珀珀'}
      </Text>
      <View style={styles.line}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`成长阶段 ${stage}，查看全部阶段`}
          hitSlop={8}
          onPress={() => onStat('stage')}
          style={({ pressed }) => [styles.stage, pressed && styles.pressed]}
        >
          <View style={[styles.dot, { backgroundColor: stageColor }]} />
          <Text style={[styles.stageText, { color: stageColor }]}>{stage}</Text>
          <InfoMark />
        </Pressable>
        <Text style={styles.level}>{`Lv.${pet.level}`}</Text>
      </View>
      {activity ? (
        <View style={styles.activity}>
          <Icon name="hourglass-outline" size={16} color={colors.brand} />
          <Text style={styles.status}>{`正在${activity.label}`}</Text>
          <ActivityCountdownText
            active={focused}
            compact
            prefix="剩余 "
            targetMs={activity.endsAt}
            style={styles.remaining}
          />
        </View>
      ) : (
        <Text style={styles.status}>{moodLabel(pet.mood)}</Text>
      )}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`经验 ${progress}，查看经验说明`}
        onPress={() => onStat('exp')}
        style={({ pressed }) => [styles.exp, pressed && styles.pressed]}
      >
        <ProgressBar
          label="经验"
          value={pet.nextLevelExp > 0 ? pet.exp : 1}
          max={pet.nextLevelExp > 0 ? pet.nextLevelExp : 1}
        />
        <View style={styles.expLine}>
          <Text style={styles.caption}>{`经验 ${progress}`}</Text>
          <InfoMark />
        </View>
      </Pressable>
    </Card>
  );
}

function InfoMark() {
  const { colors } = useAppTheme();
  return <Icon name="information-circle-outline" size={14} color={colors.muted} />;
}

function Headlines({ house: { pet, catalog }, onStat, onAffection }: PartProps & { onAffection(): void }) {
  useAppTheme();
  const most = catalog.policy?.maxAffection;
  const education = educationLabel(catalog, pet.education);
  return (
    <Card padding={spacing.sm} style={styles.headlines}>
      <Headline
        icon="heart-circle-outline"
        value={`${pet.affection}${most ? `/${most}` : ''}`}
        label="默契度"
        spoken={`默契度 ${pet.affection}${most ? `，满分 ${most}` : ''}`}
        hint="查看默契度说明和本周进度"
        onPress={onAffection}
      />
      <Headline
        picture={HOME_ICONS.coin}
        value={String(pet.coins)}
        label="金币"
        spoken={`金币 ${pet.coins}，查看金币说明`}
        onPress={() => onStat('coins')}
      />
      <Headline
        picture={HOME_ICONS.education}
        value={education}
        label="学历"
        spoken={`学历 ${education}，查看学历说明`}
        onPress={() => onStat('education')}
      />
    </Card>
  );
}

type HeadlineProps = {
  icon?: IconName;
  picture?: PackagedFile;
  value: string;
  label: string;
  spoken: string;
  hint?: string;
  onPress(): void;
};

function Headline({ icon, picture, value, label, spoken, hint, onPress }: HeadlineProps) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={spoken}
      accessibilityHint={hint}
      onPress={onPress}
      style={({ pressed }) => [styles.headline, pressed && styles.pressed]}
    >
      {picture ? <AppImage source={picture} contentFit="contain" style={styles.picture} /> : null}
      {icon ? <Icon name={icon} size={30} color={colors.brand} /> : null}
      <Text numberOfLines={1} adjustsFontSizeToFit style={styles.headlineValue}>
        {value}
      </Text>
      <View style={styles.line}>
        <Text style={styles.caption}>{label}</Text>
        <InfoMark />
      </View>
    </Pressable>
  );
}

function TitleNote({ house: { pet }, onPress }: { house: House; onPress(): void }) {
  if (!pet.limitedTitleKeys?.length) return null;
  const shown = shownTitleKey(pet) !== null;
  return (
    <RowGroup>
      <NavRow
        last
        title={`✦ ${shown ? LIMITED_TITLE : '尚未佩戴限定称号'}`}
        subtitle="点击选择或取消佩戴；已获得的称号不会被删除"
        accessibilityLabel={shown ? `当前佩戴称号：${LIMITED_TITLE}，点击管理` : '尚未佩戴限定称号，点击管理'}
        onPress={onPress}
      />
    </RowGroup>
  );
}

function Vitals({ house: { pet }, onStat }: PartProps) {
  const { colors } = useAppTheme();
  const rows = [
    { stat: 'stamina', label: '精力', value: pet.stamina, max: pet.maxStamina, color: colors.brand },
    { stat: 'satiety', label: '饱腹度', value: pet.satiety, max: 100, color: colors.warning },
    { stat: 'spirit', label: '心情', value: pet.spirit, max: 100, color: colors.violet },
  ] as const;
  return (
    <Card style={{ gap: spacing.md }}>
      {rows.map(({ stat, label, value, max, color }) => (
        <View key={stat} style={{ gap: 6 }}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`${label} ${value}/${max}，查看说明`}
            hitSlop={{ top: 8, bottom: 8 }}
            onPress={() => onStat(stat)}
            style={({ pressed }) => [styles.vital, pressed && styles.pressed]}
          >
            <Text style={styles.vitalLabel}>{label}</Text>
            <InfoMark />
            <Text style={styles.vitalValue}>{`${value}/${max}`}</Text>
          </Pressable>
          <ProgressBar label={label} value={value} max={max} color={color} />
        </View>
      ))}
    </Card>
  );
}

const styles = createThemedStyles((colors) => ({
  hero: { alignItems: 'center', gap: spacing.sm },
  name: { fontSize: font.h1, fontWeight: font.w_bold, color: colors.ink },
  line: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  stage: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 32,
    marginRight: spacing.sm,
    paddingHorizontal: spacing.md,
    borderRadius: radius.pill,
    backgroundColor: colors.cardTint,
  },
  dot: { width: 8, height: 8, borderRadius: 4 },
  stageText: { fontSize: font.small, fontWeight: font.w_semibold },
  level: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.inkSoft },
  activity: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', alignItems: 'center', gap: 6 },
  status: { fontSize: font.body, color: colors.inkSoft },
  remaining: { fontSize: font.small, fontVariant: ['tabular-nums'], color: colors.muted },
  exp: { alignSelf: 'stretch', gap: 6, marginTop: spacing.xs },
  expLine: { flexDirection: 'row', justifyContent: 'center', alignItems: 'center', gap: 4 },
  caption: { fontSize: font.small, color: colors.muted },
  pressed: { opacity: 0.65 },
  headlines: { flexDirection: 'row' },
  headline: { flex: 1, minWidth: 0, alignItems: 'center', gap: 4, padding: spacing.sm },
  picture: { width: 30, height: 30 },
  headlineValue: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  vital: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  vitalLabel: { fontSize: font.body, fontWeight: font.w_medium, color: colors.ink },
  vitalValue: { flex: 1, textAlign: 'right', fontSize: font.small, color: colors.inkSoft },
}));
