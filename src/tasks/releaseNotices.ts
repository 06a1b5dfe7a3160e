import type { AppRelease } from '@/contracts/appConfig';
import type { Task } from '@/contracts/task';
import { appVersion } from '@/core/appManifest';
import { DEFAULT_API_URL, WEBSITE_URL } from '@/core/hosts';
import { isApkDownloadLink } from './task';

export const CURRENT_APP_VERSION = appVersion;
export const RELEASE_NOTICE_MAX_POINTS = 5;
export const RELEASE_NOTICE_MAX_SUMMARY_CHARS = 120;
const FALLBACK_POINT = '本次更新包含体验与稳定性改进';

/** A version anywhere in a text, with its suffix. */
const RICH_VERSION = /(?:^|\D)v?(\d+\.\d+\.\d+(?:[-+][a-z\d.-]+)?)(?!\d)/iu;
const PLAIN_VERSION = /(?:^|\D)(\d+\.\d+\.\d+)(?!\d)/u;

export const releaseVersionFromNotice = (text: string) => PLAIN_VERSION.exec(text)?.[1] ?? null;

/** Major, minor and patch in turn; texts that do not begin with a version compare equal to everything. */
export function compareReleaseVersions(a: string, b: string): -1 | 0 | 1 {
  const [left, right] = [a, b].map((text) => /^(\d+)\.(\d+)\.(\d+)/u.exec(text.trim())?.slice(1).map(Number));
  if (!left || !right) return 0;
  const at = left.findIndex((part, i) => part !== right[i]);
  if (at < 0) return 0;
  return left[at] > right[at] ? 1 : -1;
}

export const isNewerVersion = (version: string, current = CURRENT_APP_VERSION) =>
  compareReleaseVersions(version, current) === 1;

export function isReleaseRequiredForCurrent(
  release: Pick<AppRelease, 'latestVersion' | 'minimumSupportedVersion' | 'required'>,
  current = CURRENT_APP_VERSION,
): boolean {
  const { latestVersion, minimumSupportedVersion, required } = release;
  if (minimumSupportedVersion && isNewerVersion(minimumSupportedVersion, current)) return true;
  return required === true && isNewerVersion(latestVersion, current);
}

/** Whether there is anything to say about a release on this phone. */
export const isReleaseAnnounced = (release: AppRelease): boolean =>
  isNewerVersion(release.latestVersion) || isReleaseRequiredForCurrent(release);

export function isReleaseUpdateNotice(description: string, link?: string | null): boolean {
  if (isApkDownloadLink(link)) return true;
  return (
    RICH_VERSION.test(description) &&
    /版本|更新|升级|安装包|apk/iu.test(description) &&
    /\/(?:downloads?|release)(?:[/?#]|$)/iu.test(link ?? '')
  );
}

export function isInstalledReleaseNoticeForVersion(
  description: string,
  link: string | null | undefined,
  installedVersion: string,
  releaseNoticeFlag: boolean,
): boolean {
  if (!releaseNoticeFlag) return false;
  const version = releaseVersionFromNotice(`${description} ${link ?? ''}`);
  return version !== null && compareReleaseVersions(version, installedVersion) <= 0;
}

/** A notice of a version that this phone already has has nothing left to say. */
export const isAlreadyInstalledReleaseNotice = (
  description: string,
  link?: string | null,
  current = CURRENT_APP_VERSION,
): boolean => isInstalledReleaseNoticeForVersion(description, link, current, isReleaseUpdateNotice(description, link));

const hostOf = (url: string) => /^https?:\/\/([^/?#]+)/iu.exec(url)?.[1].toLowerCase();

/** Only these announce releases of this app: its website and its server, however each is written. */
const OFFICIAL_HOSTS = [WEBSITE_URL, DEFAULT_API_URL].flatMap((url) => {
  const domain = hostOf(url)?.replace(/^(?:www|api)\./u, '');
  return domain ? [domain, `www.${domain}`, `api.${domain}`] : [];
});

/** A list without the notices of releases that are installed or that a newer one has overtaken. */
export function visibleReleaseTasks(tasks: readonly Task[], installedVersion: string): Task[] {
  const versions = new Map<Task, string>();
  for (const task of tasks) {
    const { category, description, link } = task;
    if (category !== 'system_notice' || !isReleaseUpdateNotice(description, link)) continue;
    const version = releaseVersionFromNotice(`${description} ${link ?? ''}`);
    if (version && OFFICIAL_HOSTS.includes(hostOf(link ?? '') ?? '')) versions.set(task, version);
  }
  let newest: Task | null = null;
  for (const [task, version] of versions) {
    if (!isNewerVersion(version, installedVersion)) continue;
    const above = newest ? compareReleaseVersions(version, versions.get(newest) ?? '') : 1;
    if (above > 0 || (above === 0 && task.createdAt > (newest?.createdAt ?? 0))) newest = task;
  }
  return tasks.filter((task) => task === newest || !versions.has(task));
}

function cleanPoint(segment: string): string {
  return segment
    .replace(/\[[^\]]*\]\([^)]*\)/gu, '')
    .replace(/https?:\/\/\S*/giu, '')
    .replace(/^[\s#>*•·\-—\d.、)）(（]+/u, '')
    .replace(/^(?:澄屿\s*)?v?\d+\.\d+\.\d+(?:[-+][a-z\d.-]+)?\s*(?:正式)?(?:更新|版本|发布)?\s*[:：\-—]?\s*/iu, '')
    .replace(/[*_`~]/gu, '')
    .replace(/\s+/gu, ' ')
    .trim();
}

/** Release notes as a few short points; each is kept whole, so the last one may run over the budget. */
export function summarizeReleaseNotice(text: string): string[] {
  const points: string[] = [];
  let budget = RELEASE_NOTICE_MAX_SUMMARY_CHARS;
  for (const segment of text.split(/[\r\n；;。！？!?]+/u).map(cleanPoint)) {
    if (budget <= 0 || points.length === RELEASE_NOTICE_MAX_POINTS) break;
    if (segment.length < 2 || points.includes(segment)) continue;
    points.push(segment);
    budget -= segment.length;
  }
  return points.length > 0 ? points : [FALLBACK_POINT];
}

export function releasePopupDescription(description: string, link?: string | null): string {
  if (!isReleaseUpdateNotice(description, link)) return description;
  const version = RICH_VERSION.exec(`${description} ${link ?? ''}`)?.[1];
  return [
    ...(version ? [`版本 ${version}`] : []),
    ...summarizeReleaseNotice(description).map((point) => `• ${point}`),
    '详细内容请到官网下载页查看。',
  ].join('\n');
}

export {
  compareReleaseVersions as compareVersions,
  isAlreadyInstalledReleaseNotice as isAlreadyInstalledApkNotice,
  releaseVersionFromNotice as releaseVersionFromText,
};
