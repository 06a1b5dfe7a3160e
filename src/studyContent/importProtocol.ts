/*
 * Talks to the import service over HTTP: it checks a batch, opens a session, uploads files into
 * it, asks for a review and then works on the candidates and the library. JSON calls go through
 * `ask`, while the upload hands `request` a sender of its own, so both share one time limit, one
 * set of common headers and one way of failing. Nothing is kept between calls: the caller passes
 * the token each time and holds on to the session and candidate ids. A part taken out of an answer
 * is tested for being a record or a list, not for the fields inside it.
 */
import { getAppBuildIdentityHeaders } from '@/api/appBuildIdentityHeaders';
import { getApiBaseUrl } from '@/api/baseUrls';
import type {
  ImportIntent,
  ImportProcessing,
  StudyContentImportByokCompletion,
  StudyContentImportByokPlan,
  StudyContentImportCandidate,
  StudyContentImportFile,
  StudyContentImportPreflight,
  StudyContentImportReviewCounts,
  StudyContentImportReviewStatus,
  StudyContentImportSession,
  StudyContentLibraryPage,
  StudyContentLibrarySource,
} from '@/contracts/studyImport';
import { withTimeout } from '@/core/clock';
import { isRecord, type JsonRecord } from '@/core/text';
import { files } from '@/native/files';

/** The message is a sentence for the user. */
export class StudyContentImportTransportError extends Error {
  override name = 'StudyContentImportTransportError';
  constructor(
    message: string,
    /** 0 when no answer came. */
    readonly status: number,
    readonly code: string,
  ) {
    super(message);
  }
}

const FAMILY = '/study-content-import/v2';
/**
 * Covers the whole exchange: reading the body counts for JSON calls, and sending a complete file
 * counts for an upload.
 */
const LIMIT_MS = 30_000;
const INCOMPLETE = '导入请求没有完成';

/**
 * The body stays text here, so that `fetch` and the native upload come out alike and `request`
 * alone parses it.
 */
type Answer = { status: number; body: string };
type Send = (url: string, headers: Record<string, string>, signal: AbortSignal) => Promise<Answer>;

/**
 * Text that is no JSON becomes an empty object instead of an error. An HTML error page thus still
 * gets as far as the status check, and an empty body after a 2xx counts as success.
 */
function jsonIn(text: string): JsonRecord {
  try {
    const json: unknown = JSON.parse(text);
    return isRecord(json) ? json : {};
  } catch {
    return {};
  }
}

/** One try, since a repeated upload or creation would make a second import. */
async function request(token: string, path: string, send: Send): Promise<JsonRecord> {
  // The content type is left to the sender, because `ask` sends JSON and the upload sends a file.
  const headers = { Authorization: `Bearer ${token}`, ...getAppBuildIdentityHeaders() };
  let answer: Answer;
  // Whatever is thrown in here ends as status 0. That does not prove the server got nothing, since
  // an answer may be lost after the work was done; this is where the idempotency key of a creation
  // matters.
  try {
    answer = await withTimeout(LIMIT_MS, (signal) => send(getApiBaseUrl() + FAMILY + path, headers, signal));
  } catch {
    throw new StudyContentImportTransportError('暂时无法连接导入服务，请检查网络后重试。', 0, 'network_unavailable');
  }
  const body = jsonIn(answer.body);
  // The body goes out unexamined, possibly as `{}`. Callers that need a certain part test it with
  // `record` or `list`.
  if (answer.status >= 200 && answer.status < 300) return body;
  // A 404 on a library path is taken for a server without that route, but only if the server sent
  // no sentence of its own. With an empty body, `/library?…` gives the hint to try later, and
  // `/sessions/x` gives the general message.
  const isOld = answer.status === 404 && path.includes('/library');
  // An empty `error` is falsy as well, so it falls through to the messages below.
  const said = typeof body.error === 'string' && body.error;
  const message = said || (isOld ? '内容库服务尚未更新，请稍后刷新重试。' : INCOMPLETE);
  const code = typeof body.code === 'string' ? body.code : 'request_failed';
  throw new StudyContentImportTransportError(message, answer.status, code);
}

const ask = (token: string, method: string, path: string, body?: object) =>
  request(token, path, async (url, headers, signal) => {
    // Without a `body` argument nothing is sent, as for GET and DELETE. An empty object is truthy
    // and goes out as `{}`, which is why some POST calls below pass one.
    const init = { method, headers: { ...headers, 'Content-Type': 'application/json' }, signal };
    const response = await fetch(url, { ...init, body: body && JSON.stringify(body) });
    return { status: response.status, body: await response.text() };
  });

/** An answer that lacks what it was asked for is no answer. */
function demand<T>(value: unknown, is: (value: unknown) => boolean): T {
  // The 200 stands for a success that lacked the part, even if the server said 201. It keeps this
  // case apart from status 0, where no answer came.
  if (!is(value)) throw new StudyContentImportTransportError(INCOMPLETE, 200, 'request_failed');
  return value as T;
}
const record = <T>(value: unknown) => demand<T>(value, isRecord);
const list = <T>(value: unknown) => demand<T>(value, Array.isArray);

/**
 * Encoding keeps an id within one segment of the path: `a/b` becomes `a%2Fb`.
 */
const inSession = (id: string, rest = '') => `/sessions/${encodeURIComponent(id)}${rest}`;
const candidateAt = (id: string, rest = '') => `/candidates/${encodeURIComponent(id)}${rest}`;

