import type { MedicalSafetyFeedback } from './medicalSafetyFeedback';
import type { PetProfile } from './pet';
import type { ChatSkillEnvelope } from './skillEnvelope';

/** One row of the chat, newest last. */
export type ChatMessage = {
  /**
   * The server's, or for rows made on the phone the time in ms and `-user`, `-assistant`, `-error` or
   * `-bookkeeping-companion`. The placeholder greeting is `greeting`.
   */
  id: string;
  role: 'user' | 'assistant';
  content: string;
  createdAt: number;
  /** Local copies of the 1 to 9 images of a question. */
  imageUris?: string[];
  isCrisis?: true;
  skill?: ChatSkillEnvelope;
  /** What wrote the reply. */
  engine?: string;
  aiGenerated?: boolean;
  contentVersion?: string;
  medicalSafetyFeedback?: MedicalSafetyFeedback;
  /** The row's first id, which stays when the server gives it another. */
  medicalSafetyFeedbackKey?: string;
  isError?: true;
  /** The reply as the server has it, where the phone found better words. */
  serverText?: string;
};

export type CrisisHotline = { name: string; tel: string };

/** What one turn brings, from whichever model or rule. */
export type ChatSendResponse = {
  reply: string;
  mood?: string;
  crisis?: { level: string; acute?: boolean; hotlines?: CrisisHotline[] };
  /** As received: `normalizeChatSkillEnvelope` reads it. */
  skill?: unknown;
  engine?: string;
  aiGenerated?: boolean;
  contentVersion?: string;
  medicalSafetyFeedback?: MedicalSafetyFeedback;
};

/** How the pet is, told with every turn. */
export type ChatPetStatus = Pick<
  PetProfile,
  | 'coins'
  | 'stamina'
  | 'maxStamina'
  | 'satiety'
  | 'spirit'
  | 'affection'
  | 'level'
  | 'exp'
  | 'nextLevelExp'
  | 'isResting'
  | 'isStudying'
  | 'isWorking'
> & { educationLabel: string; moodLabel: string };

export type ChatTurnMessage = Pick<ChatMessage, 'role' | 'content'>;

/** A practice question made for the conversation. */
export type ChatGeneratedQuestion = {
  question: string;
  options: string[];
  /** Index of the right option, or of the first one. */
  answer: number;
  answerMode: 'single' | 'multiple';
  correctAnswers?: number[];
  questionType?: string;
  explanation: string;
  sourceType?: 'exam_question_pool' | 'ai_generated';
  /** Only questions of the bank have one, and only their answers count for the user's learning. */
  sourceQuestionId?: string;
  sourceLabel?: string;
  examType?: string;
  subject?: string;
};

export type ChatQuestionsAnswer = {
  questions: ChatGeneratedQuestion[];
  request?: { topic: string | null; questionType: string };
};

/** What the user has chosen in a practice question. */
export type PracticeAnswerState = { selected: number[]; submitted: boolean };

/** `cached`: the same write was confirmed before, and nothing new was written. */
export type ChatActionAnswer = { actionType: string; cached?: boolean; result?: unknown };

export type ChatDeletion = { deletedMessageIds: string[]; remainingMessages: ChatMessage[]; deletedCount: number };
