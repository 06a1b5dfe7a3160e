/*
 * Downloads an archive into its partial file with one request, either from the start or from
 * `rangeStart` on. The rest of a broken-off archive first goes into a chunk file, which is then
 * appended to the archive or, if it holds everything, moved over it. Cancellations and failures of
 * the transfer or of the joining come back as results with the size on disk. The content is not
 * checked here: `completed` says only that the transfer ended.
 */
import { getApiBaseUrl } from '@/api/baseUrls';
import { assetDownloadUrl } from '@/assetDelivery/assetHosts';
import type { DownloadFailure } from '@/assetDelivery/downloadRules';
import { files as deviceFiles } from '@/native/files';
import type { Files } from '@/native/files.types';
import { httpStatusFromError, isVoicePackAbortError } from './downloadPolicy';
import { BLOCK_BYTES, voicePackChunkFile, voicePackPartialFile } from './storage';

const CANCEL_POLL_MS = 300;

export type VoicePackRangeRequest = {
  packId: string;
  url: string;
  /** What is there already. */
  rangeStart: number;
  totalBytes: number;
  isCancelled(): boolean;
  onProgress(receivedBytes: number): void;
};

/** `receivedBytes` is always the size of the archive as it now is. */
export type VoicePackRangeResult = { receivedBytes: number } & (
  | { kind: 'completed' }
  | { kind: 'cancelled' }
  | { kind: 'failed'; failure: DownloadFailure['kind']; httpStatus?: number; message: string }
);

export type VoicePackTransport = { fetchRange(request: VoicePackRangeRequest): Promise<VoicePackRangeResult> };

const messageOf = (error: unknown, fallback: string) => (error instanceof Error && error.message) || fallback;

/** Fetches an archive, or the rest of one, into the files of this device. */
export function createVoicePackTransport({
  files = deviceFiles,
  addressOf = (url) => assetDownloadUrl(url, getApiBaseUrl()),
}: {
  files?: Files;
  addressOf?(url: string): string;
} = {}): VoicePackTransport {
  async function appendChunk(chunk: string, archive: string) {
    let offset = 0;
    for (;;) {
      const block = await files.readBytes(chunk, { offset, length: BLOCK_BYTES });
      if (block.length === 0) return;
      await files.append(archive, block);
      offset += block.length;
      // Gives timers and other waiting work a turn between two blocks of a long copy.
      await new Promise((resolve) => setTimeout(resolve, 0));
    }
  }

  return {
    async fetchRange({ packId, url, rangeStart, totalBytes, isCancelled, onProgress }) {
      const archive = voicePackPartialFile(packId);
      const chunk = voicePackChunkFile(packId);
      const resuming = rangeStart > 0;
      const abort = new AbortController();
      // The caller offers a question and not a signal, so it is asked every 300 ms; a cancellation
      // can take that long to reach the download.
      const poll = setInterval(() => {
        if (isCancelled()) abort.abort();
      }, CANCEL_POLL_MS);
      // A chunk that cannot be deleted must not turn a result into an exception. The next
      // resumption deletes it before it downloads.
      const dropChunk = () => files.delete(chunk).catch(() => undefined);
      try {
        // When resuming, only an old chunk may go, because the archive holds the bytes that the
        // rest is added to.
        await files.delete(resuming ? chunk : archive);
        await files.download(addressOf(url), resuming ? chunk : archive, {
          headers: resuming ? { Range: `bytes=${rangeStart}-` } : undefined,
          signal: abort.signal,
          onProgress: (written) => onProgress(rangeStart + Math.max(0, written)),
        });
      } catch (error) {
        clearInterval(poll);
        // A broken-off resumption loses its chunk, and the archive keeps its earlier size. A first
        // download writes straight into the archive, so what has arrived can be resumed.
        await dropChunk();
        const receivedBytes = files.size(archive);
        // Looked at first, since an aborted download also throws and would otherwise pass for a
        // network failure.
        if (abort.signal.aborted || isVoicePackAbortError(error)) return { kind: 'cancelled', receivedBytes };
        const httpStatus = httpStatusFromError(error) ?? undefined;
        const message = messageOf(error, '网络异常，下载中断了。');
        return { kind: 'failed', failure: httpStatus ? 'http' : 'network', httpStatus, message, receivedBytes };
      }
      clearInterval(poll);
      // With 40,000 of 100,000 bytes present, a chunk of 60,000 is appended, while one of 100,000
      // replaces the archive.
      try {
        // Some servers send the whole archive, whatever they were asked for.
        if (resuming && files.size(chunk) >= totalBytes) await files.move(chunk, archive, { replace: true });
        else if (resuming) await appendChunk(chunk, archive);
      } catch (error) {
        const message = messageOf(error, '手机存储写不进去了，清一点空间再试。');
        return { kind: 'failed', failure: 'storage', message, receivedBytes: files.size(archive) };
      } finally {
        await dropChunk();
      }
      const receivedBytes = files.size(archive);
      onProgress(receivedBytes);
      // A cancellation that was noticed just as the transfer ended still counts, though the bytes
      // are kept.
      return { kind: abort.signal.aborted ? 'cancelled' : 'completed', receivedBytes };
    },
  };
}
