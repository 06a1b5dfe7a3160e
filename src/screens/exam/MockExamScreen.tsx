/*
 * Runs the mock exam by joining the handed-over session to its grading, and holds the screen while
 * either forbids leaving.
 */
import { usePreventRemove } from '@react-navigation/native';
import { useAppDialog } from '@/components/ui';
import { ExamSessionView } from './ExamSessionView';
import { useHandedOverSession } from './useHandedOverSession';
import { useMockExamGrading } from './useMockExamGrading';

/** One paper against the clock, from its first question to its grade. */
export function MockExamScreen() {
  const dialog = useAppDialog();
  const { s, dispatch, session, isLockedSession, practiceNotice } = useHandedOverSession({
    dialog,
    // Runs only when called, after `grading` below has been assigned; calling it during this
    // hook's own render would throw.
    submitExam: () => void grading.submitExam(),
  });
  const grading = useMockExamGrading({ s, dispatch, dialog });

  usePreventRemove(isLockedSession || grading.isHeld, () => {
    // With grading held but no locked session, leaving is still stopped, just without this notice.
    if (!isLockedSession) return;
    dialog.showNotice({
      title: '考试进行中',
      tone: 'warning',
      message: '请先点"结束"或"保存进度并退出"，再离开——不然计时会一直跑，进度也可能没保存下来。',
    });
  });

  if (!session) return null;
  const leaveGrading = grading.isHeld ? undefined : () => dispatch({ type: 'SET_SCREEN', screen: 'catalog' });
  return (
    <>
      <ExamSessionView session={{ ...session, leaveGrading }} />
      {practiceNotice}
      {dialog.dialog}
    </>
  );
}
