/*
 * Sends requests to model providers with the user's own key and reduces their answers and failures
 * to a few known forms. `complete` builds the chat body, borrows the key inside a time limit and
 * hands both to `askProvider`, whose JSON `readCompletion` then checks. The text and vision calls
 * differ only in how they prepare messages and options. Failures of an exchange become a
 * `ByokTransportError`, whose code selects the sentence shown to people.
 */
import { AI_PROVIDER_CATALOG, type AiProviderId } from '@/contracts/aiProviderCatalog';
import { type Clock, systemClock, withTimeout } from '@/core/clock';
import { isRecord } from '@/core/text';
import { withByokApiKey } from './byokKeyStore';

type ByokTransportCode =
  'unauthorized' | 'rate_limited' | 'insufficient_balance' | 'timeout' | 'network' | 'bad_response' | 'unknown';

/** A provider was asked and gave nothing usable. Its message is for logs, `describeByokError` speaks to people. */
export class ByokTransportError extends Error {
  override name = 'ByokTransportError';
  constructor(
    readonly providerId: AiProviderId,
    /** 0 when no answer came. */
    readonly status: number,
    readonly code: ByokTransportCode,
  ) {
    // Carries only the code, such as `byok_timeout`, so neither the key nor the provider's answer
    // gets into a log through it.
    super(`byok_${code}`);
  }
}

/**
 * For statuses that are not a success. `timeout` and `network` are missing because they arise
 * without a usable status.
 */
export function classifyByokStatus(status: number): ByokTransportCode {
  if (status === 401 || status === 403) return 'unauthorized';
  if (status === 402) return 'insufficient_balance';
  if (status === 429) return 'rate_limited';
  // So 503 gives `unknown`, while 404 or 400 gives `bad_response`.
  return status >= 500 ? 'unknown' : 'bad_response';
}

const UNREADABLE = '模型服务这次返回的内容看不懂，已经跳过；换个模型或稍后再试。';
const SENTENCES: Record<ByokTransportCode, string> = {
  unauthorized: '你填的 API Key 没有通过验证，可能是复制时少了字符或已经被撤销，去设置里重新填一次吧。',
  rate_limited: '你的 API Key 被厂商限流了，等一小会儿再试；如果经常这样，可以去厂商控制台看看额度。',
  insufficient_balance: '你的 API Key 余额不足了，去厂商控制台充值后就能继续用。',
  timeout: '等了一分钟还没回来，先按暂时不通处理；网络好一些再试试。',
  network: '没能连上模型服务，检查一下网络再试。',
  bad_response: UNREADABLE,
  unknown: UNREADABLE,
};

/** What to tell of a failure on the own key's road. */
export function describeByokError(error: unknown): string {
  // Other errors, for example a missing key in the key store, get the general sentence.
  return error instanceof ByokTransportError ? SENTENCES[error.code] : '刚才没能连上你配置的模型服务，稍后再试一次吧。';
}

export type ProviderPorts = {
  fetch?: typeof fetch;
  clock?: Pick<Clock, 'after'>;
};

type ProviderRequest = {
  providerId: AiProviderId;
  key: string;
  path: string;
  /** Without one it is a GET. */
  body?: object;
  /**
   * Besides ending the request, its aborted state is how a timeout is told from a lost connection.
   */
  signal: AbortSignal;
};

