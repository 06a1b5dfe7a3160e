/*
 * Makes authorised requests to the app's server over a list of base addresses and moves an address
 * that served to the front. Texts and documents go on to the next address after a failure, unless
 * the guard has called the export off; an upload goes on only when no answer came. A document is
 * written below the cache folder of its account and stays there, while the copy made for an upload
 * is deleted however the upload ends. Refusals reach the caller as ApiError with the server's
 * status, and status 0 marks failures found on the device.
 */
import type { ApiErrorBody } from '@/contracts/appConfig';
import { utf8Text } from '@/core/bytes';
import { type Clock, systemClock, withTimeout } from '@/core/clock';
import { query, whenSet } from '@/core/query';
import { isRecord, type JsonRecord } from '@/core/text';
import { files as deviceFiles } from '@/native/files';
import { readWhole } from '@/native/readWhole';
import { getAppBuildIdentityHeaders } from './appBuildIdentityHeaders';
import { baseUrls as appBaseUrls, type BaseUrls } from './baseUrls';
import { ApiError, NetworkError, tellTokenRefused } from './errors';
import { appVersion } from './request';
import { documentFileName, uploadFileName } from './transferNames';
import { workshopAccountScope } from './workshopAccountScope';

/** Ties an export to the account and screen that asked for it. */
export type WorkshopExportGuard = {
  /**
   * Reaches the path only as a hash; a blank id or "anonymous" is refused before any request.
   */
  userId: string;
  /** Throws once they are no longer the current ones, and keeps throwing. */
  assertCurrent(): void;
};
export type WorkshopExportFile = { uri: string; filename: string; mimeType: string };
export type StudyPackSourceFile = { uri: string; name: string; mimeType?: string };

/**
 * Counted anew for each address, so two silent addresses can take 240 seconds together.
 */
const DOCUMENT_TIMEOUT_MS = 120_000;
const UPLOAD_TIMEOUT_MS = 90_000;
/**
 * The limit itself is still allowed: 10,485,760 bytes pass, one more does not.
 */
const UPLOAD_MAX_BYTES = 10 * 1024 * 1024;
const OFFICE_TYPE = 'application/vnd.openxmlformats-officedocument';

export type TransferPorts = {
  baseUrls?: Pick<BaseUrls, 'toTry' | 'adopt'>;
  files?: Pick<typeof deviceFiles, 'uri' | 'size' | 'write' | 'copy' | 'delete' | 'upload'>;
  /**
   * When left out, the global fetch is looked up at each call, so one that is replaced later takes
   * effect.
   */
  fetch?: typeof fetch;
  clock?: Clock;
};

