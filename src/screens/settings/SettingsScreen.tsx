/*
 * Lays out the settings as six disclosure groups in one scrolling list, with the sheets and the
 * dialog mounted beside it. One settings object from useSettings is shared by the groups and
 * sheets, so a row can open a sheet that stands outside its group. Two route parameters steer the
 * screen: section opens a group and scrolls to it, and focus opens an email sheet. Each is cleared
 * once it has been handled, so that the same link works again.
 */
import { useFocusEffect, useNavigation, useRoute } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { ScrollView } from 'react-native';
import {
  createThemedStyles,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  SettingsDisclosure,
  spacing,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { useStableCallback } from '@/core/react';
import { ownEntry } from '@/core/text';
import { AccountGroup } from './AccountGroup';
import { DeletionSheet, PasswordSheet, PetNameSheet } from './AccountSheets';
import { EmailBindSheet, EmailChangeSheet, EmailReviewSheet, EmailVerifySheet } from './EmailSheets';
import { Hotlines } from './Hotlines';
import { OptionalProfileCard } from './OptionalProfileCard';
import { PhoneReviewSheet, PhoneSheet } from './PhoneSheets';
import { AppearanceGroup, CompanionGroup, LearningGroup, ServiceGroup } from './PreferenceGroups';
import { PrivacyGroup } from './PrivacyGroup';
import { type Settings, useSettings } from './useSettings';

/**
 * These keys are also the values a link passes as section, so renaming one breaks the links that
 * use it.
 */
type GroupKey = 'account' | 'companion' | 'learning' | 'data-export' | 'appearance' | 'service-info';
/**
 * Unknown, because a link can carry anything; both are checked before use.
 */
type SettingsParams = { section?: unknown; focus?: unknown };

/** Everything about the account and the app, in six groups that open in sheets. */
export function SettingsScreen() {
  useAppTheme();
  const navigation = useNavigation();
  const { gutter } = useResponsiveLayout();
  const settings = useSettings();
  const groups = useGroups();
  useContactRequest(settings);
  // A counter instead of a flag: each press gives a new number, so a second request differs from
  // the first without anything having to be reset in between.
  const [profileRequest, setProfileRequest] = useState(0);
  const { user } = settings;
  const unverified = !!user?.email && !user.emailVerified;

  // Closes the groups first, so the profile does not have to open over the account group it was
  // called from.
  function openProfile() {
    groups.closeAll();
    setProfileRequest((count) => count + 1);
  }

  return (
    <GlassHeaderScreen title="设置" onBack={navigation.goBack}>
      <ScrollView
        ref={groups.list}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.content, { paddingHorizontal: gutter }]}
      >
        <SettingsDisclosure
          title="账号与个人资料"
          summary={unverified ? '邮箱待验证' : user?.displayName || '登录与账号找回'}
          {...groups.of('account')}
        >
          <AccountGroup settings={settings} onOpenProfile={openProfile} />
        </SettingsDisclosure>
        <SettingsDisclosure title="我的搭子" summary="取名、头像、记忆与悬浮珀珀" {...groups.of('companion')}>
          <CompanionGroup settings={settings} />
        </SettingsDisclosure>
        <SettingsDisclosure title="学习与提醒" summary="职业、学习偏好、朗读与提醒" {...groups.of('learning')}>
          <LearningGroup />
        </SettingsDisclosure>
        <SettingsDisclosure title="数据与隐私" summary="授权、数据导出、AI 密钥" {...groups.of('data-export')}>
          <PrivacyGroup settings={settings} />
        </SettingsDisclosure>
        <SettingsDisclosure title="外观与常用入口" summary="底部导航、桌面图标与小组件" {...groups.of('appearance')}>
          <AppearanceGroup settings={settings} />
        </SettingsDisclosure>
        <SettingsDisclosure title="帮助与关于" summary="教程、反馈、版本与说明" {...groups.of('service-info')}>
          <ServiceGroup settings={settings} />
        </SettingsDisclosure>
        <Hotlines settings={settings} />
      </ScrollView>
      <OptionalProfileCard hideTrigger openRequest={profileRequest} />
      <PhoneSheet settings={settings} />
      <PhoneReviewSheet settings={settings} />
      <EmailVerifySheet settings={settings} />
      <EmailChangeSheet settings={settings} />
      <EmailReviewSheet settings={settings} />
      <EmailBindSheet settings={settings} />
      <PasswordSheet settings={settings} />
      <DeletionSheet settings={settings} />
      <PetNameSheet settings={settings} />
      {settings.dialog}
    </GlassHeaderScreen>
  );
}

