/*
 * Keeps the archive and its download state under `staging`, and the unpacked pack under
 * `installed`. An installation goes from the archive through the engine into the pack's folder, is
 * checked with `evaluate`, and then gets its receipt; the staging files go last. A pack that was
 * broken off midway therefore has no receipt and is judged corrupt. No state is held in memory, so
 * each answer comes from the files as they are.
 */
import { sha256InPieces } from '@/core/sha256';
import { isRecord } from '@/core/text';
import { files as deviceFiles } from '@/native/files';
import type { Files } from '@/native/files.types';
import type { MipoOfflineTts } from '@/native/speech.types';
import type { VoicePackDownloadState } from './downloadPolicy';
import type { VoicePackManifestEntry } from './manifest';
import {
  buildVoicePackReceipt,
  evaluateVoicePackInstallation,
  parseVoicePackReceipt,
  VOICE_PACK_RECEIPT_FILE_NAME,
  type VoicePackEvaluation,
} from './receipt';

/** What is read of an archive at once; it is never held whole. */
export const BLOCK_BYTES = 1_048_576;
/**
 * The pack's own folder has depth 0, so files up to four folders down are found and deeper ones
 * are not listed.
 */
const DEEPEST = 4;

/**
 * Makes one path segment of an id: `a/b.c` becomes `a_b_c`, and an empty id becomes `pack`.
 * Slashes and dots are replaced, so an id cannot lead into another folder.
 */
export const safeSegment = (packId: string) => packId.replace(/[^\w-]/g, '_').slice(0, 60) || 'pack';

/**
 * The addresses come from the device's files even when createVoicePackStorage is given others, so
 * those must understand the same addresses.
 */
const pathOf = (...names: string[]) => deviceFiles.uri('document', 'Speech', 'VoicePacks', ...names);

export const voicePackPartialFile = (packId: string) => pathOf('staging', `${safeSegment(packId)}.tar.bz2.part`);
/** Where the rest of a broken-off archive comes in. */
export const voicePackChunkFile = (packId: string) => pathOf('staging', `${safeSegment(packId)}.chunk`);
const stateFile = (packId: string) => pathOf('staging', `${safeSegment(packId)}.state.json`);
export const voicePackInstalledDirectory = (packId: string) => pathOf('installed', safeSegment(packId));

/**
 * Null unless the fields that identify the archive have the right types. The counters merely fall
 * back to 0, and the address to an empty string.
 */
function readDownloadState(json: unknown): VoicePackDownloadState | null {
  if (!isRecord(json)) return null;
  const { packId, version, sha256, totalBytes, url } = json;
  if (typeof packId !== 'string' || typeof version !== 'string' || typeof sha256 !== 'string') return null;
  if (typeof totalBytes !== 'number') return null;
  const number = (value: unknown) => (typeof value === 'number' ? value : 0);
  return {
    packId,
    version,
    url: typeof url === 'string' ? url : '',
    totalBytes,
    sha256,
    receivedBytes: number(json.receivedBytes),
    attempts: number(json.attempts),
    updatedAt: number(json.updatedAt),
  };
}

