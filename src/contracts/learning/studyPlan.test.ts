/*
 * Checks the reader of a whole study plan against one good plan and small changes to it. A change
 * is keyed by a dotted path such as 'phases.0.startDate', which changed applies to the plan before
 * it is read. The first table holds variants that must come back equal to what was sent. The
 * second holds variants that must be refused, with the full list of sentences in the order they
 * are told.
 */
import { describe, expect, it } from 'vitest';
import { changed, problemsOf } from '../testProblems';
import { parsePersonalStudyPlanResponse } from './studyPlan';
import { studyPlan } from './testStudyPlan';

/**
 * The fixture's first subject, spread below to build two faulty ones.
 */
const [subject] = studyPlan.subjects;
/**
 * Both the length limit and emptiness share this one sentence, so a blank, a null and an overlong
 * text are told alike.
 */
const text = (max: number) => `must be a non-empty string up to ${max} characters`;

describe('a study plan', () => {
  // These sit at the edges of the rules: 55.5 is a valid score although percentages must be whole,
  // 2028 has a 29 February, and leading spaces in a title are kept as sent.
  it.each<[string, object]>([
    ['as it is', {}],
    ['with a fraction of a score, and a few pieces of evidence', { 'subjects.0.masteryScore': 55.5 }],
    ['on a leap day', { 'goal.targetDate': '2028-02-29', 'goal.title': '  考研' }],
    ['between two phases', { currentPhaseId: null }],
    [
      'whose reminder is off',
      { reminder: { ...studyPlan.reminder, enabled: false, reminderTime: null, taskId: null } },
    ],
    ['for a whole program, with any weak subject', { 'goal.scopeKind': 'program', 'goal.knowledgeNodeIds': [] }],
  ])('is taken %s', (_, changes) => {
    const plan = changed(studyPlan, changes);
    expect(parsePersonalStudyPlanResponse(plan)).toEqual(plan);
  });

  // Rules across fields still run after a field has failed, so one change can earn several
  // sentences. A null target date is told as a missing text and again as a badly written date. The
  // sentence on weak subjects comes twice for three subjects, since 'heart' is inside the goal and
  // the other two are not.
  it.each<[string, object, string[]]>([
    ['a further key', { extra: 1, 'today.extra': 1 }, ['.extra is not allowed', '.today.extra is not allowed']],
    ['a version in quotes', { contractVersion: '1' }, ['.contractVersion must be 1']],
    [
      'too many subjects, and reads none of them',
      { subjects: Array(101).fill(null) },
      ['.subjects must be an array with at most 100 items'],
    ],
    [
      'a subject that claims more than it has',
      {
        subjects: [
          { ...subject, evidenceCount: 5 },
          { ...subject, masteryStatus: 'no_evidence' },
        ],
      },
      [
        '.subjects[0].evidenceSufficiency does not match evidenceCount',
        '.subjects[1] no_evidence must not claim a score or evidence',
      ],
    ],
    [
      'progress on another basis',
      { 'overallProgress.evidenceCount': 0, 'overallProgress.basis': 'hope', 'overallProgress.percent': 101 },
      [
        '.overallProgress.evidenceSufficiency does not match evidenceCount',
        '.overallProgress.basis must be mastery_evidence',
        '.overallProgress.percent must be a safe integer from 0 to 100',
      ],
    ],
    [
      'a current phase that has not begun',
      { currentPhaseId: 'p2' },
      ['.currentPhaseId must identify the current phase'],
    ],
    [
      'days that are none',
      { 'phases.0.startDate': '2027-02-29', 'phases.0.endDate': '2027-2-28', 'goal.targetDate': null },
      [
        '.phases[0].startDate must be a real calendar date',
        '.phases[0].endDate must be a YYYY-MM-DD date',
        `.goal.targetDate ${text(10)}`,
        '.goal.targetDate must be a YYYY-MM-DD date',
      ],
    ],
    [
      'each weak subject outside the goal',
      { 'profile.weakSubjectNodeIds': ['liver', 'heart', 'lung'] },
      ['.profile weak subject must remain inside goal scope', '.profile weak subject must remain inside goal scope'],
    ],
    [
      'an odd duration',
      { 'today.actions.0.durationMinutes': 7 },
      ['.today.actions[0].durationMinutes must be 5, 10 or 15'],
    ],
    [
      'a long duration, before anything else of the action',
      { 'today.actions.0.durationMinutes': 20, 'today.actions.0.id': '' },
      ['.today.actions[0].durationMinutes must be a safe integer from 5 to 15', `.today.actions[0].id ${text(200)}`],
    ],
    [
      'an action without evidence that has a score',
      { 'today.actions.0.evidence.masteryStatus': 'no_evidence' },
      ['.today.actions[0].evidence no_evidence must not claim a score or evidence'],
    ],
    [
      'a day without its name',
      { 'today.snapshotRevision': null },
      ['.today available state requires snapshotRevision and planDigest'],
    ],
    // An unknown state reads as "ready".
    [
      'a plan that is ready for no day',
      { state: 'new', 'today.state': 'unavailable' },
      [
        '.state is outside the allowed values',
        '.today unavailable state must not expose an action snapshot',
        " ready state requires today's projection",
      ],
    ],
    [
      'a reminder that is off and set',
      { 'reminder.enabled': false },
      ['.reminder disabled reminder must not expose scheduling fields'],
    ],
    [
      'a reminder at no time',
      { 'reminder.reminderTime': '' },
      [`.reminder.reminderTime ${text(5)}`, '.reminder.reminderTime must be HH:mm'],
    ],
  ])('is refused with %s', (_, changes, problems) => {
    const found = problemsOf(() => parsePersonalStudyPlanResponse(changed(studyPlan, changes)));
    // The root name is put before the sentences here, so a row starts with the path below it. The
    // sentence on the ready state starts with a space instead, as it concerns the plan itself and
    // has no path.
    expect(found).toEqual(problems.map((problem) => `personalStudyPlan${problem}`));
  });
});
