import type { ByokMessage } from '@/contracts/byokExecution';
import { isRecord } from '@/core/text';
import { ApiFailure } from '../errors';

type Part = { type: 'text'; text: string } | { type: 'image_url'; image_url: { url: string } };
export type ModelMessage = ByokMessage | { role: 'user'; content: readonly Part[] };

export type ModelRequest = {
  messages: readonly ModelMessage[];
  maxOutputTokens: number;
  /** The answer must be a JSON object. */
  jsonMode?: boolean;
  temperature?: number | null;
};
export type ModelAnswer = { text: string; finishReason: string | null };

/** The model behind the server's own AI features. Call it through `createAi`, which asks first whether it may. */
export type Model = (request: ModelRequest) => Promise<ModelAnswer>;

/** The app waits two minutes. */
const LONGEST_MS = 100_000;

/** What went wrong is for the server's log. An answer's body stays out of it: some quote the key. */
function failed(cause: string): ApiFailure {
  return Object.assign(new ApiFailure(500, 'AI 这次没有回应，请稍后再试。', 'ai_failed'), { cause });
}

type Settings = Readonly<Record<string, string | undefined>>;

/** Null unless all three are set: live AI is then off, and features answer by their rules. */
export function modelFrom({ OPENAI_BASE_URL, OPENAI_API_KEY, OPENAI_MODEL }: Settings): Model | null {
  if (!OPENAI_BASE_URL || !OPENAI_API_KEY || !OPENAI_MODEL) return null;
  const url = `${OPENAI_BASE_URL.replace(/\/+$/, '')}/chat/completions`;
  return async ({ messages, maxOutputTokens, jsonMode, temperature }) => {
    const response = await fetch(url, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${OPENAI_API_KEY}` },
      body: JSON.stringify({
        model: OPENAI_MODEL,
        messages,
        stream: false,
        max_tokens: maxOutputTokens,
        ...(typeof temperature === 'number' && { temperature }),
        ...(jsonMode && { response_format: { type: 'json_object' } }),
      }),
      signal: AbortSignal.timeout(LONGEST_MS),
    }).catch((error: Error) => {
      throw failed(`model: ${error.name}`);
    });
    if (!response.ok) throw failed(`model: status ${response.status}`);
    const answer: unknown = await response.json().catch(() => null);
    const choice = isRecord(answer) && Array.isArray(answer.choices) ? answer.choices[0] : null;
    const text = choice?.message?.content;
    if (typeof text !== 'string' || !text.trim()) throw failed('model: no text');
    return { text, finishReason: typeof choice.finish_reason === 'string' ? choice.finish_reason : null };
  };
}