/** Which groups are open. A link can name one, which then opens and is scrolled to. */
function useGroups() {
  const navigation = useNavigation();
  const { section } = (useRoute().params ?? {}) as SettingsParams;
  const [expanded, setExpanded] = useState<Partial<Record<GroupKey, boolean>>>({});
  const list = useRef<ScrollView>(null);
  // A ref, because noting a position should not cause a render.
  const positions = useRef<Partial<Record<string, number>>>({});
  // The group still to be scrolled to, or null. It outlives the section parameter, which is
  // cleared before the layout may be known.
  const wanted = useRef<string | null>(null);

  // Called both when a link arrives and when a group reports its layout, since either can come
  // first; the call that finds both pieces does the scrolling. Clearing wanted before that keeps
  // later layout changes from pulling the list back. The header inset is subtracted so the group
  // ends up below the glass header: with an inset of 100, a position of 340 scrolls to 240, and
  // one of 60 stops at 0.
  const scrollToWanted = useCallback(() => {
    const position = ownEntry(positions.current, wanted.current ?? '');
    if (position === undefined) return;
    wanted.current = null;
    list.current?.scrollTo({ y: Math.max(0, position - HEADER_CONTENT_INSET), animated: true });
  }, []);

  // A name that belongs to no group is stored as well, but no disclosure reads it, so nothing
  // opens.
  useEffect(() => {
    if (typeof section !== 'string') return;
    wanted.current = section;
    setExpanded((held) => ({ ...held, [section]: true }));
    scrollToWanted();
    // Kept, the same link would do nothing the next time.
    navigation.setParams({ section: undefined } as never);
  }, [section, scrollToWanted, navigation]);

  // The inner function is the cleanup, which runs when the screen loses focus. Coming back
  // therefore shows the groups closed, unless a link names one.
  useFocusEffect(useCallback(() => () => setExpanded({}), []));

  return {
    list,
    closeAll: () => setExpanded({}),
    // Everything a disclosure needs to take part: its open state, the way to change it and the
    // report of its position.
    of: (key: GroupKey) => ({
      expanded: expanded[key] === true,
      onExpandedChange: (open: boolean) => setExpanded((held) => ({ ...held, [key]: open })),
      // The y is measured within the scrolled content, so it can serve as a scroll offset. It is
      // stored again on each layout, because a group above may have changed its height.
      onLayout({ nativeEvent }: { nativeEvent: { layout: { y: number } } }) {
        positions.current[key] = nativeEvent.layout.y;
        scrollToWanted();
      },
    }),
  };
}

/** The home page asks for a contact to be proved. It waits until the server has said that it can do that. */
function useContactRequest({ user, capabilities, openEmailVerify, openEmailBind }: Settings) {
  const navigation = useNavigation();
  const { focus } = (useRoute().params ?? {}) as SettingsParams;
  const { emailCode, canBindEmail } = capabilities;
  // Opens the sheet only if the request still fits the account: verifying needs an unverified
  // address, binding needs none at all. The parameter is cleared in either case, so a request that
  // no longer applies does not linger and open a sheet later.
  const open = useStableCallback((request: 'emailVerify' | 'emailBind') => {
    if (request === 'emailVerify' && user?.email && !user.emailVerified) openEmailVerify();
    if (request === 'emailBind' && !user?.email) openEmailBind();
    navigation.setParams({ focus: undefined } as never);
  });
  // Until there is a user and email codes are available, focus stays in the route untouched.
  const ready = user !== null && emailCode;
  // Runs again when a condition changes, so a request that came too early is taken up later.
  // Binding also waits for canBindEmail.
  useEffect(() => {
    if (focus === 'emailVerify' && ready) open(focus);
    if (focus === 'emailBind' && ready && canBindEmail) open(focus);
  }, [focus, ready, canBindEmail, open]);
}

/**
 * Caps the column on wide windows, where alignSelf then centres it.
 */
const MAX_WIDTH = 640;

const styles = createThemedStyles(() => ({
  content: {
    width: '100%',
    maxWidth: MAX_WIDTH,
    alignSelf: 'center',
    paddingTop: HEADER_CONTENT_INSET,
    paddingBottom: spacing.xxxl,
  },
}));