/** The three exchanges that are no JSON: a text, a document to keep, and a file to send. */
export function createTransfers({
  baseUrls = appBaseUrls,
  files = deviceFiles,
  fetch = (...args) => globalThis.fetch(...args),
  clock = systemClock,
}: TransferPorts = {}) {
  // Built for each transfer with the token of that call. The last two entries win over build
  // headers of the same name.
  const commonHeaders = (token: string) => ({
    ...getAppBuildIdentityHeaders(),
    Authorization: `Bearer ${token}`,
    'X-App-Version': appVersion,
  });

  /** An address that served after another had failed becomes the first choice. */
  function promote(baseUrl: string) {
    // Not awaited, and its failure is dropped: a preference that could not be stored must not
    // spoil a transfer that worked.
    if (baseUrl !== baseUrls.toTry()[0]) baseUrls.adopt(baseUrl).catch(() => undefined);
  }

  /** Tries one address after another. The last refusal of a server says more than a connection that failed. */
  async function fromFirstThatServes<T>(attempt: (baseUrl: string) => Promise<T>): Promise<T> {
    let failure: unknown;
    for (const baseUrl of baseUrls.toTry()) {
      try {
        // The await matters: without it a rejection would pass by the catch, and no other address
        // would be tried.
        return await attempt(baseUrl);
      } catch (error) {
        // The caller gets the guard's own error, not the wrapper.
        if (error instanceof Superseded) throw error.cause;
        failure = error;
      }
    }
    throw failure instanceof ApiError ? failure : new NetworkError();
  }

  function requestText(path: string, token: string): Promise<string> {
    return fromFirstThatServes(async (baseUrl) => {
      const response = await fetch(baseUrl + path, { headers: commonHeaders(token) });
      if (!response.ok) throw await textError(response);
      const text = utf8Text(await readWhole(response));
      // Comes after the whole body is read, so an address that breaks off midway is not preferred.
      promote(baseUrl);
      return text;
    });
  }

  async function requestDocumentWorkshopFile(
    token: string,
    format: 'docx' | 'pptx',
    payload: JsonRecord,
    guard: WorkshopExportGuard,
  ): Promise<WorkshopExportFile> {
    guard.assertCurrent();
    const scope = workshopAccountScope(guard.userId);
    const mimeType = `${OFFICE_TYPE}.${format === 'docx' ? 'wordprocessingml.document' : 'presentationml.presentation'}`;
    // Used for the file name alone; the payload goes to the server as it came.
    const title = isRecord(payload.manuscript) ? payload.manuscript.title : undefined;

    async function render(baseUrl: string, signal: AbortSignal): Promise<WorkshopExportFile> {
      const response = await fetch(`${baseUrl}/document-workshop/render/${format}`, {
        method: 'POST',
        headers: { ...commonHeaders(token), 'Content-Type': 'application/json' },
        body: JSON.stringify(payload),
        signal,
      });
      // Asked again after each wait, and before the status is looked at, so that a user who has
      // left is not shown a refusal meant for the earlier account.
      guard.assertCurrent();
      if (!response.ok) throw await textError(response);
      promote(baseUrl);
      const filename = documentFileName(response.headers.get('content-disposition'), title, format);
      const bytes = await readWhole(response);
      guard.assertCurrent();
      // The time in front keeps two exports of the same title apart.
      const uri = files.uri('cache', 'DocumentWorkshopExports', scope, `${clock.now()}-${filename}`);
      // A write that breaks off may leave part of a file, so that is removed; the error of the
      // write is thrown even if the removal fails too.
      await files.write(uri, bytes).catch(async (error) => {
        await files.delete(uri).catch(() => undefined);
        throw error;
      });
      return { uri, filename, mimeType };
    }

    // The guard is asked after any failure, a timeout included. If it throws, the wrapper ends the
    // loop over the addresses; if it stays silent, the failure goes on and the next address is
    // tried. This relies on a guard that keeps throwing once it has thrown.
    return fromFirstThatServes((baseUrl) =>
      withTimeout(DOCUMENT_TIMEOUT_MS, (signal) => render(baseUrl, signal), clock).catch((error) => {
        try {
          guard.assertCurrent();
        } catch (stale) {
          throw new Superseded(stale);
        }
        throw error;
      }),
    );
  }

  async function uploadPersonalStudyPackSourceFile(
    token: string,
    source: StudyPackSourceFile,
    purpose?: string,
    { pdfPages = false, maxBytes = UPLOAD_MAX_BYTES }: { pdfPages?: boolean; maxBytes?: number } = {},
  ): Promise<unknown> {
    // Zero stands both for an empty file and for one that cannot be read, and both get the same
    // message.
    const size = sizeOf(source.uri);
    if (size === 0) throw new ApiError(0, '无法读取这个文件。请先把它保存到手机本地，再重新选择。');
    if (size > maxBytes) throw new ApiError(413, `单个文件不能超过${Math.floor(maxBytes / 1024 / 1024)}MB`);

    const name = uploadFileName(source.name, source.uri);
    // A choice that is undefined is left out of the query, so pdfPages appears only as 1.
    const choices = query({ purpose: whenSet(purpose), pdfPages: pdfPages ? 1 : undefined });
    const path = `/personal-study-packs/extract${choices}`;
    // The picked file may vanish while it is sent, so a copy goes out.
    const marker = Math.random().toString(36).slice(2, 10);
    // Time and random marker give each upload its own folder, so deleting one cannot take the copy
    // of another that is still being sent.
    const folder = files.uri('cache', 'PersonalStudyPackUploads', `${clock.now()}-${marker}`);
    const staged = `${folder}/source`;
    // The copying lies inside the try, so a half-made copy is deleted too. The await on the upload
    // holds the deletion back until the sending has ended.
    try {
      await files.copy(source.uri, staged);
      return await sendStaged(staged, { token, path, name, mimeType: source.mimeType || undefined });
    } finally {
      await files.delete(folder).catch(() => undefined);
    }
  }

  function sizeOf(uri: string): number {
    try {
      return files.size(uri);
    } catch {
      return 0;
    }
  }

  async function sendStaged(
    uri: string,
    { token, path, name, mimeType }: { token: string; path: string; name: string; mimeType?: string },
  ): Promise<unknown> {
    const headers = commonHeaders(token);
    let timedOut = false;
    for (const baseUrl of baseUrls.toTry()) {
      const answer = await withTimeout(
        UPLOAD_TIMEOUT_MS,
        (signal) =>
          files.upload(baseUrl + path, uri, { headers, signal, fieldName: 'file', name, mimeType }).catch((error) => {
            // Once set, it stays set for the later addresses: a timeout at the first and a refused
            // connection at the second are reported as a timeout.
            timedOut ||= signal.aborted || (error instanceof Error && error.name === 'AbortError');
            return null;
          }),
        clock,
      );
      // Null means that no answer came. Any answer, even a 500, ends the loop below, so a file
      // that a server has judged is not sent again.
      if (!answer) continue;
      // Stands before the check of the status, so a page in place of JSON fails even under a 200.
      const json = parseAnswer(answer.body);
      if (answer.status >= 200 && answer.status < 300) {
        promote(baseUrl);
        return json;
      }
      const payload = isRecord(json) ? (json as ApiErrorBody) : undefined;
      // Told before the error is thrown, with the token that was sent, so the handler knows which
      // one was refused.
      if (answer.status === 401) tellTokenRefused(token, payload?.code);
      throw new ApiError(answer.status, payload?.error || '文件文字提取失败', payload, json);
    }
    throw new ApiError(0, timedOut ? '文件处理超时，请保持App在前台并换用稳定网络后重试。' : '暂时无法连接服务器。');
  }

  return { requestText, requestDocumentWorkshopFile, uploadPersonalStudyPackSourceFile };
}

/** Ends a transfer at once with its cause, whatever addresses are left to try. */
class Superseded extends Error {
  /**
   * Keeps whatever the guard threw, even if that is no Error.
   */
  constructor(override readonly cause: unknown) {
    super('superseded');
  }
}

/**
 * The body becomes the message as it is; one that cannot be read leaves it empty, and the status
 * still tells what happened.
 */
async function textError(response: Response): Promise<ApiError> {
  return new ApiError(response.status, await response.text().catch(() => ''));
}

function parseAnswer(body: string): unknown {
  try {
    // An empty body counts as an empty record, so a success without content gives {}.
    return JSON.parse(body || '{}');
  } catch {
    throw new ApiError(0, '服务器没有返回可识别的文字，请稍后重试。');
  }
}

export const { requestText, requestDocumentWorkshopFile, uploadPersonalStudyPackSourceFile } = createTransfers();
