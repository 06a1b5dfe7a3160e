/*
 * Loads the questions answered wrongly, groups them by exam type and subject, and lists one row
 * per group under a summary. Groups and miss counts are derived again on each render, so they
 * follow whatever page.data holds. Redo buttons hand the whole list or one group to onRedo, while
 * the manage buttons set a filter that opens ReviewManagementModal. A change made there reloads
 * the page, and the groups with it.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { api } from '@/api';
import { ReviewManagementModal } from '@/components/review/ReviewManagementModal';
import {
  Button,
  Card,
  createThemedStyles,
  DataState,
  EmptyState,
  font,
  GlassHeaderScreen,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { TopList } from '@/components/ui/TopList';
import { useServerData } from '@/components/useServerData';
import type { ExamCatalog } from '@/contracts/examCatalog';
import type { WrongQuestion } from '@/contracts/examQuestion';
import type { ReviewWrongBookFilter } from '@/contracts/reviewManagement';
import { ownEntry } from '@/core/text';

type WrongBookProps = {
  catalog: ExamCatalog | null;
  /** For questions that don't say. */
  examType: string;
  /**
   * Receives either all loaded questions or those of a single group.
   */
  onRedo(questions: readonly WrongQuestion[]): void;
  onBack(): void;
};

type Group = { key: string; examType: string; subject: string; questions: WrongQuestion[] };

/**
 * A Map keeps insertion order, so groups appear in the order of their first question, and
 * questions keep their order within a group.
 */
function groupsOf(questions: readonly WrongQuestion[], fallback: string): Group[] {
  const groups = new Map<string, Group>();
  for (const question of questions) {
    // These defaults replace undefined only, not null or ''. With fallback 'x', a question lacking
    // both fields gets the key 'x::其他' and joins the questions that name those values themselves.
    const { examType = fallback, subject = '其他' } = question;
    const key = `${examType}::${subject}`;
    const group = groups.get(key) ?? { key, examType, subject, questions: [] };
    group.questions.push(question);
    // Setting an existing key again keeps its place in the Map, so new and known groups can share
    // this path.
    groups.set(key, group);
  }
  return [...groups.values()];
}

/**
 * A question without a count was still missed once, so it counts as 1: counts of 3, none and 2
 * give 3. The leading 0 covers an empty list, where Math.max would otherwise return -Infinity.
 */
const mostMisses = (questions: readonly WrongQuestion[]) =>
  Math.max(0, ...questions.map(({ wrongCount }) => wrongCount ?? 1));

/**
 * Serves as the request's failure text and also replaces the message of whatever error the page
 * reports.
 */
const UNREAD = '网络不太顺畅（挂加速器/VPN 时容易断）。你的错题都在，重试一下就好。';

/** What was answered wrongly and waits to be answered right. */
export function WrongBook({ catalog, examType, onRedo, onBack }: WrongBookProps) {
  useAppTheme();
  // Null keeps the modal closed. An empty object opens it for all wrong questions, labelled 全部错题;
  // a group's row fills in examType and subject to narrow it.
  const [managed, setManaged] = useState<ReviewWrongBookFilter | null>(null);
  const page = useServerData({
    ask: (token) => api.getExamWrong(token, true, true),
    failed: UNREAD,
  });
  // Empty both before an answer and after an empty one. The list's empty slot therefore checks
  // page.data itself: an empty array is truthy and shows the all-done state, while missing data
  // shows loading or the error.
  const questions = page.data ?? [];
  const groups = groupsOf(questions, examType);
  // Falls back to the raw type while the catalogue is null or has no entry for it, so a group
  // always has some label.
  const examLabel = (type: string) => ownEntry(catalog?.exams ?? {}, type) ?? type;
  const most = mostMisses(questions);

  return (
    <GlassHeaderScreen
      title="错题本"
      onBack={onBack}
      right={
        <Button
          label="管理"
          accessibilityLabel="管理全部错题及已归档内容"
          size="sm"
          variant="secondary"
          onPress={() => setManaged({})}
        />
      }
    >
      <TopList
        data={groups}
        keyExtractor={({ key }) => key}
        gap={spacing.sm}
        header={
          questions.length > 0 ? (
            <View style={styles.head}>
              <Card style={styles.summary}>
                <Text accessibilityRole="header" style={styles.title}>
                  当前 {questions.length} 道待巩固
                </Text>
                <Text style={styles.hint}>
                  {groups.length} 个科目分组{most > 1 ? ` · 单题最高错 ${most} 次` : ''}
                </Text>
                <Button label="重做当前错题" full onPress={() => onRedo(questions)} />
              </Card>
              <Text style={styles.hint}>本页最多显示50道，全部错题与已归档内容可在右上角「管理」查看。</Text>
              <Text accessibilityRole="header" style={styles.title}>
                按科目巩固 <Text style={styles.hint}>{groups.length} 组</Text>
              </Text>
            </View>
          ) : null
        }
        empty={
          page.data ? (
            <EmptyState
              icon="checkmark-circle-outline"
              title="暂时没有待巩固的错题"
              hint="做错的题会自动收进来，答对后移出。你可以先去练一组。"
              action={<Button label="返回学习" variant="secondary" onPress={onBack} />}
            />
          ) : (
            // Whatever went wrong, the first thing to know is that no question is lost.
            <DataState page={{ ...page, error: page.error && UNREAD }} failed="没加载出来～" />
          )
        }
        renderItem={({ item }) => {
          // The highest count within this group, not the page's. It is shown only above 1: a group
          // with counts 1 and 1 shows just the number of questions.
          const misses = mostMisses(item.questions);
          const exam = examLabel(item.examType);
          // Redo and manage are siblings rather than nested, so pressing manage doesn't also start
          // a redo.
          return (
            <View style={styles.group}>
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={`重做${exam}的${item.subject}错题，共${item.questions.length}道`}
                onPress={() => onRedo(item.questions)}
                style={({ pressed }) => [styles.way, pressed && styles.pressed]}
              >
                <Text style={styles.subject}>{item.subject}</Text>
                <Text style={styles.hint}>{exam}</Text>
                <Text style={styles.redo}>
                  重做 {item.questions.length} 道{misses > 1 ? ` · 最高错 ${misses} 次` : ''}
                </Text>
              </Pressable>
              <Button
                label="管理"
                accessibilityLabel={`管理${exam}的${item.subject}错题`}
                size="sm"
                variant="ghost"
                onPress={() => setManaged({ examType: item.examType, subject: item.subject })}
              />
            </View>
          );
        }}
      />
      {managed ? (
        <ReviewManagementModal
          initialScope="wrong_question"
          wrongBook={managed}
          scopeLabel={managed.examType ? `${examLabel(managed.examType)} · ${managed.subject}` : '全部错题'}
          onClose={() => setManaged(null)}
          onChanged={() => void page.reload()}
        />
      ) : null}
    </GlassHeaderScreen>
  );
}

/**
 * `hint` sets its weight explicitly because one hint sits inside a bold title, and nested Text
 * inherits the parent's style.
 */
const styles = createThemedStyles((colors) => ({
  head: { gap: spacing.md },
  summary: { gap: spacing.sm },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, fontWeight: font.w_regular, color: colors.muted },
  group: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.lg,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  way: { flex: 1 },
  pressed: { opacity: 0.7 },
  subject: { fontSize: font.h3, fontWeight: font.w_semibold, color: colors.ink },
  redo: { marginTop: 4, fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
}));
