/** A status that the server has given to an account, highest first. It is shown as a name plate and can't be earned. */
const NAMING_IDENTITIES = ['super_admin', 'admin', 'contributor', 'privileged_inviter'] as const;
/**
 * Taken from the list above, so a new identity there also demands its entry in the table of
 * presentations.
 */
export type NamingIdentity = (typeof NAMING_IDENTITIES)[number];

export type NamingIdentityPresentation = {
  /** The text of the plate. */
  label: string;
  headline: string;
  /** How the pet introduces it. */
  mipoMessage: string;
  /**
   * What the holder may or is expected to do; for the two lowest identities it also says that they
   * carry no admin rights.
   */
  scope: string;
};

export const NAMING_IDENTITY_ICONS = {
  super_admin: 'shield-checkmark',
  admin: 'ribbon',
  contributor: 'sparkles',
  privileged_inviter: 'mail-open',
} as const;

/**
 * The Record type makes a missing identity a compile error, which is why the lookup at the end
 * needs no fallback.
 */
export const NAMING_IDENTITY_PRESENTATIONS: Readonly<Record<NamingIdentity, NamingIdentityPresentation>> = {
  super_admin: {
    label: '澜汐守望者',
    headline: '守住澄屿的重要澜汐',
    mipoMessage: '这是我为你戴上的「澜汐守望者」名牌呀！它表示你的账号承担澄屿最高级别的运营与安全守护职责。',
    scope: '会处理关键运营、权限、安全与最终审核事项。',
  },
  admin: {
    label: '澜序管理者',
    headline: '让每一次澜起都有秩序',
    mipoMessage: '这是「澜序管理者」名牌！它表示你的账号承担澄屿的日常运营与管理职责。',
    scope: '会协助维护内容、用户服务和日常运营秩序。',
  },
  contributor: {
    label: '共创同行者',
    headline: '把好想法一起带进澄屿',
    mipoMessage: '这是「共创同行者」名牌呀！它表示你的账号已被授予澄屿共创身份。',
    scope: '可以参与相应的内容与产品共创；这不等同于管理员权限。',
  },
  privileged_inviter: {
    label: '引澜人',
    headline: '邀请合适的同行者相遇',
    mipoMessage: '这是「引澜人」名牌！它表示你的账号已被授予特别邀请资格。',
    scope: '可以使用相应的邀请能力；这不等同于管理员权限。',
  },
};

export const NAMING_IDENTITY_SHARED_NOTE =
  '这是账号身份，不是成长等级，也不能用金币或签到解锁。普通用户的学习与陪伴功能不会因此减少。';

/**
 * Walks the ranking and not the input, so order and duplicates don't matter: ['contributor',
 * 'admin'] gives 'admin'. Unknown strings are passed over, and null means that none matched.
 */
export const highestNamingIdentity = (values: readonly string[]): NamingIdentity | null =>
  NAMING_IDENTITIES.find((identity) => values.includes(identity)) ?? null;

/**
 * Role and markers are pooled, and the highest wins wherever it came from. 'invite_manager' is not
 * in the ranking, so it is added as 'privileged_inviter'; together with the marker 'admin' the
 * result is still 'admin'.
 */
export const resolveNamingIdentity = (
  role: string | undefined,
  identityMarkers: readonly string[] | undefined,
): NamingIdentity | null =>
  highestNamingIdentity([
    role ?? '',
    ...(identityMarkers ?? []),
    ...(role === 'invite_manager' ? ['privileged_inviter'] : []),
  ]);

export const namingIdentityPresentation = (identity: NamingIdentity) => NAMING_IDENTITY_PRESENTATIONS[identity];
