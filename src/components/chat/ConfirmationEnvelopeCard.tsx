/*
 * Draws a draft that waits for the user's decision as one frame: a head with its state, the
 * content of the confirmation card, the buttons and a closing line. The kind of draft picks the
 * words, icon and colours, while the confirmation state picks the closing line and is handed on to
 * the head and to the helpers that choose the buttons and their look. Nothing is stored here: the
 * envelope and the state come in as props, and the props that are not read go straight to the
 * buttons, so a press is handled by the owner of the card.
 */
import { Text, View } from 'react-native';
import { confirmationCard, remainingSkillActions, type SkillDraftKind, skillDraftKind } from '@/chat/skillCards';
import {
  type AppThemeColors,
  accentWash,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { DraftHead, draftButtonLook, SkillButtons, type SkillDraftCardProps, SkillFrame } from './SkillParts';

/**
 * Colours are held as keys of the theme, not as values, so the table can stand outside the
 * component and still follow the theme in use at each render.
 */
type Look = {
  /**
   * When absent, the label of the envelope's intent is the title.
   */
  title?: string;
  icon: IconName;
  subtitle: string;
  color: keyof AppThemeColors;
  /**
   * When absent, the accent wash is the ground.
   */
  tint?: keyof AppThemeColors;
};

/**
 * The record covers the whole union, so a new kind of draft does not compile until it has a look
 * here.
 */
const LOOKS: Record<SkillDraftKind, Look> = {
  footprint: { title: '足迹草稿', icon: 'footsteps-outline', subtitle: '仅保存到你的私人足迹', color: 'brand' },
  plan: {
    title: '计划草稿',
    icon: 'checkbox-outline',
    subtitle: '确认后加入计划，不会口头假完成',
    color: 'violet',
    tint: 'violetTint',
  },
  reminder: {
    title: '提醒草稿',
    icon: 'alarm-outline',
    subtitle: '确认后保存计划，并交给系统日历或澄屿通知',
    color: 'info',
    tint: 'infoTint',
  },
  // Called as the skill calls itself.
  other: { icon: 'checkmark-done-outline', subtitle: '确认前不会写入或修改数据', color: 'brand' },
};

/**
 * FOOTS takes its keys from this table, so a state added here also needs a closing line there.
 */
const STATUS = { pending: '待确认', busy: '处理中', confirmed: '已完成', cancelled: '已取消' };

type Foot = { icon: IconName; color: keyof AppThemeColors; text: string };
/**
 * Shared by pending and busy, because in both the draft has not yet been reported as done.
 */
const WAITING: Foot = { icon: 'shield-checkmark-outline', color: 'brandSoft', text: '只有你点击确认后才会生效' };
const FOOTS = {
  pending: WAITING,
  busy: WAITING,
  confirmed: { icon: 'checkmark-circle-outline', color: 'success', text: '操作已完成，可到对应页面查看' },
  cancelled: { icon: 'close-circle-outline', color: 'muted', text: '草稿已取消，没有写入数据' },
} as const satisfies Record<keyof typeof STATUS, Foot>;

/** A plan, a reminder, a memory or another write that waits for the user's yes. */
export function ConfirmationEnvelopeCard({ envelope, confirmationState, ...pressing }: SkillDraftCardProps) {
  const { colors } = useAppTheme();
  // A footprint is also treated apart in the content: its card title is dropped when there is a
  // body, and kept when there is none.
  const kind = skillDraftKind(envelope);
  // The default fills in only for `other`, the one look without a title. An intent labelled 记录
  // would give the head 记录 and the frame label 记录卡片.
  const { icon, subtitle, color, tint, title = envelope.intent.label } = LOOKS[kind];
  // One value for both the head and the content block, so the two match.
  const ground = tint ? colors[tint] : accentWash(colors);
  // May come back empty; the content block is then left out, while head, buttons and closing line
  // stay.
  const card = confirmationCard(envelope);
  // Only the closing line takes a missing state as pending here; the head and the button helpers
  // get the state as it came.
  const foot = FOOTS[confirmationState ?? 'pending'];

  return (
    <SkillFrame label={`${title}卡片`}>
      <DraftHead
        icon={icon}
        color={colors[color]}
        tint={ground}
        title={title}
        subtitle={subtitle}
        state={confirmationState}
        words={STATUS}
      />
      {card ? (
        <View style={[styles.content, { backgroundColor: ground }]}>
          {kind === 'footprint' && card.body ? null : <Text style={styles.title}>{card.title}</Text>}
          {card.body ? <Text style={styles.body}>{card.body}</Text> : null}
          {card.items?.map(({ label, value, detail }, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: labels may repeat
            <View key={at} style={styles.item}>
              <Text style={styles.label}>{label}</Text>
              <View style={styles.fill}>
                {value ? <Text style={styles.value}>{value}</Text> : null}
                {detail ? <Text style={styles.detail}>{detail}</Text> : null}
              </View>
            </View>
          ))}
        </View>
      ) : null}
      <SkillButtons
        actions={remainingSkillActions(envelope, confirmationState)}
        look={draftButtonLook(confirmationState)}
        share={(look) => (look === 'primary' ? '54%' : '34%')}
        {...pressing}
      />
      <View style={styles.foot}>
        <Icon name={foot.icon} size={iconSize.xs} color={colors[foot.color]} />
        <Text style={styles.footText}>{foot.text}</Text>
      </View>
    </SkillFrame>
  );
}

/**
 * The fixed width of `label` lines up the values of the items in a column, and `fill` takes what
 * is left of the row.
 */
const styles = createThemedStyles((colors) => ({
  content: { gap: spacing.sm, padding: spacing.md, borderRadius: radius.md },
  title: { fontSize: font.h3, lineHeight: 23, fontWeight: font.w_semibold, color: colors.ink },
  body: { fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
  item: { flexDirection: 'row', gap: spacing.sm },
  label: { width: 72, fontSize: font.small, lineHeight: 21, color: colors.muted },
  fill: { flex: 1, minWidth: 0 },
  value: { fontSize: font.body, lineHeight: 21, fontWeight: font.w_medium, color: colors.ink },
  detail: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  foot: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: spacing.xs },
  footText: { flexShrink: 1, fontSize: font.tiny, lineHeight: 16, color: colors.muted },
}));
