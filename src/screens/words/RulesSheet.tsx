/*
 * Shows a bottom sheet that puts the learner's current plan, worded by the goal text helpers,
 * above fixed text on how reviews are spaced. It only reads from the Wordbooks object, and whether
 * it is open is up to the caller.
 */
import { Text } from 'react-native';
import { AppBottomSheet, createThemedStyles, FeatureGuideCard, font, useAppTheme } from '@/components/ui';
import { dailyAllowanceText, goalContentReadinessNote, goalPlanHeadline } from '@/words/goalTexts';
import { wordbookTitle } from '@/words/progress';
import type { Wordbooks } from './useWordbooks';

type RulesSheetProps = { visible: boolean; words: Wordbooks; onClose(): void };

/** Where the plan leads, and how words come back. */
export function RulesSheet({ visible, words, onClose }: RulesSheetProps) {
  useAppTheme();
  // The title and headline need both active and plan, but the daily allowance line stands outside
  // that condition and is shown even when no wordbook is chosen.
  const { active, plan, todayKey, dailyNewWords } = words;
  // A missing plan and a plan without a note both give a falsy value here, and the paragraph is
  // dropped in either case.
  const readiness = plan && goalContentReadinessNote(plan);
  return (
    <AppBottomSheet visible={visible} title="进度与复习规则" onClose={onClose}>
      {active && plan ? (
        <>
          <Text accessibilityRole="header" style={styles.heading}>
            {wordbookTitle(active)}
          </Text>
          <Text style={styles.text}>{goalPlanHeadline(plan, todayKey)}</Text>
        </>
      ) : null}
      {readiness ? <Text style={styles.text}>{readiness}</Text> : null}
      <Text style={styles.text}>{`${dailyAllowanceText(dailyNewWords)}。换词书不会重置当天额度。`}</Text>
      <Text style={styles.text}>
        当前页只安排这本词书。历史词书的进度保留，可换回来继续学，也可在遗忘曲线中复习已学的词。
      </Text>
      <FeatureGuideCard
        title="遗忘曲线复习节奏"
        description="记住会逐步拉长间隔；模糊不会冒进；忘记会在约 12 小时后回来。真实节奏以每次自评为准。"
        points={['1小时 → 1天 → 2天', '4天 → 7天', '15天 → 30天']}
      />
    </AppBottomSheet>
  );
}

const styles = createThemedStyles((colors) => ({
  heading: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  text: { fontSize: font.body, lineHeight: 24, color: colors.inkSoft },
}));
