/*
 * Turns the manager's snapshot into the card shown to the user, in two steps without side effects.
 * The first reduces engine support, catalog, state and failure to exactly one kind, and the order
 * of its tests decides which fact wins. The second gives that kind its title, text, size and
 * buttons. Time comes in as an argument, so the caller has to plan again for the elapsed time to
 * move on.
 */
import { formatDownloadBytes } from '@/assetDelivery/downloadRules';
import { offlineVoicePackPitch } from '../offlineBackend';
import type { VoicePackCatalog, VoicePackSnapshot } from './OfflineVoicePackManager';
import { DEFAULT_VOICE_PACK_ID, findVoicePackPreset } from './presets';
import type { VoicePackFailureReason, VoicePackPhase } from './VoicePackDownloader';

export type VoicePackAction = 'download' | 'cancel' | 'retry' | 'preview' | 'remove' | 'dismiss';

/**
 * The Record type demands a label for each action, so adding an action without one does not
 * compile.
 */
export const VOICE_PACK_ACTION_LABELS: Record<VoicePackAction, string> = {
  download: '下载珀珀语音包',
  cancel: '取消',
  retry: '重新下载',
  preview: '试听珀珀声音',
  remove: '删除释放空间',
  dismiss: '知道了',
};

/**
 * The part of a transfer that the card needs; the manager's progress fits as it is.
 */
type ProgressLabels = { percent: number; receivedLabel: string; totalLabel: string; etaLabel: string | null };

/** What the card is about, of all that the manager knows. */
export type VoicePackCardInput = { packId: string } & (
  | { kind: 'downloading'; phase: VoicePackPhase; elapsedMs: number; progress: ProgressLabels }
  | { kind: 'installed'; version: string }
  | { kind: 'failed'; reason: VoicePackFailureReason; message: string }
  | { kind: 'unsupported' }
  | { kind: 'unsupported_with_files' }
  | { kind: 'corrupt' }
  | { kind: 'absent' }
  | { kind: 'catalog_pending' }
  | { kind: 'catalog_unreachable' }
  | { kind: 'catalog_empty' }
  | { kind: 'catalog_empty_with_files' }
);

export type VoicePackCardView = {
  tone: 'ready' | 'warning' | 'info' | 'progress';
  title: string;
  /**
   * Left out where there is no pack size to speak of, as with a failure or an empty catalog.
   */
  sizeLabel?: string;
  body: string;
  progress?: { percent: number; line: string };
  /** The first is the main one. */
  actions: VoicePackAction[];
};

/** The pack that the card's buttons act on. */
export const voicePackCardPackId = ({ state }: VoicePackSnapshot) =>
  state.status === 'absent' ? DEFAULT_VOICE_PACK_ID : state.packId;

export function planVoicePackCardInput({
  engineSupported,
  catalog,
  snapshot,
  nowMs,
}: {
  engineSupported: boolean;
  catalog: VoicePackCatalog;
  snapshot: VoicePackSnapshot;
  nowMs: number;
}): VoicePackCardInput {
  // The catalog is taken from its own argument, not from the snapshot, which carries one as well.
  const { state, phase, phaseStartedAt, failure } = snapshot;
  const packId = voicePackCardPackId(snapshot);
  // Comes first, so a running download is shown whatever the engine or the catalog says.
  if (state.status === 'downloading') {
    // Stands in until the first progress arrives: the percentage of the state with labels of zero
    // and no estimate.
    const unmeasured = { percent: state.percent, receivedLabel: '0MB', totalLabel: '0MB', etaLabel: null };
    return {
      kind: 'downloading',
      packId,
      phase: phase ?? 'downloading',
      elapsedMs: phaseStartedAt === null ? 0 : Math.max(0, nowMs - phaseStartedAt),
      progress: snapshot.progress ?? unmeasured,
    };
  }
  const hasFiles = state.status !== 'absent';
  // Without an engine the files are of no use, so even an installed pack ends here, with removal
  // as the sole action.
  if (!engineSupported) return { kind: hasFiles ? 'unsupported_with_files' : 'unsupported', packId };
  // Stands before the catalog tests, so an installed pack remains usable and removable when the
  // server cannot be reached.
  if (state.status === 'installed') return { kind: 'installed', packId, version: state.version };
  // From here on the pack is missing or corrupt, and what can be offered depends on the catalog. A
  // download that failed for want of a manifest therefore shows the state of the catalog and not
  // its failure.
  if (catalog === 'pending') return { kind: 'catalog_pending', packId };
  if (catalog === 'unreachable') return { kind: 'catalog_unreachable', packId };
  if (catalog === 'empty') return { kind: hasFiles ? 'catalog_empty_with_files' : 'catalog_empty', packId };
  // The spread brings the failure's own packId, which may differ from the pack the card would
  // otherwise show.
  if (failure) return { kind: 'failed', ...failure };
  return { kind: hasFiles ? 'corrupt' : 'absent', packId };
}

