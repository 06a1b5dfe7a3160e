/*
 * Chooses between waiting for grades, the result and the question page, following
 * `session.s.screen`. The question page stacks a top bar, a scrolling body and a floating bar,
 * with the confidence sheet, the answer sheet, the note dialog and general dialogs above them. All
 * of these read the same session bundle and call back into it. What appears under a question
 * depends on three flags: feedback given, short answer, and answer key still pending.
 */
import { useLayoutEffect, useRef } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { PracticeAnswerSyncStatus } from '@/components/PracticeAnswerSyncStatus';
import { SaveToMipoNotesModal } from '@/components/SaveToMipoNotesModal';
import {
  createThemedStyles,
  dragToHideKeyboard,
  font,
  radius,
  spacing,
  useAppDialog,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { usePracticeAnswerSync } from '@/components/usePracticeAnswerSync';
import type { ExamQuestion } from '@/contracts/examQuestion';
import { BlurTarget, type BlurTargetRef } from '@/native/blur';
import { useAuth } from '@/session/authContext';
import { AnswerFeedback } from './AnswerFeedback';
import { AnswerSheet } from './AnswerSheet';
import { ConfidenceSheet } from './ConfidenceSheet';
import { GradingWait } from './GradingWait';
import { QuestionBody } from './QuestionBody';
import { asksForMemory, SessionNavBar } from './SessionNavBar';
import { SessionResult } from './SessionResult';
import { SessionTopBar } from './SessionTopBar';
import { ShortAnswer } from './ShortAnswer';
import type { ExamSessionViewBundle } from './sessionBundle';

type ViewProps = { session: ExamSessionViewBundle };

/** The one screen on which questions are answered, waited for and looked back at. It only draws; its host decides. */
export function ExamSessionView({ session }: ViewProps) {
  // `grading` and `result` need no current question. `answering` does, so without `session.q`
  // nothing is drawn, and `Answering` can rely on having one.
  const { screen } = session.s;
  if (screen === 'grading') return <GradingWait onLeave={session.leaveGrading} />;
  if (screen === 'result') return <SessionResult session={session} />;
  return screen === 'answering' && session.q ? <Answering session={session} question={session.q} /> : null;
}

/** What the floating bar covers, with and without the question about memory. */
const BAR_SPACE = { one: 88, two: 152 };

function Answering({ session, question }: ViewProps & { question: ExamQuestion }) {
  useAppTheme();
  const { token } = useAuth();
  // One dialog instance serves this page: the answer sheet opens notices through it, and they
  // become visible because `dialog.dialog` is rendered at the end.
  const dialog = useAppDialog();
  const { gutter, contentMaxWidth } = useResponsiveLayout();
  // `fb` opens the part after answering. `isPending` then puts a notice in place of
  // `AnswerFeedback`, and `isSA` leaves that component out altogether because `ShortAnswer` stands
  // for it.
  const { s, fb, isSA, isPending, questionNoteCapture, setQuestionNoteCapture } = session;
  // Shared by two siblings: `BlurTarget` attaches it to the page body, and the navigation bar uses
  // it as the source of its blur. The bar has to stay outside that body, so it doesn't blur
  // itself.
  const body: BlurTargetRef = useRef(null);
  // The scroll view stays mounted from question to question and would keep its old offset.
  // Resetting it in a layout effect happens before the new question is painted, so no jump is
  // seen.
  const scroller = useRef<ScrollView>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each question begins at its first line
  useLayoutEffect(() => scroller.current?.scrollTo({ y: 0, animated: false }), [question.id]);
  // With a `dockAvoidance` of 34 the content ends 122 points above the bottom, or 186 when the
  // question about memory is asked.
  const paddingBottom = session.dockAvoidance + (asksForMemory(session) ? BAR_SPACE.two : BAR_SPACE.one);

  return (
    <View style={styles.page}>
      <SessionTopBar session={session} />
      <BlurTarget ref={body} style={styles.fill}>
        <ScrollView
          {...dragToHideKeyboard}
          ref={scroller}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={[
            styles.content,
            { maxWidth: contentMaxWidth, paddingHorizontal: gutter, paddingBottom },
          ]}
        >
          {s.mode === 'exam' ? null : <HeldUpAnswers />}
          <QuestionBody session={session} question={question} />
          {isSA ? <ShortAnswer session={session} question={question} /> : null}
          {fb && isPending ? (
            <Text style={styles.pending}>
              🕓 本题的答案和解析还在整理中——你的作答已记下，补齐后会在「计划」里提醒你回来看～
            </Text>
          ) : null}
          {fb && !isSA && !isPending ? <AnswerFeedback session={session} question={question} /> : null}
        </ScrollView>
      </BlurTarget>
      <SessionNavBar session={session} blurTarget={body} />
      <ConfidenceSheet session={session} />
      <AnswerSheet session={session} dialog={dialog} />
      <SaveToMipoNotesModal
        visible={questionNoteCapture !== null}
        token={token}
        source={questionNoteCapture}
        onClose={() => setQuestionNoteCapture(null)}
        onSaved={session.handleQuestionNoteSaved}
      />
      {dialog.dialog}
    </View>
  );
}

/** Each answer waits for a moment. To say so every time would make the question jump under the eyes. */
function HeldUpAnswers() {
  // Up to two waiting answers stay unmentioned and the third brings up the status. An error shows
  // it at once, whatever the count.
  const { pending, error } = usePracticeAnswerSync();
  return error || pending > 2 ? <PracticeAnswerSyncStatus /> : null;
}

/**
 * `content` fills a narrow screen, while the `maxWidth` given at render time caps it on a wide one
 * and `alignSelf` centres it.
 */
const styles = createThemedStyles((colors) => ({
  page: { flex: 1, backgroundColor: colors.bg },
  fill: { flex: 1 },
  content: { width: '100%', alignSelf: 'center', gap: spacing.lg, paddingTop: spacing.sm },
  pending: {
    padding: spacing.lg,
    borderRadius: radius.lg,
    fontSize: font.body,
    lineHeight: 23,
    color: colors.inkSoft,
    backgroundColor: colors.infoTint,
  },
}));
