/*
 * Turns uploaded files into stored study content. An import row starts as awaiting_upload; each
 * PUT extracts the text of one file, and then either the process route, by model or by rule, or
 * the byok routes produce drafts. Both ways end in finish, which writes imported_content, drops
 * the extracted texts and marks the import completed; end does the same clean-up for failed and
 * cancelled ones. A model run outlives its request, so the status in the database is read again
 * before its result is written. The candidate and library routes work on the stored content
 * afterwards.
 */
import { buildImageRecognitionSystemPrompt, buildImageRecognitionUserQuestion } from '@/ai/imageRecognitionPlan';
import {
  type ImportIntent,
  type ImportProcessing,
  LONGEST_IMPORT_TEXT,
  MOST_IMPORTED_PAGES,
  type StudyContentImportBatch,
  type StudyContentImportCandidate,
  type StudyContentImportReviewCounts,
  type StudyContentLibraryPage,
} from '@/contracts/studyImport';
import { isRecord, type JsonRecord, takeUnits } from '@/core/text';
import { createAi } from '../ai';
import { createAuth } from '../auth';
import { type Draft, draftsOf, instructionsFor, judged, MOST, namesSomebody } from '../contentImport/candidates';
import { type DocumentLimits, LONG_PDF, readDocument } from '../documents/readDocument';
import { type UploadedFile, uploadedFile } from '../documents/uploads';
import { ApiFailure, badRequest, notFound } from '../errors';
import type { Family } from '../family';
import { choice, integer, record, text } from '../input';
import { newId } from '../sessions';
import { packMessages, readPack } from '../studyPacks/byModel';
import { packByRule } from '../studyPacks/byRule';

const MIB = 1024 * 1024;
/**
 * Items on one page of the library.
 */
const PAGE = 20;
/** What a model writes at one go. */
const QUESTIONS = 20;
/**
 * How long an import stays open for uploads and processing. own enforces it and statusOf displays
 * it.
 */
const EXPIRES_MS = 24 * 60 * 60_000;
/**
 * Used twice: readFiles holds the declared sizes against it, and readDocument receives it for the
 * real bytes. The name is the wording shown to the user.
 */
const LIMITS: DocumentLimits = {
  txt: { bytes: MIB, name: 'TXT 最大 1 MiB' },
  docx: { bytes: 8 * MIB, name: 'Word 文档最大 8 MiB' },
  pdf: LONG_PDF,
};
/**
 * Six images at full size would be 36 MiB, so the limit on the whole batch can bite first: six
 * images may average 3 MiB.
 */
const IMAGES = { most: 6, bytes: 6 * MIB };
const WHOLE_BATCH = 18 * MIB;

/**
 * The unique pair of user and request id lets a repeated start find its earlier import. The key
 * (import_id, place) lets a second upload of a file replace the first. Content carries its
 * import_id without a foreign key, so it does not hang on the import row. The confirmed, deleted
 * and withdrawn columns are times, null until it happens.
 */
const tables = `CREATE TABLE content_imports (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    request_id TEXT NOT NULL,
    intent TEXT NOT NULL,
    processing TEXT NOT NULL,
    files TEXT NOT NULL,
    status TEXT NOT NULL,
    counts TEXT,
    failure TEXT,
    created_at INTEGER NOT NULL,
    UNIQUE (user_id, request_id)
  );
  CREATE TABLE content_import_files (
    import_id TEXT NOT NULL REFERENCES content_imports ON DELETE CASCADE,
    place INTEGER NOT NULL,
    text TEXT NOT NULL,
    created_at INTEGER NOT NULL,
    PRIMARY KEY (import_id, place)
  ) WITHOUT ROWID;
  CREATE TABLE imported_content (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    import_id TEXT NOT NULL,
    intent TEXT NOT NULL,
    content TEXT NOT NULL,
    source_label TEXT NOT NULL,
    quote TEXT NOT NULL,
    confirmed_at INTEGER,
    deleted_at INTEGER,
    withdrawn_at INTEGER,
    created_at INTEGER NOT NULL
  );
  CREATE INDEX imported_content_by_user ON imported_content (user_id, import_id);`;

