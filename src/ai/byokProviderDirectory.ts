/*
 * Asks a provider for its models and tests whether it accepts a key, turning failures into
 * ordinary results. Both go through `ask`, which puts a time limit around `askProvider`. When the
 * live list cannot be had, the caller gets default models with a sentence to show, picked by the
 * transport's error code. A key can be passed in directly, before it is saved, or borrowed from
 * the key store for a saved account.
 */
import {
  AI_PROVIDER_CATALOG,
  type AiProviderId,
  type PresentedModel,
  parseProviderModelEntries,
  resolveModelDirectory,
  selectPresentableModels,
} from '@/contracts/aiProviderCatalog';
import { systemClock, withTimeout } from '@/core/clock';
import { withByokApiKey } from './byokKeyStore';
import { askProvider, ByokTransportError, type ProviderPorts } from './byokTransport';

/** The models that a user can choose from. */
export type ModelDirectory = {
  providerId: AiProviderId;
  models: PresentedModel[];
  /** "fallback" when the provider's own list could not be had; the reason says why. */
  source: 'live' | 'fallback';
  /**
   * Null for a live list, otherwise a sentence for the user.
   */
  degradedReason: string | null;
};

export type ByokKeyProbeResult = { ok: true } | { ok: false; code: ByokTransportError['code'] };

/**
 * Covers one exchange, and is shorter than the limit for a completion because someone is waiting
 * at a settings page or picker.
 */
const LIMIT_MS = 15_000;

const OFFLINE = '这次没连上厂商，先给你看默认模型；网络好一些再点「重新获取」。';
const UNREADABLE = '厂商返回的模型列表看不懂，先给你看默认模型。';
/**
 * Typed by the transport's codes, so a code added there does not compile until it has a sentence
 * here.
 */
const REASONS: Record<ByokTransportError['code'], string> = {
  unauthorized: '这个密钥没有通过厂商验证，先给你看默认模型；请检查密钥是否复制完整。',
  rate_limited: '厂商这会儿限流了，先给你看默认模型，稍后可以重新获取。',
  insufficient_balance: '厂商提示余额不足，先给你看默认模型；充值后可以重新获取。',
  timeout: OFFLINE,
  network: OFFLINE,
  bad_response: UNREADABLE,
  unknown: UNREADABLE,
};

/**
 * Errors that did not come from the transport, such as one thrown while reading the list, count as
 * `unknown`.
 */
const codeOf = (error: unknown) => (error instanceof ByokTransportError ? error.code : 'unknown');

/**
 * Passing null instead of a list of entries stands for having no answer from the provider.
 */
const fallback = (providerId: AiProviderId, degradedReason: string): ModelDirectory => ({
  providerId,
  models: selectPresentableModels(providerId, null),
  source: 'fallback',
  degradedReason,
});

/** What a provider offers for a key, and whether it takes the key at all. Nothing here fails. */
export function createProviderDirectory({
  withApiKey,
  fetch,
  clock = systemClock,
}: ProviderPorts & { withApiKey: typeof withByokApiKey }) {
  // With a body this becomes a POST, without one a GET. An undefined `fetch` makes `askProvider`
  // use the global one.
  const ask = (providerId: AiProviderId, key: string, path: string, body?: object) =>
    withTimeout(LIMIT_MS, (signal) => askProvider({ providerId, key, path, body, signal }, fetch), clock);

  // Failures of the exchange end here as a fallback, so what `refreshModelDirectory` catches comes
  // from getting the saved key.
  async function fetchModelDirectoryWithKey(providerId: AiProviderId, key: string): Promise<ModelDirectory> {
    try {
      const answer = await ask(providerId, key, AI_PROVIDER_CATALOG[providerId].modelsPath);
      const { models, source } = resolveModelDirectory(providerId, parseProviderModelEntries(answer));
      // The provider can answer properly and still list nothing usable; that case has its own
      // sentence since no error was thrown.
      const degradedReason = source === 'live' ? null : '厂商这次没有返回可用的模型，先给你看默认模型。';
      return { providerId, models, source, degradedReason };
    } catch (error) {
      return fallback(providerId, REASONS[codeOf(error)]);
    }
  }

  return {
    fetchModelDirectoryWithKey,

    /** The same with the key that the account has saved. */
    refreshModelDirectory: (userId: string, providerId: AiProviderId): Promise<ModelDirectory> =>
      withApiKey(userId, providerId, (key) => fetchModelDirectoryWithKey(providerId, key)).catch(() =>
        fallback(providerId, '还没有保存这一家的密钥，先给你看默认模型。'),
      ),

    /** Tries the key with the smallest request there is. */
    async probeByokKey(providerId: AiProviderId, key: string, modelId: string): Promise<ByokKeyProbeResult> {
      const body = { model: modelId, messages: [{ role: 'user', content: 'hi' }], stream: false, max_tokens: 16 };
      try {
        // The content of the answer is ignored: a successful status with readable JSON is enough
        // to accept the key and model.
        await ask(providerId, key, '/chat/completions', body);
        return { ok: true };
      } catch (error) {
        return { ok: false, code: codeOf(error) };
      }
    },
  };
}

export const { fetchModelDirectoryWithKey, refreshModelDirectory, probeByokKey } = createProviderDirectory({
  withApiKey: withByokApiKey,
});
