/*
 * Finds practice questions for a conversation and brings them into the shapes that the chat shows.
 * wantedIn reads a topic from the user's messages, about matches it against the bank, and
 * questionsFor picks from the result, with questions not seen lately in front. cardQuestion
 * reshapes a chosen question for a card. readGenerated applies the same limits on options to what
 * a model wrote, so both sources yield the same type.
 */
import type { ChatGeneratedQuestion, ChatQuestionsAnswer, ChatTurnMessage } from '@/contracts/chat';
import type { ChatPracticeQuestion } from '@/contracts/skillEnvelope';
import { shuffled } from '@/core/lists';
import { isRecord, ownEntry } from '@/core/text';
import { correctAnswerIndexes, isMultipleAnswerQuestion } from '@/exam/answerSelection';
import type { Db } from '../database';
import { type BankQuestion, bankQuestions, servedAlone } from '../exam/questionBank';
import { random } from '../random';
import { createSearch } from './search';
import { partsOf } from './turn';

/** A question that was just practised rests for so long. */
const REST_MS = 48 * 60 * 60_000;
/**
 * Holds for the bank and for generated questions alike.
 */
const MOST_OPTIONS = 5;

/** Those that a chat can show: with options to tap. */
const askable = bankQuestions.filter(({ options }) => options.length >= 2 && options.length <= MOST_OPTIONS);
/**
 * The options count as part of the head, so a disease named only among them is found as well as
 * one in the question.
 */
const search = createSearch(askable, (question) => ({
  head: [servedAlone(question).question, ...question.options].join(' '),
  text: [question.explanation, question.chapter].join(' '),
}));
/** All that was asked about stands in the question itself, or most of it. */
const ENOUGH = 2;

/**
 * The keys are compared with the subject of a bank question and must match it exactly. The first
 * pattern that fits decides.
 */
const SUBJECTS: Record<string, RegExp> = {
  内科学: /内科/,
  外科学: /外科/,
  妇产科学: /妇产|妇科|产科/,
  儿科学: /儿科/,
  诊断学: /诊断学/,
  生理学: /生理/,
  病理学: /病理/,
  药理学: /药理/,
  医学心理学: /心理学/,
  卫生法规: /法规/,
};
const subjectIn = (topic: string) => Object.keys(SUBJECTS).find((subject) => SUBJECTS[subject].test(topic));

/** "再出两道心衰的题" is about 心衰, "甲亢的诊断标准是什么" about 甲亢. */
export function topicOf(line: string): string {
  // The order matters: request words go first, then the tail is cut off. 再出两道心衰的题 loses 再出两道, then
  // 题, then everything from 的 on, which leaves 心衰. The lookaheads protect medical words, so 出血, 抽搐
  // and 药理 survive.
  return line
    .replace(/^(?:怎么|怎样|如何)(?:记|治疗?|处理|区分|鉴别|诊断|背|理解)/, ' ')
    .replace(
      /珀珀|请|麻烦|帮我|给我|替我|让我|考考?我|解释|讲讲|一下|[这那](?:道|个|些)|讲一?下|我想(知道|问|学)|什么是/g,
      ' ',
    )
    .replace(/(?:再|继续|随机)?(?:出|来|抽|生成|做|练)?(?:[一两二三几\d]{1,3}(?:道|个|(?=题))|点)(?:关于)?/g, ' ')
    .replace(/^\s*(?:再|继续|出(?!血|现|汗|生)|来|抽(?!搐)|生成)+/, ' ')
    .replace(/(?:单选|多选|选择|判断|练习|病例)?题.*$|quiz.*$/i, ' ')
    .replace(
      /(?:怎么|怎样|如何|为什么|什么|哪些|哪个|有没有|区别|鉴别|诊断(?!学)|标准|治疗|处理|分型|分期|机制|临床表现|首选|用药?|药(?!理)|记(?!忆)|是|和|与|的|吗|呢|有|选[A-E]).*$/,
      ' ',
    )
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();
}

const PRACTICE = /题|quiz|考考?我/i;

/** What to practise, by the newest line that names something. */
function wantedIn(messages: readonly ChatTurnMessage[]): { topic: string | null; questions: readonly BankQuestion[] } {
  const lines = messages.filter(({ role }) => role === 'user').map(({ content }) => partsOf(content).words);
  // Newest first, so a follow-up such as 再来一题, which names nothing, falls back to the topic of an
  // earlier line.
  for (const line of lines.toReversed()) {
    const topic = topicOf(line);
    if (topic.length < 2) continue;
    // A line that asks for practice ends the search even when nothing is found, and the result is
    // then empty. One that does not ask lets an older line decide.
    const found = about(topic);
    // Who has named a topic wants no other.
    if (found.length > 0 || PRACTICE.test(line)) return { topic, questions: found };
  }
  // Only the newest line counts here, so an old request does not bring up questions again.
  const asksForAny = PRACTICE.test(lines.at(-1) ?? '');
  return { topic: null, questions: asksForAny ? askable : [] };
}