/** One exchange with a provider, as JSON. It gets the key and the body, and nothing that the app's own server gets. */
export async function askProvider(
  { providerId, key, path, body, signal }: ProviderRequest,
  send: typeof fetch = globalThis.fetch,
): Promise<unknown> {
  // An abort makes the request or the reading of its body reject like any other break, so the
  // signal is asked first and overrides the code passed in.
  const failure = (status: number, code: ByokTransportCode) =>
    new ByokTransportError(providerId, status, signal.aborted ? 'timeout' : code);

  const { baseUrl } = AI_PROVIDER_CATALOG[providerId];
  // A page would send it to its own server, which must never see a key.
  if (!baseUrl) throw failure(0, 'network');
  // `credentials: 'omit'` keeps cookies out, leaving the key as the only proof of identity. For a
  // GET, `body` stays undefined.
  const response = await send(baseUrl + path, {
    method: body ? 'POST' : 'GET',
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${key}` },
    body: body && JSON.stringify(body),
    credentials: 'omit',
    signal,
  }).catch(() => {
    throw failure(0, 'network');
  });
  // Built directly and not through `failure`: once a status has arrived, it decides the code even
  // if the signal was aborted meanwhile.
  if (!response.ok) throw new ByokTransportError(providerId, response.status, classifyByokStatus(response.status));
  // The body can still break off or not be JSON after a good status. An abort at this point is
  // reported as `timeout`, anything else as `bad_response`.
  return response.json().catch(() => {
    throw failure(response.status, 'bad_response');
  });
}

type TextMessage = { role: string; content: string };

type CompletionOptions = {
  providerId: AiProviderId;
  modelId: string;
  maxTokens?: number;
  /** Asks for a JSON object. */
  jsonMode?: boolean;
};

export type ByokCompletionInput = CompletionOptions & { messages: readonly TextMessage[]; temperature?: number };

export type ByokVisionInput = CompletionOptions & {
  systemPrompt?: string;
  /** Earlier turns. */
  conversation?: readonly TextMessage[];
  /**
   * Each image travels inside the request as a data URI.
   */
  message: { text: string; images: readonly { dataUri: string }[] };
};

export type ByokCompletionResult = {
  text: string;
  finishReason?: string;
  /**
   * Zero when the provider reported no usable number.
   */
  usage: { inputTokens: number; outputTokens: number };
};

/**
 * One minute, which the `timeout` sentence above tells the user; the two have to change together.
 */
const LIMIT_MS = 60_000;

/** The only line to an outside model. The key is read for each call and goes to its provider alone. */
export function createByokTransport({
  withApiKey,
  fetch,
  clock = systemClock,
}: ProviderPorts & { withApiKey: typeof withByokApiKey }) {
  async function complete(
    userId: string,
    { providerId, modelId, maxTokens, jsonMode }: CompletionOptions,
    messages: readonly object[],
    temperature?: number,
  ): Promise<ByokCompletionResult> {
    // Options left undefined vanish in `JSON.stringify`, so the provider's own defaults apply to
    // them.
    const body = {
      model: modelId,
      messages,
      stream: false,
      temperature,
      max_tokens: maxTokens,
      response_format: jsonMode ? { type: 'json_object' } : undefined,
    };
    // The limit lies outside `withApiKey`, so time spent reading the key counts too. The key
    // exists only inside the inner callback.
    const answer = await withTimeout(
      LIMIT_MS,
      (signal) =>
        withApiKey(userId, providerId, (key) =>
          askProvider({ providerId, key, path: '/chat/completions', body, signal }, fetch),
        ),
      clock,
    );
    const result = readCompletion(answer);
    // The request itself succeeded, but only its JSON reaches this place, so 200 is given as the
    // status.
    if (!result) throw new ByokTransportError(providerId, 200, 'bad_response');
    return result;
  }

  return {
    sendByokCompletion: (userId: string, { messages, temperature, ...options }: ByokCompletionInput) =>
      complete(userId, options, messages, temperature),

    // Takes no temperature, and caps the answer at 800 tokens unless the caller sets a limit.
    sendByokVisionCompletion(
      userId: string,
      { systemPrompt, conversation = [], message, maxTokens = 800, ...options }: ByokVisionInput,
    ) {
      const images = message.images.map(({ dataUri }) => ({ type: 'image_url', image_url: { url: dataUri } }));
      // Order matters to the model: instructions first, then earlier turns, then the new message
      // with its text ahead of the images.
      return complete(userId, { ...options, maxTokens }, [
        ...(systemPrompt ? [{ role: 'system', content: systemPrompt }] : []),
        ...conversation,
        { role: 'user', content: [{ type: 'text', text: message.text }, ...images] },
      ]);
    },
  };
}

/**
 * Null means that there is no text to show, which `complete` turns into an error. Only the first
 * choice is looked at.
 */
function readCompletion(answer: unknown): ByokCompletionResult | null {
  const { choices, usage } = isRecord(answer) ? answer : {};
  const choice: unknown = Array.isArray(choices) ? choices[0] : null;
  const message = isRecord(choice) && isRecord(choice.message) ? choice.message : {};
  // An empty string is refused like a missing one, so callers never receive a blank answer as a
  // success.
  if (!isRecord(choice) || typeof message.content !== 'string' || message.content === '') return null;
  const spent = isRecord(usage) ? usage : {};
  // `Number.isFinite` does not convert, so a count sent as the string "12" becomes 0, as does a
  // missing one.
  const count = (value: unknown) => (Number.isFinite(value) ? (value as number) : 0);
  return {
    text: message.content,
    finishReason: typeof choice.finish_reason === 'string' ? choice.finish_reason : undefined,
    usage: { inputTokens: count(spent.prompt_tokens), outputTokens: count(spent.completion_tokens) },
  };
}

/**
 * The shared transport, bound to the device's key store, the global `fetch` and the system clock.
 */
export const { sendByokCompletion, sendByokVisionCompletion } = createByokTransport({ withApiKey: withByokApiKey });
