/*
 * Runs one turn of the chat. The question goes into the list at once; then pictures, tool context
 * and the pet's status are gathered, the turn is sent through the platform or with the account's
 * own key, and the reply is added below. `room.working` keeps a second send out meanwhile. After
 * waits the code asks whether its account and page are still there, and ends silently if not. A
 * turn without an answer is held, so that the same question can go out again word for word. The
 * memory summary that may follow a reply isn't waited for.
 */
import { useRef, useState } from 'react';
import { useAiEntry } from '@/ai/aiEntries';
import { generateChatQuestionsWithLocalKey } from '@/ai/chatQuestions';
import { ByokChatTurnError, type ChatTurn, sendChatTurnWithLocalKey } from '@/ai/chatTurn';
import { MEMORY_SUMMARY_WINDOW, shouldSummarizeMemory, summarizeMemoryForChatTurn } from '@/ai/memorySummary';
import { api } from '@/api';
import { startLocalDiagnosticAction } from '@/api/diagnostics';
import { buildClinicalToolInputContext, shouldAttachClinicalToolContext } from '@/chat/clinicalToolContext';
import { buildAiGeneratedPracticeEnvelope } from '@/chat/practiceEnvelope';
import { detectChatScene } from '@/chat/quickActions';
import type { ChatImageTicket } from '@/chat/sentImagesStore';
import type {
  ChatMessage,
  ChatPetStatus,
  ChatQuestionsAnswer,
  ChatSendResponse,
  ChatTurnMessage,
  CrisisHotline,
} from '@/contracts/chat';
import type { ChatInputContext } from '@/contracts/chatContext';
import type { PetProfile } from '@/contracts/pet';
import { type ChatSkillEnvelope, normalizeChatSkillEnvelope } from '@/contracts/skillEnvelope';
import { educationLabel, moodLabel } from '@/pet/catalogPolicy';
import { usePetReaction } from '@/pet/PetReactionProvider';
import { chatFailureMessage, isAnswerLost, outcomeOf } from './chatFailure';
import { plainRows } from './chatScreenShared';
import type { ChatRoom } from './useChatRoom';

/**
 * Both fields are spread over the question's row once `prepare` resolves, so `content` replaces
 * the typed text in the chat and in the turn.
 */
type Prepared = { content: string; imageUris: string[] };

export type ChatSendOptions = {
  imageUris?: string[];
  /** Reads the pictures, once the question stands in the chat. */
  prepare?(): Promise<Prepared>;
  /**
   * Asked only when `prepare` itself failed. Later failures, and an undefined answer from here,
   * are told by `chatFailureMessage`.
   */
  prepareErrorMessage?(error: unknown): string;
  /**
   * Goes before a tool result held in the draft.
   */
  inputContext?: ChatInputContext;
  /** The question stands in the chat: the composer empties its draft. */
  onQueued?(): void;
};

/**
 * Doesn't reject for a failed request: the failure is drawn as a row and the answer is false.
 * False also means that the send was refused at the start.
 */
export type SendMessage = (content: string, options?: ChatSendOptions) => Promise<boolean>;
export type CrisisHelp = { hotlines: readonly CrisisHotline[]; acute: boolean };

type Screen = {
  /** The pet as it is known, if it is. */
  pet: PetProfile | null;
  refreshPet(): unknown;
  scrollToLatest(): void;
  scrollToReplyStart(messageId: string): void;
  showCrisis(help: CrisisHelp): void;
};

/**
 * `serverText` goes before `content`, so the conversation sent along has the server's own words
 * even where the row shows a different text.
 */
const turnOf = (rows: readonly ChatMessage[]): ChatTurnMessage[] =>
  rows.map(({ role, content, serverText = content }) => ({ role, content: serverText }));

/**
 * A snapshot. A turn that is sent again keeps the status it was first built with.
 */
