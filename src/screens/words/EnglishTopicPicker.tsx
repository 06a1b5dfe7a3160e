/*
 * Shows the current topic as a row and opens a bottom sheet of radio choices to change it. The
 * topic belongs to the parent: it comes in as `value` and a new pick goes out through `onChange`,
 * while the local state tells whether the sheet is open. Both the shown topic and the choices are
 * looked up by the wordbook's scope.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import {
  AppBottomSheet,
  Card,
  createThemedStyles,
  font,
  RadioRow,
  SelectorRow,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { WordbookScope } from '@/contracts/words';
import { englishTopicOptions, resolveEnglishTopic } from '@/words/englishTopics';

type EnglishTopicPickerProps = {
  scope: WordbookScope;
  scopeLabel: string;
  value: string;
  onChange(topic: string): void;
  disabled?: boolean;
};

/** What the next questions are about. Their level is that of the wordbook. */
export function EnglishTopicPicker({ scope, scopeLabel, value, onChange, disabled = false }: EnglishTopicPickerProps) {
  useAppTheme();
  const [open, setOpen] = useState(false);
  // One resolved topic serves the row, its spoken label and the selected radio, so these agree
  // even where it differs from the raw `value`.
  const shown = resolveEnglishTopic(scope, value);
  return (
    <View style={styles.picker}>
      <Text style={styles.hint}>{`出题范围 · ${scopeLabel}（跟随当前词书）`}</Text>
      <Card padding={0} style={styles.card}>
        <SelectorRow
          label="出题主题"
          value={shown}
          accessibilityLabel={`选择出题主题，当前${shown}`}
          expanded={open}
          last
          disabled={disabled}
          onPress={() => setOpen(true)}
        />
      </Card>
      <Text style={styles.hint}>主题决定题目内容，不是试卷名称；更换考试级别请使用上方「换词书」。</Text>
      <AppBottomSheet visible={open} title="选择出题主题" onClose={() => setOpen(false)}>
        <View role="radiogroup" aria-label="出题主题">
          {englishTopicOptions(scope).map((topic, at, { length }) => (
            <RadioRow
              key={topic}
              title={topic}
              selected={topic === shown}
              disabled={disabled}
              last={at === length - 1}
              onPress={() => {
                // Dismissing the sheet runs `onClose` alone, so the parent hears of a topic when a
                // row is pressed, even the one already selected.
                onChange(topic);
                setOpen(false);
              }}
            />
          ))}
        </View>
      </AppBottomSheet>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  picker: { gap: spacing.sm },
  card: { paddingHorizontal: spacing.lg },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
}));
