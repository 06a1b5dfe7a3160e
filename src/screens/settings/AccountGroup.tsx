/*
 * Draws the account part of the settings: who is signed in, how the account is reached and
 * secured, and the ways to leave it. Nothing here keeps state or talks to the server itself; the
 * `settings` object is handed down whole, and taps call its handlers or open its sheets. Which
 * rows appear follows from the user and from the capabilities in that object. The user may be
 * null, so its fields are read with fallbacks until a check has ruled that out.
 */
import { Pressable, Text, View } from 'react-native';
import { getApiBaseUrl } from '@/api/baseUrls';
import { createThemedStyles, font, NavRow, RowGroup, radius, spacing, useAppTheme } from '@/components/ui';
import type { SessionUser } from '@/contracts/account';
import { AppImage } from '@/native/AppImage';
import { links } from '@/native/links';
import type { Settings } from './useSettings';

/**
 * ContactRows takes the same props, since the profile row is the one that needs onOpenProfile.
 * That action comes from the parent, while the other taps go through `settings` or open a link.
 */
type AccountGroupProps = { settings: Settings; onOpenProfile(): void };

export function AccountGroup({ settings, onOpenProfile }: AccountGroupProps) {
  useAppTheme();
  // isSuperAdmin and user.isAdmin are separate: the latter shows the administration row, the
  // former changes only the tone and wording of the deletion row. Both forms of that row call the
  // same openDeleteAccount, so what follows for a super administrator is not decided here.
  const { user, isSuperAdmin, logoutBusy, handleLogoutPress, openDeleteAccount } = settings;
  // The administration address is put together when the row is pressed, from the API base in use
  // at that moment. If nothing can open it, the rejection is swallowed and the page stays as it
  // is.
  return (
    <View style={styles.parts}>
      <AccountBlock settings={settings} />
      <ContactRows settings={settings} onOpenProfile={onOpenProfile} />
      <RowGroup title="登录与账号操作">
        {user?.isAdmin ? (
          <NavRow
            icon="shield-checkmark-outline"
            title="后台管理"
            subtitle="管理用户、内容与系统状态"
            external
            onPress={() => void links.open(`${getApiBaseUrl()}/admin`).catch(() => undefined)}
          />
        ) : null}
        <NavRow
          icon="log-out-outline"
          title={logoutBusy ? '正在退出…' : '退出当前账号'}
          subtitle="保留账号和云端数据，之后可以重新登录"
          onPress={handleLogoutPress}
        />
        {isSuperAdmin ? (
          <NavRow
            icon="shield-checkmark-outline"
            title="注销账号 · 超管保护已开启"
            subtitle="超级管理员不能自助注销；需先把超管身份转移给另一个账号"
            tone="warning"
            last
            onPress={openDeleteAccount}
          />
        ) : (
          <NavRow
            icon="trash-outline"
            title="永久注销账号"
            subtitle="删除账号与业务数据，操作后无法恢复"
            tone="danger"
            last
            onPress={openDeleteAccount}
          />
        )}
      </RowGroup>
    </View>
  );
}

/** How the account is opened and found again. */
function ContactRows({ settings, onOpenProfile }: AccountGroupProps) {
  const { user, capabilities } = settings;
  // A verified number keeps its row even where SMS is switched off. The comparison with true also
  // turns a missing user into false, so the result is a plain boolean that can decide `last` for
  // the email row.
  const showsPhone = capabilities.sms || user?.phoneVerified === true;
  // Accounts that sign in by phone_sms get no password row. The email row is told it is last just
  // when no phone row follows.
  return (
    <RowGroup>
      <NavRow icon="person-circle-outline" title="可选个人资料" subtitle="性别与生日" onPress={onOpenProfile} />
      {user?.authProvider === 'phone_sms' ? null : (
        <NavRow
          icon="lock-closed-outline"
          title="密码与登录安全"
          subtitle="用账号邮箱验证码修改密码 · 不需要记得旧密码"
          onPress={() => settings.setPasswordOpen(true)}
        />
      )}
      <EmailRow settings={settings} last={!showsPhone} />
      {showsPhone ? <PhoneRow settings={settings} /> : null}
    </RowGroup>
  );
}

/**
 * Has three outcomes: nothing, an offer to add an address, or the address with its state. The
 * order of the checks matters, because the later ones rely on the earlier ones.
 */
function EmailRow({ settings, last }: { settings: Settings; last: boolean }) {
  const { user, capabilities, openEmailVerify, openEmailChange } = settings;
  const { emailCode, canBindEmail, canChangeEmail } = capabilities;
  // Without mailed codes neither verifying, binding nor changing could be finished, so the row
  // goes away even for an account that has an address.
  if (!emailCode) return null;
  // A missing user and an empty address are treated alike: both lead to the offer to bind, and
  // only where canBindEmail allows it.
  if (!user?.email) {
    return canBindEmail ? (
      <NavRow
        icon="mail-outline"
        title="补填邮箱"
        subtitle="绑定并验证邮箱，多一种验证码登录方式"
        last={last}
        onPress={settings.openEmailBind}
      />
    ) : null;
  }
  // Past the check above, the user is known to exist and the address is not empty, so no fallbacks
  // are needed from here on.
  const { email, emailVerified } = user;
  return (
    <NavRow
      icon={emailVerified ? 'mail-open-outline' : 'mail-unread-outline'}
      title="邮箱与账号找回"
      subtitle={`${email} · ${emailVerified ? '已验证 · 可更换' : '验一下，忘了密码就能自己重设'}`}
      attention={!emailVerified}
      last={last}
      onPress={() => {
        // Verification comes first: an unverified address opens the verify sheet even when
        // canChangeEmail is true. Changing is reached only from a verified address.
        if (!emailVerified) openEmailVerify();
        else if (canChangeEmail) openEmailChange();
      }}
    />
  );
}