/**
 * Without an estimate the separator is dropped too: '40MB' and '100MB' give '已下载 40MB / 100MB'.
 */
export const voicePackProgressLine = ({ receivedLabel, totalLabel, etaLabel }: ProgressLabels) =>
  `已下载 ${receivedLabel} / ${totalLabel}${etaLabel ? ` · ${etaLabel}` : ''}`;

export function formatVoicePackElapsed(ms: number): string {
  // Rounds down, so 59,999 ms is still 59 秒 and 125,000 ms is 2 分 05 秒. Hours are not split off:
  // 3,600,000 ms gives 60 分 00 秒.
  const seconds = Math.max(0, Math.floor(ms / 1000));
  if (seconds < 60) return `${seconds} 秒`;
  return `${Math.floor(seconds / 60)} 分 ${String(seconds % 60).padStart(2, '0')} 秒`;
}

export function voicePackFailureCopy(
  reason: VoicePackFailureReason,
  message: string,
): Pick<VoicePackCardView, 'title' | 'body' | 'actions'> {
  // Matches the downloader, which keeps the partial archive when its attempts run out on the
  // network.
  if (reason === 'network') {
    return {
      title: '网络不太稳',
      body: '已经下好的部分给你留着了，下次接着下就行，不用从头再来。',
      actions: ['retry', 'dismiss'],
    };
  }
  // The downloader has cleared the archive by now, so a retry begins from the first byte.
  if (reason === 'integrity') {
    return {
      title: '下载的文件没通过校验',
      body: '可能是网络中途出了岔子。已经清干净了，重下一次通常就好。',
      actions: ['retry', 'dismiss'],
    };
  }
  // Covers 'fatal' and 'cancelled', though the manager records no failure for a cancel. The
  // downloader's message is shown if it has any text, and no retry is offered.
  return {
    title: '这次没能下载语音包',
    body: message.trim() || '语音包地址暂时不可用，我们已经知道了，晚点再试。',
    actions: ['dismiss'],
  };
}

type Downloading = Extract<VoicePackCardInput, { kind: 'downloading' }>;

/** From when on a phase takes longer than people are used to. */
const LONG_MS = { verifying: 120_000, installing: 180_000 };

function describePhase({ phase, elapsedMs, progress }: Downloading): Omit<VoicePackCardView, 'tone' | 'title'> {
  const elapsed = formatVoicePackElapsed(elapsedMs);
  // At 119,999 ms the usual text still stands; from 120,000 ms on the text for a long wait
  // appears. There is no cancel button, because the downloader does not look at the cancel mark
  // while it verifies or installs.
  if (phase === 'verifying') {
    return {
      body:
        elapsedMs < LONG_MS.verifying
          ? '文件已经下完，正在逐字节校验完整性。通常需要几十秒，完成或失败都会在这里明确显示。'
          : '文件已经下完，校验时间比平常久。可以先离开本页再回来查看；已下载文件会保留，不会因为离开页面重下。',
      progress: { percent: 100, line: `下载完成 · 正在校验（${elapsed}）` },
      actions: [],
    };
  }
  // The bar stays at 100 because the transfer is over; the elapsed time is what shows that
  // something is still going on.
  if (phase === 'installing') {
    return {
      body:
        elapsedMs < LONG_MS.installing
          ? '校验已经通过，正在解压并安装到本机。这个阶段没有可计算的百分比，通常需要 1–3 分钟。'
          : '正在安装，耗时比平常久。可以先离开本页再回来查看；任务和已下载文件都会保留。',
      progress: { percent: 100, line: `校验通过 · 正在安装（${elapsed}）` },
      actions: [],
    };
  }
  return {
    body: '下载中可以继续刷卡，读不出声不影响看释义。',
    progress: { percent: progress.percent, line: voicePackProgressLine(progress) },
    actions: ['cancel'],
  };
}

