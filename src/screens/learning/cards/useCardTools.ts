/*
 * Builds the list of actions for the card being looked at, along with the state of what two of
 * them open: a note capture and a list of questions. Each action checks that there is a card, does
 * its work, closes the sheet, and then reports through a notice or dialog or sets that state. When
 * a request fails the sheet is left open, so the action can be tried again from there. The
 * request-driven tools have separate busy flags, so one running does not mark the others.
 */
import { useState } from 'react';
import { useAiEntry } from '@/ai/aiEntries';
import { aiFailureText } from '@/ai/aiFeature';
import { api } from '@/api';
import { CrisisInterventionError } from '@/api/errors';
import { runAiEntry, useAiEntryHandlers } from '@/components/aiEntryDialogs';
import type { AppActionSheetAction, AppDialogApi } from '@/components/ui';
import { useMemoryCardGeneration } from '@/components/useMemoryCardGeneration';
import type { AiEntryResolution } from '@/contracts/aiEntryAvailability';
import type { KnowledgeCard, KnowledgeCardQuestion } from '@/contracts/knowledgeCard';
import type { CapturedNoteSource } from '@/contracts/notes';
import { useBusyAction } from '@/core/react';
import { takeUnits } from '@/core/text';
import { keyValue } from '@/native/keyValue';
import { useAuth } from '@/session/authContext';
import type { KnowledgeCardLibraryControl } from './useExamKnowledgeCards';

/** One for the phone: it says what the tool does, and that once is enough. */
const REWRITE_NOTICE_HIDDEN = 'norvane.knowledgeCards.reorganizeSuccessNotice.hidden.v1';
/**
 * A failed read counts as not hidden: the notice is then shown once too often rather than lost.
 */
const isRewriteNoticeHidden = () =>
  keyValue.get(REWRITE_NOTICE_HIDDEN).then(
    (value) => value === '1',
    () => false,
  );

type CardTools = {
  library: KnowledgeCardLibraryControl;
  dialog: AppDialogApi;
  closeSheet(): void;
  startRecall(): void;
};