function about(topic: string): BankQuestion[] {
  const subject = subjectIn(topic);
  const ofSubject = askable.filter((question) => question.subject === subject);
  // "内科" is all of it, "肺炎病理" is not.
  const narrower = subject ? topic.replace(SUBJECTS[subject], '') : topic;
  // For 内科 nothing is left after the subject is removed, and the whole subject is returned. 肺炎病理
  // leaves 肺炎, which is searched in all subjects; if that finds nothing, the questions of 病理学
  // serve instead.
  const found = narrower.length < 2 ? [] : search(narrower).filter(({ score }) => score >= ENOUGH);
  return found.length > 0 ? found.map(({ item }) => item) : ofSubject;
}

function generated(question: BankQuestion): ChatGeneratedQuestion {
  const { id, explanation, questionType, sourceLabel, examType, subject, ...shown } = servedAlone(question);
  // Taken from the question as the bank holds it, while the shown text comes from servedAlone. For
  // several right answers, answer is just the first, and correctAnswers has them all.
  const correctAnswers = correctAnswerIndexes(question);
  return {
    question: shown.question,
    options: shown.options,
    answer: correctAnswers[0],
    answerMode: isMultipleAnswerQuestion(question) ? 'multiple' : 'single',
    correctAnswers,
    questionType,
    explanation,
    sourceType: 'exam_question_pool',
    sourceQuestionId: id,
    sourceLabel,
    examType,
    subject,
  };
}

export function createPractice(db: Db, now: () => number) {
  const practised = db
    .prepare('SELECT DISTINCT item_id FROM learning_evidence WHERE user_id = ? AND occurred_at > ?')
    .pluck();
  /** Questions of the bank for a conversation, those first that were not practised of late. */
  return function questionsFor(
    userId: string,
    messages: readonly ChatTurnMessage[],
    count: number,
  ): Required<ChatQuestionsAnswer> {
    const { topic, questions } = wantedIn(messages);
    const resting = new Set(practised.all(userId, now() - REST_MS));
    // The sort is stable, so the shuffled order survives within both groups. Recent questions move
    // to the back but stay available: if all 3 matches are resting, one of them is still served.
    const order = shuffled(questions, random).sort((a, b) => Number(resting.has(a.id)) - Number(resting.has(b.id)));
    const chosen = order.slice(0, count).map(generated);
    return { questions: chosen, request: { topic, questionType: chosen[0]?.questionType ?? 'A1' } };
  };
}

/** The same question for a card of a reply. */
export function cardQuestion(question: ChatGeneratedQuestion): ChatPracticeQuestion {
  // Questions from a model carry no bank id, exam type or subject, and the card gets empty strings
  // for these.
  const { sourceQuestionId = '', examType = '', subject = '', questionType = 'A1', correctAnswers = [] } = question;
  const { options, answer, answerMode, explanation } = question;
  const named = { questionId: sourceQuestionId, examType, subject, questionType };
  return { ...named, options, answer, answerMode, correctAnswers, explanation, recordAnswer: true };
}

/** What a model wrote, without whatever could not be answered or judged. */
export function readGenerated(value: unknown): ChatGeneratedQuestion[] {
  const questions = isRecord(value) && Array.isArray(value.questions) ? value.questions : [];
  return questions.filter(isRecord).flatMap(({ question, options, answer, explanation }) => {
    // Blank options and those that are not text are dropped only to compare lengths below: one bad
    // option rejects the question, since removing it would shift the index in answer.
    const texts = Array.isArray(options) ? options.filter((option) => typeof option === 'string' && option.trim()) : [];
    const isWhole = Array.isArray(options) && texts.length === options.length && new Set(texts).size === texts.length;
    // The index counts from 0, so with four options 3 is the last valid answer and 4 names
    // nothing.
    const hasAnswer = Number.isInteger(answer) && ownEntry(texts as unknown as Record<string, string>, String(answer));
    // An empty list makes flatMap skip this question and keep the others.
    if (typeof question !== 'string' || !question.trim() || !isWhole || !hasAnswer) return [];
    if (texts.length < 2 || texts.length > MOST_OPTIONS) return [];
    return [
      {
        question: question.trim(),
        options: texts as string[],
        answer: answer as number,
        answerMode: 'single' as const,
        correctAnswers: [answer as number],
        questionType: 'A1',
        explanation: typeof explanation === 'string' ? explanation.trim() : '',
        sourceType: 'ai_generated' as const,
      },
    ];
  });
}
