/*
 * Turns a user's own material into a pack of questions and cards, keeps its answers and hands its
 * content on to collections, tasks and links. An order is read by readOrder, stored as a
 * 'generating' row by begin, and closed by finish, which settles the coins and stores the content.
 * With a live model, write does the closing after the reply has gone out; without one, ruled does
 * it within the request. The row's status is the shared state: a pack may be finished only while
 * it is 'generating', or its coins would go back twice. Packs continued from one another share an
 * originId, through which askedIn finds the questions already used.
 */
import {
  LONGEST_PACK_TITLE,
  LONGEST_SOURCE,
  PACK_CONFIDENCES,
  PACK_LINKS,
  PACK_SIZES,
  PACK_SOURCES,
  type PackConfidence,
  type PackLinkKind,
  type PackMastery,
  type PackSource,
  type PersonalStudyPack,
  type PersonalStudyPackAnswerResult,
  type PersonalStudyPackAttempt,
  type PersonalStudyPackCapabilities,
  type PersonalStudyPackInspection,
  SHORTEST_SOURCE,
} from '@/contracts/studyPacks';
import { takeUnits } from '@/core/text';
import { createAi } from '../ai';
import { createCollections } from '../collections';
import { DOCUMENT_LIMITS, LONG_PDF, readDocument } from '../documents/readDocument';
import { uploadedFile } from '../documents/uploads';
import { ApiFailure, badRequest, notFound } from '../errors';
import type { Call, Family } from '../family';
import { choice, flag, integer, text, time } from '../input';
import { personalDataIn } from '../personalData';
import { pay } from '../pet/care';
import { createPets } from '../pet/record';
import { newId } from '../sessions';
import { packMessages, readPack } from '../studyPacks/byModel';
import { packByRule } from '../studyPacks/byRule';
import { FEWEST_QUESTIONS, type PackContent, type WrittenQuestion } from '../studyPacks/content';
import { createTasks } from '../tasks';

/**
 * Taken only when the model is live; packs made by rule or with the user's own key are begun at 0
 * coins.
 */
const COINS_PER_QUESTION = 2;
/** Who never comes back from the model has failed. */
const PATIENCE_MS = 10 * 60_000;
const DAY_MS = 24 * 60 * 60_000;
/**
 * What a correct answer is worth by how sure the user was. A wrong answer earns nothing, whatever
 * the confidence.
 */
const WEIGHTS: Readonly<Record<PackConfidence, number>> = { certain: 1, likely: 0.8, uncertain: 0.5 };

/**
 * UNIQUE (user_id, request_id) lets one request make at most one pack. origin_id is deliberately a
 * plain column without REFERENCES here: deleting the first pack leaves its continuations in place.
 * Answers and links do go with their pack, and their primary keys allow one answer per question
 * and one link per node.
 */
const tables = `CREATE TABLE study_packs (
    id TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    request_id TEXT NOT NULL,
    -- The first pack of the same material.
    origin_id TEXT NOT NULL,
    title TEXT NOT NULL,
    source_type TEXT NOT NULL,
    source_text TEXT NOT NULL,
    question_count INTEGER NOT NULL,
    status TEXT NOT NULL,
    failure TEXT,
    reserved INTEGER NOT NULL,
    settled INTEGER NOT NULL DEFAULT 0,
    content TEXT,
    created_at INTEGER NOT NULL,
    UNIQUE (user_id, request_id)
  );
  CREATE INDEX study_packs_by_origin ON study_packs (origin_id);
  CREATE TABLE study_pack_answers (
    pack_id TEXT NOT NULL REFERENCES study_packs ON DELETE CASCADE,
    question_id TEXT NOT NULL,
    selected TEXT NOT NULL,
    confidence TEXT NOT NULL,
    correct INTEGER NOT NULL,
    created_at INTEGER NOT NULL,
    PRIMARY KEY (pack_id, question_id)
  ) WITHOUT ROWID;
  CREATE TABLE study_pack_links (
    pack_id TEXT NOT NULL REFERENCES study_packs ON DELETE CASCADE,
    kind TEXT NOT NULL,
    node TEXT NOT NULL,
    PRIMARY KEY (pack_id, kind, node)
  ) WITHOUT ROWID;`;