/** What can be done with the card that is looked at. */
export function useCardTools({ library, dialog, closeSheet, startRecall }: CardTools) {
  const { token } = useAuth();
  const { showNotice, showDialog } = dialog;
  // Shared by rewrite and ask, which pass it to runAiEntry together with their own entry.
  const handlers = useAiEntryHandlers(showDialog);
  const rewriting = useBusyAction();
  const rewriteEntry = useAiEntry('knowledge_card');
  const asking = useBusyAction();
  const questionEntry = useAiEntry('question_generation');
  const memory = useMemoryCardGeneration(dialog);
  const keeping = useBusyAction();
  // Set while a note is being captured; endCapture drops it silently, noteSaved drops it and
  // confirms.
  const [capture, setCapture] = useState<CapturedNoteSource | null>(null);
  // The title is kept with the questions, because the current card may change while they are open.
  const [questions, setQuestions] = useState<{ title: string; list: KnowledgeCardQuestion[] } | null>(null);
  const { cards, current: card } = library;

  // Route data that leads back to this card, used for both a collection entry and a note.
  const linkTo = ({ id }: KnowledgeCard) => ({
    route: '学习',
    routeParams: { screen: 'cards', examType: cards?.examType, subject: cards?.subject, knowledgeCardId: id },
  });

  const rewrite = () =>
    rewriting.run(async () => {
      // A falsy result from runAiEntry ends the action before any request is sent.
      if (!token || !card || !runAiEntry(rewriteEntry, handlers)) return;
      try {
        const answer = await api.regenerateKnowledgeCard(token, card.id);
        // The new wording goes into the library first, so it is in place when the sheet closes.
        library.replace(answer.card);
      } catch (error) {
        const message = aiFailureText(error, '稍后再试一次好吗～');
        // aiFailureText may return nothing to say; then the failure passes without a notice.
        if (message) showNotice({ title: '这次没整理好', tone: 'danger', message });
        return;
      }
      closeSheet();
      if (await isRewriteNoticeHidden()) return;
      // Failing to store the preference is swallowed: the only effect is that the notice appears
      // again next time.
      const hide = () => void keyValue.set(REWRITE_NOTICE_HIDDEN, '1').catch(() => undefined);
      showDialog({
        title: '已重新整理',
        tone: 'success',
        message: '这张卡已经按标题+分点重新写好，所有人都能看到新版本。',
        actions: [
          { label: '好的，我知道了', cancel: true },
          { label: '以后不再提示', tone: 'neutral', onPress: hide },
        ],
      });
    });

  const keep = () =>
    keeping.run(async () => {
      if (!token || !card) return;
      try {
        // created tells a new entry from one that was there already, and picks the title of the
        // notice below.
        const { created } = await api.addCollection(token, {
          kind: 'knowledge_card',
          sourceType: 'knowledge_card',
          sourceId: card.id,
          title: card.title,
          summary: takeUnits(card.content, 200),
          ...linkTo(card),
        });
        closeSheet();
        const message = '可以在学习工具或珀珀功能中心打开收藏夹统一查看。';
        showNotice({ title: created ? '已收藏到收藏夹' : '收藏内容已更新', tone: 'success', message });
      } catch {
        showNotice({ title: '暂时没收藏好', tone: 'danger', message: '请稍后再试。' });
      }
    });

  // Makes no request: it takes a copy of the card's fields into capture, so the note keeps this
  // card even if another is shown later. The excerpt is cut at 300 units while detail holds the
  // full content.
  function captureCard() {
    if (!card) return;
    closeSheet();
    const { id, title, content } = card;
    setCapture({
      id,
      type: 'knowledge_card',
      title,
      excerpt: takeUnits(content, 300),
      detail: content,
      ...linkTo(card),
    });
  }

  const ask = () =>
    asking.run(async () => {
      if (!token || !card || !runAiEntry(questionEntry, handlers)) return;
      try {
        const answer = await api.generateKnowledgeCardQuestions(token, card.id);
        closeSheet();
        setQuestions({ title: card.title, list: answer.questions });
      } catch (error) {
        // This error gets no notice about failed questions, since that wording would not fit it.
        if (error instanceof CrisisInterventionError) return;
        showNotice({ title: '出题失败', tone: 'danger', message: '这张卡暂时没出好题，稍后再试～' });
      }
    });

  async function memorize() {
    if (!card) return;
    // The request id depends on the card alone: card k7 gives memory-card-kc-k7 on each press, so
    // repeated requests for one card carry the same id.
    const request = {
      clientRequestId: `memory-card-kc-${card.id}`,
      requestText: `背这张卡：${card.title}`,
      sourceKind: 'knowledge_card',
      sourceId: card.id,
    };
    const made = await memory.generate(request, { title: '暂时没提交成功', fallback: '请稍后再试。' });
    // A falsy result leaves the sheet open. Otherwise a deckId means the cards exist already, and
    // its absence means they are still being made, hence the two notices.
    if (!made) return;
    closeSheet();
    showNotice(
      made.deckId
        ? { title: '记忆卡已生成', tone: 'success', message: '已经存进记忆卡了，去「记忆卡」就能开始背。' }
        : {
            title: '已提交生成',
            tone: 'success',
            message: '正在生成记忆卡，大约需要半分钟。生成好了会在计划里提醒你，可以先去做别的。',
          },
    );
  }

  /** A tool that cannot run now says why, and tells more when it is pressed. */
  const withModel = ({ dimmed, action, statusLabel }: AiEntryResolution, description: string) => ({
    description: action.kind === 'run' ? description : statusLabel,
    tone: dimmed ? ('muted' as const) : undefined,
  });
  // withModel is spread last in its entries, so its description and tone apply. Where a tool
  // cannot run now, the status label takes the place of the description.
  const tools: (AppActionSheetAction & { run(): unknown })[] = [
    {
      key: 'rewrite',
      label: 'AI 重新整理',
      icon: 'sparkles-outline',
      busy: rewriting.busy,
      run: rewrite,
      ...withModel(rewriteEntry, '重写成标题+分点，所有人都能看到新版本'),
    },
    {
      key: 'recall',
      label: '回忆遮挡',
      icon: 'eye-off-outline',
      description: '智能选重点或自己选择，先回忆再点开核对',
      // The sheet is closed first, so that the recall selection does not open while it is still
      // up.
      run() {
        closeSheet();
        startRecall();
      },
    },
    {
      key: 'keep',
      label: '收藏',
      icon: 'bookmark-outline',
      description: '存进收藏夹，方便以后统一查看',
      busy: keeping.busy,
      run: keep,
    },
    {
      key: 'note',
      label: '存入珀珀笔记',
      icon: 'journal-outline',
      description: '存一份到笔记，可以补充自己的理解',
      run: captureCard,
    },
    {
      key: 'questions',
      label: '生成练习题',
      icon: 'help-circle-outline',
      busy: asking.busy,
      run: ask,
      ...withModel(questionEntry, '结合这张卡出几道题巩固一下'),
    },
    {
      key: 'memory',
      label: '生成记忆卡',
      icon: 'layers-outline',
      busy: memory.busy,
      run: memorize,
      ...withModel(memory.resolution, '拆成一组问答式记忆卡，进遗忘曲线复习'),
    },
  ];

  return {
    tools,
    capture,
    endCapture: () => setCapture(null),
    noteSaved() {
      setCapture(null);
      const message = '可以继续浏览知识卡片，也可以打开书页写下自己的理解。';
      showNotice({ title: '已加入珀珀笔记', tone: 'success', message });
    },
    questions,
    closeQuestions: () => setQuestions(null),
  };
}
