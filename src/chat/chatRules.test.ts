/*
 * Pins down the rules that decide from the wording of a message what it is about: its scene, a
 * private item, the result of a clinical tool, or practice questions. The cases are mostly near
 * misses, where a similar wording must lead to another answer. The rules are called directly with
 * plain values, so the tests share no state.
 */
import { describe, expect, it } from 'vitest';
import type { ChatMessage } from '@/contracts/chat';
import type { ClinicalToolContext } from '@/contracts/chatContext';
import { createChatUserReferenceDraft, detectPrivateReferenceSuggestion } from './chatReferences';
import {
  clinicalToolSuggestionText,
  defaultToolDraft,
  recommendedQuestionLayout,
  recommendedQuestions,
  shouldAttachClinicalToolContext,
} from './clinicalToolContext';
import {
  isExplicitPracticeRequest,
  isStandaloneOptionReply,
  requestedPracticeCount,
  shouldRedirectOptionReplyToCard,
} from './practiceRequests';
import { detectChatScene } from './quickActions';

// 'EMO' counts in capitals, yet the same letters inside 'memory' must not. '值班快崩溃了' names a shift
// as well as distress, and distress wins.
it.each([
  ['', 'unknown'],
  ['好的', 'casual_chat'],
  ['今天走了很远的路', 'unknown'],
  ['值班快崩溃了', 'emotion_support'],
  ['夜班怎么复习', 'duty_shift'],
  ['这道题做得我饿了', 'medical_learning'],
  ['今天有点 EMO', 'emotion_support'],
  ['帮我看看 memory 这个词的用法', 'unknown'],
])('takes "%s" for %s', (text, scene) => {
  expect(detectChatScene(text)).toBe(scene);
});

describe('the user’s own things', () => {
  // Naming the kind is not enough: '怎么写笔记' points at nothing of the user's. The last text would
  // match by its beginning, but its 244 characters exceed the limit of 240.
  it.each([
    ['帮我看看我刚才写的那条足迹', 'footprint'],
    ['我之前的笔记里说了什么？', 'note'],
    ['收藏里那个怎么理解', 'collection'],
    ['我的笔记', 'note'],
    ['怎么写笔记', undefined],
    ['什么是足迹', undefined],
    [`我的笔记${'长'.repeat(240)}`, undefined],
  ])('are meant by "%s": %s', (text, kind) => {
    expect(detectPrivateReferenceSuggestion(text)?.kind).toBe(kind);
  });

  it('can be quoted only with an id, a title and some text', () => {
    const item = {
      kind: 'note' as const,
      id: 'n1',
      title: ' 心衰\n笔记 ',
      excerpt: '长'.repeat(2_000),
      updatedAt: '2026',
    };
    // The line break inside the title comes back as a single space, and the year given as text as
    // a number.
    expect(createChatUserReferenceDraft(item)).toMatchObject({ title: '心衰 笔记', updatedAt: 2026 });
    expect(createChatUserReferenceDraft(item)?.excerpt).toHaveLength(1_200);
    // Each fault spoils one field of an item that is otherwise valid. Trimming doesn't help 'a b',
    // whose space is inside.
    for (const fault of [{ id: '-1' }, { id: 'a b' }, { title: '' }, { excerpt: '  ' }]) {
      expect(createChatUserReferenceDraft({ ...item, ...fault })).toBeNull();
    }
  });
});

describe('the result of a clinical tool', () => {
  const tool = (toolId: string): ClinicalToolContext => ({
    source: 'clinical_tool',
    toolId,
    toolName: 'CURB-65 评分',
    formulaVersion: '1',
    resultText: '2 分',
    classification: '',
  });
  // Changing the subject outweighs the tool's name in the same text. A long text is not attached
  // for a vague '这个结果', but is when it names the tool.
  it.each([
    ['这个评分严重吗', true],
    ['换个话题，CURB-65 评分是什么', false],
    ['换个话题吧', false],
    [`这个结果${'长'.repeat(150)}`, false],
    [`${'长'.repeat(150)} CURB-65 评分`, true],
    ['今天吃什么', false],
  ])('belongs to "%s": %s', (text, belongs) => {
    expect(shouldAttachClinicalToolContext(text, tool('curb65'))).toBe(belongs);
  });
  it('stays with everything that the composer proposes', () => {
    for (const context of ['bishop', 'anion_gap', 'gcs', 'bmi'].map(tool)) {
      const proposed = [defaultToolDraft(context), ...recommendedQuestions(context)];
      // Collects the proposals that the rule turns down, so a failure prints the very texts that
      // would lose their tool.
      expect(proposed.filter((text) => !shouldAttachClinicalToolContext(text, context))).toEqual([]);
    }
    expect(recommendedQuestionLayout(tool('bmi'), false, 0.5)).toMatchObject({ hiddenCount: 3 });
  });
  it('is not suggested by what was read from a screenshot', () => {
    const read = '这是我主动截图并在本机识别出的文字。';
    // The same tool name follows this opening sentence in a user's message, and the answer must
    // still be empty.
    expect(clinicalToolSuggestionText('user', `${read}CURB-65`)).toBe('');
    expect(clinicalToolSuggestionText('assistant', '用 CURB-65')).toBe('用 CURB-65');
  });
});

describe('practice', () => {
  // The count is not simply the number in the text: five comes back as 1, and the vague '几道' as 2.
  // Null marks a text that is no request, for which no count is asked.
  it.each([
    ['出三道题', 3],
    ['帮我出五道题', 1],
    ['来几道练习题', 2],
    ['珀珀，再来一道quiz', 1],
    ['这道题选什么', null],
  ])('"%s" asks for %s', (text, count) => {
    expect(isExplicitPracticeRequest(text) ? requestedPracticeCount(text) : null).toBe(count);
  });
  it('sends a bare letter to the card that waits for it', () => {
    expect(['b', '选Ｂ', '我选c。', '答案是D', 'A选项', 'AB', '选F'].filter(isStandaloneOptionReply)).toHaveLength(5);
    const reply = { role: 'assistant', skill: { cards: [{ practiceQuestion: { questionId: 'q' } }] } };
    const rows = [reply, { role: 'user' }] as ChatMessage[];
    expect(shouldRedirectOptionReplyToCard('选B', rows, {})).toBe(true);
    // The same reply and the same card as above; only the submitted answer to 'q' makes the
    // difference.
    expect(shouldRedirectOptionReplyToCard('选B', rows, { q: { selected: [1], submitted: true } })).toBe(false);
  });
});
