/*
 * Checks how a published manifest is read: what is normalised, what is refused and with which
 * exact message. Most cases start from one good entry, change a field and pass it through `read`,
 * which wraps it as a document. The last two tests cover the download address and the table of
 * asset groups.
 */
import { expect, it } from 'vitest';
import { ASSET_GROUPS, type AssetGroup, assetGroupsPrefetchedOnRoute, onDemandAssetGroups } from './assetGroups';
import { assetDownloadUrl } from './assetHosts';
import { parseRemoteAssetManifest, REMOTE_ASSET_MAX_BYTES } from './manifest';
import { artEntry } from './testArt';

const good = artEntry('receipt-scenes/rain');
const read = (...entries: unknown[]) => parseRemoteAssetManifest({ entries });

it('brings an entry into its one form', () => {
  // Key, digest and extension come back in their normal form. The address is only trimmed, so its
  // upper-case scheme survives; the host is lowered just for the comparison with the allowed ones.
  const reading = read({
    ...good,
    assetKey: ' Receipt-Scenes/Rain ',
    sha256: good.sha256.toUpperCase(),
    ext: '.WEBP',
    url: good.url.replace('https://art.localhost', 'HTTPS://ART.localhost'),
  });
  expect(reading).toMatchObject({
    ok: true,
    issues: [],
    manifest: { entries: [{ ...good, url: expect.stringContaining('HTTPS') }] },
  });
});

// Reading an entry stops at its first problem, so each row breaks a single field and expects a
// single message. The key `a/../b` consists of permitted characters and is caught by the separate
// test for two dots.
it.each([
  [{ assetKey: '../etc/passwd' }, '.assetKey 不合法：../etc/passwd'],
  [{ assetKey: 'a/../b' }, '.assetKey 不合法：a/../b'],
  [{ assetKey: 'a'.repeat(121) }, `.assetKey 不合法：${'a'.repeat(121)}`],
  [{ groupId: 'Receipt-Scenes' }, '.groupId 未知：Receipt-Scenes'],
  [{ groupId: undefined }, '.groupId 未知：(空)'],
  [{ groupId: 'character-skin-default' }, '.groupId character-skin-default 已打进安装包，不接受远端下发'],
  [{ url: 'http://art.localhost/a.webp' }, '.url 必须是 https 绝对地址（不带查询串）'],
  [{ url: 'https://art.localhost:8443/a.webp' }, '.url 必须是 https 绝对地址（不带查询串）'],
  [{ url: 'https://art.localhost/a.webp?b=1' }, '.url 必须是 https 绝对地址（不带查询串）'],
  [{ url: 'https://art.localhost@evil.example/a.webp' }, '.url 必须是 https 绝对地址（不带查询串）'],
  [{ url: 'https://EVIL.example/a.webp' }, '.url 的 host evil.example 不在白名单内'],
  [{ bytes: 0 }, '.bytes 不合法：0'],
  [{ bytes: '12' }, '.bytes 不合法：12'],
  [{ bytes: REMOTE_ASSET_MAX_BYTES + 1 }, `.bytes 不合法：${REMOTE_ASSET_MAX_BYTES + 1}`],
  [{ sha256: good.sha256.slice(1) }, '.sha256 必须是 64 位小写 hex'],
  [{ ext: 'jpg' }, '.ext 只支持 webp / png'],
])('drops the entry with %o and keeps the others', (flaw, issue) => {
  // The flawed entry stands first and usually has the same key as the good one. This also shows
  // that a dropped entry does not claim its key.
  const reading = read({ ...good, ...flaw }, good);
  expect(reading).toMatchObject({ ok: true, issues: [`entries[0]${issue}`], manifest: { entries: [good] } });
});

it('refuses what is no manifest, keeps the first of two equal keys and reads at most 1200 entries', () => {
  for (const document of [null, [], { entries: {} }]) {
    expect(parseRemoteAssetManifest(document)).toEqual({ ok: false, issues: ['清单缺少 entries 数组'] });
  }
  expect(read()).toEqual({ ok: false, issues: ['清单里没有可用条目'] });
  // When no entry survives, the specific issues are reported in place of the general message.
  expect(read(null)).toEqual({ ok: false, issues: ['entries[0] 不是对象'] });

  // The keys are equal only after lower-casing. The 7 bytes mark the later entry, so the next
  // check can tell which one was kept.
  const twice = read(good, { ...good, assetKey: 'RECEIPT-scenes/rain', bytes: 7 });
  expect(twice).toMatchObject({ issues: ['entries 中 receipt-scenes/rain 重复，已忽略后一条'] });
  expect(twice.ok && twice.manifest.entries).toEqual([good]);

  // `a1200` is the one cut off. It is never read, so the notice about the limit is the only issue.
  const many = read(...Array.from({ length: 1201 }, (_, index) => ({ ...good, assetKey: `a${index}` })));
  expect(many.ok && many.manifest.entries.length).toBe(1200);
  expect(many.issues).toEqual(['entries 超过 1200 条，只取前 1200 条']);
});

it('fetches only the files of the local server from the address of the API', () => {
  const api = 'http://127.0.0.1:8787';
  expect(assetDownloadUrl('https://art.localhost/assets/files/a.webp', api)).toBe(`${api}/assets/files/a.webp`);
  // Begins with the local host's name but is another host, so the address must come back
  // unchanged.
  const elsewhere = 'https://art.localhost.example/a.webp';
  expect(assetDownloadUrl(elsewhere, api)).toBe(elsewhere);
});

it('keeps art of the install package out of eviction and prefetch', () => {
  // Lists the groups that break the rule that on-demand groups, and no others, are evictable; a
  // failure shows the offenders.
  expect(ASSET_GROUPS.filter(({ tier, evictable }) => evictable !== (tier === 'on_demand'))).toEqual([]);
  const ids = (route: string) => assetGroupsPrefetchedOnRoute(route).map(({ groupId }) => groupId);
  expect(ids(' 人格探索 ')).toEqual(['personality-tarot', 'personality-mbti', 'personality-zodiac']);
  expect(ids(' ')).toEqual([]);
  // The sums below are fixed numbers, so a changed file count in the group table has to be matched
  // here.
  const files = (group: AssetGroup[]) => group.reduce((sum, one) => sum + one.files, 0);
  expect(files(onDemandAssetGroups())).toBe(622);
  expect(files([...ASSET_GROUPS])).toBe(733);
});
