/*
 * Plays lists of actions through the session reducer and checks the state that comes out, along
 * with the section helpers that moving through an exam depends on. Papers are made from a list of
 * question types, since the places where the type changes are what cuts them into sections. Where
 * a step must change nothing, the tests ask for the very same state object and not just an equal
 * one.
 */
import { describe, expect, it } from 'vitest';
import type { ExamQuestionType } from '@/contracts/examQuestion';
import { sectionIndexOf, sectionOfIndex, sectionStarts, sectionTypes } from './sections';
import { type ExamSessionAction, type ExamSessionState, init, reducer } from './session';
import { question } from './testQuestions';

/**
 * Ids follow the position, so the first question is q0.
 */
const paper = (...types: ExamQuestionType[]) => types.map((questionType, at) => question(`q${at}`, { questionType }));
const play = (state: ExamSessionState, ...actions: ExamSessionAction[]) => actions.reduce(reducer, state);
const answering = (mode: 'daily' | 'exam', types: ExamQuestionType[]) =>
  play(init, { type: 'SET_MODE', mode }, { type: 'START_QUIZ', questions: paper(...types), disclaimer: '仅供练习' });

it('cuts a paper into runs of one type', () => {
  // The second run of A1 is a section of its own: sections follow from neighbours, not from types
  // as a whole.
  const questions = paper('A1', 'A1', 'X', 'A1');
  expect(sectionStarts(questions)).toEqual([0, 2, 3]);
  expect(sectionIndexOf(questions)).toEqual([0, 0, 1, 2]);
  expect(sectionTypes(questions)).toEqual(['A1', 'X', 'A1']);
  // Places outside the paper, -1 and 4 here, fall back to section 0, while the last question is in
  // section 2.
  expect([-1, 3, 4].map((at) => sectionOfIndex(questions, at))).toEqual([0, 2, 0]);
});

describe('moving through questions', () => {
  const types: ExamQuestionType[] = ['A1', 'A1', 'A1', 'B1', 'B1'];

  it('leads out of a section of an exam only from its last question, and never back', () => {
    // The first section covers indexes 0 to 2, so a jump to 4 stops at 2 and opens no new section.
    const atEnd = play(answering('exam', types), { type: 'GOTO', idx: 4 });
    expect(atEnd).toMatchObject({ currentIdx: 2, maxSection: 0 });
    const later = play(atEnd, { type: 'NEXT' });
    expect(later).toMatchObject({ currentIdx: 3, maxSection: 1 });
    // Index 3 begins section 1, so both ways back are refused and the state object stays the same.
    expect(play(later, { type: 'PREV' })).toBe(later);
    expect(play(later, { type: 'GOTO', idx: 0 })).toBe(later);
  });

  it('is free in daily practice', () => {
    // Practice has no sections to hold the user, yet 9 is still cut down to the last index, 4.
    const last = play(answering('daily', types), { type: 'GOTO', idx: 9 });
    expect(last.currentIdx).toBe(4);
    expect(play(last, { type: 'NEXT' })).toBe(last);
    expect(play(last, { type: 'GOTO', idx: 0 }, { type: 'PREV' }).currentIdx).toBe(0);
  });
});

it('forgets the chapter with everything that it depends on, but not with the same mode again', () => {
  const chosen = play(
    init,
    { type: 'SET_UNIT', unitId: 'u', subject: '内科学', questionType: 'X' },
    {
      type: 'SET_CHAPTER',
      chapter: 'c',
    },
  );
  // 'daily' is the mode already set, so choosing it again must not cost the user the chapter.
  expect(play(chosen, { type: 'SET_MODE', mode: 'daily' }).chapter).toBe('c');
  expect(play(chosen, { type: 'SET_MODE', mode: 'exam' }).chapter).toBe('');
  expect(play(chosen, { type: 'SET_EXAM_TYPE', examType: 'postgraduate', subject: '' })).toMatchObject({
    examType: 'postgraduate',
    unitId: '',
    chapter: '',
    questionType: 'X',
  });
});

it('keeps an answer confirmed until it is taken back', () => {
  const session = answering('daily', ['X']);
  // The second selection does not say whether it is submitted, and the earlier confirmation holds.
  const confirmed = play(
    session,
    { type: 'SET_LOCAL_SELECTION', questionId: 'q0', selection: [0, 1], submitted: true },
    { type: 'SET_LOCAL_SELECTION', questionId: 'q0', selection: [0, 2] },
  );
  expect(confirmed).toMatchObject({ answers: { q0: [0, 2] }, submittedAnswers: { q0: true } });
  // An empty selection removes the answer and its confirmation, which leaves the state as before
  // the first tap.
  expect(play(confirmed, { type: 'SET_LOCAL_SELECTION', questionId: 'q0', selection: [] })).toEqual(session);
});

it('shows what the pet says only beside the question that it speaks of', () => {
  const session = answering('daily', ['A1', 'A1']);
  const says = (questionId: string) =>
    ({ type: 'SELECT_FEEDBACK', questionId, petMsg: '答对啦', careerUp: null }) as const;
  // The session stands on q0, so a message about q1 that comes late or early is dropped.
  expect(play(session, says('q1'))).toBe(session);
  expect(play(session, says('q0')).petMsg).toBe('答对啦');
  expect(play(session, says('q0'), { type: 'NEXT' }).petMsg).toBe('');
});

it('takes up a saved exam in the section where it was left', () => {
  const { mode, questions, answers, disclaimer } = answering('exam', ['A1', 'B1']);
  const scope = { examType: 'postgraduate', unitId: 'u', subject: '', questionType: 'A1', difficulty: 'hard' };
  // Has no chapter, elapsed time or confirmed answers. The state restored from it shows the
  // initial values for these, not the "c" and 9 of the session before.
  const saved = { ...scope, mode, questions, answers, disclaimer, currentIdx: 1, savedAt: 1 };
  expect(play({ ...init, chapter: 'c', elapsed: 9 }, { type: 'RESTORE_SAVED', saved })).toEqual({
    ...init,
    ...scope,
    mode,
    questions,
    disclaimer,
    screen: 'answering',
    currentIdx: 1,
    maxSection: 1,
  });
});

it('begins a catalogue with its first subject for physicians', () => {
  const catalog = { exams: {}, examGroups: [], qtLabels: {}, structures: {}, poolQuestionTypes: {} };
  const chosen = play(init, { type: 'SET_CATALOG', catalog: { ...catalog, subjects: { physician: ['内科学'] } } });
  expect(chosen.subject).toBe('内科学');
  // A catalogue without subjects leaves the chosen one alone.
  expect(play(chosen, { type: 'SET_CATALOG', catalog: { ...catalog, subjects: {} } }).subject).toBe('内科学');
});
