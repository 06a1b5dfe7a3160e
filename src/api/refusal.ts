/*
 * Turns a refused response into one error for the caller and, on the way, into news for the app.
 * The body is read once as text and then parsed, so a body that is not JSON can still serve as the
 * message. The availability signal goes out first, then the handlers for the error code, and the
 * error is returned, not thrown.
 */
import { parseApiErrorResponse } from '@/contracts/appConfig';
import { AiConsentRequiredError, ApiError, answerHandlers, NetworkError, tellTokenRefused } from './errors';
import { parseServerMaintenanceStatus, SERVER_MAINTENANCE_ERROR_CODE } from './maintenance';
import { emitServerAvailabilitySignal } from './signals';

const MAINTENANCE_MESSAGE = '服务器暂时不可用，珀珀正在核对维护公告与网络状态，请稍后重试。';
const RESTARTING_MESSAGE = '服务器正在切换到新版本，请过几十秒再试。';

/** Tells the app what a refused request means for it, and gives the error that the caller gets. */
export async function refusalError(
  response: Response,
  { token, critical }: { token?: string | null; critical: boolean },
): Promise<Error> {
  const { status, headers } = response;
  // A body that breaks off counts as empty, so the status still reaches the caller.
  const text = await response.text().catch(() => '');
  const rawPayload = parseJson(text);
  const payload = parseApiErrorResponse(rawPayload) ?? undefined;
  let message = payload?.error ?? text;

  const edgeAnswered = status === 503 && headers.get('X-Norvane-Error-Code') === SERVER_MAINTENANCE_ERROR_CODE;
  if (edgeAnswered || [502, 503, 504].includes(status)) {
    const maintenance = parseServerMaintenanceStatus(rawPayload);
    const retryAfterSeconds = parseRetryAfter(headers.get('Retry-After'));
    emitServerAvailabilitySignal({
      kind: 'service_unavailable',
      critical,
      status: maintenance,
      retryAfterSeconds,
      edgeAnswered,
    });
    // Returns before the codes below are looked at, so an announced maintenance calls none of
    // their handlers.
    if (maintenance?.active) return new NetworkError(MAINTENANCE_MESSAGE);
    if (edgeAnswered) message = RESTARTING_MESSAGE;
  } else {
    emitServerAvailabilitySignal({ kind: 'api_reachable', critical });
  }

  const code = payload?.code;
  if (status === 403 && code === 'consent_required') {
    answerHandlers.aiConsent.call();
    return new AiConsentRequiredError();
  }
  if (status === 426 && code === 'app_update_required') {
    answerHandlers.appUpdateRequired.call(payload?.appRelease ?? null);
  }
  // Neither this step nor the next returns, so one response can trigger both.
  if (status === 401 && token) tellTokenRefused(token, code);
  if (code === 'ai_budget_exceeded') answerHandlers.aiBudgetExceeded.call();
  // An empty message also falls back to the status, which ?? would not do.
  return new ApiError(status, message || `Request failed: ${status}`, payload, rawPayload);
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** Whole seconds up to five minutes; a date or nothing usable gives null. */
function parseRetryAfter(header: string | null): number | null {
  // A missing header is null, which Number turns into 0, and so it ends as null like '0'; '0.2'
  // gives 1 and '900' gives 300.
  const seconds = Number(header);
  return Number.isFinite(seconds) && seconds > 0 ? Math.min(300, Math.ceil(seconds)) : null;
}
