/*
 * Starts practice and mock exam sessions by hand, or takes up a saved one, and ends by opening the
 * page that belongs to the mode. A new session is built from the catalog and freshly fetched
 * questions, put down as a handoff, and found again by the request id that travels in the route
 * parameters. Resuming hands a minimal host to the shared saved-session code instead, which calls
 * back with the request id to open.
 */
import { api } from '@/api';
import { examCatalogFrom } from '@/contracts/examCatalog';
import type { ExamSessionState } from '@/exam/session';
import { init } from '@/exam/session';
import { type ExamSessionHandoff, putExamSessionHandoff } from '@/exam/sessionHandoff';
import { examSaveKey } from '@/exam/sessionKeys';
import { savedSessions } from '@/exam/useExamSavedSession';
import { openDestination } from '@/navigation/pendingNavigation';
import type { Person } from './openScreen';

const EXAM_TYPE = 'physician';
/**
 * The session mode doubles as the key to the route name, so a further mode needs an entry here
 * before `open` can accept it.
 */
const PAGES = { exam: '模拟考场', memorize: '考点背诵' } as const;

const open = (mode: ExamSessionHandoff['mode'], requestId: number) =>
  openDestination({ route: PAGES[mode], params: { requestId } });

async function loadCatalog(token: string) {
  return examCatalogFrom(await api.getExamCatalog(token));
}

/** For journeys while the learning tab starts no sessions yet: `each` questions of every type of a unit. */
export async function startSession({ token }: Person, mode: ExamSessionHandoff['mode'], unitId: string, each: number) {
  const catalog = await loadCatalog(token);
  const unit = catalog.structures[EXAM_TYPE].units.find(({ id }) => id === unitId);
  // An unknown `unitId` leaves this empty, because the loop below then has no types to go through.
  const questions: ExamSessionHandoff['questions'] = [];
  for (const questionType of unit?.questionTypes ?? []) {
    // Requests run one after another, so questions stay grouped in the unit's order of types. With
    // `each` 2 and three types, three requests ask for 2 questions apiece.
    const scope = { examType: EXAM_TYPE, unit: unit?.name, questionType, difficulty: 'random', mode };
    const wish = { ...scope, count: each, excludeIds: [], supportsMultipleAnswer: true };
    questions.push(...(await api.getExamQuestions(token, wish)).questions);
  }
  const config = {
    examType: EXAM_TYPE,
    unitId,
    subject: '',
    chapter: '',
    questionType: 'random',
    difficulty: 'random',
  };
  // The same number must go into the handoff and the route, and the handoff is stored before the
  // page opens.
  const requestId = Date.now();
  putExamSessionHandoff({ requestId, mode, config, catalog, questions, disclaimer: '' });
  open(mode, requestId);
}

/** Takes up the exam that this phone has kept. */
export async function resumeExam({ token, id }: Person) {
  const s: ExamSessionState = { ...init, catalog: await loadCatalog(token) };
  // No screen is mounted behind this host, so dispatched actions and notices are dropped.
  const host = { s, saveKey: examSaveKey(id), dispatch: () => undefined, showNotice: () => undefined };
  await savedSessions.resume(host, (requestId) => open('exam', requestId));
}
