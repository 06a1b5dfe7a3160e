/*
 * Holds three cards of the home screen: a suggested next step, the next schedule entry and a row
 * of quick tools. They get their data through props and keep no state. The suggestion and the
 * tools report presses to the caller, while the schedule card navigates by itself. The first two
 * share the same row layout and styles, so a change to those shows on both.
 */
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { Pressable, Text, View } from 'react-native';
import { Card, createThemedStyles, font, Icon, type IconName, radius, spacing, useAppTheme } from '@/components/ui';
import type { ScheduleOccurrence } from '@/contracts/schedule';
import { useStableCallback } from '@/core/react';
import { quickToolSubtitle } from '@/features/quickTools';
import type { FeatureRegistryEntry } from '@/features/registry';
import { type HomeNextAction, nextScheduleTime } from './nextAction';

type NextActionCardProps = {
  /**
   * Its key tells suggestions apart: a new key counts as a new suggestion, even when the card
   * stays mounted.
   */
  action: HomeNextAction;
  onPress(): void;
  /** Called once it is in sight. */
  onShown?(): void;
};

export function NextActionCard({ action, onPress, onShown }: NextActionCardProps) {
  const { colors } = useAppTheme();
  const { eyebrow, title, meta, icon, accent } = action;
  // The optional call makes onShown safe to leave out. The effect below runs it after mounting and
  // whenever action.key changes; a render with the same key doesn't report again, but going from A
  // to B and back reports A twice.
  const shown = useStableCallback(() => onShown?.());
  // biome-ignore lint/correctness/useExhaustiveDependencies: each suggestion is seen once
  useEffect(shown, [action.key]);
  // Two accent names are looked up in the theme; other values are used as the colour itself.
  const color = accent === 'brand' ? colors.brand : accent === 'violet' ? colors.violet : accent;
  // Two hex digits are added to the colour as its opacity, so it has to be in the form #rrggbb.
  // #6f5bb3 becomes #6f5bb326 for the border, about 15 percent, and #6f5bb318 for the well, about
  // 9 percent. A short hex form or a colour name would give an invalid value here.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${eyebrow}，${title}`}
      onPress={onPress}
      style={({ pressed }) => [styles.next, { borderColor: `${color}26` }, pressed && styles.pressed]}
    >
      <View style={[styles.well, { backgroundColor: `${color}18` }]}>
        <Icon name={icon} size={22} color={color} />
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[styles.eyebrow, { color }]}>
          {eyebrow}
        </Text>
        <Text numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        <Text numberOfLines={1} style={styles.meta}>
          {meta}
        </Text>
      </View>
      <Icon name="chevron-forward" size={20} color={color} />
    </Pressable>
  );
}

/**
 * Keyed by plain string, so a kind that isn't listed is no type error; the card then falls back to
 * the calendar icon.
 */
const KIND_ICONS: Readonly<Record<string, IconName>> = { course: 'school-outline', shift: 'medical-outline' };

/**
 * The current time comes in as a prop, so the time text is only as fresh as the caller's last
 * render.
 */
export function NextScheduleCard({ next, now }: { next: ScheduleOccurrence; now: number }) {
  const { colors } = useAppTheme();
  const navigation = useNavigation();
  const time = nextScheduleTime(next.startAt, now);
  // With || an empty colour string falls back to the brand colour too, not only a missing one. The
  // well adds 1F to it, about 12 percent opacity, so this also has to be #rrggbb.
  const color = next.color || colors.brand;
  // Empty parts are dropped before joining, so no stray separator is left: a location and a shift
  // type without a teacher give two parts with one dot between them. With nothing to show the
  // result is an empty string, and the card displays its hint instead.
  const details = [next.location, next.teacher, next.shiftType].filter(Boolean).join(' · ');
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`下一项日程，${time}，${next.title}`}
      onPress={() => navigation.navigate('珀珀日程')}
      style={({ pressed }) => [styles.next, pressed && styles.pressed]}
    >
      <View style={[styles.well, { backgroundColor: `${color}1F` }]}>
        <Icon name={KIND_ICONS[next.kind] ?? 'calendar-outline'} size={22} color={color} />
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[styles.eyebrow, { color: colors.brandDark }]}>
          {`下一项 · ${time}`}
        </Text>
        <Text numberOfLines={1} style={styles.title}>
          {next.title}
        </Text>
        <Text numberOfLines={1} style={styles.meta}>
          {details || '点开查看详情与提醒'}
        </Text>
      </View>
      <Icon name="chevron-forward" size={20} color={colors.muted} />
    </Pressable>
  );
}