type Batch = { intent: ImportIntent; processing: ImportProcessing; files: readonly StudyContentImportFile[] };

/**
 * Preflight and creation describe a batch through the same function, so the two descriptions can't
 * drift apart. The local `uri` of a file is left out. A missing page count or key is undefined,
 * and `JSON.stringify` drops such fields.
 */
const requestOf = ({ intent, processing, files: chosen }: Batch, token = '', idempotencyKey?: string) => ({
  kind: intent === 'community' ? 'public_question_candidates' : 'private_knowledge_cards',
  requestPublicContribution: intent === 'community',
  processing,
  byokPlanToken: token,
  files: chosen.map(({ name, format, sizeBytes, pageCount }) => ({ name, format, sizeBytes, pageCount })),
  idempotencyKey: idempotencyKey || undefined,
});

export async function preflightStudyContentImport(token: string, batch: Batch): Promise<StudyContentImportPreflight> {
  return (await ask(token, 'POST', '/preflight', requestOf(batch))) as StudyContentImportPreflight;
}

/**
 * The admission token travels under the name `byokPlanToken`. The key is the caller's to make and
 * keep, so that a repeated creation can carry the same one.
 */
export async function createStudyContentImportSession(
  token: string,
  { byokAdmissionToken, idempotencyKey, ...batch }: Batch & { byokAdmissionToken?: string; idempotencyKey: string },
): Promise<StudyContentImportSession> {
  const body = requestOf(batch, byokAdmissionToken, idempotencyKey);
  return record((await ask(token, 'POST', '/sessions', body)).session);
}

export async function uploadStudyContentImportFile(
  token: string,
  sessionId: string,
  index: number,
  { uri, name, mimeType }: StudyContentImportFile,
): Promise<StudyContentImportSession> {
  // An HTTP error from the upload passes through the same checks as any other call, as long as the
  // sender resolves with status and body.
  const answer = await request(token, inSession(sessionId, `/files/${index}`), (url, headers, signal) =>
    files.upload(url, uri, { method: 'PUT', headers, signal, name, mimeType }),
  );
  return record(answer.session);
}

export const queueStudyContentImportPlatformReview = (token: string, sessionId: string): Promise<unknown> =>
  ask(token, 'POST', inSession(sessionId, '/process'), {});

export const cancelStudyContentImportSession = (token: string, sessionId: string): Promise<unknown> =>
  ask(token, 'DELETE', inSession(sessionId));

export async function getStudyContentImportReviewStatus(
  token: string,
  sessionId: string,
): Promise<StudyContentImportReviewStatus> {
  return { review: record((await ask(token, 'GET', inSession(sessionId, '/status'))).review) };
}

/**
 * An empty list is a valid answer; a missing one throws.
 */
export async function getStudyContentImportCandidates(
  token: string,
  sessionId: string,
): Promise<StudyContentImportCandidate[]> {
  return list((await ask(token, 'GET', inSession(sessionId, '/candidates'))).candidates);
}

export async function getStudyContentImportByokPlan(
  token: string,
  sessionId: string,
): Promise<StudyContentImportByokPlan> {
  return (await ask(token, 'POST', inSession(sessionId, '/byok/plan'), {})) as StudyContentImportByokPlan;
}

export async function completeStudyContentImportByok(
  token: string,
  sessionId: string,
  completion: StudyContentImportByokCompletion,
): Promise<StudyContentImportReviewCounts> {
  return record((await ask(token, 'POST', inSession(sessionId, '/byok/complete'), completion)).result);
}

/**
 * For the calls that answer with the changed candidate. Editing a card goes through `ask` instead,
 * and its answer is handed on untested.
 */
async function act(token: string, method: string, path: string, body?: object): Promise<StudyContentImportCandidate> {
  return record((await ask(token, method, path, body)).candidate);
}
export const confirmStudyContentImportCandidate = (token: string, candidateId: string) =>
  act(token, 'POST', candidateAt(candidateId, '/confirm'), {});
export const deleteStudyContentImportCandidate = (token: string, candidateId: string) =>
  act(token, 'DELETE', candidateAt(candidateId));
export const withdrawStudyContentImportCandidate = (token: string, candidateId: string) =>
  act(token, 'POST', candidateAt(candidateId, '/withdraw'), {});

export const editStudyContentImportCard = (
  token: string,
  candidateId: string,
  content: { front: string; back: string },
): Promise<unknown> => ask(token, 'PUT', candidateAt(candidateId), { content });

export async function getStudyContentLibrary(
  token: string,
  source: StudyContentLibrarySource,
  offset = 0,
  query = '',
): Promise<StudyContentLibraryPage> {
  // The query is free text, and a bare `&` in it would end the parameter.
  const path = `/library?source=${source}&offset=${offset}&q=${encodeURIComponent(query)}`;
  const { items, batches, nextOffset } = await ask(token, 'GET', path);
  // Anything but a number means that there is no further page. An offset of 0 is kept, because the
  // type is tested and not the truth of the value.
  return { items: list(items), batches: list(batches), nextOffset: typeof nextOffset === 'number' ? nextOffset : null };
}

/**
 * Each call makes a new key, so a retry has to reuse the old one. With `now` 36 and `random` 0.5
 * the key is `import:10:zik0zj`.
 */
export const createStudyContentImportIdempotencyKey = (now = Date.now(), random = Math.random()): string =>
  `import:${now.toString(36)}:${Math.floor(0xffff_ffff * random).toString(36)}`;