/**
 * What the client declares before it uploads. The position in the list is the place under which
 * the file is uploaded later, so the order must not change.
 */
type AskedFile = { name: string; format: 'image' | 'pdf' | 'docx' | 'txt'; sizeBytes: number };
type Import = {
  id: string;
  userId: string;
  intent: ImportIntent;
  processing: ImportProcessing;
  /**
   * JSON of the AskedFile list, parsed by filesOf.
   */
  files: string;
  /**
   * One of awaiting_upload, processing, completed, failed or cancelled. 'expired' is never stored;
   * statusOf derives it.
   */
  status: string;
  /**
   * JSON of the review counts, null until finish has run.
   */
  counts: string | null;
  /**
   * Words for the reader, not a code, though the status route hands them out as failureCode.
   */
  failure: string | null;
  createdAt: number;
};
type Row = {
  id: string;
  userId: string;
  intent: ImportIntent;
  /**
   * JSON: front and back for an edited card, and a question field for community content, which
   * isShared looks up.
   */
  content: string;
  sourceLabel: string;
  quote: string;
  /**
   * The three times below are set once by marks and stay null otherwise.
   */
  confirmedAt: number | null;
  deletedAt: number | null;
  withdrawnAt: number | null;
};

/**
 * Judges only what the client declares; no bytes have arrived yet. The first breach throws. Three
 * Word files of 7 MiB each pass their own limit of 8 MiB, but their sum of 21 MiB is over 18 and
 * ends in a 413.
 */
function readFiles(body: JsonRecord): AskedFile[] {
  if (!Array.isArray(body.files) || body.files.length === 0) throw badRequest('请先选择文件。');
  const files = body.files.map((file: unknown): AskedFile => {
    const asked = record(file);
    const format = choice(asked, 'format', ['image', 'pdf', 'docx', 'txt']);
    const name = text(asked, 'name', { max: 300 });
    const limit = format === 'image' ? { bytes: IMAGES.bytes, name: '单张图片最大 6 MiB' } : LIMITS[format];
    const sizeBytes = integer(asked, 'sizeBytes', 1, Number.MAX_SAFE_INTEGER);
    if (sizeBytes > limit.bytes) throw new ApiFailure(413, `“${name}”太大：${limit.name}。`, 'file_too_large');
    // The page count is optional, so it is held against the limit only when the client sent a
    // number.
    if (typeof asked.pageCount === 'number' && asked.pageCount > MOST_IMPORTED_PAGES) {
      throw badRequest(`“${name}”超过 ${MOST_IMPORTED_PAGES} 页，请拆分后再导入。`, 'too_many_pages');
    }
    return { name, format, sizeBytes };
  });
  if (files.filter(({ format }) => format === 'image').length > IMAGES.most) {
    throw badRequest(`每次最多导入 ${IMAGES.most} 张图片。`, 'too_many_files');
  }
  if (files.reduce((sum, { sizeBytes }) => sum + sizeBytes, 0) > WHOLE_BATCH) {
    throw new ApiFailure(413, '整批文件合计不能超过 18 MiB，请分次导入。', 'file_too_large');
  }
  return files;
}

/** A failure's words are for its reader, who can tell from them whether another try helps. */
const wordsOf = (error: unknown) => (error instanceof ApiFailure ? error.message : '服务暂时没有完成，请稍后重试。');

/**
 * Whatever read throws becomes one 422 with words for the user, which wordsOf then stores as the
 * failure of the import.
 */
function unlessUnusable<T>(read: () => T): T {
  try {
    return read();
  } catch {
    throw new ApiFailure(422, '模型这次没有整理出可用的内容，请重新导入。', 'ai_output_invalid');
  }
}

