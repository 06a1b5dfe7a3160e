/*
 * Fetches practice questions about a conversation into a sheet and takes the answers, both for the
 * sheet and for question cards in the chat. The two kinds become one Answerable and share select
 * and submit, but keep separate answer tables. An answer to be recorded counts as submitted only
 * once it is queued; without a record or a token it counts at once. `rounds` outdates a fetch when
 * the sheet is closed or a new round begins.
 */
import { useRef, useState } from 'react';
import { practiceAnswerMode, togglePracticeSelection } from '@/chat/practiceQuestions';
import type { ChatGeneratedQuestion, ChatQuestionsAnswer, ChatTurnMessage } from '@/contracts/chat';
import type { ChatPracticeQuestion } from '@/contracts/skillEnvelope';
import { createGeneration } from '@/core/generation';
import { practiceAnswerSync, queuePracticeAnswer } from '@/exam/practiceAnswerSync';
import type { ChatRoom } from './useChatRoom';
import { useKeyedStates } from './useKeyedStates';

const NOTHING = {
  visible: false,
  loading: false,
  error: null as string | null,
  questions: [] as ChatGeneratedQuestion[],
};

type Answerable = Pick<ChatPracticeQuestion, 'options' | 'answer' | 'questionType' | 'correctAnswers'> & {
  answerMode: string;
  /** Only answers to questions of the bank count for the user's learning. */
  recordAs?: { questionId: string; examType: string; subject: string };
};

type Answers = ReturnType<typeof useKeyedStates<{ selected: number[]; submitted: boolean }>>;

/** Practice questions of the chat: those of the sheet, by their place, and those of cards, by their id. */
export function useChatQuestionSession(
  { token, practiceAnswers, showToast }: ChatRoom,
  requestChatQuestions: (messages: readonly ChatTurnMessage[], count: number) => Promise<ChatQuestionsAnswer>,
) {
  const [modal, setModal] = useState(NOTHING);
  const [position, setPosition] = useState(0);
  const modalAnswers = useKeyedStates<{ selected: number[]; submitted: boolean }>();
  const saving = useRef(new Set<string>());
  // The initializer runs once per mount, so renders share the same counter.
  const [rounds] = useState(createGeneration);

  async function submit(answers: Answers, key: string, question: Answerable, chosen?: number[]) {
    // `chosen` is passed when a tap submits directly, because that selection is not in the table
    // yet.
    const selected = chosen ?? answers.get(key)?.selected ?? [];
    // The two tables may use equal keys, so the lock names the table too: the sheet's first
    // question is "true:0", a card with id "0" is "false:0".
    const lock = `${answers === modalAnswers}:${key}`;
    if (selected.length === 0 || answers.get(key)?.submitted || saving.current.has(lock)) return;
    // The selection is stored unsubmitted before queueing, so it shows during the wait and
    // survives a failure for another try.
    answers.set(key, { selected, submitted: false });
    const { recordAs } = question;
    if (!recordAs || !token) return answers.set(key, { selected, submitted: true });
    saving.current.add(lock);
    // A new round clears the sheet's table. An entry that has vanished means the result belongs to
    // questions no longer shown, and writing it would mark a new one as answered.
    const isCurrent = () => practiceAnswerSync.isActiveToken(token) && answers.get(key) !== undefined;
    try {
      // A multiple-choice answer is sent as a list, any other as a single number.
      const selectedAnswer = practiceAnswerMode(question) === 'multiple' ? selected : selected[0];
      await queuePracticeAnswer(token, { ...recordAs, selectedAnswer, mode: 'daily' });
      if (!isCurrent()) return;
      answers.set(key, { selected, submitted: true });
      showToast('答案已保存在本机，将自动同步到学习记录');
    } catch {
      if (isCurrent()) showToast('答案暂未保存，请重新提交；也可到学习页重试同步');
    } finally {
      saving.current.delete(lock);
    }
  }

  function select(answers: Answers, key: string, question: Answerable, option: number) {
    const held = answers.get(key);
    // An answer is frozen from the moment it is being saved, so what is shown cannot drift from
    // what was queued.
    if (held?.submitted || saving.current.has(`${answers === modalAnswers}:${key}`)) return;
    const selected = togglePracticeSelection(question, held?.selected ?? [], option);
    // With several answers possible, a tap only marks and submitAnswer finishes. With one, the tap
    // is the submission.
    if (practiceAnswerMode(question) === 'multiple') answers.set(key, { selected, submitted: false });
    else void submit(answers, key, question, selected);
  }

  const ofModal = (question: ChatGeneratedQuestion): Answerable => {
    const { sourceQuestionId: questionId, examType, subject } = question;
    // All three fields are needed to record an answer; if one is missing or empty, the question is
    // only for practice.
    const recordAs = questionId && examType && subject ? { questionId, examType, subject } : undefined;
    return {
      ...question,
      questionType: question.questionType ?? '',
      correctAnswers: question.correctAnswers ?? [],
      recordAs,
    };
  };
  const ofCard = (question: ChatPracticeQuestion): Answerable => {
    const { questionId, examType, subject, recordAnswer } = question;
    // For a card its own flag decides, not the presence of the fields.
    return { ...question, recordAs: recordAnswer ? { questionId, examType, subject } : undefined };
  };

  /** Shows questions about a conversation. Answers whether there are any. */
  async function handleGenerateQuestions(messages: readonly ChatTurnMessage[], count = 2): Promise<boolean> {
    if (!token || modal.loading) return false;
    const isCurrent = rounds.next();
    // Answers are kept by place, so without clearing, the old answer under "0" would show on the
    // new first question.
    modalAnswers.clear();
    setPosition(0);
    setModal({ ...NOTHING, visible: true, loading: true });
    const end = (change: Partial<typeof NOTHING>) => setModal({ ...NOTHING, visible: true, ...change });
    try {
      // Only role and content go out, whatever else the messages carry.
      const asked = messages.map(({ role, content }) => ({ role, content }));
      // Between 1 and 3 questions are asked for: 0 becomes 1 and 5 becomes 3.
      const { questions } = await requestChatQuestions(asked, Math.min(3, Math.max(1, count)));
      if (!isCurrent()) return false;
      end(
        questions.length > 0 ? { questions } : { error: '这段聊天暂时没找到能出题的知识点，多聊几句医学内容再试试～' },
      );
      return questions.length > 0;
    } catch {
      if (isCurrent()) end({ error: '生成练习题失败了，待会儿再试试吧。' });
      return false;
    }
  }

  return {
    modal,
    position,
    setPosition,
    modalAnswers: modalAnswers.table,
    handleGenerateQuestions,
    closeModal() {
      // Without this a late answer would open the sheet again, because `end` sets it visible.
      rounds.bump();
      // Questions and error stay in place; only the visible and loading flags change.
      setModal((held) => ({ ...held, visible: false, loading: false }));
    },
    selectOption: (at: number, option: number) =>
      select(modalAnswers, String(at), ofModal(modal.questions[at]), option),
    submitAnswer: (at: number) => submit(modalAnswers, String(at), ofModal(modal.questions[at])),
    selectSkillPracticeOption: (question: ChatPracticeQuestion, option: number) =>
      select(practiceAnswers, question.questionId, ofCard(question), option),
    submitSkillPracticeAnswer: (question: ChatPracticeQuestion) =>
      submit(practiceAnswers, question.questionId, ofCard(question)),
  };
}
