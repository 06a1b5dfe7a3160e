/*
 * Offers the quiz topics of a wordbook scope and replaces a topic outside that list with the
 * default.
 */
import type { WordbookScope } from '@/contracts/words';

export const DEFAULT_ENGLISH_TOPIC = '综合英语';

const GENERAL = [DEFAULT_ENGLISH_TOPIC, '校园生活', '日常交流', '职场沟通', '科技与社会', '文化与旅行'];
const MEDICAL = [DEFAULT_ENGLISH_TOPIC, '临床沟通', '病史采集', '护理与健康教育', '医学研究与文献'];

/** What quizzes of a level can be about. */
export const englishTopicOptions = (scope: WordbookScope): readonly string[] =>
  scope === 'medical_english' ? MEDICAL : GENERAL;

/**
 * Both lists contain the default, so the fallback is itself a valid option.
 */
export const resolveEnglishTopic = (scope: WordbookScope, topic: string): string =>
  englishTopicOptions(scope).includes(topic) ? topic : DEFAULT_ENGLISH_TOPIC;
