/*
 * Runs saved sessions against a memory store, with the real reducer and session clock. Tests first
 * play a short session, then save, keep, finish or resume it through a host, and look at both the
 * state and the stored text. State, store and mocks are shared by the module and set anew before a
 * test, while the handoff of an exam has to be emptied separately. The last test covers the clock
 * alone, with fake timers.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { createMemoryStore } from '@/core/storage';
import { createSavedSessions } from './savedSession';
import { type ExamSessionAction, type ExamSessionState, init, reducer } from './session';
import { startSessionClock } from './sessionClock';
import { openHandedOverSession, takeExamSessionHandoff } from './sessionHandoff';
import { groupOf, question } from './testQuestions';

const [first, second, third] = groupOf('g', 3);
/**
 * One single question and a whole group of three, so index 1 is where the group begins.
 */
const questions = [question('q1'), first, second, third];

let store = createMemoryStore();
let s: ExamSessionState;
const showNotice = vi.fn();
const openExam = vi.fn();
/**
 * Holds the state of the moment it is called, while dispatch replaces the shared one. A host has
 * to be built afresh after each change, or it would save old state.
 */
const host = () => ({
  s,
  saveKey: 'saved',
  showNotice,
  dispatch: (action: ExamSessionAction) => (s = reducer(s, action)),
});
/**
 * The fixed time of 1000 becomes the request id of an exam that is resumed.
 */
const sessions = () => createSavedSessions(store, () => 1000);

/**
 * Leaves q1 answered and confirmed, with the session standing on the first question of the group.
 */
function answer(mode: 'daily' | 'exam') {
  s = [
    { type: 'SET_MODE', mode },
    { type: 'START_QUIZ', questions, disclaimer: '仅供练习' },
    { type: 'SET_LOCAL_SELECTION', questionId: 'q1', selection: 2, submitted: true },
    { type: 'NEXT' },
  ].reduce((state, action) => reducer(state, action as ExamSessionAction), init);
}

beforeEach(() => {
  vi.clearAllMocks();
  store = createMemoryStore();
  // The handoff lives outside the store, so one left by an earlier test is taken out here.
  takeExamSessionHandoff();
});