/**
 * The whole feature entry is handed to onOpen, so the caller decides how to open it.
 */
type QuickToolsCardProps = {
  tools: readonly FeatureRegistryEntry[];
  reviewsDue: number;
  onOpen(feature: FeatureRegistryEntry): void;
  onEdit(): void;
};

/**
 * Draws the tools in the order given and doesn't limit their number; the maximum of 3 is only
 * mentioned in the hint of the edit button. The tools share the row equally, so more of them means
 * narrower ones. An empty list leaves just the heading and the edit button.
 */
export function QuickToolsCard({ tools, reviewsDue, onOpen, onEdit }: QuickToolsCardProps) {
  const { colors } = useAppTheme();
  return (
    <Card style={{ gap: spacing.md }}>
      <View style={styles.heading}>
        <View style={styles.texts}>
          <Text accessibilityRole="header" style={styles.cardTitle}>
            常用工具
          </Text>
          <Text style={styles.meta}>学习与生活，一步直达</Text>
        </View>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="编辑常用工具"
          accessibilityHint="打开常用工具的专属编辑，最多选择 3 个"
          hitSlop={8}
          onPress={onEdit}
          style={({ pressed }) => [styles.edit, pressed && styles.pressed]}
        >
          <Icon name="create-outline" size={17} color={colors.muted} />
        </Pressable>
      </View>
      <View style={styles.tools}>
        {tools.map((tool) => (
          <Pressable
            key={tool.id}
            accessibilityRole="button"
            accessibilityLabel={`打开${tool.name}`}
            onPress={() => onOpen(tool)}
            style={({ pressed }) => [styles.tool, pressed && styles.pressed]}
          >
            <View style={[styles.toolWell, { backgroundColor: tool.tint }]}>
              <Icon name={tool.icon as IconName} size={20} color={tool.color} />
            </View>
            <Text numberOfLines={1} style={styles.toolName}>
              {tool.name}
            </Text>
            <Text numberOfLines={1} style={styles.toolMeta}>
              {quickToolSubtitle(tool, { reviewDueCount: reviewsDue, bookkeepingTodayCount: 0 })}
            </Text>
          </Pressable>
        ))}
      </View>
    </Card>
  );
}

/**
 * The next style is used by both row cards: the suggestion overrides its border colour with a
 * tint, and the schedule card keeps the hairline. In texts, flex 1 with minWidth 0 gives the
 * column the room between the well and the chevron and lets it shrink below the width of a long
 * title, which is then cut to one line. The edit button is 32 wide and reaches 48 through its
 * hitSlop of 8 on each side.
 */
const styles = createThemedStyles((colors) => ({
  next: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 76,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  pressed: { opacity: 0.75 },
  well: { width: 42, height: 42, borderRadius: 21, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, minWidth: 0, gap: 1 },
  eyebrow: { fontSize: 11, fontWeight: font.w_bold },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  meta: { fontSize: font.small, color: colors.muted },
  heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  cardTitle: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  edit: {
    width: 32,
    height: 32,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: colors.line,
  },
  tools: { flexDirection: 'row', gap: spacing.sm },
  tool: {
    flex: 1,
    minWidth: 0,
    alignItems: 'center',
    gap: 4,
    minHeight: 96,
    paddingVertical: spacing.md,
    paddingHorizontal: 4,
    borderRadius: radius.md,
    backgroundColor: colors.cardTint,
  },
  toolWell: { width: 38, height: 38, borderRadius: 19, alignItems: 'center', justifyContent: 'center' },
  toolName: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.ink },
  toolMeta: { fontSize: 11, color: colors.muted },
}));
