/*
 * Decides whether a chat message still concerns the result of a clinical tool, and offers
 * questions about that result. A typed line is tested for a change of topic, then for the tool's
 * name, then for a known opening phrase. The tool's id picks a kind, and the kind picks the
 * suggested questions, which are worded to pass that same test. Nothing here holds state.
 */
import type { ClinicalToolContext, ClinicalToolInputContext } from '@/contracts/chatContext';
import { isChatVisionContextMessage, parseChatVisionContextMessage } from './chatVisionDraft';
import { isScreenshotAssistantMessage, parseScreenshotAssistantDisplayMessage } from './screenshotMessage';

/* The result of a clinical tool that is carried into the chat, and the way back: which text may suggest a tool. */

/** Only what somebody has asked is looked through, not what was read from their pictures. */
export function clinicalToolSuggestionText(role: string, content: string): string {
  if (role !== 'user') return content;
  // A message that has the marker but does not parse gives an empty string, so a description of
  // pictures cannot slip through as if the user had typed it.
  if (isChatVisionContextMessage(content)) return parseChatVisionContextMessage(content)?.question ?? '';
  if (isScreenshotAssistantMessage(content)) return parseScreenshotAssistantDisplayMessage(content)?.question ?? '';
  return content;
}

/**
 * The phrase must end the line or be followed by a space or punctuation: "换个问题，血压高" matches,
 * "换个问题类型" does not.
 */
const OTHER_TOPIC =
  /^(?:换个话题|换个问题|说点别的|不说这个了|先不聊这个|另外问题|另外一个问题)(?:$|[\s，,：:。！？!?])/u;

const FOLLOW_UPS = [
  '(?:这个|那个|该)结果',
  '(?:刚才|上面)(?:这个|那个)?(?:工具|结果|数值|分层|评分|指数|公式|计算)',
  '这个(?:数值|分层|风险分层|评分|指数|公式|工具)',
  '每一项|哪些情况不适用|什么时候需要重新评估|有哪些特殊情况|这个计算过程|结果异常|还需要结合|还要结合',
  '哪些因素会影响|有哪些常见误区|适用于哪些人|临床意义是什么',
  '为什么会(?:升高|降低|异常)|怎么(?:计分|算|计算|理解)',
  '严重吗|要紧吗|危险吗|会不会有事|我该怎么办',
  '(?:需要|要不要)(?:马上|立即|现在|尽快)?(?:去医院|看医生|去急诊|住院|转诊)',
  '还有呢|还有吗|继续说|接着说|然后呢|那呢|那为什么呢|再解释一下|换个更通俗|换个方式解释',
  '(?:这个|那个|这|那)?(?:正常吗|严重吗|要紧吗|危险吗|会不会有事|下一步呢|具体怎么做|还有别的办法吗)',
  '那?(?:儿童|婴幼儿|婴儿|老年人|孕妇|妊娠期|哺乳期|肝功能不全|肾功能不全)(?:呢|又怎样|有什么不同|有哪些不同)?',
  '(?:它|这个工具|这个评分|这个指数)(?:有哪些|有什么|有何)?(?:限制|注意事项|适用范围|临床意义)',
  '能不能再具体一点|我没听懂|我不太明白|所以呢|就这样吗',
  // What the composer proposes.
  '这个风险分层该如何理解|这个结果的临床意义|这个工具不能替代|这个公式(?:有哪些|适用于)|这个结果代表什么',
];
/**
 * Anchored at the start only, so anything may follow the phrase. The outer group keeps the anchor
 * on every alternative, also where one entry holds several.
 */
const FOLLOW_UP = new RegExp(`^(?:${FOLLOW_UPS.join('|')})`, 'u');
const LONGEST_FOLLOW_UP = 120;

/** Whether a message is still about the carried result. */
export function shouldAttachClinicalToolContext(text: string, { toolName }: ClinicalToolContext): boolean {
  const question = text.trim();
  // Tested before the name, so a change of topic wins even in a line that names the tool.
  if (question === '' || OTHER_TOPIC.test(question)) return false;
  const name = toolName.trim();
  // The check for an empty name matters, because every string includes the empty string. A line
  // with the name may be of any length.
  if (name !== '' && question.includes(name)) return true;
  return question.length <= LONGEST_FOLLOW_UP && FOLLOW_UP.test(question);
}

export const buildClinicalToolInputContext = ({
  source: _,
  ...result
}: ClinicalToolContext): ClinicalToolInputContext => ({ origin: 'clinical_tool', contextVersion: 1, ...result });

export const defaultToolDraft = ({ toolName }: ClinicalToolContext) =>
  `请结合刚才用「${toolName}」算出的结果，说明需要注意的地方。`;

const KINDS = {
  obgyn: 'gestational_age bishop apgar',
  acidbase:
    'anion_gap albumin_corrected_ag corrected_sodium plasma_osmolality corrected_calcium winters_formula delta_ratio',
  score:
    'gcs qsofa cha2ds2_vasc has_bled curb65 wells_pe wells_dvt heart_score perc_rule news2 padua sofa caprini rcri ' +
    'four_score hit_4ts child_pugh abcd2 ich_score nihss hunt_hess timi_ua_nstemi alvarado stop_bang apfel_ponv bisap ' +
    'glasgow_blatchford meld_na',
} as const;

/**
 * Each question opens with a phrase from `FOLLOW_UPS`, so sending it keeps the result attached. A
 * new question needs a matching phrase there.
 */
const QUESTIONS = {
  score: [
    '每一项是怎么计分的？',
    '这个风险分层该如何理解？',
    '哪些情况不适用这个评分？',
    '还需要结合哪些临床信息判断？',
  ],
  obgyn: [
    '这个结果的临床意义是什么？',
    '什么时候需要重新评估？',
    '有哪些特殊情况会影响结果？',
    '这个工具不能替代哪些检查？',
  ],
  acidbase: [
    '这个计算过程是怎么来的？',
    '结果异常常见于哪些情况？',
    '还需要结合哪些化验一起判断？',
    '这个公式有哪些限制？',
  ],
  calc: ['这个结果代表什么？', '哪些因素会影响它的准确性？', '这个公式适用于哪些人？', '有哪些常见误区？'],
} as const;

export type ClinicalToolKind = keyof typeof QUESTIONS;

/**
 * Splitting makes the comparison one of whole ids: "wells" matches neither "wells_pe" nor
 * "wells_dvt" and falls to calc.
 */
export const toolKind = (toolId: string): ClinicalToolKind =>
  (Object.keys(KINDS) as (keyof typeof KINDS)[]).find((kind) => KINDS[kind].split(' ').includes(toolId)) ?? 'calc';

export const recommendedQuestions = ({ toolId }: ClinicalToolContext): readonly string[] => QUESTIONS[toolKind(toolId)];

/**
 * Collapsed, at least one question shows: of four, a limit of 2 gives two and hides two, a limit
 * of 0 gives one and hides three.
 */
export function recommendedQuestionLayout(toolContext: ClinicalToolContext, expanded: boolean, limit = 2) {
  const questions = recommendedQuestions(toolContext);
  const shown = expanded ? questions.length : Math.max(1, Math.floor(limit));
  return { visible: questions.slice(0, shown), hiddenCount: Math.max(0, questions.length - shown) };
}
