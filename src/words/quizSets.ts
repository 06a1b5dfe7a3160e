import type { api } from '@/api';
import { ApiError } from '@/api/errors';
import { userFacingErrorMessage } from '@/api/userFacingError';
import type { LearningQuestionKind, LearningQuizQuery, LearningQuizSet, WordbookScope } from '@/contracts/words';
import type { KeyValueStore } from '@/core/storage';
import { keepCopy } from './learningAccount';
import { cacheLearningQuizSet, readCachedLearningQuizSet } from './learningStore';

/** `source`: "cache" for one that others had as well, "offline" for the copy on the phone, "ai" for a new one. */
export type PreparedLearningQuiz = { set: LearningQuizSet; source: string };

type QuizServer = Pick<typeof api, 'getLearningQuizSession' | 'generateOrReuseLearningQuiz'>;
type Learner = { token: string; userId: string; store: KeyValueStore };
type Wish = {
  kind: LearningQuestionKind;
  scope: WordbookScope;
  topic: string;
  /** Whether a new set may be made where there is none. */
  allowGenerate: boolean;
};

/** A set of questions: the server's, a new one, or what the phone has kept. Null when there is none to be had. */
export async function prepareLearningQuizSet(
  server: QuizServer,
  { token, userId, store }: Learner,
  { kind, scope, topic, allowGenerate }: Wish,
): Promise<PreparedLearningQuiz | null> {
  const domain = scope === 'medical_english' ? 'medical_english' : 'general_english';
  const query: LearningQuizQuery = { domain, kind, level: scope, topic };
  const set = await readCachedLearningQuizSet(store, userId, query).catch(() => null);
  const kept = set && { set, source: 'offline' };
  const received = (prepared: PreparedLearningQuiz) => {
    void keepCopy(userId, () => cacheLearningQuizSet(store, userId, query, prepared.set));
    return prepared;
  };

  if (!allowGenerate) {
    const offered = await server.getLearningQuizSession(token, query).catch(() => null);
    return offered?.set ? received({ set: offered.set, source: 'cache' }) : kept;
  }
  try {
    const offered = await server.getLearningQuizSession(token, query);
    if (offered.set) return received({ set: offered.set, source: 'cache' });
    const digits = Math.random().toString(36).slice(2, 9);
    const clientRequestId = `learning_quiz_${Date.now().toString(36)}_${digits}`;
    const request = { ...query, difficulty: 'medium', clientRequestId };
    return received(await server.generateOrReuseLearningQuiz(token, request));
  } catch (error) {
    if (kept) return kept;
    throw error;
  }
}

const UNSOUND = ['learning_quiz_quality_gate_failed', 'learning_quiz_invalid_model_output'];

/** Why there are no questions now, and what the learner can do in the meantime. */
export function learningQuizErrorCopy(error: unknown): string {
  if (error instanceof ApiError) {
    if (error.code && UNSOUND.includes(error.code)) {
      return '这次生成的题目没有通过完整性校验，珀珀没有把不完整的题交给你。请稍后再试或换个主题。';
    }
    if (error.code === 'learning_quiz_provider_failed') {
      return '出题服务暂时没有响应，已有词卡和缓存练习仍可继续。请稍后再试。';
    }
    if (error.status === 429) return '准备得有点频繁，先练已有题目，稍后再生成新题。';
  }
  return userFacingErrorMessage(error, '请检查网络后重试。');
}
