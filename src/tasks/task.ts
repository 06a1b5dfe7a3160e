import type { Task } from '@/contracts/task';
import { APP_SCHEME } from '@/core/links';

export const isSystemNotice = (task: Pick<Task, 'category'>) => task.category === 'system_notice';

export const isApkDownloadLink = (link: string | null | undefined) => /\.apk(?:$|[?#])/iu.test(link ?? '');

const STUDY_PACK_LINK = new RegExp(
  `^(?:norvane|${APP_SCHEME.replace('+', '\\+')})://personal-study-pack/([^/?#]+)/?(?:[?#].*)?$`,
  'iu',
);
const LONGEST_PACK_ID = 180;

export function parsePersonalStudyPackLink(link: string | null | undefined): string | null {
  const segment = STUDY_PACK_LINK.exec(link?.trim() ?? '')?.[1];
  if (!segment) return null;
  try {
    const packId = decodeURIComponent(segment).trim();
    return packId && packId.length <= LONGEST_PACK_ID ? packId : null;
  } catch {
    return null;
  }
}
