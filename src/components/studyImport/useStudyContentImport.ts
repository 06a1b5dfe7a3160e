/*
 * Runs an import through its phases, from picking files to the finished candidates. A start does
 * one of three things: it reads PDFs that have no transcript yet, asks again for the review of a
 * session already uploaded, or performs a full upload. An import with PDFs therefore takes two
 * starts, with a look at the transcripts between them. After the upload, platform processing is
 * followed by polling, while the other way runs both chosen models and hands in their result. Refs
 * hold what running code must read after an await; state holds what is shown.
 */
import { useEffect, useRef, useState } from 'react';
import { aiFailureText } from '@/ai/aiFeature';
import { isImageRecognitionInterceptedError } from '@/ai/imageRecognition';
import type { AppDialogApi } from '@/components/ui';
import { useMaterialDocumentImport } from '@/components/useMaterialDocumentImport';
import {
  type ImportIntent,
  type ImportProcessing,
  LARGEST_IMPORTED_PDF,
  LONGEST_IMPORT_TEXT,
  MOST_IMPORTED_PAGES,
  type StudyContentImportCandidate,
  type StudyContentImportFile,
  type StudyContentImportReviewCounts,
} from '@/contracts/studyImport';
import { useGeneration } from '@/core/generation';
import { useBusyAction, useStableCallback } from '@/core/react';
import { ownEntry } from '@/core/text';
import { useForegroundPolling } from '@/navigation/useForegroundPolling';
import { useAuth } from '@/session/authContext';
import { STUDY_CONTENT_IMPORT_REASON_COPY } from '@/studyContent/importCapability';
import {
  pickStudyContentImportFiles,
  type StagedStudyImportPdfTranscript,
  stageStudyImportPdfTranscript,
} from '@/studyContent/importFiles';
import {
  cancelStudyContentImportSession,
  completeStudyContentImportByok,
  confirmStudyContentImportCandidate,
  createStudyContentImportIdempotencyKey,
  createStudyContentImportSession,
  deleteStudyContentImportCandidate,
  getStudyContentImportByokPlan,
  getStudyContentImportCandidates,
  getStudyContentImportReviewStatus,
  preflightStudyContentImport,
  queueStudyContentImportPlatformReview,
  type StudyContentImportTransportError,
  uploadStudyContentImportFile,
  withdrawStudyContentImportCandidate,
} from '@/studyContent/importProtocol';
import { runStudyContentImportByokReview } from '@/studyContent/importReview';
import type { ImportModels } from './useImportModels';

export type StudyContentImportPhase =
  | 'idle'
  | 'preparing_pdf'
  | 'preflighting'
  | 'creating'
  | 'uploading'
  | 'queueing'
  | 'modeling'
  | 'reviewing'
  | 'completed'
  | 'failed'
  | 'cancelled';

/**
 * 'reviewing' is left out: by then the start action has ended and only polling goes on.
 */
export const BUSY_PHASES: readonly StudyContentImportPhase[] = [
  'preparing_pdf',
  'preflighting',
  'creating',
  'uploading',
  'queueing',
  'modeling',
];

const POLL_MS = 2500;
const NO_COUNTS: StudyContentImportReviewCounts = { accepted: 0, rejected: 0, retry: 0 };
/**
 * The entries share one call shape, token and id in and the changed candidate out.
 * `actOnCandidate` relies on that, and the type below grows with each new key.
 */
const ACTIONS = {
  confirm: confirmStudyContentImportCandidate,
  delete: deleteStudyContentImportCandidate,
  withdraw: withdrawStudyContentImportCandidate,
};
export type CandidateAction = keyof typeof ACTIONS;

/** The user has cancelled, or has left for another kind of import. */
class Interrupted extends Error {}

/**
 * The caller owns `files`; the hook replaces or empties them only through `onFiles`.
 */
type Import = {
  intent: ImportIntent;
  processing: ImportProcessing;
  models: ImportModels;
  files: readonly StudyContentImportFile[];
  onFiles(files: StudyContentImportFile[]): void;
  dialog: AppDialogApi;
};