/** Somebody's own files become cards for herself, or questions that everybody may practise with. */
export default {
  name: 'content import',
  migrations: [tables],
  routes(route, services) {
    const { db, now } = services;
    const ai = createAi(services);
    const { accounts } = createAuth(services);
    const base = '/study-content-import/v2';

    // Without a user filter, for the start-up search across all accounts. Statements about one
    // user build on IMPORT below.
    const ANY = `SELECT id, user_id AS userId, intent, processing, files, status, counts, failure,
      created_at AS createdAt FROM content_imports`;
    // Puts the user id first among the parameters, so each statement built on it finds only that
    // user's imports.
    const IMPORT = `${ANY} WHERE user_id = ?`;
    const inReview = db.prepare(`${ANY} WHERE status = 'processing'`);
    const add = db.prepare(
      `INSERT INTO content_imports (id, user_id, request_id, intent, processing, files, status, created_at)
       VALUES (?, ?, ?, ?, ?, ?, 'awaiting_upload', ?)`,
    );
    const byId = db.prepare(`${IMPORT} AND id = ?`);
    const byRequest = db.prepare(`${IMPORT} AND request_id = ?`);
    const latest = db.prepare(`${IMPORT} AND intent = ? ORDER BY created_at DESC LIMIT 10`);
    // Writes status, counts and failure together, so passing null clears what stood there before.
    const move = db.prepare('UPDATE content_imports SET status = ?, counts = ?, failure = ? WHERE id = ?');
    const putFile = db.prepare('INSERT OR REPLACE INTO content_import_files VALUES (?, ?, ?, ?)');
    // Ordered by place, so with every file uploaded the position in this list is the position in
    // filesOf. pluck gives bare strings instead of rows.
    const texts = db.prepare('SELECT text FROM content_import_files WHERE import_id = ? ORDER BY place').pluck();
    const dropFiles = db.prepare('DELETE FROM content_import_files WHERE import_id = ?');

    const CONTENT = `SELECT id, user_id AS userId, intent, content, source_label AS sourceLabel, quote,
      confirmed_at AS confirmedAt, deleted_at AS deletedAt, withdrawn_at AS withdrawnAt FROM imported_content`;
    const keep = db.prepare(
      `INSERT INTO imported_content (id, user_id, import_id, intent, content, source_label, quote, created_at)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
    );
    const ofImport = db.prepare(`${CONTENT} WHERE user_id = ? AND import_id = ? ORDER BY rowid`);
    const oneOf = db.prepare(`${CONTENT} WHERE user_id = ? AND id = ?`);
    // Compares the exact question text with community content that is neither deleted nor
    // withdrawn, so a withdrawn question may be contributed again.
    const isShared = db
      .prepare(
        `SELECT 1 FROM imported_content WHERE intent = 'community' AND deleted_at IS NULL AND withdrawn_at IS NULL
           AND json_extract(content, '$.question') = ?`,
      )
      .pluck();
    // A null userId means everybody's content, and an empty query matches all. Otherwise json_tree
    // visits each text value inside the content, so key names do not match; instr takes % and _
    // literally. Rows of one import share their created_at, and rowid keeps them in the order they
    // were stored.
    const library = db.prepare(
      `${CONTENT} WHERE intent = @intent AND (@userId IS NULL OR user_id = @userId)
         AND deleted_at IS NULL AND withdrawn_at IS NULL AND (@query = '' OR EXISTS
           (SELECT 1 FROM json_tree(content) AS part WHERE part.type = 'text' AND instr(lower(part.value), lower(@query)) > 0))
       ORDER BY created_at DESC, rowid LIMIT @limit OFFSET @offset`,
    );
    // coalesce keeps the first time: confirmed at 100 and again at 200, the row still says 100.
    // Repeating a request is therefore harmless.
    const marks = {
      confirm: db.prepare('UPDATE imported_content SET confirmed_at = coalesce(confirmed_at, ?) WHERE id = ?'),
      delete: db.prepare('UPDATE imported_content SET deleted_at = coalesce(deleted_at, ?) WHERE id = ?'),
      withdraw: db.prepare('UPDATE imported_content SET withdrawn_at = coalesce(withdrawn_at, ?) WHERE id = ?'),
    };
    const edit = db.prepare('UPDATE imported_content SET content = ? WHERE id = ?');

    // ── May it be ────────────────────────────────────────────────────────────────────────────────────────────────────

    function reasonFor(userId: string, intent: ImportIntent) {
      if (!accounts.hasConsent(userId, 'thirdPartyAi')) return 'ai_authorization_required';
      if (intent === 'community' && !accounts.hasConsent(userId, 'publicContent')) {
        return 'public_content_contribution_required';
      }
      return 'file_required';
    }
    // The client names the product and the tables name the audience; this is the one place that
    // translates.
    const intentIn = (body: JsonRecord): ImportIntent =>
      choice(body, 'kind', ['private_knowledge_cards', 'public_question_candidates']) === 'private_knowledge_cards'
        ? 'private'
        : 'community';

    // Only reason depends on the user and the intent; the other fields are constants.
    route('GET', `${base}/capabilities`, ({ userId, query }) => ({
      schemaVersion: 1,
      reason: reasonFor(userId, choice(query, 'intent', ['private', 'community'])),
      metadataPreflightAvailable: true,
      binaryUploadAvailable: true,
      workerAvailable: true,
      reviewStatusAvailable: true,
      candidateActionsAvailable: true,
      byokCompletionAvailable: true,
    }));
    // Stores nothing. Bad files throw, while a missing consent comes back as accepted: false with
    // its reason.
    route('POST', `${base}/preflight`, ({ userId, body }) => {
      readFiles(body);
      const reason = reasonFor(userId, intentIn(body));
      return { accepted: reason === 'file_required', reason };
    });

    // ── An import ────────────────────────────────────────────────────────────────────────────────────────────────────

    function own(userId: string, id: string, status?: string): Import {
      const found = byId.get(userId, id) as Import | undefined;
      if (!found) throw notFound('这次导入');
      const isOver = found.createdAt < now() - EXPIRES_MS;
      if (status && (found.status !== status || isOver)) {
        throw new ApiFailure(409, '这次导入已经结束，请重新选择文件。', 'import_session_closed');
      }
      return found;
    }
    const filesOf = ({ files }: Import): AskedFile[] => JSON.parse(files);
    // Counts the stored texts, so it falls to 0 once finish or end has dropped them.
    const session = (id: string) => ({ session: { id, uploadedFileCount: texts.all(id).length } });

    route(
      'POST',
      `${base}/sessions`,
      ({ userId, body }) => {
        const intent = intentIn(body);
        const reason = reasonFor(userId, intent);
        if (reason !== 'file_required') throw new ApiFailure(403, '请先完成授权，再开始导入。', reason);
        const requestId = text(body, 'idempotencyKey', { max: 200 });
        const earlier = byRequest.get(userId, requestId) as Import | undefined;
        // A repeated key gets the import it started before, even if the rest of the body differs
        // now. The files of the repeat are not read.
        if (earlier) return session(earlier.id);
        const id = newId('import');
        const processing = choice(body, 'processing', ['platform', 'byok']);
        // readFiles runs before the insert, so a refused list leaves no row behind.
        add.run(id, userId, requestId, intent, processing, JSON.stringify(readFiles(body)), now());
        return session(id);
      },
      { ownReceipts: true },
    );

    // Sends the picture inside the request as a data URL and returns the model's transcription as
    // the text of the file.
    async function readImage(userId: string, { bytes, mimeType }: UploadedFile): Promise<string> {
      if (!ai.isLive) {
        const message = '图片要由 AI 看图读取，平台现在没有开启。可以改用自己的密钥，或导入带文字的文件。';
        throw badRequest(message, 'image_recognition_unavailable');
      }
      const url = `data:${mimeType};base64,${bytes.toString('base64')}`;
      const { text: seen } = await ai.ask(userId, {
        messages: [
          { role: 'system', content: buildImageRecognitionSystemPrompt('transcribe') },
          {
            role: 'user',
            content: [
              { type: 'text', text: buildImageRecognitionUserQuestion('transcribe', undefined) },
              { type: 'image_url', image_url: { url } },
            ],
          },
        ],
        maxOutputTokens: 4_000,
      });
      return seen;
    }

    // A picture under byok yields an empty text. It is still stored, so the place counts as
    // uploaded when the process route compares the numbers.
    async function readFile({ userId, processing }: Import, { name, format }: AskedFile, file: UploadedFile) {
      // The models of the user's own keys look at pictures themselves.
      if (format === 'image') return processing === 'platform' ? readImage(userId, file) : '';
      const { text: read } = await readDocument({ ...file, name }, LIMITS);
      // Only white space counts as empty. The throw ends the whole import, not just this file.
      if (!read.trim()) throw badRequest('这个文件里没有读到文字。', 'empty_file');
      return read;
    }
    // The row is read again because found may be old by now: an import completed meanwhile keeps
    // its status and its counts. The texts go in either case.
    const end = db.transaction((found: Import, status: 'failed' | 'cancelled', failure: string | null = null) => {
      dropFiles.run(found.id);
      if (own(found.userId, found.id).status !== 'completed') move.run(status, null, failure, found.id);
    });

    route(
      'PUT',
      `${base}/sessions/:id/files/:place`,
      async ({ userId, params, request }) => {
        const found = own(userId, params.id, 'awaiting_upload');
        // Text such as 'x' becomes NaN and finds no entry in the list, so it ends in the same 404
        // as a number past the end.
        const place = Number(params.place);
        const asked = filesOf(found)[place];
        if (!asked) throw notFound('这个文件');
        const file = await uploadedFile(request, LIMITS.pdf.bytes);
        const read = await readFile(found, asked, file).catch((error) => {
          // Another try begins anew, so nothing of this one is kept.
          end(found, 'failed', wordsOf(error));
          throw error;
        });
        // Reading the file took time, in which the import may have been cancelled or have expired.
        // Without this second look a text would be stored for a closed import.
        own(userId, params.id, 'awaiting_upload');
        putFile.run(found.id, place, takeUnits(read, LONGEST_IMPORT_TEXT), now());
        return session(found.id);
      },
      { waits: true },
    );

    // Each file was cut to the limit when stored, and the joined text is cut to the same limit
    // again, so with long files the last ones may be missing from the material.
    const materialOf = ({ id }: Import) => takeUnits((texts.all(id) as string[]).join('\n\n'), LONGEST_IMPORT_TEXT);

    /** Keeps what has passed; the files have served their time. */
    function finish(found: Import, drafts: readonly Draft[], counts: StudyContentImportReviewCounts) {
      const isFit = (draft: Draft) => !namesSomebody(draft) && !isShared.get(draft.content.question);
      // Private cards are kept as they come. Community questions are dropped if they name somebody
      // or are already shared.
      const fit = found.intent === 'private' ? drafts : drafts.filter(isFit);
      const names = filesOf(found).map(({ name }) => takeUnits(name.replace(/\.vision\.txt$/, ''), 80));
      // Read before dropFiles below, since the quotes are looked up in these texts.
      const read = texts.all(found.id) as string[];
      const at = now();
      for (const { content, quote } of fit) {
        // The first file that contains the quote gives its name as the source. A quote found
        // nowhere yields -1, which becomes 0 and so the name of the first file.
        const place = read.findIndex((each) => each.includes(quote));
        const label = names[Math.max(0, place)];
        keep.run(newId('content'), found.userId, found.id, found.intent, JSON.stringify(content), label, quote, at);
      }
      const accepted = fit.length;
      // With 2 rejected earlier, 10 drafts and 7 of them fit, this gives accepted 7 and rejected 2
      // + 10 - 7 = 5. The accepted value passed in is overwritten, and retry is kept.
      const result = { ...counts, accepted, rejected: counts.rejected + drafts.length - accepted };
      dropFiles.run(found.id);
      move.run('completed', JSON.stringify(result), null, found.id);
      return result;
    }
    // The way without a model. It draws on the same material, and the drafts pass through finish
    // like the others.
    const byRule = (found: Import) => draftsOf(found.intent, packByRule(materialOf(found), MOST, { mostCards: MOST }));
    const NO_COUNTS: StudyContentImportReviewCounts = { accepted: 0, rejected: 0, retry: 0 };

    /** Goes on after the answer has been sent. */
    async function review(found: Import) {
      // Taken before the wait, because a cancelled import loses its texts.
      const source = materialOf(found);
      // It may have been cancelled or deleted meanwhile.
      const isAwaited = () => (byId.get(found.userId, found.id) as Import | undefined)?.status === 'processing';
      try {
        const request = { messages: packMessages(source, QUESTIONS, []), jsonMode: true, maxOutputTokens: 8_000 };
        const { text: output } = await ai.ask(found.userId, request);
        // readPack gets the source beside the output. Output it throws on fails the import with
        // the words of unlessUnusable.
        const drafts = draftsOf(
          found.intent,
          unlessUnusable(() => readPack(output, source, QUESTIONS)),
        );
        // immediate takes the write lock at the start, so no other writer can change the status
        // between the check and finish. An import that is no longer processing is left alone and
        // the drafts are discarded.
        db.transaction(() => {
          if (isAwaited()) finish(found, drafts, NO_COUNTS);
        }).immediate();
      } catch (error) {
        // Also catches what finish throws. A late failure must not overwrite a cancellation, hence
        // the same check.
        if (isAwaited()) end(found, 'failed', wordsOf(error));
      }
    }
    // A server that was stopped while it waited for the model asks again.
    for (const found of inReview.all() as Import[]) setImmediate(() => void review(found));

    route('POST', `${base}/sessions/:id/process`, ({ userId, params }) => {
      // Who never heard the answer asks a second time.
      if (['processing', 'completed'].includes(own(userId, params.id).status)) return;
      // Asks again with a status, which now also refuses failed, cancelled and expired imports.
      const found = own(userId, params.id, 'awaiting_upload');
      if (texts.all(found.id).length < filesOf(found).length) throw badRequest('还有文件没有上传完。');
      if (!ai.isLive) return void finish(found, byRule(found), NO_COUNTS);
      // Comes before review is scheduled, since review writes its result only while the status is
      // 'processing'.
      move.run('processing', null, null, found.id);
      // Nobody awaits the promise; review catches its own errors and the client learns the outcome
      // from the status route.
      setImmediate(() => void review(found));
    });
    // A completed import stays completed, and the content it produced remains.
    route('DELETE', `${base}/sessions/:id`, ({ userId, params }) => {
      const found = own(userId, params.id);
      end(found, 'cancelled');
      return session(found.id);
    });
    route('GET', `${base}/sessions/:id/status`, ({ userId, params }) => {
      const { status, counts, failure } = own(userId, params.id);
      // Before finish has run the counts are zeros. A null failure becomes undefined and so is
      // absent from the JSON.
      return { review: { status, ...(counts ? JSON.parse(counts) : NO_COUNTS), failureCode: failure ?? undefined } };
    });
    // Deleted and withdrawn items are listed too, told apart by their times.
    route('GET', `${base}/sessions/:id/candidates`, ({ userId, params }) => {
      return { candidates: (ofImport.all(userId, own(userId, params.id).id) as Row[]).map(shown) };
    });

    // ── With the user's own keys ─────────────────────────────────────────────────────────────────────────────────────

    route('POST', `${base}/sessions/:id/byok/plan`, ({ userId, params }) => {
      const found = own(userId, params.id, 'awaiting_upload');
      const sourceText = materialOf(found);
      // Comes before the text is handed out, so a refusal here keeps the plan back.
      ai.admit(userId, sourceText);
      const sourceFileNames = filesOf(found).map(({ name }) => name);
      // The token is the import's own id, which the complete route compares. The status stays
      // awaiting_upload, so a plan can be fetched more than once.
      return { planToken: found.id, sourceFileNames, sourceText, ...instructionsFor(found.intent) };
    });
    route('POST', `${base}/sessions/:id/byok/complete`, ({ userId, params, body }) => {
      const found = own(userId, params.id, 'awaiting_upload');
      if (body.planToken !== found.id || !isRecord(body.primary) || !isRecord(body.secondary)) throw badRequest();
      // Of text files the server knows the words itself; only pictures were read on the phone.
      const hasImages = filesOf(found).some(({ format }) => format === 'image');
      // Words from the client count only if the import has an image, and they are cut to the usual
      // limit. For text files alone the field is ignored.
      const seen =
        hasImages && typeof body.sourceText === 'string' ? takeUnits(body.sourceText, LONGEST_IMPORT_TEXT) : '';
      const source = `${materialOf(found)}\n${seen}`;
      // The second model's reviews are weighed against the first one's candidates, with the source
      // at hand. Only what passed goes on to finish.
      const { passed, counts } = judged(found.intent, body.primary.candidates, body.secondary.reviews, source);
      return { result: finish(found, passed, { ...counts, accepted: 0 }) };
    });

    // ── What has come of them ────────────────────────────────────────────────────────────────────────────────────────

    function shown({ intent, content, quote, userId: _, ...row }: Row): StudyContentImportCandidate {
      // userId was taken out before row is spread, so the answer does not tell whose content it
      // is. The times and the source label pass through unchanged.
      return {
        ...row,
        kind: intent === 'private' ? 'knowledge_card' : 'question',
        status: intent === 'private' ? 'private_draft' : 'community_non_formal',
        content: JSON.parse(content),
        sourceEvidence: { quote },
      };
    }
    // Finds deleted and withdrawn rows as well, which act needs in order to show a row right after
    // marking it.
    function mine(userId: string, id: string): Row {
      const row = oneOf.get(userId, id) as Row | undefined;
      if (!row) throw notFound('这条内容');
      return row;
    }
    const act = (method: 'POST' | 'DELETE', path: string, action: keyof typeof marks) =>
      route(method, `${base}/candidates/:id${path}`, ({ userId, params }) => {
        const { id, intent } = mine(userId, params.id);
        // Withdrawing is for community content, confirming and deleting for private cards.
        // 'delete' on a community item compares false with true, differs and is refused.
        if ((action === 'withdraw') !== (intent === 'community')) throw badRequest();
        marks[action].run(now(), id);
        // Read again, so the answer carries the time just set, or the earlier one on a repeat.
        return { candidate: shown(mine(userId, params.id)) };
      });
    act('POST', '/confirm', 'confirm');
    act('POST', '/withdraw', 'withdraw');
    act('DELETE', '', 'delete');
    route('PUT', `${base}/candidates/:id`, ({ userId, params, body }) => {
      const { id, intent } = mine(userId, params.id);
      if (intent !== 'private') throw badRequest('共创内容不能修改，可以撤回后重新提交。');
      // The content is rebuilt from front and back alone, so other fields sent along are not
      // stored.
      const content = record(body.content);
      const front = text(content, 'front', { max: 500, trim: false });
      edit.run(JSON.stringify({ front, back: text(content, 'back', { max: 2_000, trim: false }) }), id);
    });

    // Applies the same limit as own, so the list says 'expired' exactly when an upload would be
    // refused. Nothing is written.
    const statusOf = ({ status, createdAt }: Import) =>
      status === 'awaiting_upload' && createdAt < now() - EXPIRES_MS ? 'expired' : status;

    route('GET', `${base}/library`, ({ userId, query }): StudyContentLibraryPage => {
      const source = choice(query, 'source', ['private', 'community', 'mine']);
      const offset = integer({ offset: Number(query.offset ?? 0) }, 'offset', 0, 1_000_000);
      const intent: ImportIntent = source === 'private' ? 'private' : 'community';
      // 'mine' is community content narrowed to the user, 'community' is everybody's, and
      // 'private' is always narrowed to the user.
      const wanted = { intent, query: query.q ?? '', userId: source === 'community' ? null : userId };
      // One row more than a page shows whether another page follows: at offset 20, 21 rows give 20
      // items and nextOffset 40, while 20 rows or fewer give null.
      const rows = library.all({ ...wanted, offset, limit: PAGE + 1 }) as Row[];
      const batches = (latest.all(userId, intent) as Import[]).map((found): StudyContentImportBatch => {
        // Unfinished imports have no counts, so both fields stay undefined instead of claiming
        // zero.
        const { accepted, rejected } = found.counts ? JSON.parse(found.counts) : {};
        return { id: found.id, createdAt: found.createdAt, status: statusOf(found), accepted, rejected };
      });
      return {
        items: rows.slice(0, PAGE).map((row) => {
          const isMine = row.userId === userId;
          // The name of a file can tell whose it was.
          return { ...shown(isMine ? row : { ...row, sourceLabel: '共创资料' }), mine: isMine };
        }),
        batches,
        nextOffset: rows.length > PAGE ? offset + PAGE : null,
      };
    });
  },
} satisfies Family;