/** The voice packs among the app's files. `engine` unpacks them; it is null in a build without one. */
export function createVoicePackStorage(engine: MipoOfflineTts | null, files: Files = deviceFiles) {
  // A failed read and broken JSON both end as null, which the two parsers take for no receipt or
  // no state.
  async function readJson(uri: string): Promise<unknown> {
    try {
      return JSON.parse(await files.readText(uri));
    } catch {
      return null;
    }
  }

  // Gives paths relative to the first folder, such as `dict/` plus a name. Empty files are left
  // out, so that a file cut down to nothing counts as missing.
  const listNonEmptyFiles = (folder: string, prefix = '', depth = 0): string[] =>
    depth > DEEPEST
      ? []
      : files.list(folder).flatMap(({ name, uri, isDirectory, size }) => {
          if (isDirectory) return listNonEmptyFiles(uri, `${prefix}${name}/`, depth + 1);
          return size > 0 ? [prefix + name] : [];
        });

  async function evaluate(packId: string): Promise<VoicePackEvaluation> {
    const folder = voicePackInstalledDirectory(packId);
    const directoryExists = files.exists(folder);
    if (!directoryExists) return { status: 'absent', packId };
    const receipt = parseVoicePackReceipt(await readJson(`${folder}/${VOICE_PACK_RECEIPT_FILE_NAME}`));
    return evaluateVoicePackInstallation({ packId, directoryExists, receipt, presentFiles: listNonEmptyFiles(folder) });
  }

  // The archive goes first. If this breaks off in between, a state without bytes remains, and
  // planVoicePackDownload then simply starts from 0.
  async function clearPartial(packId: string) {
    await files.delete(voicePackPartialFile(packId));
    await files.delete(stateFile(packId));
  }

  const removeInstalled = (packId: string) => files.delete(voicePackInstalledDirectory(packId));

  return {
    evaluate,
    clearPartial,
    removeInstalled,
    partialBytes: async (packId: string) => files.size(voicePackPartialFile(packId)),
    readState: async (packId: string) => readDownloadState(await readJson(stateFile(packId))),
    writeState: (state: VoicePackDownloadState) => files.write(stateFile(state.packId), JSON.stringify(state)),
    /** Empty when there is no archive. */
    async hashPartial(packId: string): Promise<string> {
      const archive = voicePackPartialFile(packId);
      if (!files.exists(archive)) return '';
      return sha256InPieces((offset) => files.readBytes(archive, { offset, length: BLOCK_BYTES }));
    },
    /** Unpacks the archive in place of an earlier version. What does not become a whole pack leaves nothing. */
    async install({ packId, version, sha256, files: paths }: VoicePackManifestEntry) {
      const archive = voicePackPartialFile(packId);
      const folder = voicePackInstalledDirectory(packId);
      // Both checks stand before the removal, so that a call that cannot succeed leaves the
      // earlier version in place.
      if (!engine) throw new Error('当前版本还没有内置离线语音引擎，暂时装不了语音包。');
      if (!files.exists(archive)) throw new Error('下载的语音包文件不见了，请重新下载。');
      await removeInstalled(packId);
      await files.makeDirectory(folder);
      try {
        const { ok, message } = await engine.unpackArchive(archive, folder);
        if (!ok) throw new Error(message || '语音包解包失败，可能是存储空间不够。');
        const found = await evaluate(packId);
        const missing = found.status === 'corrupt' ? found.missing : [];
        // The receipt is not written yet, so even a well unpacked pack is reported as corrupt,
        // with the receipt as its one missing file. That name is taken out here, and what remains
        // is really lost.
        const lost = missing.filter((path) => path !== VOICE_PACK_RECEIPT_FILE_NAME);
        if (lost.length > 0) {
          // The archive is what the server has, and yet no pack: kept, it would be unpacked in vain each time.
          await clearPartial(packId);
          throw new Error(`语音包缺少文件：${lost.slice(0, 3).join('、')}，请重新下载。`);
        }
      } catch (error) {
        // Removes the half-filled folder and passes the error on. When the unpacking itself
        // failed, the archive stays and can be tried again without a new download.
        await removeInstalled(packId);
        throw error;
      }
      const receipt = buildVoicePackReceipt({ packId, version, sha256, installedAt: Date.now(), files: paths });
      await files.write(`${folder}/${VOICE_PACK_RECEIPT_FILE_NAME}`, JSON.stringify(receipt));
      // Comes after the receipt, so that the archive is still there for another attempt if the
      // receipt cannot be written.
      await clearPartial(packId);
    },
    async installedVersion(packId: string): Promise<string | null> {
      const found = await evaluate(packId);
      return found.status === 'installed' ? found.version : null;
    },
    /** Where the engine finds an installed pack. */
    modelDirPath(packId: string): string | null {
      // Asks only whether the folder exists; whether the pack in it is whole is for `evaluate` to
      // say.
      const folder = voicePackInstalledDirectory(packId);
      return files.exists(folder) ? folder : null;
    },
  };
}

export type VoicePackStorage = ReturnType<typeof createVoicePackStorage>;
