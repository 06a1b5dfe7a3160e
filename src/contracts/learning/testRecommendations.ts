/** What the coach answers, for tests. */
export const goal = {
  source: 'learning_goal',
  sourceId: 'g1',
  title: '执业医师',
  // The calendar is not asked.
  targetDate: '2027-02-30',
  daysRemaining: 40,
  updatedAt: 1,
  legacyExamType: null,
  programId: 'p1',
  domainId: 'medicine',
  knowledgeNodeIds: ['heart'],
};
/**
 * Spreading goal first lets the keys below override it, while the source ID, title, date and days
 * stay the same. Here legacyExamType is filled and the program, domain and nodes are empty, the
 * reverse of goal.
 */
export const countdown = {
  ...goal,
  source: 'exam_countdown',
  legacyExamType: '期末考试',
  programId: null,
  domainId: null,
  knowledgeNodeIds: [],
};
const evidence = {
  masteryStatus: 'weak',
  masteryScore: 30,
  confidence: 0.5,
  evidenceCount: 4,
  lastEvidenceAt: 1,
  stale: false,
  eventIds: ['e1'],
};
/**
 * The score and the time are null, not 0, so that nothing measured stays distinct from a measured
 * 0.
 */
const noEvidence = {
  masteryStatus: 'no_evidence',
  masteryScore: null,
  confidence: 0,
  evidenceCount: 0,
  lastEvidenceAt: null,
  stale: false,
  eventIds: [],
};
export const prescription = {
  durationMinutes: 15,
  questionTarget: 10,
  weaknessType: 'concept_gap',
  diagnosticConfidence: 'high',
  strategy: 'targeted_practice',
  plateauDetected: true,
  requiresRetest: true,
  retestQuestionTarget: 3,
  difficulty: 'medium',
};
/**
 * The rank is worked into every ID: rank 2 gives r2, and n2 both as the node and as the node of
 * the suggested activity. Both recommendations share the one prescription object, so a test must
 * not change it in place.
 */
const recommendation = (rank: number, kind: string, reason: string, known: object) => ({
  id: `r${rank}`,
  rank,
  kind,
  priorityScore: 90,
  node: { id: `n${rank}`, name: '心力衰竭', type: 'topic' },
  reasonCodes: ['goal_aligned', reason],
  explanation: '错得最多',
  evidence: known,
  prescription,
  suggestedActivity: { type: 'practice_questions', programId: 'p1', knowledgeNodeId: `n${rank}` },
});
export const weak = recommendation(1, 'recover_weakness', 'weak_mastery', evidence);
export const unknown = recommendation(2, 'start_foundation', 'no_evidence', noEvidence);
export const set = {
  contractVersion: 3,
  modelVersion: 'm1',
  masteryModelVersion: 'mm1',
  generatedAt: 1,
  state: 'ready',
  goal,
  recommendations: [weak, unknown],
};
