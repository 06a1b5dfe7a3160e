import { ACCOUNT_DELETED } from '@/contracts/account';
import type { ApiErrorBody, AppRelease } from '@/contracts/appConfig';
import type { CrisisHotline } from '@/contracts/chat';
import { createSlot } from '@/core/signals';
import { isRecord } from '@/core/text';
import { type NetworkFailureKind, networkFailureMessage } from './networkFailure';

/** The server refused, or the device found the failure itself (status 0). */
export class ApiError extends Error {
  override name = 'ApiError';
  /** What callers tell one refusal from another by. */
  readonly code?: string;

  constructor(
    readonly status: number,
    message: string,
    /** The error body, where the answer was one. */
    readonly payload?: ApiErrorBody,
    /** The whole answer, where it was JSON. */
    readonly rawPayload?: unknown,
  ) {
    super(message);
    this.code = payload?.code ?? codeOf(rawPayload);
  }
}

function codeOf(rawPayload: unknown): string | undefined {
  const code = isRecord(rawPayload) ? rawPayload.code : undefined;
  return typeof code === 'string' && code !== '' ? code : undefined;
}

/** What the server calls its refusal; nothing for any other error. */
export const errorCodeOf = (error: unknown) => (error instanceof ApiError ? error.code : undefined);

/** The server has said no. An answer that broke on its way or in the server leaves open what became of the request. */
export const isRefusal = (error: unknown) => error instanceof ApiError && error.status >= 400 && error.status < 500;

/** No usable answer came. The message is a sentence for the user. */
export class NetworkError extends Error {
  override name = 'NetworkError';
  constructor(
    message?: string | null,
    readonly kind: NetworkFailureKind = 'unreachable',
  ) {
    super(message || networkFailureMessage(kind));
  }
}

/** The server saw a person in danger and answered with help instead of the result. */
export class CrisisInterventionError extends Error {
  override name = 'CrisisInterventionError';
  constructor(
    readonly guidance?: string,
    readonly hotlines: CrisisHotline[] = [],
  ) {
    super('crisis_intervention');
  }
}

export class AiConsentRequiredError extends Error {
  override name = 'AiConsentRequiredError';
  constructor() {
    super('ai_consent_required');
  }
}

/** A ledger write met a newer record; `conflictResponse` is the server's account of it. */
abstract class BookkeepingConflictError<Conflict> extends Error {
  constructor(
    message: string,
    readonly conflictResponse: Conflict,
  ) {
    super(message);
  }
}

export class BookkeepingV2WriteConflictError<Conflict = unknown> extends BookkeepingConflictError<Conflict> {
  override name = 'BookkeepingV2WriteConflictError';
  constructor(conflict: Conflict) {
    super('bookkeeping_v2_write_conflict', conflict);
  }
}

export class BookkeepingV2EraseConflictError<Conflict = unknown> extends BookkeepingConflictError<Conflict> {
  override name = 'BookkeepingV2EraseConflictError';
  constructor(conflict: Conflict) {
    super('bookkeeping_v2_erasure_conflict', conflict);
  }
}

export class BookkeepingV2CatalogConflictError<Conflict = unknown> extends BookkeepingConflictError<Conflict> {
  override name = 'BookkeepingV2CatalogConflictError';
  constructor(conflict: Conflict) {
    super('bookkeeping_v2_catalog_conflict', conflict);
  }
}

export class BookkeepingV2ManagementConflictError<Conflict = unknown> extends BookkeepingConflictError<Conflict> {
  override name = 'BookkeepingV2ManagementConflictError';
  constructor(conflict: Conflict) {
    super('bookkeeping_v2_management_conflict', conflict);
  }
}

export class BookkeepingV2BookWriteConflictError<Conflict = unknown> extends BookkeepingConflictError<Conflict> {
  override name = 'BookkeepingV2BookWriteConflictError';
  constructor(conflict: Conflict) {
    super('bookkeeping_v2_book_write_conflict', conflict);
  }
}

/**
 * Six answers concern the whole app, not only the caller. Each has room for one handler, which is called before the
 * request fails and must not throw.
 */
export const answerHandlers = {
  unauthorized: createSlot<(token: string) => void>(),
  accountDeleted: createSlot<(token: string) => void>(),
  appUpdateRequired: createSlot<(release: AppRelease | null) => void>(),
  aiConsent: createSlot<() => void>(),
  crisis: createSlot<(hotlines: CrisisHotline[], reply?: string, acute?: boolean) => void>(),
  aiBudgetExceeded: createSlot<() => void>(),
};

/** Setting replaces the earlier handler, null removes it. The function given back removes only one's own. */
export const setUnauthorizedHandler = answerHandlers.unauthorized.set;
export const setAccountDeletedHandler = answerHandlers.accountDeleted.set;
export const setAppUpdateRequiredHandler = answerHandlers.appUpdateRequired.set;
export const setAiConsentHandler = answerHandlers.aiConsent.set;
export const setCrisisHandler = answerHandlers.crisis.set;
export const setAiBudgetExceededHandler = answerHandlers.aiBudgetExceeded.set;

/** The server takes this token no more. */
export function tellTokenRefused(token: string, code: string | undefined) {
  const handler = code === ACCOUNT_DELETED ? answerHandlers.accountDeleted : answerHandlers.unauthorized;
  handler.call(token);
}
