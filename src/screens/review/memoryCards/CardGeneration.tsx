/*
 * Draws the page for requesting memory cards from a description in free text. It keeps no state of
 * its own: text, progress and errors come from the generation object, and pressing the button
 * calls its submit. Whether pending is null decides which of two views appears.
 */
import { ActivityIndicator, Text, View } from 'react-native';
import {
  type AppDialogApi,
  Button,
  Card,
  createThemedStyles,
  ErrorLine,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Screen,
  spacing,
  TextField,
  useAppTheme,
} from '@/components/ui';
import { memoryCardJobStatusCopy } from '@/memoryCards/memoryCardsUi';
import type { CardGenerationState } from './useCardGeneration';

type CardGenerationProps = { generation: CardGenerationState; dialog: AppDialogApi; onBack(): void };

/** Where the learner says what to memorise. */
export function CardGeneration({ generation, dialog, onBack }: CardGenerationProps) {
  const { colors } = useAppTheme();
  // Two kinds of waiting are kept apart: busy only puts the button into its loading state, while a
  // pending that isn't null replaces the button with the job's status.
  const { text, setText, busy, pending, error, submit } = generation;
  // While a job is pending the text can't be edited and there is no button to submit a second one.
  // The error line stands outside that choice, so it can show in both views.
  return (
    <GlassHeaderScreen title="生成记忆卡" onBack={onBack}>
      <Screen contentStyle={styles.page}>
        <TextField
          label="想背点什么？"
          hint="用自己的话说就行，不用整理成关键词。珀珀会把它拆成一问一答的卡片，之后按遗忘曲线安排复习。"
          placeholder="比如：抗生素的分类和各类代表药、心衰的诊断标准、内科学第三章的重点……"
          value={text}
          onChangeText={setText}
          maxLength={2000}
          multiline
          editable={pending === null}
          inputStyle={styles.input}
        />
        {pending === null ? (
          <Button label="开始生成" full size="lg" loading={busy} onPress={submit} />
        ) : (
          <Card>
            <View accessibilityLiveRegion="polite" style={styles.job}>
              <ActivityIndicator color={colors.brand} />
              <View style={styles.texts}>
                <Text style={styles.status}>{memoryCardJobStatusCopy(pending)}</Text>
                <Text style={styles.hint}>
                  不用在这里等——先去做别的，生成好了会在「计划」里提醒你，点提醒直接开始背。
                </Text>
              </View>
            </View>
          </Card>
        )}
        <ErrorLine text={error} />
      </Screen>
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

/**
 * The header inset is added as top padding so that the content starts below the glass header. Text
 * in the tall input is aligned to the top, as Android would otherwise centre it vertically.
 */
const styles = createThemedStyles((colors) => ({
  page: { gap: spacing.lg, paddingTop: HEADER_CONTENT_INSET },
  input: { minHeight: 150, textAlignVertical: 'top' },
  job: { flexDirection: 'row', alignItems: 'center', gap: spacing.lg },
  texts: { flex: 1, gap: 4 },
  status: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
}));
