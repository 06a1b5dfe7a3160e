import type { AccountData } from '@/core/account';
import { files } from '@/native/files';
import { shareSheet } from '@/native/shareSheet';
import type { StillWanted } from './shareCard';

export const USER_DATA_EXPORT_FILE_NAME = 'norvane-my-data-export.json';
export const USER_DATA_EXPORT_MIME_TYPE = 'application/json';

const FILE = files.uri('cache', USER_DATA_EXPORT_FILE_NAME);

export function serializeUserDataExport(document: unknown): string {
  const text = JSON.stringify(document, null, 2) as string | undefined;
  if (text === undefined) throw new Error('导出数据无法序列化');
  return `${text}\n`;
}

/**
 * Lets the user keep or send what the server holds about them. The file stays, since other apps read it in their own
 * time; the next export replaces it, and signing out deletes it. `check` throws once the account is no longer the one
 * that asked.
 */
export async function shareUserDataExport(document: unknown, check: StillWanted = () => {}): Promise<void> {
  if (!(await shareSheet.available())) throw new Error('当前设备没有可用的系统文件分享功能');
  const text = serializeUserDataExport(document);
  check();
  await files.write(FILE, text);
  try {
    check();
  } catch (unwanted) {
    // The sign-out may have looked for the file before it was there.
    await clearUserDataExport();
    throw unwanted;
  }
  if ((await files.readText(FILE)) !== text) throw new Error('导出文件写入校验失败');
  await shareSheet.share(FILE, { mimeType: USER_DATA_EXPORT_MIME_TYPE, dialogTitle: '导出我的澄屿数据' });
}

export const clearUserDataExport = () => files.delete(FILE);

export const userDataExportData: AccountData = { name: 'data export', erase: clearUserDataExport };