const statusOf = (pet: PetProfile): ChatPetStatus => ({
  coins: pet.coins,
  stamina: pet.stamina,
  maxStamina: pet.maxStamina,
  satiety: pet.satiety,
  spirit: pet.spirit,
  affection: pet.affection,
  level: pet.level,
  exp: pet.exp,
  nextLevelExp: pet.nextLevelExp,
  educationLabel: educationLabel(null, pet.education),
  moodLabel: moodLabel(pet.mood) || '平静',
  isResting: pet.isResting,
  isStudying: pet.isStudying,
  isWorking: pet.isWorking,
});

/**
 * The controller is dropped at once, so nothing can abort this signal: a request for questions
 * runs until it ends by itself.
 */
const never = () => new AbortController().signal;

/** The account or the page has gone: whatever was under way ends without a word. */
class Abandoned extends Error {}

/** One turn of the conversation, from the question in the list to the reply below it. */
export function useChatSend(room: ChatRoom, screen: Screen) {
  const { token, accountId, draft, curated, working, histories, setMessages, dialog, navigation } = room;
  const { action } = useAiEntry('chat');
  // Holds the account's id, not a key. Null means the platform's `api` is used, also when the
  // account id is empty.
  const ownKey = action.kind === 'run' && action.engine === 'byok' && accountId ? accountId : null;
  const { triggerReaction } = usePetReaction();
  const [renameProposal, setRenameProposal] = useState<string | null>(null);
  const lastId = useRef(0);
  /** The last turn that got no answer, and the row of its question. */
  const unanswered = useRef<{ id: string; turn: ChatTurn } | null>(null);

  /** No two rows share one, however fast they come. */
  function newRow(role: ChatMessage['role'], kind: string, content: string): ChatMessage {
    // Two rows within millisecond 1000 get 1000 and 1001. If the clock is then set back to 900,
    // the next row gets 1002, so times also keep the order of the rows.
    const createdAt = Math.max(Date.now(), lastId.current + 1);
    lastId.current = createdAt;
    return { id: `${createdAt}-${kind}`, role, content, createdAt };
  }
  // For use after a wait inside the `try` of `sendMessage`, whose `catch` turns this error into a
  // plain false without an error row.
  function requireCurrent() {
    if (!draft.isCurrent()) throw new Abandoned();
  }

  // Both routes fail by throwing: the local one answers with an `ok` flag, which is turned into an
  // error here so that callers handle just one kind of failure.
  async function requestChatQuestions(
    messages: readonly ChatTurnMessage[],
    count: number,
  ): Promise<ChatQuestionsAnswer> {
    if (!token) throw new Error('chat_signed_out');
    if (!ownKey) return api.generateChatQuestions(token, messages, count);
    const wanted = { token, userId: ownKey, signal: never(), messages, count };
    const answer = await generateChatQuestionsWithLocalKey(wanted);
    if (!answer.ok) throw new Error(answer.message);
    return answer.result;
  }

  // A missing token counts as a chat that has gone, so it draws no error. A failed turn with the
  // own key gets its own error class, which keeps the message.
  async function ask(turn: ChatTurn): Promise<ChatSendResponse> {
    if (!token) throw new Abandoned();
    if (!ownKey) return api.chatSend(token, turn.messages, turn.petStatus, turn.sceneHint, turn.inputContext);
    const answer = await sendChatTurnWithLocalKey({ ...turn, token, userId: ownKey });
    if (!answer.ok) throw new ByokChatTurnError(answer.message);
    return answer.response;
  }

  // The last message of a turn is its question, so only the latest user row of the server is
  // compared with it. The caller takes a failed read as not stored.
  async function isStored({ messages }: ChatTurn): Promise<boolean> {
    const asked = plainRows(await api.getChatMessages(token ?? '')).findLast(({ role }) => role === 'user');
    return asked?.content === messages.at(-1)?.content;
  }

  /** The server knows a turn that comes again, and gives the same reply with the same cards. */
  async function askOrRecall(turn: ChatTurn): Promise<ChatSendResponse> {
    try {
      // The `await` is needed: with a bare `return` a rejection would pass by the `catch` below.
      return await ask(turn);
    } catch (error) {
      requireCurrent();
      // The second try happens once, and only if the answer was lost and the server has the
      // question. Otherwise the first error goes on, and the turn stays in `unanswered` for the
      // user's next attempt.
      if (!isAnswerLost(error) || !(await isStored(turn).catch(() => false))) throw error;
      requireCurrent();
      return ask(turn);
    }
  }

  /**
   * The server may have stored a turn whose answer got lost. As long as nothing is known of that, the same question is
   * that same turn, word for word, so that the server knows it.
   */
  function turnAgain(before: readonly ChatMessage[], { content }: ChatMessage, context?: ChatInputContext) {
    // With nothing unanswered, both ids can be undefined and match in an empty chat. The
    // comparison of the content then fails, as `turn` is undefined too, so a first question is
    // never taken for a repeated one.
    const { id, turn } = unanswered.current ?? {};
    const isSame =
      before.findLast(({ role }) => role === 'user')?.id === id &&
      turn?.messages.at(-1)?.content === content &&
      JSON.stringify(turn.inputContext) === JSON.stringify(context);
    // If "A" got no answer and the user sends "A" again, the old turn goes out as it was, with "A"
    // in it once. A turn built anew from the rows would hold it twice.
    return isSame ? turn : undefined;
  }

  // A known pet is used as it is and refreshed in the background; only an unknown one is waited
  // for, and a failure of that read fails the send.
  async function petNow(): Promise<PetProfile> {
    if (!screen.pet) return api.getPet(token ?? '');
    void screen.refreshPet();
    return screen.pet;
  }

  /** A result of a tool goes along while the talk is about it, and is let go once it is not. */
  function toolContextFor(content: string): ChatInputContext | undefined {
    // Decided on the typed text, before `prepare` may replace it. A context let go here doesn't
    // come back if the send fails.
    const { toolContext } = draft;
    if (!toolContext) return undefined;
    if (shouldAttachClinicalToolContext(content, toolContext)) return buildClinicalToolInputContext(toolContext);
    draft.setToolContext(null);
    return undefined;
  }

  /** Where the question bank has nothing, a model may make a question at once. */
  async function withQuestion(turn: ChatTurn, reply: Reply): Promise<Reply> {
    // A preview with no cards at all counts as empty as well, since `some` is false for an empty
    // list.
    const isEmptyPreview =
      reply.skill?.intent.id === 'existing_question_preview' &&
      !reply.skill.cards.some(({ practiceQuestion }) => practiceQuestion);
    if (curated || !isEmptyPreview) return reply;
    // The row shows `content`, while the server's reply is kept as `serverText` for the turns to
    // come.
    const told = (content: string) => ({ ...reply, content, serverText: reply.content });
    // Errors end here: the turn has its answer already, so a failed extra question must only
    // change the text of the reply, not fail the send.
    try {
      const { questions, request } = await requestChatQuestions(turn.messages, 1);
      const skill = buildAiGeneratedPracticeEnvelope(questions, request);
      if (!skill) return told('现有题库暂时没有命中合格题，AI 也没能生成出可安全作答的题，换个知识点再试试吧。');
      const topic = request?.topic ? `“${request.topic}”` : '你指定的范围';
      const content = `现有题库暂时没有命中${topic}的合格题，已经按你的要求即时生成一题。`;
      return { ...told(content), skill, engine: 'model-question-fallback', aiGenerated: true };
    } catch {
      return told('现有题库暂时没有命中合格题，AI 即时出题这次也失败了，稍后再试试吧。');
    }
  }

  /** Every few replies the pet thinks about what to remember. Nothing is a fact before the user has said so. */
  async function remember(turn: ChatTurn, reply: ChatMessage) {
    // Two messages a turn, the question and the reply. `forgetAllBut` sets the count back when
    // rows go.
    room.unremembered.current += 2;
    if (curated || !token || !shouldSummarizeMemory(room.unremembered.current)) return;
    // Set back before the request, so a summary that fails isn't tried again on the very next
    // turn.
    room.unremembered.current = 0;
    const recentMessages = [...turn.messages, ...turnOf([reply])].slice(-MEMORY_SUMMARY_WINDOW);
    const { candidateItems, proposedPetName } = await summarizeMemoryForChatTurn({
      action,
      token,
      userId: accountId,
      recentMessages,
      withPlatform: () => api.summarizeMemory(token, recentMessages),
    });
    if (!draft.isCurrent()) return;
    if (proposedPetName) setRenameProposal(proposedPetName);
    // A reply with a confirmation card already asks the user something, so the dialog is left out.
    // A proposed name was passed on before this and still shows.
    const asks = reply.skill?.cards.some(({ type }) => type === 'confirmation');
    if (candidateItems.length === 0 || asks) return;
    dialog.showDialog({
      title: '有新的记忆待确认',
      message: `珀珀注意到了 ${candidateItems.length} 条可能值得记住的信息。确认前不会把它们当成确定事实。`,
      icon: 'bookmark-outline',
      actions: [
        { label: '稍后', cancel: true },
        { label: '去看看', onPress: () => navigation.navigate('记忆') },
      ],
    });
  }

  function show(response: ChatSendResponse, { content, skill, engine, aiGenerated, serverText }: Reply): ChatMessage {
    const { mood, crisis, contentVersion, medicalSafetyFeedback } = response;
    const isCrisis = crisis?.level === 'crisis';
    const row = newRow('assistant', 'assistant', content);
    // Optional keys are added only when they have a value. The rating key is the row's first id,
    // so a rating is still found after the row gets another id. A crisis reply carries no rating
    // request.
    const reply: ChatMessage = {
      ...row,
      ...(serverText !== undefined && { serverText }),
      ...(isCrisis && { isCrisis }),
      ...(skill && { skill }),
      ...(engine && { engine }),
      ...(typeof aiGenerated === 'boolean' && { aiGenerated }),
      ...(contentVersion && { contentVersion }),
      ...(medicalSafetyFeedback && !isCrisis && { medicalSafetyFeedback, medicalSafetyFeedbackKey: row.id }),
    };
    triggerReaction(mood);
    if (mood) room.moods.set(reply.id, mood);
    setMessages((held) => [...held, reply]);
    screen.scrollToReplyStart(reply.id);
    if (isCrisis) screen.showCrisis({ hotlines: crisis?.hotlines ?? [], acute: crisis?.acute === true });
    return reply;
  }

  const sendMessage: SendMessage = async (text, options = {}) => {
    // Refuses before anything has changed. There is no wait between this check of `working` and
    // the line that sets it, so two quick taps can't both pass.
    if (!draft.isCurrent() || !text || working.current || !token) return false;
    const diagnostic = startLocalDiagnosticAction('chat_send');
    const images = room.sentImages();
    let ticket: ChatImageTicket | null = null;
    let preparing = options.prepare !== undefined;
    let replied = false;
    working.current = true;
    // A history asked for earlier lacks the new question and must not replace the rows, so it
    // stops counting before the question is drawn.
    histories.bump();
    images.invalidateHistory();

    // The rows without the new question. The turn adds the question itself, in the form it has
    // after `prepare`.
    const before = room.rows.current;
    let question = newRow('user', 'user', text);
    if (options.imageUris) question.imageUris = options.imageUris;
    let { imageUris } = options;
    // Changes the local question and its row together, since the turn is built from the first and
    // the page draws the second.
    const become = (changes: Partial<ChatMessage>) => {
      const changed = { ...question, ...changes };
      question = changed;
      setMessages((held) => held.map((row) => (row.id === changed.id ? changed : row)));
    };
    options.onQueued?.();
    setMessages((held) => [...held, question]);
    screen.scrollToLatest();
    room.setAwaitingReply(true);
    const toolContext = toolContextFor(text);

    try {
      if (options.prepare) {
        const prepared = await options.prepare();
        requireCurrent();
        preparing = false;
        imageUris = prepared.imageUris;
        become(prepared);
      }
      if (imageUris) {
        // Only the same words could be taken for this question.
        const earlier = plainRows(await api.getChatMessages(token)).filter(
          ({ role, content }) => role === 'user' && content === question.content,
        );
        requireCurrent();
        // The ticket is assigned before the check that follows, so that `finally` can discard it
        // even if the account has gone meanwhile.
        ticket = await images.stage(question.content, imageUris, earlier);
        requireCurrent();
        become({ imageUris: [...ticket.imageUris] });
      }
      const petStatus = statusOf(await petNow());
      requireCurrent();
      const inputContext = options.inputContext ?? toolContext;
      const turn: ChatTurn = turnAgain(before, question, inputContext) ?? {
        messages: turnOf([...before, question]),
        petStatus,
        sceneHint: detectChatScene(question.content),
        inputContext,
      };
      // Noted before sending, so that a failure leaves the turn behind for `turnAgain`. It is
      // cleared as soon as a response is there.
      unanswered.current = { id: question.id, turn };
      const response = await askOrRecall(turn);
      unanswered.current = null;
      replied = true;
      images.invalidateHistory();
      // Comes before the check of the page: the turn was answered, so its photos are tied to it
      // even if the chat has been closed.
      if (ticket) await acceptImages(room, ticket);
      // True if only the page was closed, false if the account's draft was cleared or its account
      // left.
      if (!draft.isCurrent()) return draft.access.current();

      const skill = normalizeChatSkillEnvelope(response.skill) ?? undefined;
      const { reply: content, engine, aiGenerated } = response;
      if (typeof content !== 'string') throw new Error('chat_reply_invalid');
      const reply = await withQuestion(turn, { content, skill, engine, aiGenerated });
      if (!draft.isCurrent()) return draft.access.current();
      // `show` runs first, as an argument, so the reply stands in the list before the send
      // resolves. Only `remember` goes on by itself, and its errors are dropped.
      remember(turn, show(response, reply)).catch(() => undefined);
      return true;
    } catch (error) {
      if (error instanceof Abandoned || !draft.isCurrent()) {
        diagnostic.finish('blocked');
        return false;
      }
      diagnostic.finish(outcomeOf(error));
      // The row goes back to the pictures it had before staging, because the ticket is handed to
      // `discard` below.
      if (imageUris) become({ imageUris });
      const told = preparing ? options.prepareErrorMessage?.(error) : undefined;
      const failure = newRow('assistant', 'error', told ?? chatFailureMessage(error));
      setMessages((held) => [...held, { ...failure, isError: true }]);
      screen.scrollToLatest();
      return false;
    } finally {
      diagnostic.finish('success');
      // Reached on every way out of the `try`, the early returns too. Without it the chat would
      // refuse all later sends.
      working.current = false;
      if (draft.isCurrent()) room.setAwaitingReply(false);
      const discarded = images.discard(ticket).catch(() => undefined);
      // After a failure the caller hears of it only once the staged pictures are dealt with. After
      // a reply it isn't kept waiting.
      if (!replied) await discarded;
    }
  };

  return {
    sendMessage,
    requestChatQuestions,
    newRow,
    rename: { proposal: renameProposal, dismiss: () => setRenameProposal(null) },
  };
}

/**
 * What is to be shown, which can differ from the response. `serverText` is set only when `content`
 * isn't what the server said.
 */
type Reply = {
  content: string;
  skill?: ChatSkillEnvelope;
  engine?: string;
  aiGenerated?: boolean;
  serverText?: string;
};

/** The photos are tied to the message that the server's history now shows. Without that they stay as they are. */
async function acceptImages(room: ChatRoom, ticket: ChatImageTicket) {
  // Can't fail the turn: errors of both steps are dropped, and the history is read without being
  // waited for.
  const images = room.sentImages();
  if (!images.current()) return;
  await images.accept(ticket).catch(() => undefined);
  const applies = images.captureHistoryRead();
  void api
    .getChatMessages(room.token ?? '')
    .then((server) => images.project(plainRows(server), true, applies))
    .catch(() => undefined);
}
