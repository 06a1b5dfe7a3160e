/*
 * Asks the service whether a study import is possible now, sending the token, the intent and the
 * way of processing, but no file. The addresses are tried in order, and the first answer that
 * capabilityIn can read is the result. A refused login ends the search at once, while other
 * failures only leave a reason behind, which `unreachable` turns into the result when no address
 * is left. The texts for the reasons and the limits to display stand here too.
 */
import { getAppBuildIdentityHeaders } from '@/api/appBuildIdentityHeaders';
import { getApiBaseUrl, getFallbackApiUrls } from '@/api/baseUrls';
import type { ImportIntent, ImportProcessing, ImportReason } from '@/contracts/studyImport';
import { withTimeout } from '@/core/clock';
import { isRecord } from '@/core/text';

/**
 * The type below and the reading in capabilityIn both follow this list, so a name added here
 * reaches both.
 */
const STAGES = [
  'binaryUploadAvailable',
  'workerAvailable',
  'byokCompletionAvailable',
  'reviewStatusAvailable',
  'candidateActionsAvailable',
] as const;

export type StudyContentImportCapability = Record<(typeof STAGES)[number] | 'metadataPreflightAvailable', boolean> & {
  eligibility: 'ready_for_file' | 'blocked' | 'unreachable';
  reason: ImportReason;
};

export const STUDY_CONTENT_IMPORT_REASON_COPY: Readonly<Record<string, string>> = {
  file_required: '身份与处理方式已就绪，可以选择文件开始导入。',
  public_content_contribution_required: '申请共创前需要单独同意公共内容共创授权。',
  ai_authorization_required: '文件结构化需要 AI 服务授权；未授权时不会发送文件内容。',
  route_unavailable: '服务端尚未更新导入接口，请更新服务后重试。',
  network_unavailable: '暂时无法核对服务端能力，请检查网络后重试。',
  account_access_required: '登录或账号授权需要更新，请重新登录并检查授权状态。',
  unknown: '导入接口版本暂不匹配，请稍后重试或更新客户端。',
};
const FROM_SERVICE = ['file_required', 'public_content_contribution_required', 'ai_authorization_required'] as const;

export const STUDY_CONTENT_IMPORT_DISPLAY_LIMITS = [
  '图片：PNG/JPEG/WebP，单张不超过 6 MiB，最多 6 张',
  'PDF：单个不超过 12 MiB，最多 30 页',
  'Word：单个 DOCX 不超过 8 MiB',
  'TXT：单个不超过 1 MiB；整批合计不超过 18 MiB',
] as const;

const LIMIT_MS = 10_000;

/**
 * Also the base for capabilityIn, which lays the values from the answer over these.
 */
export const unreachable = (reason: ImportReason): StudyContentImportCapability => ({
  metadataPreflightAvailable: false,
  eligibility: 'unreachable',
  reason,
  binaryUploadAvailable: false,
  workerAvailable: false,
  byokCompletionAvailable: false,
  reviewStatusAvailable: false,
  candidateActionsAvailable: false,
});

function capabilityIn(body: unknown): StudyContentImportCapability | null {
  // An answer of another schema version is not read in part; null sends the caller on to the next
  // address.
  if (!isRecord(body) || body.schemaVersion !== 1 || body.metadataPreflightAvailable !== true) return null;
  // A reason that is not in the list becomes `unknown` and so `blocked`; only `file_required` lets
  // a file be chosen.
  const reason = FROM_SERVICE.find((known) => known === body.reason) ?? 'unknown';
  // Only a literal true counts. A field that is absent, or holds 1 or "true", gives false.
  const stages = Object.fromEntries(STAGES.map((stage) => [stage, body[stage] === true]));
  return {
    ...unreachable(reason),
    ...stages,
    metadataPreflightAvailable: true,
    eligibility: reason === 'file_required' ? 'ready_for_file' : 'blocked',
  };
}

type Probe = { token: string; intent: ImportIntent; processing: ImportProcessing };
type Options = { baseUrls?: readonly string[]; fetchImpl?: typeof fetch };

/** Whether an import can be made now, and why not. Asks one address after the other; never fails. */
export async function probeStudyContentImportCapability(
  { token, intent, processing }: Probe,
  { baseUrls = [getApiBaseUrl(), ...getFallbackApiUrls()], fetchImpl = fetch }: Options = {},
): Promise<StudyContentImportCapability> {
  const headers = { Authorization: `Bearer ${token}`, ...getAppBuildIdentityHeaders() };
  const path = `/study-content-import/v2/capabilities?intent=${intent}&processing=${processing}`;
  // `host/` and `host` become one entry and are asked once. The set keeps the order, and blank
  // addresses drop out.
  const bases = new Set(baseUrls.map((base) => base.trim().replace(/\/+$/, '')).filter(Boolean));
  // This also stands as the result when there is no address to ask.
  let reason: ImportReason = 'network_unavailable';
  for (const base of bases) {
    try {
      // The body is read within the time limit too, so an answer that stalls after its headers
      // does not escape it.
      const { status, body } = await withTimeout(LIMIT_MS, async (signal) => {
        const response = await fetchImpl(base + path, { headers, signal });
        return { status: response.status, body: response.status === 200 ? await response.json() : null };
      });
      // The other addresses would get the same token, so they are not asked.
      if (status === 401 || status === 403) return unreachable('account_access_required');
      const capability = capabilityIn(body);
      if (capability) return capability;
      // Each address overwrites the reason, so the last one counts: a 404 followed by a failed
      // connection is reported as `network_unavailable`. A 200 arrives here only if its body could
      // not be read as a capability.
      reason =
        status === 404 || status === 405 ? 'route_unavailable' : status === 200 ? 'unknown' : 'network_unavailable';
    } catch {
      // A 200 whose body is not JSON also ends here, as does a failed connection.
      reason = 'network_unavailable';
    }
  }
  return unreachable(reason);
}
