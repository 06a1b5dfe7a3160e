/*
 * Sends one batch of study material through two different models in turn and puts their results
 * together. The first model extracts candidates, and the second gets the same material along with
 * those candidates and returns its reviews. Whether the batch holds images decides for both calls
 * which transport is used. A failure at any step throws, so the caller gets a complete review or
 * none, and nothing is stored here.
 */
import { type ByokVisionInput, sendByokCompletion, sendByokVisionCompletion } from '@/ai/byokTransport';
import type { AiProviderId } from '@/contracts/aiProviderCatalog';
import {
  LONGEST_IMPORT_TEXT,
  type StudyContentImportByokPlan,
  type StudyContentImportByokReview,
  type StudyContentImportFile,
} from '@/contracts/studyImport';
import { isRecord, type JsonRecord } from '@/core/text';
import { files as storedFiles } from '@/native/files';

export type StudyContentImportModelChoice = { providerId: AiProviderId; modelId: string };
/**
 * Provider and model count together, so the same model id at two providers makes two different
 * keys.
 */
export const modelChoiceKey = ({ providerId, modelId }: StudyContentImportModelChoice) => `${providerId}/${modelId}`;

type Review = {
  userId: string;
  plan: StudyContentImportByokPlan;
  files: readonly StudyContentImportFile[];
  primaryChoice: StudyContentImportModelChoice;
  secondaryChoice: StudyContentImportModelChoice;
  onPhase?(phase: 'primary' | 'secondary'): void;
};

/**
 * Applies to the candidates and to the reviews; records beyond it are dropped without an error.
 */
const MOST_RECORDS = 200;
const UNREADABLE = '模型没有返回可复核的结构化结果，请换一个模型重试。';

/**
 * Models may wrap JSON in a Markdown fence even when asked for bare JSON. The fence is cut only at
 * the very start and end, so a sentence in front of it still makes the answer unreadable.
 */
function objectIn(answer: string): JsonRecord {
  const bare = answer
    .trim()
    .replace(/^```(?:json)?\s*/i, '')
    .replace(/\s*```$/, '');
  let json: unknown = null;
  try {
    json = JSON.parse(bare);
  } catch {
    // No object either.
  }
  if (!isRecord(json)) throw new Error(UNREADABLE);
  return json;
}

const recordsIn = (value: unknown): unknown[] => (Array.isArray(value) ? value.slice(0, MOST_RECORDS) : []);

/** One model makes candidates of the material, another one judges them. The keys go to their providers alone. */
export async function runStudyContentImportByokReview({
  userId,
  plan,
  files,
  primaryChoice,
  secondaryChoice,
  onPhase,
}: Review): Promise<StudyContentImportByokReview> {
  // Comes first, so that a refused choice reads no file and calls no model.
  if (modelChoiceKey(primaryChoice) === modelChoiceKey(secondaryChoice)) {
    throw new Error('主提取和独立复核不能使用同一个模型。');
  }
  // Only images are read from storage; other formats take part through `plan.sourceText` alone.
  // `Promise.all` keeps the order of the files, and one unreadable image ends the run.
  const images: ByokVisionInput['message']['images'] = await Promise.all(
    files
      .filter(({ format }) => format === 'image')
      .map(async ({ uri, mimeType }) => ({ dataUri: `data:${mimeType};base64,${await storedFiles.readBase64(uri)}` })),
  );

  async function ask(choice: StudyContentImportModelChoice, instruction: string, text: string, limits: Limits) {
    const options = { ...choice, maxTokens: limits.maxTokens, jsonMode: true };
    const messages = [
      { role: 'system', content: instruction },
      { role: 'user', content: text },
    ];
    // The temperature reaches only the text transport. With images, `limits.temperature` has no
    // effect.
    const answer = images.length
      ? await sendByokVisionCompletion(userId, { ...options, systemPrompt: instruction, message: { text, images } })
      : await sendByokCompletion(userId, { ...options, messages, temperature: limits.temperature });
    return objectIn(answer.text);
  }

  const planned = plan.sourceText.trim();
  const material = [
    '【本批原文件名】',
    plan.sourceFileNames.map((name) => `- ${name}`).join('\n'),
    `【已提取文字】\n${planned || '图片内容请直接按原图逐字识别。'}`,
  ].join('\n\n');

  onPhase?.('primary');
  const extracted = await ask(primaryChoice, plan.primaryInstruction, material, { temperature: 0.1, maxTokens: 5000 });
  const candidates = recordsIn(extracted.candidates);
  if (candidates.length === 0) throw new Error('主模型没有提取出可复核的候选，请检查资料清晰度或更换模型。');
  // What the model read from the images, cut to the import limit. The second model needs it as
  // evidence for the candidates, hence the error below when it is blank.
  const seen =
    images.length > 0 && typeof extracted.sourceText === 'string'
      ? extracted.sourceText.trim().slice(0, LONGEST_IMPORT_TEXT)
      : '';
  if (images.length > 0 && !seen) throw new Error('图片主模型没有返回来源文字，不能进入证据复核。');

  onPhase?.('secondary');
  const question = [
    material,
    ...(seen ? [`【图片模型提取文字】\n${seen}`] : []),
    `【主模型候选】\n${JSON.stringify(candidates)}`,
  ].join('\n\n');
  const judged = await ask(secondaryChoice, plan.secondaryInstruction, question, { temperature: 0, maxTokens: 3500 });
  const reviews = recordsIn(judged.reviews);
  if (reviews.length === 0) throw new Error('独立复核模型没有返回逐条结论，请换一个模型重试。');
  // The set keeps equal texts from appearing twice, and the filter drops an empty one. The final
  // cut is needed because two texts that each fit may be too long once joined.
  return {
    primary: { ...primaryChoice, candidates },
    secondary: { ...secondaryChoice, reviews },
    sourceText: [...new Set([planned, seen])].filter(Boolean).join('\n\n').slice(0, LONGEST_IMPORT_TEXT),
  };
}

type Limits = { temperature: number; maxTokens: number };
