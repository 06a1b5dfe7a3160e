/*
 * Turns untyped JSON from the server into the app's configuration, and reads the body of a failed
 * request. Small readers for single values are combined into readers for records, which take a
 * value, its path and a list for the problems found. `parseAppConfigResponse` refuses a faulty
 * configuration by throwing, whereas `parseApiErrorResponse` collects the problems of the release
 * notice itself and drops the notice. The types are derived from the readers, so a member of the
 * configuration is declared in one place.
 */
import { isRecord } from '@/core/text';
import type { ContractIssue } from './issues';
import { contract, mapped, nullable, objectOnly, oneOf, optional, recordIn, rule } from './reading';

const APP_COPY_OVERRIDE_MAX_COUNT = 200;
const APP_COPY_OVERRIDE_MAX_TEXT = 2000;

const isText = (value: unknown) => typeof value === 'string';
const requiredString = rule<string>('string', isText, '');
const optionalString = optional(rule<string | undefined>('string or undefined', isText, undefined));
const optionalBoolean = (whenAbsent: boolean) =>
  optional(
    rule<boolean>('boolean or undefined', (value) => typeof value === 'boolean', whenAbsent),
    whenAbsent,
  );

/** An optional text that is left out, without an issue, when it is not of the wanted form. */
const narrowed = <T extends string>(accepts: (text: string) => text is T) =>
  mapped(optionalString, (text) => (text !== undefined && accepts(text) ? text : undefined));
/**
 * The const type parameter keeps the words as literal types, so the result is their union and not
 * string.
 */
const among = <const T extends string>(...values: T[]) =>
  narrowed((text): text is T => (values as string[]).includes(text));
/**
 * Upper-case digits do not fit: 64 times 'A' is left out without an issue.
 */
const sha256 = narrowed((text): text is string => /^[0-9a-f]{64}$/.test(text));

const record = recordIn();

const parseRelease = objectOnly(
  record({
    noticeId: requiredString,
    latestVersion: requiredString,
    minimumSupportedVersion: optionalString,
    title: requiredString,
    message: requiredString,
    downloadUrl: requiredString,
    required: optionalBoolean(false),
    enforceMinimumVersion: optionalBoolean(false),
    rolloutPhase: among('soft', 'gray', 'force'),
    apkSha256: sha256,
    signingCertSha256: sha256,
    updateFallback: among('keepCurrent'),
  }),
);

const parseDisclosure = objectOnly(
  record(
    {
      provider: requiredString,
      serviceName: requiredString,
      filingNumber: requiredString,
      algorithmName: requiredString,
      algorithmFilingNumber: requiredString,
      models: rule<string[]>('string[]', (value) => Array.isArray(value) && value.every(isText), []),
      label: requiredString,
    },
    { readFirst: ['models'] },
  ),
);

/** Texts that replace the app's own; whatever is unusable is skipped, never an issue. */
export function parseAppCopyOverrides(value: unknown): Record<string, string> {
  if (!isRecord(value)) return {};
  // Filtering comes before the cut, so unusable texts do not use up the 200 places. A text of
  // exactly 2000 UTF-16 units is still taken.
  const usable = Object.entries(value).filter(
    (entry): entry is [string, string] =>
      entry[0] !== '' && typeof entry[1] === 'string' && entry[1].length <= APP_COPY_OVERRIDE_MAX_TEXT,
  );
  return Object.fromEntries(usable.slice(0, APP_COPY_OVERRIDE_MAX_COUNT));
}

/**
 * A `chatMode` that the server sends wins; without one it follows `liveAiDisabled`, so true gives
 * 'curated' and false 'model'. This needs the finished record, hence the mapping around it.
 * Replacement texts become undefined when none is usable.
 */
const parseAppConfig = mapped(
  record(
    {
      liveAiDisabled: rule<boolean>('boolean', (value) => typeof value === 'boolean', true),
      byokEnabled: optionalBoolean(false),
      chatMode: optional(oneOf(['curated', 'model'], '"curated" | "model" or undefined')),
      chatInputEnabled: optionalBoolean(true),
      companionContentVersion: optionalString,
      aiAccessMode: optional(
        oneOf(['curated', 'invite_beta', 'public'], '"curated" | "invite_beta" | "public" or undefined'),
      ),
      aiBetaNotice: optional(nullable(rule<string | null>('string | null | undefined', isText, null))),
      aiDisclosure: optional(nullable(parseDisclosure)),
      appRelease: optional(nullable(parseRelease)),
      copyOverrides: mapped(parseAppCopyOverrides, (texts) => (Object.keys(texts).length > 0 ? texts : undefined)),
    },
    { readFirst: ['liveAiDisabled', 'chatMode'] },
  ),
  (config) => ({ ...config, chatMode: config.chatMode ?? (config.liveAiDisabled ? 'curated' : 'model') }),
);

export type AppConfig = ReturnType<typeof parseAppConfig>;
/**
 * NonNullable takes off both undefined and null, since the member may be absent or null.
 */
export type AppRelease = NonNullable<AppConfig['appRelease']>;
export type AiDisclosure = NonNullable<AppConfig['aiDisclosure']>;

export const parseAppConfigResponse = contract('GET /app/config response', objectOnly(parseAppConfig));

/** The JSON body of a failed request. */
export type ApiErrorBody = { error: string; code?: string; appRelease?: AppRelease | null };

/** Null when the body is none of ours. A faulty release notice is left out rather than hiding the error itself. */
export function parseApiErrorResponse(value: unknown): ApiErrorBody | null {
  if (!isRecord(value) || typeof value.error !== 'string') return null;
  const body: ApiErrorBody = { error: value.error };
  if (typeof value.code === 'string') body.code = value.code;
  // A list of its own keeps the problems of the release out of the result; they just decide
  // whether it is taken.
  const issues: ContractIssue[] = [];
  const appRelease = optional(nullable(parseRelease))(value.appRelease, '$.appRelease', issues);
  // Null passes and is kept, while an absent notice leaves the member out.
  if (appRelease !== undefined && issues.length === 0) body.appRelease = appRelease;
  return body;
}