/**
 * One import, from the files to what came of them. Another kind of import or another account is another one: give its
 * component a `key` of its own.
 */
export function useStudyContentImport({ intent, processing, models, files, onFiles, dialog }: Import) {
  const { token, accountId } = useAuth();
  const material = useMaterialDocumentImport(token, accountId, dialog.showDialog);
  const runs = useGeneration();
  // Counted apart from runs, so that a cancel does not outdate the run it stops. That run must
  // still count as current to settle on the 'cancelled' phase.
  const cancels = useGeneration();
  const { busy: running, run } = useBusyAction();
  const acting = useBusyAction();
  // A ref, because an import already under way has to see the change without waiting for a render.
  const cancelled = useRef(false);
  /** The session that holds all files, until it is known that its review has begun. */
  const whole = useRef<string | null>(null);
  // The same list as `transcripts`, but readable in the middle of a run and at unmount. Change
  // both through `show`, or they drift apart.
  const staged = useRef<StagedStudyImportPdfTranscript[]>([]);
  const [transcripts, setTranscripts] = useState<readonly StagedStudyImportPdfTranscript[]>([]);
  const [phase, setPhase] = useState<StudyContentImportPhase>('idle');
  const [message, setMessage] = useState('');
  const [uploaded, setUploaded] = useState(0);
  const [sessionId, setSessionId] = useState<string | null>(null);
  const [step, setStep] = useState<'primary' | 'secondary' | null>(null);
  const [counts, setCounts] = useState(NO_COUNTS);
  const [candidates, setCandidates] = useState<StudyContentImportCandidate[]>([]);
  const [busyCandidate, setBusyCandidate] = useState<string | null>(null);

  const show = (list: StagedStudyImportPdfTranscript[]) => {
    staged.current = list;
    setTranscripts(list);
  };
  // Disposal comes before `show([])`, since it walks the list that `show` empties.
  function clearPreparedPdfs() {
    for (const { dispose } of staged.current) void dispose();
    material.discardPending();
    show([]);
  }
  useEffect(
    () => () => {
      // Reads the ref at unmount. With no dependencies, the `transcripts` seen from here would
      // still be the empty list of the first render.
      for (const { dispose } of staged.current) void dispose();
    },
    [],
  );
  // When the AI helper returns null the text becomes empty, so no message is shown for that
  // failure. A thrown value that is not an Error gets the fallback.
  const textOf = (error: unknown, fallback: string) =>
    error instanceof Error ? (aiFailureText(error, error.message || fallback) ?? '') : fallback;

  async function chooseFiles() {
    setMessage('');
    try {
      const picked = await pickStudyContentImportFiles();
      // A dismissed picker leaves the present files and their transcripts untouched; clearing
      // starts only once there is a new selection.
      if (!picked) return;
      clearPreparedPdfs();
      // The kept session holds the former files, and the next start would otherwise review those.
      whole.current = null;
      onFiles(picked);
    } catch (error) {
      setMessage(textOf(error, '文件没有选好，请重新选择。'));
    }
  }

  // A transcript belongs to a PDF through the original uri. Once each PDF has one, this list is
  // empty and the next start goes on to send.
  const unprepared = files.filter(
    ({ format, uri }) => format === 'pdf' && !transcripts.some(({ originalUri }) => originalUri === uri),
  );

  // The common end of both ways of processing; the transcripts are no longer needed once
  // candidates exist.
  function finish(found: StudyContentImportCandidate[]) {
    setCandidates(found);
    clearPreparedPdfs();
    setPhase('completed');
  }

  /** Every PDF is read first, to be looked at before it goes anywhere. */
  async function preparePdfs(own: string, check: () => void) {
    setPhase('preparing_pdf');
    // Refused files are turned away before the reading begins. The token is dropped here, because
    // `upload` checks again with the files it really sends.
    await preflight(own, files);
    check();
    for (const pdf of unprepared) {
      const { uri, name, mimeType, sizeBytes: size } = pdf;
      const limits = {
        maxPages: MOST_IMPORTED_PAGES,
        maxBytes: LARGEST_IMPORTED_PDF,
        maxExtractedChars: LONGEST_IMPORT_TEXT,
        fullTextOnly: true,
      };
      const read = await material.importFile(own, { uri, name, mimeType, size }, 'transcription', limits);
      check();
      // No result ends the run without a message. PDFs read before this one stay staged, so the
      // next start continues with the rest.
      if (!read) return setPhase('idle');
      const transcript = await stageStudyImportPdfTranscript(pdf, read);
      // Listed before the check, so that an interruption at this point does not leave the
      // transcript outside the list that gets disposed.
      show([...staged.current, transcript]);
      check();
    }
    setMessage('PDF 已完整读取。请核对下方来源预览，再点上传进入原有审核流程。');
    setPhase('idle');
  }

  // Gives the admission token or throws with the wording for the reason, so callers need no branch
  // for a refusal.
  async function preflight(own: string, chosen: readonly StudyContentImportFile[]) {
    const { accepted, reason, byokAdmissionToken } = await preflightStudyContentImport(own, {
      intent,
      processing,
      files: chosen,
    });
    if (accepted) return byokAdmissionToken;
    throw new Error(ownEntry(STUDY_CONTENT_IMPORT_REASON_COPY, reason) ?? '文件预检没有通过。');
  }

  /** Its answer can get lost. Asking again for the same files makes no second set of cards of them. */
  async function beginReview(own: string, id: string, check: () => void) {
    setPhase('queueing');
    await queueStudyContentImportPlatformReview(own, id).catch((error: StudyContentImportTransportError) => {
      // Status 0 keeps the session, and the next start only repeats this request. With another
      // status it is forgotten, and the next start uploads anew.
      if (error.status !== 0) whole.current = null;
      throw error;
    });
    // Forgotten before the check: the request has gone through, so an interruption now must not
    // lead to a second one.
    whole.current = null;
    check();
    setPhase('reviewing');
  }

  async function upload(own: string, userId: string, check: () => void) {
    // A PDF is replaced by its transcript file and other files go as they are. The order is kept,
    // since uploads below are addressed by index.
    const sent = files.map((file) => staged.current.find(({ originalUri }) => originalUri === file.uri)?.file ?? file);
    setPhase('preflighting');
    const byokAdmissionToken = await preflight(own, sent);
    check();
    setPhase('creating');
    // Made anew for each full upload, so a later attempt is not taken for a repeat of this one.
    const idempotencyKey = createStudyContentImportIdempotencyKey();
    const wish = { intent, processing, files: sent, byokAdmissionToken, idempotencyKey };
    const { id } = await createStudyContentImportSession(own, wish);
    // From here on `cancelImport` has an id to work with; without one it returns at once.
    setSessionId(id);
    check();
    setPhase('uploading');
    // One file at a time, with a check after each, so a cancel stops before the next file. The
    // progress shown is the count the server reports.
    for (const [index, file] of sent.entries()) {
      const session = await uploadStudyContentImportFile(own, id, index, file);
      check();
      setUploaded(session.uploadedFileCount);
    }
    if (processing === 'platform') {
      // Set only after the last file, because a start that finds it skips the upload altogether.
      whole.current = id;
      return beginReview(own, id, check);
    }
    setPhase('modeling');
    const { primary: primaryChoice, secondary: secondaryChoice } = models;
    if (!primaryChoice || !secondaryChoice) throw new Error('请先选择两个不同的模型。');
    const plan = await getStudyContentImportByokPlan(own, id);
    check();
    const choices = { primaryChoice, secondaryChoice };
    const review = await runStudyContentImportByokReview({ userId, plan, files: sent, ...choices, onPhase: setStep });
    check();
    // The models' result is handed in first, and the candidates are fetched afterwards.
    setCounts(await completeStudyContentImportByok(own, id, { planToken: plan.planToken, ...review }));
    check();
    const found = await getStudyContentImportCandidates(own, id);
    check();
    finish(found);
  }

  const startImport = () =>
    run(async () => {
      if (!token || !accountId || files.length === 0) return;
      // Outdates any earlier run, whose next check then throws and whose catch changes nothing.
      const isCurrent = runs.next();
      cancelled.current = false;
      // Called after awaits; throwing leaves the nested steps in one go, so they need no result
      // for "stopped".
      const check = () => {
        if (!isCurrent() || cancelled.current) throw new Interrupted();
      };
      setMessage('');
      setUploaded(0);
      setStep(null);
      try {
        // Order matters: a PDF without a transcript must not reach the upload, and a session
        // waiting for its review must not be uploaded twice.
        if (unprepared.length > 0) await preparePdfs(token, check);
        else if (whole.current) await beginReview(token, whole.current, check);
        else await upload(token, accountId, check);
      } catch (error) {
        if (!isCurrent()) return;
        if (isImageRecognitionInterceptedError(error)) setPhase('idle');
        else if (cancelled.current) setPhase('cancelled');
        else {
          setMessage(textOf(error, '导入没有完成，请稍后重试。'));
          setPhase('failed');
        }
      }
    });

  // Leaving 'reviewing' is what ends the polling, so both outcomes below must set another phase.
  useForegroundPolling({
    enabled: phase === 'reviewing' && token !== null && sessionId !== null,
    intervalMs: POLL_MS,
    async poll({ isCurrent }) {
      if (!token || !sessionId) return;
      try {
        const { review } = await getStudyContentImportReviewStatus(token, sessionId);
        if (!isCurrent()) return;
        // Removes the message of an earlier poll that failed.
        setMessage('');
        setCounts(review);
        if (review.status === 'completed') {
          // If this request fails, the phase is still 'reviewing', and a later poll tries again.
          const found = await getStudyContentImportCandidates(token, sessionId);
          if (isCurrent()) finish(found);
        } else if (review.status === 'failed') {
          setMessage(review.failureCode ? `审核未完成：${review.failureCode}` : '审核没有完成，请稍后重试。');
          setPhase('failed');
        }
      } catch (error) {
        // A failed poll is only reported. The review itself may be going on, so the phase stays.
        if (isCurrent()) setMessage(textOf(error, '暂时没拿到审核进度。'));
      }
    },
  });

  async function cancelImport() {
    if (!token || !sessionId) return;
    // Set before the request, so the running import stops at its next check without waiting for
    // the server's answer.
    cancelled.current = true;
    whole.current = null;
    const isCurrent = cancels.next();
    try {
      await cancelStudyContentImportSession(token, sessionId);
      // Other files may have been chosen for another kind of import.
      if (!isCurrent()) return;
      setPhase('cancelled');
      clearPreparedPdfs();
      onFiles([]);
      setUploaded(0);
      setSessionId(null);
    } catch (error) {
      setMessage(textOf(error, '取消没有完成，请稍后重试。'));
    }
  }

  // The server's answer replaces the candidate with the same id, and the others keep their place.
  // After a failure the list is unchanged and only the message tells of it.
  const actOnCandidate = useStableCallback(({ id }: StudyContentImportCandidate, action: CandidateAction) =>
    acting.run(async () => {
      if (!token) return;
      setBusyCandidate(id);
      setMessage('');
      try {
        const changed = await ACTIONS[action](token, id);
        setCandidates((held) => held.map((one) => (one.id === changed.id ? changed : one)));
      } catch (error) {
        setMessage(textOf(error, '候选状态没有更新，请稍后重试。'));
      } finally {
        setBusyCandidate(null);
      }
    }),
  );

  // `canCancel` needs a session and excludes the phases in which the review is running or the
  // import has ended. After 'failed' it stays true, so the session left behind can still be
  // cancelled.
  return {
    phase,
    message,
    uploaded,
    step,
    counts,
    candidates,
    busyCandidate,
    transcripts,
    hasUnprepared: unprepared.length > 0,
    running,
    canCancel: sessionId !== null && !['reviewing', 'completed', 'cancelled'].includes(phase),
    chooseFiles,
    startImport,
    cancelImport,
    actOnCandidate,
  };
}

export type StudyContentImport = ReturnType<typeof useStudyContentImport>;
