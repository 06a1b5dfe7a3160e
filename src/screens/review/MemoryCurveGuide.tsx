/*
 * Explains spaced review in a modal card: the ladder of growing intervals, a comparison with an
 * ordinary notebook of wrong answers, and four steps. It is text and drawing only; visibility and
 * closing belong to the parent, and no schedule is worked out here.
 */
import { Text, View } from 'react-native';
import {
  createThemedStyles,
  font,
  Icon,
  type IconName,
  radius,
  ScrollableModalCard,
  spacing,
  useAppTheme,
} from '@/components/ui';

/**
 * The labels serve as React keys, so no two may be alike. They are drawn from left to right in
 * this order, with the first dot filled in. Changing them alters the picture and not the intervals
 * at which questions return.
 */
export const MEMORY_CURVE_LADDER_LABELS = ['1小时', '1天', '2天', '4天', '7天', '15天', '30天'];

/**
 * Icon, bold lead and the text that follows it. The lead ends with its own colon because the two
 * parts are joined without a separator, and it is also the React key.
 */
const STEPS: readonly [IconName, string, string][] = [
  ['enter-outline', '自动收集：', '做错的题进入复习队列。'],
  ['today-outline', '到期再练：', '减少无效重复，把时间留给薄弱内容。'],
  ['options-outline', '动态调整：', '作答后按真实掌握感受选择记住、模糊或没记住。'],
  ['checkmark-done-outline', '逐步降频：', '稳定掌握后进入低频复查，也可以手动标记彻底掌握。'],
];

/**
 * The guide keeps no state; `onClose` has to set `visible` to false in the parent.
 */
type MemoryCurveGuideProps = { visible: boolean; onClose(): void };

/** Why a question comes back just now, and not another. */
export function MemoryCurveGuide({ visible, onClose }: MemoryCurveGuideProps) {
  const { colors } = useAppTheme();
  // In the ladder the line comes before the rungs, so the dots are painted over it. Font scaling
  // is turned off for the rung labels, because seven of them share one row and larger text would
  // run together.
  return (
    <ScrollableModalCard
      visible={visible}
      title="遗忘曲线自适应复习"
      subtitle="基于艾宾浩斯记忆规律"
      icon={<Icon name="analytics-outline" size={24} color={colors.brand} />}
      onClose={onClose}
    >
      <Text style={styles.text}>不是把全部错题反复刷一遍，而是在更需要巩固的时间点，把到期题目重新带到你面前。</Text>
      <View style={styles.timeline}>
        <View style={styles.heading}>
          <Icon name="pulse-outline" size={18} color={colors.brand} />
          <Text style={styles.strong}>连续记住时，复习间隔逐步拉长</Text>
        </View>
        <View style={styles.ladder}>
          <View style={styles.line} />
          {MEMORY_CURVE_LADDER_LABELS.map((label, index) => (
            <View key={label} style={styles.rung}>
              <View style={[styles.dot, index === 0 && styles.first]} />
              <Text allowFontScaling={false} style={styles.rungText}>
                {label}
              </Text>
            </View>
          ))}
        </View>
        <Text style={styles.note}>
          “有点模糊”会安排较近复习，“没记住”会更快回来；上面是基准节奏，实际时间会跟着你的掌握情况变化。
        </Text>
      </View>
      <Text accessibilityRole="header" style={styles.strong}>
        它与普通错题本有什么不同？
      </Text>
      <View style={styles.boxes}>
        <View style={[styles.box, styles.muted]}>
          <Text style={styles.strong}>普通错题本</Text>
          <Text style={styles.note}>需要自己翻找，容易重复已经会的题，也可能忘了回来复习。</Text>
        </View>
        <View style={[styles.box, styles.tinted]}>
          <Text style={[styles.strong, styles.brand]}>澄屿遗忘曲线</Text>
          <Text style={styles.note}>错题自动入队，只呈现今天到期的内容，并用每次自评调整下次间隔。</Text>
        </View>
      </View>
      {STEPS.map(([icon, lead, text]) => (
        <View key={lead} style={styles.step}>
          <Icon name={icon} size={20} color={colors.brand} />
          <Text style={[styles.text, styles.fill]}>
            <Text style={styles.strong}>{lead}</Text>
            {text}
          </Text>
        </View>
      ))}
      <Text style={styles.note}>这是基于记忆规律的学习调度工具，会结合复习记录安排下一次练习。</Text>
    </ScrollableModalCard>
  );
}

/**
 * The ladder's numbers depend on each other. Seven equal rungs are each about 14.3% wide, so the
 * first centre lies near 7%, which is where `line` begins and, mirrored, ends. Five rungs would
 * need 10%. Vertically, a 2 high line at top 5 has its middle at 6, the middle of a 12 high dot. A
 * `borderRadius` of 6, half the dot's size, makes it round.
 */
const styles = createThemedStyles((colors) => ({
  fill: { flex: 1 },
  text: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  strong: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  brand: { color: colors.brandDark },
  note: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  timeline: { gap: spacing.md, padding: spacing.md, borderRadius: radius.lg, backgroundColor: colors.brandTint },
  heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  ladder: { flexDirection: 'row' },
  line: { position: 'absolute', top: 5, left: '7%', right: '7%', height: 2, backgroundColor: colors.brandSoft },
  rung: { flex: 1, alignItems: 'center', gap: 5 },
  dot: {
    width: 12,
    height: 12,
    borderWidth: 2,
    borderColor: colors.brand,
    borderRadius: 6,
    backgroundColor: colors.surface,
  },
  first: { backgroundColor: colors.brand },
  rungText: { fontSize: 11, color: colors.inkSoft },
  boxes: { flexDirection: 'row', gap: spacing.sm },
  box: { flex: 1, gap: 4, padding: spacing.md, borderRadius: radius.md },
  muted: { borderWidth: 1, borderColor: colors.line },
  tinted: { backgroundColor: colors.brandTint },
  step: { flexDirection: 'row', gap: spacing.md },
}));