/**
 * This is the bottom row whenever it is shown, which is why `last` is fixed here and withheld from
 * the email row.
 */
function PhoneRow({ settings: { user, openPhone } }: { settings: Settings }) {
  // Being a const, this also narrows the type: where `verified` is true, TypeScript knows that the
  // user exists, so phoneMasked is read without a guard. An empty mask gives way to a general
  // word. Bound or not, the row opens the same sheet.
  const verified = user?.phoneVerified === true;
  return (
    <NavRow
      icon="phone-portrait-outline"
      title={verified ? `已绑定 ${user.phoneMasked || '手机号'}` : '绑定手机号'}
      subtitle={verified ? '可用短信验证码登录 · 更换时会先验证当前号码' : '原邮箱登录保留，绑定后可多一种登录方式'}
      last
      onPress={openPhone}
    />
  );
}

const initialOf = (user: SessionUser | null) => {
  // Destructuring a string takes its first code point, so an emoji is not cut in half as index 0
  // would do. The default applies when nothing is left after trimming: " anna " gives "A", no user
  // gives "?". A name of blanks only is still chosen before the address and so gives "?" too.
  const [initial = '?'] = (user?.displayName || user?.email || '').trim();
  return initial.toUpperCase();
};

/**
 * The round picture and the link beside it start the same change of avatar. While avatarBusy is
 * true, both of them and the reset link are disabled and dimmed, so no second change starts during
 * the first. The reset link exists only while there is a picture to remove; otherwise the disc
 * shows the initial.
 */
function AccountBlock({ settings }: { settings: Settings }) {
  useAppTheme();
  const { user, isSuperAdmin, avatarBusy, handleChangeAvatar, handleRemoveAvatar } = settings;
  return (
    <View style={styles.block}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="更换头像"
        disabled={avatarBusy}
        onPress={handleChangeAvatar}
        style={({ pressed }) => [styles.avatar, (pressed || avatarBusy) && styles.pressed]}
      >
        {user?.avatarUrl ? (
          <AppImage source={user.avatarUrl} style={styles.picture} />
        ) : (
          <Text style={styles.initial}>{initialOf(user)}</Text>
        )}
      </Pressable>
      <View style={styles.identity}>
        <View style={styles.nameLine}>
          <Text numberOfLines={1} style={styles.name}>
            {user?.displayName || '未登录'}
          </Text>
          {isSuperAdmin ? <Text style={styles.badge}>超级管理员</Text> : null}
        </View>
        <Text numberOfLines={1} style={styles.contact}>
          {user?.email || user?.phoneMasked || '账号'}
        </Text>
        <View style={styles.links}>
          <AvatarLink label={avatarBusy ? '处理中…' : '更换头像'} disabled={avatarBusy} onPress={handleChangeAvatar} />
          {user?.avatarUrl ? (
            <AvatarLink label="恢复默认" quiet disabled={avatarBusy} onPress={handleRemoveAvatar} />
          ) : null}
        </View>
      </View>
    </View>
  );
}

/**
 * `disabled` is required, so whoever adds a link has to decide what it does while the avatar is
 * being changed.
 */
type AvatarLinkProps = { label: string; quiet?: boolean; disabled: boolean; onPress(): void };

/**
 * The link is at least 32 high, and hitSlop adds 8 above and 8 below, so it answers to touches
 * over a height of 48 without taking more room in the layout.
 */
function AvatarLink({ label, quiet, disabled, onPress }: AvatarLinkProps) {
  useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      disabled={disabled}
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [styles.link, (pressed || disabled) && styles.pressed]}
    >
      <Text style={[styles.linkText, quiet && styles.quiet]}>{label}</Text>
    </Pressable>
  );
}

/**
 * One measure for the disc and the picture in it. Were they to differ, the brand colour would show
 * around the picture or its edges would be cut.
 */
const AVATAR = 56;

/**
 * In the name line only the name may shrink, so a long name is cut short while the badge stays
 * whole. `overflow: 'hidden'` on the avatar clips the square picture to the round shape.
 */
const styles = createThemedStyles((colors) => ({
  parts: { gap: spacing.lg },
  block: { flexDirection: 'row', alignItems: 'center', gap: spacing.lg, paddingHorizontal: spacing.xs },
  avatar: {
    width: AVATAR,
    height: AVATAR,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    overflow: 'hidden',
    backgroundColor: colors.brand,
  },
  picture: { width: AVATAR, height: AVATAR },
  initial: { fontSize: font.h1, fontWeight: font.w_bold, color: colors.onBrand },
  identity: { flex: 1, gap: 2 },
  nameLine: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  name: { flexShrink: 1, fontSize: font.h3, lineHeight: 24, fontWeight: font.w_bold, color: colors.ink },
  badge: {
    paddingHorizontal: spacing.sm,
    borderRadius: radius.pill,
    overflow: 'hidden',
    fontSize: font.tiny,
    lineHeight: 20,
    fontWeight: font.w_semibold,
    color: colors.brandDark,
    backgroundColor: colors.brandTintStrong,
  },
  contact: { fontSize: font.small, lineHeight: 18, color: colors.muted },
  links: { flexDirection: 'row', gap: spacing.lg },
  link: { minHeight: 32, justifyContent: 'center' },
  linkText: { fontSize: font.small, fontWeight: font.w_medium, color: colors.brand },
  quiet: { color: colors.muted },
  pressed: { opacity: 0.6 },
}));