/**
 * A study_packs row under the aliases of COLUMNS; the two have to change together.
 */
type Row = {
  id: string;
  userId: string;
  originId: string;
  title: string;
  sourceType: PackSource;
  sourceText: string;
  count: number;
  status: PersonalStudyPack['status'];
  failure: string | null;
  reserved: number;
  /**
   * Coins finally kept, between 0 and reserved. It stays 0 while the pack is generating and when
   * it fails.
   */
  settled: number;
  /**
   * PackContent as JSON. Null while generating and after a failure, so a non-null value means the
   * pack is ready.
   */
  content: string | null;
  createdAt: number;
};
/**
 * selected holds a JSON array of option keys, and correct is 0 or 1. attemptOf turns both into
 * what the app gets.
 */
type Answer = { questionId: string; selected: string; confidence: PackConfidence; correct: number; createdAt: number };

/**
 * This string is also the key by which plan finds an open task and DELETE forgets the tasks of a
 * pack. With another format, tasks stored earlier would no longer be matched.
 */
const linkTo = (packId: string) => `norvane://personal-study-pack/${packId}`;

/**
 * Shared by the pasted text and the uploaded document, so both are cut, counted and searched for
 * personal data alike.
 */
const inspect = (source: string): PersonalStudyPackInspection => {
  // Line ends are unified before anything is measured, so that '\r\n' does not use up two units of
  // the limit.
  const whole = source.replace(/\r\n?/g, '\n').trim();
  const usable = takeUnits(whole, LONGEST_SOURCE);
  const issues = personalDataIn(usable);
  // The first count is of the raw input, the second leaves out all whitespace: 'a\r\nb' gives 4
  // and 2. truncated compares with the trimmed text, so lost margins or line ends alone do not set
  // it.
  return {
    text: usable,
    originalCharCount: source.length,
    acceptedCharCount: usable.replace(/\s/g, '').length,
    truncated: usable.length < whole.length,
    issues,
    requiresReview: issues.length > 0,
  };
};

