/*
 * Holds the topic input and turns it into a saved tree, passing through the AI entry check, the
 * sign-in and input check and the consent check before anything is sent. A finished tree goes to
 * onMade, and the outcome is told through the shared dialog.
 */
import { useRoute } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { getAiEntry, useAiEntry } from '@/ai/aiEntries';
import { aiFailureText } from '@/ai/aiFeature';
import { api } from '@/api';
import { runAiEntry, showAiEntryNotice, useAiEntryHandlers } from '@/components/aiEntryDialogs';
import type { AppDialogApi } from '@/components/ui';
import type { ContributionConsent } from '@/components/useContributionConsent';
import type { KnowledgeTree } from '@/contracts/knowledgeTrees';
import { useGeneration } from '@/core/generation';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';

type TreeGeneration = {
  dialog: AppDialogApi;
  consent: ContributionConsent;
  onMade(tree: KnowledgeTree, id: string): void;
};

const TOPIC = 'topic';
/**
 * Both statuses mean that the tree is in the public pool; any other one, or none, gets the text
 * saying that it is private.
 */
const JOINED = ['published', 'already_published'];

/** Grows a tree from a topic, or from what another page has brought along. */
export function useTreeGeneration({ dialog: { showDialog, showNotice }, consent, onMade }: TreeGeneration) {
  const { token } = useAuth();
  const { busy, run } = useBusyAction();
  const visit = useGeneration(token);
  const entry = useAiEntry('knowledge_tree');
  const handlers = useAiEntryHandlers(showDialog);
  const brought = useRoute().params as { prefillInput?: string; sourceType?: string } | undefined;
  const [text, setText] = useState(brought?.prefillInput ?? '');
  const [sourceType, setSourceType] = useState(brought?.sourceType || TOPIC);

  const generate = () =>
    run(async () => {
      const input = text.trim();
      // The entry is read afresh at the press instead of using the rendered one, and runAiEntry
      // comes first so its handlers can respond even when the input is blank.
      if (!runAiEntry(getAiEntry('knowledge_tree'), handlers) || !token || !input) return;
      // The typed text stays in place while consent is asked for, ready for the next press.
      if (!consent.given) return consent.request();
      // Taken before the request goes out, so that an answer arriving after the visit has moved on
      // can be recognised and dropped.
      const isHere = visit.next();
      try {
        const {
          pending,
          message = '',
          id,
          tree,
          publication,
        } = await api.generateKnowledgeTree(token, sourceType, input);
        if (!isHere()) return;
        // A pending answer brings no tree to open, so the input is kept and onMade is not called.
        if (pending) return showNotice({ title: '珀珀在后台接着整理', tone: 'success', message });
        // Caught below, so an incomplete answer ends in the same notice as a failed request.
        if (!id || !tree) throw new Error('knowledge_tree_missing');
        setText('');
        setSourceType(TOPIC);
        onMade(tree, id);
        showNotice(
          JOINED.includes(publication?.status ?? '')
            ? {
                title: '已生成',
                tone: 'success',
                message:
                  '知识树已保存，并默认加入公共学习池。公共池只展示整理后的知识树，不展示你的原始输入或账号身份。',
              }
            : {
                title: '已生成并保存',
                tone: 'success',
                message: '这棵树因隐私或结构检查未加入公共学习池，目前仅你自己可见。',
              },
        );
      } catch (error) {
        // Becomes false once the visit is over, which suppresses the notice along with the result.
        const message = isHere() && aiFailureText(error, '珀珀刚才没整理出来，稍后再试一次好吗～');
        if (message) showNotice({ title: '生成失败', tone: 'danger', message });
      }
    });

  return {
    /** Without it the page explains how to get there. */
    available: entry.action.kind === 'run',
    explain: () => showAiEntryNotice(entry, handlers),
    text,
    setText,
    sourceType,
    /** Another page has brought something new along; what it leaves out stays. */
    setInput: useCallback((input: { text: string; sourceType: string }) => {
      // Uses nothing but state setters, which React keeps stable, so the callback can have no
      // dependencies and keep one identity.
      if (input.text) setText(input.text);
      if (input.sourceType) setSourceType(input.sourceType);
    }, []),
    busy,
    generate: () => void generate(),
  };
}

export type TreeGenerationState = ReturnType<typeof useTreeGeneration>;