export function describeVoicePackCard(input: VoicePackCardInput): VoicePackCardView {
  // An unknown pack still gets a card, with the general name and sizes computed from 0.
  const preset = findVoicePackPreset(input.packId);
  const name = preset?.displayName ?? '珀珀语音包';
  const download = formatDownloadBytes(preset?.approxDownloadBytes ?? 0);
  const installed = formatDownloadBytes(preset?.approxInstalledBytes ?? 0);
  // There is no default case: with the declared return type, a new kind without a case of its own
  // fails to compile.
  switch (input.kind) {
    case 'downloading':
      return {
        tone: 'progress',
        title: name,
        sizeLabel: input.phase === 'installing' ? installed : download,
        ...describePhase(input),
      };
    case 'installed':
      return {
        tone: 'ready',
        title: `${name}（已装好）`,
        sizeLabel: installed,
        body: `语音包已经可以使用。点“试听珀珀声音”会强制走离线引擎，不会偷偷换成系统声音。删掉后回到系统语音。版本 ${input.version}`,
        actions: ['preview', 'remove'],
      };
    // Reached when the catalog is available, so downloading again is possible and comes first.
    case 'corrupt':
      return {
        tone: 'warning',
        title: `${name}不完整`,
        sizeLabel: download,
        body: '本机的语音包文件缺了一部分（有些手机的清理工具会删掉大文件）。重新下载一次就能恢复。',
        actions: ['retry', 'remove'],
      };
    case 'failed':
      // The copy brings its own title, body and actions; no size is shown.
      return { tone: 'warning', ...voicePackFailureCopy(input.reason, input.message) };
    case 'unsupported':
      return {
        tone: 'info',
        title: '这台手机暂时用不了珀珀离线语音',
        body: '当前版本还没有内置离线语音引擎，所以语音包下了也用不上。等后续版本内置之后，这里会自动出现下载入口。',
        actions: [],
      };
    case 'unsupported_with_files':
      return {
        tone: 'warning',
        title: '这台手机用不了珀珀离线语音',
        sizeLabel: installed,
        body: '当前版本还没有内置离线语音引擎，之前下好的语音包用不上。文件还占着本机空间，可以删掉；朗读会继续用系统语音，不受影响。',
        actions: ['remove'],
      };
    case 'catalog_pending':
      return {
        tone: 'info',
        title: '正在确认可下载的语音包…',
        body: '正在看看有没有可以下载的珀珀语音包，稍等一下。',
        actions: [],
      };
    case 'catalog_empty':
      return {
        tone: 'info',
        title: '珀珀离线语音包还在准备中',
        body: '这个版本已经内置了离线语音引擎，但我们这边还没有上架可下载的语音包，所以现在还没得下。准备好之后这里会自动出现下载入口，不用更新 App。这段时间朗读继续用系统语音，卡片和释义照常能看。',
        actions: [],
      };
    // Bears the same title as a corrupt pack but offers no retry, as there is nothing to fetch in
    // its place.
    case 'catalog_empty_with_files':
      return {
        tone: 'warning',
        title: `${name}不完整`,
        sizeLabel: installed,
        body: '本机这份语音包文件缺了一部分，而我们这边暂时没有可重新下载的语音包，现在只能先删掉释放空间。等语音包上架之后，这里会重新出现下载入口。',
        actions: ['remove'],
      };
    // Shown with or without damaged files on the device, and offers no removal.
    case 'catalog_unreachable':
      return {
        tone: 'info',
        title: '这次没能拿到语音包信息',
        body: '暂时没能拿到可下载的语音包信息，可能是网络不稳，也可能是我们这边在忙。稍后再试一次就好。',
        actions: ['retry'],
      };
    case 'absent': {
      // Gets the raw number of bytes, while the size label above it is already formatted.
      const pitch = offlineVoicePackPitch({ displayName: name, downloadBytes: preset?.approxDownloadBytes ?? 0 });
      return { tone: 'info', title: pitch.title, sizeLabel: download, body: pitch.message, actions: ['download'] };
    }
  }
}