describe('a session that was left', () => {
  it('goes on where it was, with the seconds since the clock was last told', async () => {
    answer('daily');
    let time = 0;
    // The timer callback is never run, so the time must be read from the clock at the moment of
    // saving.
    const stop = startSessionClock(20, () => {}, { now: () => time, after: () => () => {} });
    // 10.9 seconds count as 10 whole ones, which with the 20 at the start gives the 30 expected
    // below.
    time = 10_900;
    expect(await sessions().save(host())).toBe(true);
    // Stopped after the save, because the snapshot asks the running clock for the seconds.
    stop();
    expect(s).toMatchObject({ screen: 'catalog', hasSaved: true });
    s = { ...init, hasSaved: true };
    await sessions().resume(host(), openExam);
    expect(s).toMatchObject({ screen: 'answering', currentIdx: 1, answers: { q1: 2 }, elapsed: 30, questions });
    // Resuming leaves the stored copy in place; it goes when the session finishes.
    expect(await store.get('saved')).not.toBeNull();
  });

  it('opens an exam on a screen of its own, and only on the one that was asked for', async () => {
    answer('exam');
    await sessions().save(host());
    s = init;
    await sessions().resume(host(), openExam);
    expect(s).toBe(init);
    expect(openExam).toHaveBeenCalledExactlyOnceWith(1000);
    expect(openHandedOverSession(1000)).toMatchObject({
      screen: 'answering',
      mode: 'exam',
      currentIdx: 1,
      maxSection: 1,
    });

    await sessions().resume(host(), openExam);
    // Asking with a wrong id uses up the handoff too, so the right id gets nothing afterwards.
    expect(openHandedOverSession(7)).toBe(init);
    expect(openHandedOverSession(1000)).toBe(init);
  });

  it('stays on screen when it cannot be saved', async () => {
    answer('daily');
    const full = { ...store, set: () => Promise.reject(new Error('full')) };
    expect(await createSavedSessions(full).save(host())).toBe(false);
    expect(s.screen).toBe('answering');
    expect(showNotice).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ title: '进度没能保存' }));
  });

  it('is forgotten with its own end, never with that of another', async () => {
    answer('exam');
    await sessions().keep(host());
    const exam = await store.get('saved');
    // The same questions in another mode make another session, so neither keep nor finish may
    // touch the exam's copy.
    answer('daily');
    await sessions().keep(host());
    await sessions().finish(host());
    expect(s.hasSaved).toBe(true);
    expect(await store.get('saved')).toBe(exam);

    answer('exam');
    // One step further in the exam still matches its copy, which is therefore overwritten and then
    // removed at the end.
    s = reducer(s, { type: 'NEXT' });
    await sessions().keep(host());
    expect(JSON.parse((await store.get('saved')) ?? '')).toMatchObject({ currentIdx: 2 });
    await sessions().finish(host());
    expect(s.hasSaved).toBe(false);
    expect(await store.get('saved')).toBeNull();
  });

  it('keeps up with practice that the user has saved, and makes no copy of other practice', async () => {
    answer('daily');
    await sessions().keep(host());
    expect(await store.get('saved')).toBeNull();
    // Saving leaves the session and changes the shared state, so the one being played is put aside
    // to go on from.
    const playing = s;
    await sessions().save(host());
    s = reducer(playing, { type: 'SET_LOCAL_SELECTION', questionId: first.id, selection: 1, submitted: true });
    await sessions().keep(host());
    expect(JSON.parse((await store.get('saved')) ?? '').submittedAnswers).toEqual({ q1: true, [first.id]: true });
  });

  // The changes each break a saved session of four questions: place 4 is just past the last index
  // 3, and three questions cut the group after its second item. The last case sets the place to 0,
  // so that the missing options are what fails.
  it.each<[string, object | string]>([
    ['no record', 'half a rec'],
    ['no question', { questions: [] }],
    ['a place behind its last question', { currentIdx: 4 }],
    ['half a group', { questions: questions.slice(0, 3) }],
    ['a list of answers', { answers: [1] }],
    ['a question without options', { questions: [{ id: 'q1' }], currentIdx: 0 }],
  ])('is cleared and told when it has %s', async (_what, change) => {
    answer('daily');
    await sessions().save(host());
    const saved = JSON.parse((await store.get('saved')) ?? '');
    await store.set('saved', typeof change === 'string' ? change : JSON.stringify({ ...saved, ...change }));
    await sessions().resume(host(), openExam);
    expect(s).toMatchObject({ screen: 'catalog', hasSaved: false });
    expect(await store.get('saved')).toBeNull();
    expect(showNotice).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ title: '上次进度无法恢复' }));
  });
});

// The old clock starts at 5 and tells 20 after fifteen seconds. It is stopped at second 18 and
// tells 23, by when the new one has run for two seconds. That one is stopped a second later and
// tells 3, which shows that stopping the old clock did not end it. The last minute adds nothing.
it('tells the time of a session every fifteen seconds and at its end, and leaves a later clock alone', () => {
  vi.useFakeTimers();
  const told: string[] = [];
  const stopOld = startSessionClock(5, (elapsed) => told.push(`old ${elapsed}`));
  vi.advanceTimersByTime(16_000);
  const stopNew = startSessionClock(0, (elapsed) => told.push(`new ${elapsed}`));
  vi.advanceTimersByTime(2_000);
  stopOld();
  vi.advanceTimersByTime(1_000);
  stopNew();
  vi.advanceTimersByTime(60_000);
  // Real timers come back before the check, so a failure here cannot leave fake ones to later
  // tests.
  vi.useRealTimers();
  expect(told).toEqual(['old 20', 'old 23', 'new 3']);
});