/** Packs of questions and cards made of somebody's own material. Nobody else ever sees them. */
export default {
  name: 'study packs',
  migrations: [tables],
  routes(route, services) {
    const { db, now } = services;
    const ai = createAi(services);
    const pets = createPets(db, now);
    const tasks = createTasks(db, now);
    const collections = createCollections(db, now);
    // Zero when packs are made by rule; capabilities reports this same price to the app.
    const price = ai.isLive ? COINS_PER_QUESTION : 0;

    const COLUMNS = `id, user_id AS userId, origin_id AS originId, title, source_type AS sourceType,
      source_text AS sourceText, question_count AS count, status, failure, reserved, settled, content,
      created_at AS createdAt`;
    // settled starts at its default 0, while failure and content start as null; settle fills them
    // in later.
    const insert = db.prepare(
      `INSERT INTO study_packs (id, user_id, request_id, origin_id, title, source_type, source_text, question_count,
         status, reserved, created_at)
       VALUES (@id, @userId, @requestId, @originId, @title, @sourceType, @sourceText, @count, 'generating', @reserved, @at)`,
    );
    // Asks for the user as well as the pack, so a pack of somebody else looks the same as one that
    // does not exist.
    const byId = db.prepare(`SELECT ${COLUMNS} FROM study_packs WHERE user_id = ? AND id = ?`);
    const byRequest = db.prepare(`SELECT ${COLUMNS} FROM study_packs WHERE user_id = ? AND request_id = ?`);
    // rowid decides between packs made in the same millisecond, so the newest still comes first.
    const all = db.prepare(`SELECT ${COLUMNS} FROM study_packs WHERE user_id = ? ORDER BY created_at DESC, rowid DESC`);
    // Packs without content, still generating or failed, add no questions. pluck returns the bare
    // JSON strings instead of row objects.
    const related = db.prepare('SELECT content FROM study_packs WHERE origin_id = ? AND content IS NOT NULL').pluck();
    // Looks across all users. Whoever wants only one user's packs has to filter, as giveUpOn does.
    const late = db.prepare(`SELECT ${COLUMNS} FROM study_packs WHERE status = 'generating' AND created_at < ?`);
    const settle = db.prepare('UPDATE study_packs SET status = ?, failure = ?, settled = ?, content = ? WHERE id = ?');
    const answersOf = db.prepare(
      `SELECT question_id AS questionId, selected, confidence, correct, created_at AS createdAt FROM study_pack_answers
       WHERE pack_id = ? ORDER BY created_at`,
    );
    // The values go by position, so their order must follow the columns of the table. IGNORE keeps
    // the first answer to a question when a second one arrives.
    const answer = db.prepare('INSERT OR IGNORE INTO study_pack_answers VALUES (?, ?, ?, ?, ?, ?)');
    const link = db.prepare('INSERT OR IGNORE INTO study_pack_links VALUES (?, ?, ?)');
    const remove = db.prepare('DELETE FROM study_packs WHERE id = ?');

    // Every route that takes a pack id goes through here, which ends the request with "not found"
    // when the user has no such pack.
    function own(userId: string, id: string): Row {
      const row = byId.get(userId, id) as Row | undefined;
      if (!row) throw notFound('这份学习包');
      return row;
    }
    const contentOf = ({ content }: Row): PackContent | null => (content ? JSON.parse(content) : null);
    // Collects the wording of the questions in all finished packs of one origin, so that a
    // continuation can be told what was asked before.
    const askedIn = (originId: string) =>
      (related.all(originId) as string[]).flatMap((content) =>
        (JSON.parse(content) as PackContent).questions.map(({ question }) => question),
      );

    // ── What the app sees ────────────────────────────────────────────────────────────────────────────────────────────

    function masteryOf(questions: readonly WrittenQuestion[], answers: readonly Answer[]): PackMastery {
      // Mastery is measured against the whole pack, not just the answered part, so it grows as the
      // user works through it.
      const right = answers.filter(({ correct }) => correct === 1);
      // With three right answers, one of each confidence, the points are 1 + 0.8 + 0.5 = 2.3; in a
      // pack of 10 questions that makes a score of 23.
      const points = right.reduce((sum, { confidence }) => sum + WEIGHTS[confidence], 0);
      // The score is null before the first answer, which keeps "not started" apart from a 0 earned
      // by wrong answers.
      return {
        masteryScore: answers.length > 0 ? Math.round((100 * points) / questions.length) : null,
        attempted: answers.length,
        total: questions.length,
        correct: right.length,
      };
    }

    // In a written question, correct is the list of right keys; in the result it is whether the
    // user was right. The list moves to correctAnswers.
    const resultOf = (
      { correct, explanation, evidenceText, evidenceStart, evidenceEnd }: WrittenQuestion,
      right: boolean,
    ) => ({
      correct: right,
      correctAnswers: correct,
      explanation,
      evidenceText,
      evidenceStart,
      evidenceEnd,
    });

    // The rest of the answer, questionId, confidence and createdAt, passes through unchanged.
    const attemptOf = ({ selected, correct, ...given }: Answer): PersonalStudyPackAttempt => ({
      ...given,
      selectedAnswers: JSON.parse(selected),
      correct: correct === 1,
    });

    // The one shape in which packs leave the server. A question shows its type, wording and
    // options; its right keys, explanation and evidence are added only once it has an answer.
    function shown(row: Row): PersonalStudyPack {
      const content = contentOf(row);
      const answers = answersOf.all(row.id) as Answer[];
      const known = new Map(answers.map((given) => [given.questionId, given]));
      const questions = content?.questions ?? [];
      // While the pack is generating the refund reads 0, since nothing is settled yet and reserved
      // - settled would show the held coins as given back. Afterwards 20 reserved and 16 settled
      // show 4.
      return {
        id: row.id,
        title: row.title,
        status: row.status,
        sourceType: row.sourceType,
        sourceCharCount: row.sourceText.length,
        reservedCoins: row.reserved,
        settledCoins: row.settled,
        refundedCoins: row.status === 'generating' ? 0 : row.reserved - row.settled,
        generatedQuestionCount: questions.length,
        failureMessage: row.failure,
        summary: content?.summary,
        mastery: content ? masteryOf(questions, answers) : undefined,
        cards: content?.cards ?? [],
        questions: questions.map((question, at) => {
          // Undefined for a question without an answer, which leaves answerResult undefined as
          // well.
          const given = known.get(question.id);
          return {
            id: question.id,
            ordinal: at + 1,
            questionType: question.type,
            question: question.question,
            options: question.options,
            answerResult: given && resultOf(question, given.correct === 1),
          };
        }),
        attempts: answers.map(attemptOf),
      };
    }

    // ── Making one ───────────────────────────────────────────────────────────────────────────────────────────────────

    type Order = Pick<Row, 'title' | 'sourceType' | 'sourceText' | 'count'> & { requestId: string; originId?: string };

    // Reads both kinds of order. With an id in the path the material comes from the user's earlier
    // pack and only the size and request id from the body; without one, everything comes from the
    // body and the consents are required.
    function readOrder({ userId, params, body }: Call): Order {
      const requestId = text(body, 'clientRequestId', { max: 160 });
      // Strict comparison accepts only the listed numbers, so a size sent as the string '10' is
      // refused.
      const count = PACK_SIZES.find((size) => size === body.questionCount);
      if (count === undefined) throw badRequest();
      if (params.id) {
        const { title, sourceType, sourceText, originId } = own(userId, params.id);
        // An old suffix is taken off before the new one is added, so continuing '细胞 · 续练' gives
        // the same title again and not a double suffix. The cut to 74 leaves room for the 5 units
        // of the suffix, 79 in all.
        return {
          requestId,
          count,
          title: `${takeUnits(title.replace(/ · 续练$/u, ''), 74)} · 续练`,
          sourceType,
          sourceText,
          originId,
        };
      }
      if (!flag(body, 'rightsConfirmed') || !flag(body, 'privacyReviewed'))
        throw badRequest('请完成资料权利和隐私确认。');
      const sourceText = text(body, 'sourceText', { min: SHORTEST_SOURCE, max: LONGEST_SOURCE });
      // The text comes from the client and may differ from what was inspected, so the search is
      // repeated here before anything is stored.
      if (personalDataIn(sourceText).length > 0) {
        throw badRequest('仍检测到可能的隐私信息，请先删除后重新检查。', 'personal_data_found');
      }
      const title = text(body, 'title', { max: LONGEST_PACK_TITLE });
      // No originId: begin makes the new pack its own origin.
      return { requestId, count, title, sourceType: choice(body, 'sourceType', PACK_SOURCES), sourceText };
    }

    /** The coins are held until it is known how many questions there are. */
    function begin(userId: string, order: Order, coins: number): Row {
      const reserved = order.count * coins;
      // Skipped at a price of 0, so free packs do not touch the pet's coins.
      if (reserved > 0) pets.change(userId, (pet) => pay(pet, reserved));
      const id = newId('pack');
      // originId has to stand after the spread, because for new material the order has none and
      // the new id must take its place.
      insert.run({ id, userId, ...order, originId: order.originId ?? id, reserved, at: now() });
      // Read back instead of put together by hand, so the caller gets the defaults set by the
      // table too.
      return own(userId, id);
    }

    // Closes a pack as ready or failed, and gives back what was not earned. It does not check the
    // status itself: callers must pass a row that is still generating.
    function finish(row: Row, content: PackContent | null, problem?: string): Row {
      const enough = content !== null && content.questions.length >= FEWEST_QUESTIONS;
      // Only questions that were really made are paid for. With 20 coins reserved for 10
      // questions, 8 made cost 8 × 2 = 16 and 4 go back. The minimum keeps a surplus of questions
      // from costing more than was reserved, and a failed pack costs nothing.
      const settled = enough ? Math.min(row.reserved, content.questions.length * (row.reserved / row.count)) : 0;
      const refund = row.reserved - settled;
      if (refund > 0) {
        pets.change(row.userId, (pet) => {
          pet.coins += refund;
        });
      }
      // problem is used only when the pack fails; without one the reason given is that the
      // material yielded too little.
      const failure = enough ? null : (problem ?? '这份资料里能出题的内容太少。换一段讲得更具体的文字再试。');
      // Content that is too short is dropped, not stored, so shown, answers and links treat a
      // failed pack as empty.
      settle.run(enough ? 'ready' : 'failed', failure, settled, enough ? JSON.stringify(content) : null, row.id);
      return own(row.userId, row.id);
    }

    // The pack's own content is still null at this moment, so askedIn returns only the questions
    // of earlier packs with the same origin.
    const ruled = (row: Row) =>
      finish(row, packByRule(row.sourceText, row.count, { asked: new Set(askedIn(row.originId)) }));

    /** The road of the user's own key: the pack is there at once, and costs no coins. */
    for (const path of ['/personal-study-packs', '/personal-study-packs/:id/continue']) {
      // Both paths share this code: readOrder tells a new pack from a continuation by the id in
      // the path.
      ai.feature(route, {
        path,
        request: readOrder,
        written: ({ sourceText }) => sourceText,
        // New material has no originId and therefore no earlier questions to pass on.
        messages: ({ sourceText, count, originId }) =>
          packMessages(sourceText, count, originId ? askedIn(originId) : []),
        json: true,
        maxOutputTokens: 8_000,
        // A repeated request id is answered with the pack it made before. The count is 0 if that
        // pack has no content.
        known: ({ requestId }, { userId }) => {
          const row = byRequest.get(userId, requestId) as Row | undefined;
          return row && { packId: row.id, questionCount: contentOf(row)?.questions.length ?? 0, duplicate: true };
        },
        result(output, order, { userId }) {
          const content = readPack(output, order.sourceText, order.count);
          // Thrown before begin, so output with too few questions leaves no failed pack behind.
          if (content.questions.length < FEWEST_QUESTIONS) throw badRequest();
          // Begun and finished in one go, so this pack is never seen waiting. The price of 0 means
          // there is nothing to settle or refund.
          const row = finish(begin(userId, order, 0), content);
          return { packId: row.id, questionCount: content.questions.length, duplicate: false };
        },
      });

      route(
        'POST',
        path,
        (call) => {
          const order = readOrder(call);
          // Must come before begin: a repeated request gets the pack it already has, in whatever
          // state, and no coins are held a second time.
          const known = byRequest.get(call.userId, order.requestId) as Row | undefined;
          if (known) return { pack: shown(known) };
          // Rules need no waiting, so this reply already carries the finished or failed pack.
          if (!ai.isLive) return { pack: shown(ruled(begin(call.userId, order, 0))) };
          ai.admit(call.userId, call.body.sourceText);
          const row = begin(call.userId, order, price);
          // The model is not waited for. The reply shows the pack as generating, and the app sees
          // the outcome when it reads the pack again.
          setImmediate(() => void write(row));
          return { pack: shown(row) };
        },
        { ownReceipts: true },
      );
    }

    /** Goes on after the answer has been sent. */
    async function write(row: Row) {
      const request = {
        messages: packMessages(row.sourceText, row.count, askedIn(row.originId)),
        jsonMode: true,
        temperature: null,
        maxOutputTokens: 8_000,
      };
      // Null stands for both kinds of failure: the second handler takes a failed request, and the
      // catch takes an answer that readPack throws on. The settlement below therefore runs either
      // way and the coins are not left held.
      const content = await ai
        .ask(row.userId, request)
        .then(
          (answered) => readPack(answered.text, row.sourceText, row.count),
          () => null,
        )
        .catch(() => null);
      // An immediate transaction takes the write lock before the status is read, so no other
      // connection can settle or delete the pack between the check and finish.
      db.transaction(() => {
        // It may have been deleted or given up meanwhile, and its coins have gone back.
        if ((byId.get(row.userId, row.id) as Row | undefined)?.status !== 'generating') return;
        // No content at all is reported as trouble with the service. Content with too few
        // questions passes undefined, so finish gives its own reason about the material.
        const done = finish(row, content, content ? undefined : '这次没有整理出来，可能是服务波动。稍后再试一次。');
        // A failure gets a task as well, since the user may have left the app while the pack was
        // being made.
        tasks.add(row.userId, {
          description:
            done.status === 'ready' ? `学习包「${row.title}」整理好了` : `学习包「${row.title}」没有整理成功`,
          category: 'study_review',
          link: linkTo(row.id),
        });
      }).immediate();
    }

    // A server that was stopped while it waited for the model asks again.
    for (const row of late.all(now()) as Row[]) setImmediate(() => void write(row));

    /** Who never comes back from the model has failed. */
    const giveUpOn = db.transaction((userId: string) => {
      // Only packs older than ten minutes are closed. With null as content the whole reservation
      // goes back, and a model answer arriving later finds the status changed and is dropped by
      // write.
      for (const row of late.all(now() - PATIENCE_MS) as Row[]) {
        if (row.userId === userId) finish(row, null, '整理没有完成，预留的金币已经退回。');
      }
    });

    // ── The rest ─────────────────────────────────────────────────────────────────────────────────────────────────────

    route('GET', '/personal-study-packs/capabilities', ({ userId }): PersonalStudyPackCapabilities => {
      // Called without a change, this only reads the pet for its balance.
      return { coinsPerQuestion: price, currentCoins: pets.change(userId).coins };
    });
    route('POST', '/personal-study-packs/inspect', ({ body }) => {
      // Trimming is left to inspect, so that originalCharCount is the length of what was really
      // sent.
      return inspect(text(body, 'sourceText', { max: 200_000, trim: false, name: '资料' }));
    });
    route(
      'POST',
      '/personal-study-packs/extract',
      async ({ request, query }) => {
        // Who asks for the pages counts them as well, and may take more of them than a pack does.
        const limits = query.pdfPages === '1' ? { ...DOCUMENT_LIMITS, pdf: LONG_PDF } : DOCUMENT_LIMITS;
        // The byte limit for PDFs bounds the upload, whatever kind of document it holds.
        const file = await uploadedFile(request, limits.pdf.bytes);
        const { sourceType, text: source, pages } = await readDocument(file, limits);
        const pageCount = pages?.length;
        // Pages without any text mean a scan. Who asked for the pages gets them all the same, and
        // can read the pictures from there.
        if (pages && query.pdfPages !== '1' && !source) {
          throw badRequest('这份 PDF 是扫描件，需要逐页识别图片。', 'scanned_pdf_not_supported');
        }
        // pageCount is undefined for documents without pages, and the pages themselves are sent
        // only when asked for.
        return { ...inspect(source), sourceType, pageCount, pdfPages: query.pdfPages === '1' ? pages : undefined };
      },
      { waits: true },
    );
    // Overdue packs are closed before the list is read, so it already shows them as failed and
    // refunded.
    route('GET', '/personal-study-packs', ({ userId }) => {
      giveUpOn(userId);
      return { packs: (all.all(userId) as Row[]).map(shown) };
    });
    route('GET', '/personal-study-packs/:id', ({ userId, params }) => {
      giveUpOn(userId);
      return { pack: shown(own(userId, params.id)) };
    });

    route('POST', '/personal-study-packs/:id/answers', ({ userId, params, body }): PersonalStudyPackAnswerResult => {
      const row = own(userId, params.id);
      // A pack without content has no questions, so answering it ends in "not found".
      const questions = contentOf(row)?.questions ?? [];
      const question = questions.find(({ id }) => id === body.questionId);
      if (!question) throw notFound('这道题');
      const { selectedAnswers } = body;
      const keys = question.options.map(({ key }) => key);
      if (!Array.isArray(selectedAnswers) || selectedAnswers.length === 0) throw badRequest();
      // Filtering the option keys, not the input, puts the choice into the order of the options:
      // ['C', 'A'] becomes ['A', 'C']. The comparison by join relies on question.correct having
      // that order too.
      const selected = keys.filter((key) => selectedAnswers.includes(key));
      // Refuses keys that are not options: ['B', 'X'] leaves one key against two in the set. A
      // repeated key does no harm, as ['A', 'A'] counts one on both sides.
      if (selected.length !== new Set(selectedAnswers).size) throw badRequest();
      const right = selected.join() === question.correct.join();
      const confidence = choice(body, 'confidence', PACK_CONFIDENCES);
      answer.run(row.id, question.id, JSON.stringify(selected), confidence, Number(right), now());
      // Read after the write, so the mastery includes this answer.
      const answers = answersOf.all(row.id) as Answer[];
      // The first answer counts, also when another comes after it: from a second device, or after a lost reply.
      const [attempt] = answers.filter(({ questionId }) => questionId === question.id).map(attemptOf);
      // Uses the stored attempt and not the choice just sent, so a second, different answer gets
      // the verdict on the first.
      return { ...resultOf(question, attempt.correct), attempt, mastery: masteryOf(questions, answers) };
    });

    /** One open plan of each sort is enough; after it was done there can be another. */
    function plan(userId: string, packId: string, description: string, dueAt: number | undefined) {
      const link = linkTo(packId);
      // The description is part of the match, so a review and a coaching plan for one pack can be
      // open side by side, as can coaching plans of 20 and 30 minutes.
      const isPlanned = tasks
        .list(userId)
        .some((task) => !task.done && task.link === link && task.description === description);
      if (!isPlanned) tasks.add(userId, { description, dueAt, category: 'study_review', link });
    }

    /** Told twice, each of these still holds once. */
    const keep: Readonly<Record<PackLinkKind, (row: Row, content: PackContent, body: Call['body']) => void>> = {
      // The sourceId starts with the pack id and a colon, the prefix by which DELETE takes the
      // items out of the collections again.
      personal_question_bank: ({ id, userId, title }, { questions }) => {
        for (const question of questions) {
          collections.put(userId, {
            kind: 'question',
            sourceType: 'personal_study_pack',
            sourceId: `${id}:${question.id}`,
            title: question.question,
            summary: `来自学习包「${title}」`,
            detail: [
              ...question.options.map(({ key, text: option }) => `${key}. ${option}`),
              `答案：${question.correct.join('、')}`,
              question.explanation,
            ].join('\n'),
            route: '资料学习包',
            routeParams: { packId: id },
          });
        }
      },
      knowledge_cards: ({ id, userId }, { cards }) => {
        for (const card of cards) {
          collections.put(userId, {
            kind: 'knowledge_card',
            sourceType: 'personal_study_pack',
            sourceId: `${id}:${card.id}`,
            title: card.title,
            summary: card.content,
            detail: `${card.content}\n\n依据：${card.evidenceText}`,
            route: '资料学习包',
            routeParams: { packId: id },
          });
        }
      },
      review_plan: ({ id, userId, title }, _, body) => {
        plan(userId, id, `复习学习包「${title}」`, time(body, 'dueAt'));
      },
      // The minutes stand in the description, and the plan falls due 24 hours from now.
      learning_coach: ({ id, userId, title }, _, body) => {
        const minutes = integer(body, 'durationMinutes', 1, 240);
        plan(userId, id, `用 ${minutes} 分钟练「${title}」里还没掌握的题`, now() + DAY_MS);
      },
      // Tree and node are stored as one string, and INSERT OR IGNORE lets the same link come
      // twice.
      knowledge_tree: ({ id }, _, body) => {
        link.run(id, 'knowledge_tree', `${text(body, 'treeId', { max: 160 })}:${text(body, 'nodeId', { max: 160 })}`);
      },
    };

    route('POST', '/personal-study-packs/:id/links', ({ userId, params, body }) => {
      const row = own(userId, params.id);
      const content = contentOf(row);
      // Packs that failed end here too, since they have no content either.
      if (!content) throw new ApiFailure(409, '学习包还没有整理好。', 'pack_not_ready');
      keep[choice(body, 'kind', PACK_LINKS)](row, content, body);
    });

    route('DELETE', '/personal-study-packs/:id', ({ userId, params }) => {
      const row = own(userId, params.id);
      // A pack deleted while it is being made gives back all its held coins. This has to happen
      // while the row still exists, because finish updates it and reads it again.
      if (row.status === 'generating') finish(row, null);
      collections.forgetSource(userId, 'personal_study_pack', `${row.id}:`);
      tasks.forgetLink(userId, linkTo(row.id));
      // Answers and links go with the row through the schema. Collections and tasks have no such
      // tie to the pack, so they are cleared by hand above.
      remove.run(row.id);
    });
  },
} satisfies Family;
