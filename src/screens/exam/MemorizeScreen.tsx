import { useAppDialog } from '@/components/ui';
import { ExamSessionView } from './ExamSessionView';
import { useHandedOverSession } from './useHandedOverSession';

/** Questions with their answers, to be judged by one's own memory. Every judgement is kept at once, so it just ends. */
export function MemorizeScreen() {
  const dialog = useAppDialog();
  const { session, practiceNotice } = useHandedOverSession({ dialog });
  if (!session) return null;
  return (
    <>
      <ExamSessionView session={session} />
      {practiceNotice}
      {dialog.dialog}
    </>
  );
}
