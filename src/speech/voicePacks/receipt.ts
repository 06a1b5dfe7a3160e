/*
 * Reads, builds and judges the receipt of an installed pack. Raw JSON passes through
 * parseVoicePackReceipt; the result, together with the names of the files found, goes into
 * evaluateVoicePackInstallation, which answers absent, installed or corrupt. Nothing here touches
 * the disk: the caller brings what it has read.
 */
import { readSha256, trimmed } from '@/assetDelivery/manifestItems';
import { isRecord } from '@/core/text';
import { requiredVoicePackFiles } from './presets';

export const VOICE_PACK_RECEIPT_FILE_NAME = 'voice-pack.json';

/** The last file of an installation. Without it a pack is not whole. */
export type VoicePackReceipt = {
  packId: string;
  version: string;
  /** Of the archive. */
  sha256: string;
  installedAt: number;
  files: string[];
};

export type VoicePackEvaluation =
  | { status: 'absent'; packId: string }
  | { status: 'installed'; packId: string; version: string }
  | { status: 'corrupt'; packId: string; missing: string[] };

export function parseVoicePackReceipt(json: unknown): VoicePackReceipt | null {
  if (!isRecord(json)) return null;
  const packId = trimmed(json.packId);
  const version = trimmed(json.version);
  const sha256 = readSha256(json.sha256);
  if (!packId || !version || !sha256) return null;
  // Only the pack, the version and the hash are indispensable. A receipt without a usable time
  // still counts, with 0 in its place.
  const installedAt = Number.isFinite(json.installedAt) ? (json.installedAt as number) : 0;
  const files = Array.isArray(json.files) ? json.files.filter((file) => typeof file === 'string' && file !== '') : [];
  return { packId, version, sha256, installedAt, files };
}

export const buildVoicePackReceipt = ({
  packId,
  version,
  sha256,
  installedAt,
  files,
}: VoicePackReceipt): VoicePackReceipt => ({
  packId,
  version,
  sha256: sha256.trim().toLowerCase(),
  installedAt,
  files: [...files],
});

type Found = {
  packId: string;
  directoryExists: boolean;
  receipt: VoicePackReceipt | null;
  /** Those that are not empty, by their paths in the pack's folder. */
  presentFiles: readonly string[];
};

export function evaluateVoicePackInstallation({
  packId,
  directoryExists,
  receipt,
  presentFiles,
}: Found): VoicePackEvaluation {
  if (!directoryExists) return { status: 'absent', packId };
  const required = requiredVoicePackFiles(packId);
  const present = new Set(presentFiles.map((path) => path.replaceAll('\\', '/')));
  const missing = required.filter((path) => !present.has(path));
  // An unknown pack has no required files. It must not pass as installed because nothing is
  // missing, so it is corrupt with an empty list.
  if (required.length === 0 || missing.length > 0) return { status: 'corrupt', packId, missing };
  if (receipt?.packId === packId) return { status: 'installed', packId, version: receipt.version };
  // The model files are all there, but the receipt is null or names another pack. Naming the
  // receipt as missing lets `install` tell this case from a lost model file.
  return { status: 'corrupt', packId, missing: [VOICE_PACK_RECEIPT_FILE_NAME] };
}
