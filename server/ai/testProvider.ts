/*
 * Answers model lists and chat requests for three providers from fixed data, so that the key alone
 * decides whether a call succeeds, fails, hangs or comes back blank. `answering` wraps both
 * handlers: it reads the key from the Authorization header, looks it up in `KEYS`, waits or
 * refuses if the entry says so, and otherwise lets the handler build the answer. Nothing is kept
 * between requests. `TEST_KEYS` hands out the same keys with their meanings.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { type AiProviderId, API_KEY_PREFIX } from '@/contracts/aiProviderCatalog';
import { pause, systemClock } from '@/core/clock';
import { isRecord, type JsonRecord, oneLine, ownEntry } from '@/core/text';
import { forThisMachine } from '../thisMachine';

/** Longer than the app waits for any provider. */
const SLOW_MS = 70_000;

/**
 * Padding gives the keys one length: `401` becomes `000000401` and `works` becomes `0000works`. An
 * ending of more than nine characters would not be cut and would break that.
 */
const testKey = (ending: string) => `${API_KEY_PREFIX}testkey${ending.padStart(9, '0')}`;

/** What each key brings about, in the order in which they are shown. Any other key is refused like the second. */
const KEYS: Record<string, { means: string; status?: number; slow?: boolean; blank?: boolean }> = {
  [testKey('works')]: { means: '正常回答' },
  [testKey('401')]: { means: '密钥无效', status: 401 },
  [testKey('402')]: { means: '余额不足', status: 402 },
  [testKey('429')]: { means: '被限流', status: 429 },
  [testKey('500')]: { means: '服务故障', status: 500 },
  [testKey('slow')]: { means: '一直等不到回答', slow: true },
  [testKey('blank')]: { means: '回答是空白', blank: true },
};
export const TEST_KEYS = Object.entries(KEYS).map(([key, { means }]) => ({ key, means }));

const MODELS: Record<AiProviderId, string[]> = {
  deepseek: ['deepseek-flash', 'deepseek-chat', 'deepseek-embedding'],
  qwen: ['qwen-plus', 'qwen-turbo', 'qwen-vl-plus', 'qwen-plus-2024-09-19'],
  kimi: ['moonshot-v1-32k', 'moonshot-v1-8k', 'moonshot-v1-8k-vision-preview'],
};

// ── Answers ──────────────────────────────────────────────────────────────────────────────────────────────────────────

const objects = (value: unknown) => (Array.isArray(value) ? value.filter(isRecord) : []);

function textOf(content: unknown): string {
  if (typeof content === 'string') return content;
  return objects(content)
    .map(({ text }) => (typeof text === 'string' ? text : ''))
    .join('');
}

/**
 * Takes everything from the first brace to one that ends the trimmed line, so words before the
 * JSON do no harm, but words after it do. What does not parse counts as no example, and the search
 * in `answerTo` goes on with the next line.
 */
function jsonObjectIn(line: string): JsonRecord | null {
  const object = /\{.*\}$/.exec(line.trim())?.[0];
  try {
    return object ? JSON.parse(object) : null;
  } catch {
    return null;
  }
}

/** Sentences of an example say that they are a test; the words that code looks for stay. */
const marked = (example: JsonRecord) =>
  JSON.stringify(example, (_, value) =>
    typeof value === 'string' && /\p{Script=Han}/u.test(value) ? `【测试】${value}` : value,
  );

/** Instructions that show the wanted JSON at the end of a line get that back, others a sentence. */
function answerTo(messages: JsonRecord[]): string {
  const instructions = messages.filter(({ role }) => role === 'system').map(({ content }) => textOf(content));
  const example = instructions
    .join('\n')
    .split('\n')
    .map(jsonObjectIn)
    .find((found) => found !== null);
  if (example) return marked(example);
  // Content is either text or a list of parts. For text `objects` gives an empty list, so no
  // pictures are counted.
  const last = messages.at(-1)?.content;
  const pictures = objects(last).filter(({ type }) => type === 'image_url').length;
  const received = `${pictures > 0 ? `${pictures} 张图片和` : ''}「${oneLine(textOf(last), 60)}」`;
  return `【测试】这是本机测试服务写的，不是模型的回答。它收到了${received}。`;
}

/**
 * The usage counts characters, not tokens. Without messages `JSON.stringify` would give undefined,
 * which has no length, hence the fallback.
 */
function complete({ body }: FastifyRequest, blank = false) {
  const { model, messages } = isRecord(body) ? body : {};
  const content = blank ? '' : answerTo(objects(messages));
  return {
    object: 'chat.completion',
    model,
    choices: [{ index: 0, message: { role: 'assistant', content }, finish_reason: 'stop' }],
    usage: { prompt_tokens: JSON.stringify(messages ?? '').length, completion_tokens: content.length },
  };
}

// ── Routes ───────────────────────────────────────────────────────────────────────────────────────────────────────────

function whenLeft(reply: FastifyReply): AbortSignal {
  const controller = new AbortController();
  reply.raw.on('close', () => controller.abort());
  return controller.signal;
}

/** Stands in for every provider of AI models, so that own keys can be tried without one. */
export function addTestProvider(app: FastifyInstance) {
  const answering =
    (answer: (request: FastifyRequest, blank?: boolean) => unknown) =>
    async (request: FastifyRequest, reply: FastifyReply) => {
      const key = request.headers.authorization?.replace(/^Bearer /, '') ?? '';
      const { status, slow, blank } = ownEntry(KEYS, key) ?? { status: 401 };
      // The wait comes first and leads on to the usual answer, as the slow key has no status. The
      // signal tells the wait that the caller has hung up, so that it need not last the full 70
      // seconds.
      if (slow) await pause(SLOW_MS, systemClock, whenLeft(reply));
      if (status) return reply.code(status).send({ error: { message: 'test' } });
      return answer(request, blank);
    };
  const models = ({ params }: FastifyRequest, blank?: boolean) => {
    // An unknown provider gets an empty list, not an error.
    const known = ownEntry<string[]>(MODELS, (params as { provider: string }).provider) ?? [];
    return { object: 'list', data: blank ? [] : known.map((id) => ({ id, object: 'model' })) };
  };
  forThisMachine(app, (local) => {
    // Some providers have their interface further down.
    for (const path of ['', '/v1', '/compatible-mode/v1']) {
      local.get(`/test-provider/:provider${path}/models`, answering(models));
      local.post(`/test-provider/:provider${path}/chat/completions`, answering(complete));
    }
  });
}
