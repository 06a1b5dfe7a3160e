/*
 * Lays out the start page of the mock exam: the rules, the topic, a row to resume a begun paper
 * and the button to prepare a new one. It holds no state; the draft, the topic and the progress of
 * the preparation come from the `exam` object, and presses go back to it. Without a wordbook the
 * picker is left out and the start button is disabled, but a stored draft can still be resumed.
 */
import { Text, View } from 'react-native';
import {
  Button,
  createThemedStyles,
  FeatureGuideCard,
  font,
  NavRow,
  RowGroup,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { type LearningWordbook, WORDBOOK_SCOPE_LABELS } from '@/contracts/words';
import { EnglishTopicPicker } from './EnglishTopicPicker';
import type { EnglishMockExam } from './useEnglishMockExam';

/**
 * The first entry is rendered in the heading style, the others as plain rules. The texts double as
 * React keys, so they must differ from each other. Length and size are written out here and in the
 * guide card, and the 17 again in the resume row, so they have to change together.
 */
const RULES = [
  '25 分钟 · 17 题',
  '• 答题时不显示对错，交卷后统一评分',
  '• 自动保存进度，离开后计时继续',
  '• 题目优先复用共享题库，缺少时按需生成',
];

type ExamAreaProps = { wordbook: LearningWordbook | null; exam: EnglishMockExam };

/** The way into the English paper, or back to the one that was begun. */
export function ExamArea({ wordbook, exam }: ExamAreaProps) {
  useAppTheme();
  const { draft, preparing, step, topic, setTopic } = exam;
  // A `step` text wins over both fixed labels, so the button can tell how far the preparation is.
  // With `step` null the label depends on the draft alone.
  const startLabel = step ?? (draft ? '重新准备一套试卷' : '开始模拟考试');
  return (
    <>
      <FeatureGuideCard title="英语模拟考试" description="25 分钟 · 17 题 · 单项选择 8 + 完形 5 + 阅读 4" />
      <View style={styles.rules}>
        {RULES.map((rule, at) => (
          <Text key={rule} style={at === 0 ? styles.size : styles.rule}>
            {rule}
          </Text>
        ))}
      </View>
      {wordbook ? (
        <EnglishTopicPicker
          scope={wordbook.scope}
          scopeLabel={WORDBOOK_SCOPE_LABELS[wordbook.scope]}
          value={topic}
          onChange={setTopic}
          disabled={preparing}
        />
      ) : null}
      {draft ? (
        <RowGroup>
          <NavRow
            icon="play-circle-outline"
            title={`继续上次模拟考 · ${WORDBOOK_SCOPE_LABELS[draft.bundle.scope]}`}
            subtitle={`${draft.bundle.topic} · 已答 ${Object.keys(draft.answers).length}/17 题，计时未暂停`}
            last
            onPress={exam.resume}
          />
        </RowGroup>
      ) : null}
      <Button
        label={startLabel}
        icon={preparing ? 'hourglass-outline' : 'timer-outline'}
        size="lg"
        full
        variant={draft ? 'secondary' : 'primary'}
        disabled={!wordbook || preparing}
        onPress={() => void exam.confirmStart()}
      />
      <Text style={styles.footnote}>
        若本机没有完整缓存，首次准备试卷需要联网并可能使用 AI；未授权时会按现有授权流程处理。
      </Text>
    </>
  );
}

const styles = createThemedStyles((colors) => ({
  rules: { gap: spacing.xs },
  size: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  rule: { fontSize: font.body, lineHeight: 24, color: colors.inkSoft },
  footnote: { fontSize: font.small, lineHeight: 20, textAlign: 'center', color: colors.muted },
}));
