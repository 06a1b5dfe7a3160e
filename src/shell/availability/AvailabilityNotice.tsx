/*
 * Draws the page that covers the app during a maintenance, a restart of the service or a lost
 * connection. `AvailabilityNotice` keeps the modal layer and mounts `NoticePage` only while there
 * is a notice; the page gets its texts from `wordsFor` and picks colours, picture and buttons by
 * the kind of notice and by whether somebody is signed in. Nothing here decides whether the server
 * is back: the notice and the busy flag come in as props, and the user's choice goes out through
 * the three callbacks.
 */
import maintenancePicture from '@assets/ui/maintenance/mipo-maintenance-v1.webp';
import { useMemo } from 'react';
import { ActivityIndicator, Pressable, ScrollView, StatusBar, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { maintenanceCountdown, serverMaintenanceReasonLabel } from '@/api/maintenance';
import {
  accentWash,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  ModalLayer,
  pageText,
  radius,
  resolveAppTheme,
  shadow,
  spacing,
} from '@/components/ui';
import { AppImage } from '@/native/AppImage';
import { useClock } from '@/native/useClock';
import type { ServerAvailabilityNotice } from './availabilityWatch';

/**
 * Without an `icon` the page shows the maintenance picture instead of the round bubble.
 */
type Words = { badge: string; title: string; message: string; box: string; footer: string; icon?: IconName };

/**
 * Fills the box for the two kinds of notice that have no expected end to count down to.
 */
const KEPT = '你的登录状态和账号内容不会因此被清除，可以稍后继续刚才的操作。';

/**
 * Each kind returns from its own case and there is no default, so under strict null checks a new
 * kind of notice fails to compile until it has words. `signedIn` and `now` matter to a maintenance
 * alone.
 */
function wordsFor(notice: ServerAvailabilityNotice, signedIn: boolean, now: number): Words {
  switch (notice.kind) {
    case 'maintenance':
      // The message comes from the server's status and the box from its expected end, so both can
      // change while the page is open. A reason that has no label gives an empty badge text
      // instead of undefined.
      return {
        badge: serverMaintenanceReasonLabel(notice.status.reason) ?? '',
        title: '珀珀正在守护服务恢复',
        message: notice.status.message,
        box: maintenanceCountdown(notice.status.expectedEndAt, now).label,
        footer: signedIn
          ? '珀珀会自动重试，服务恢复后回到刚才的流程，不会清除登录状态。'
          : '珀珀会自动重试，服务恢复后即可继续当前流程，不需要反复提交。',
      };
    case 'service_restarting':
      // The footer promises a look every few seconds, which rests on the 5,000 ms that
      // `nextLookMs` in the gate returns for this kind. Change the two together.
      return {
        badge: '版本切换中',
        title: '珀珀在换新版本',
        message: '服务器正在切换到新版本，通常几十秒就好。珀珀会自动重连，好了就接着刚才的操作。',
        box: KEPT,
        footer: '珀珀每几秒自己复查一次，切换完成就回到刚才的流程，不用你改任何设置。',
        icon: 'sync',
      };
    case 'network':
      // Only 'timeout' gets the text about a slow connection; every other `networkKind` shares the
      // advice to check Wi-Fi, mobile data or proxy.
      return {
        badge: '网络诊断',
        title: '珀珀暂时没连上服务器',
        message:
          notice.networkKind === 'timeout'
            ? '连接服务器超时。当前没有确认到维护公告，更像是网络延迟或临时连接问题。'
            : '暂时无法连接服务器。当前没有确认到维护公告，请检查 Wi-Fi、移动数据或网络代理后再试。',
        box: KEPT,
        footer: '若其他应用也无法联网，请先检查设备网络设置。',
        icon: 'cloud-offline',
      };
  }
}

type AvailabilityNoticeProps = {
  notice: ServerAvailabilityNotice | null;
  signedIn: boolean;
  themeId: string;
  /**
   * While true, the check button is disabled, shows a spinner and reports itself as busy to screen
   * readers.
   */
  checking: boolean;
  onCheck(): void;
  /**
   * Serves both the layer's own close request and the second button of a restart or network
   * notice.
   */
  onDismiss(): void;
  onContinueOffline(): void;
};

/**
 * The layer stays rendered with `visible` false when there is no notice, but the page is
 * unmounted, so its hooks run only with a notice at hand. A close request goes to `onDismiss` for
 * every kind; the gate passes `dismissNetworkNotice`, which ignores a maintenance, so the back
 * button cannot close that one.
 */
export function AvailabilityNotice(props: AvailabilityNoticeProps) {
  const { notice, onDismiss } = props;
  return (
    <ModalLayer visible={notice !== null} onRequestClose={onDismiss} animation="fade" scrim={false} label="服务状态">
      {notice ? <NoticePage {...props} notice={notice} /> : null}
    </ModalLayer>
  );
}

/**
 * The intersection type takes null out of `notice`, which spares the page a check of its own.
 */
function NoticePage({
  notice,
  signedIn,
  themeId,
  checking,
  onCheck,
  onDismiss,
  onContinueOffline,
}: AvailabilityNoticeProps & { notice: ServerAvailabilityNotice }) {
  // TypeScript narrows `notice` through this constant, which is what lets `notice.status` be read
  // further down. It has to stay a `const` comparison on `kind` for that to work.
  const maintenance = notice.kind === 'maintenance';
  // The theme provider lies further in, so the colours come from the theme that it has reported.
  const { colors } = useMemo(() => resolveAppTheme(themeId), [themeId]);
  // Hooks have to run on every render, so the clock is asked for every kind and only its argument
  // differs. The time is used for the maintenance countdown alone.
  const words = wordsFor(notice, signedIn, useClock(maintenance ? Number.POSITIVE_INFINITY : 0));
  const tint = maintenance ? accentWash(colors) : colors.infoTint;
  const accent = maintenance ? colors.brandDark : colors.info;
  // Zero hides the row about coins, so it appears only for a signed-in user in a maintenance that
  // compensates: 50 gives a row naming 50 coins, while a signed-out visitor gets none.
  const coins = maintenance && signedIn ? notice.status.compensationCoins : 0;
  // The status bar is translucent and the page runs beneath it, so the insets are added to the
  // page's own padding at both ends.
  const { top, bottom } = useSafeAreaInsets();

  // The second button depends on two things. In a maintenance it leads to the offline content and
  // is left out for a signed-out visitor, who can then only check again; for the other kinds it is
  // always there and closes the notice. The frame about offline activities follows the same rule
  // of maintenance plus sign-in.
  return (
    <ScrollView
      style={{ backgroundColor: colors.bg }}
      contentContainerStyle={[styles.page, { paddingTop: top + spacing.xl, paddingBottom: bottom + spacing.xl }]}
    >
      <StatusBar barStyle="dark-content" backgroundColor="transparent" translucent />
      <View aria-modal style={[styles.card, { backgroundColor: colors.surface }]}>
        {words.icon ? (
          <View style={[styles.bubble, { backgroundColor: tint }]}>
            <Icon name={words.icon} size={40} color={accent} />
          </View>
        ) : (
          <AppImage
            source={maintenancePicture}
            accessibilityLabel="珀珀带着工具箱陪你等待维护完成"
            style={styles.picture}
          />
        )}
        <View style={[styles.badge, { backgroundColor: tint }]}>
          <Text style={[styles.badgeText, { color: pageText(accent, colors) }]}>{words.badge}</Text>
        </View>
        <Text accessibilityRole="header" style={[styles.title, { color: colors.ink }]}>
          {words.title}
        </Text>
        <Text style={[styles.message, { color: colors.inkSoft }]}>{words.message}</Text>
        <View style={[styles.box, { backgroundColor: colors.cardTint }]}>
          {maintenance ? <Icon name="time-outline" size={18} color={colors.muted} /> : null}
          <Text style={[styles.boxText, { color: colors.inkSoft }]}>{words.box}</Text>
        </View>
        {coins > 0 ? (
          <View style={styles.row}>
            <Icon name="gift-outline" size={18} color={colors.gold} />
            <Text style={[styles.boxText, { color: colors.inkSoft }]}>
              {`维护完成后，服务端会自动补发 ${coins} 金币，不需要你重复操作。`}
            </Text>
          </View>
        ) : null}
        {maintenance && signedIn ? (
          <View style={[styles.offline, { borderColor: colors.line }]}>
            <Text style={[styles.offlineTitle, { color: colors.ink }]}>维护时也能陪你做这些</Text>
            <Text style={[styles.boxText, { color: colors.muted }]}>
              本地珀珀笔记和已经缓存的词卡/练习可以继续使用；若当前已有专注倒计时，也可以继续计时，联网后再完成同步或结算。
            </Text>
          </View>
        ) : null}
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="重新检查服务器状态"
          accessibilityState={{ disabled: checking, busy: checking }}
          disabled={checking}
          onPress={onCheck}
          style={({ pressed }) => [styles.button, { backgroundColor: colors.brand }, pressed && styles.pressed]}
        >
          {checking ? (
            <ActivityIndicator size="small" color={colors.onBrand} />
          ) : (
            <Icon name="refresh" size={18} color={colors.onBrand} />
          )}
          <Text style={[styles.buttonText, { color: colors.onBrand }]}>{checking ? '正在检查…' : '重新检查'}</Text>
        </Pressable>
        {!maintenance || signedIn ? (
          <Pressable
            accessibilityRole="button"
            onPress={maintenance ? onContinueOffline : onDismiss}
            style={({ pressed }) => [styles.button, { backgroundColor: accentWash(colors) }, pressed && styles.pressed]}
          >
            <Text style={[styles.buttonText, { color: colors.brandDark }]}>
              {maintenance ? '继续使用离线内容' : '返回当前页面'}
            </Text>
          </Pressable>
        ) : null}
        <Text style={[styles.footer, { color: colors.muted }]}>{words.footer}</Text>
      </View>
    </ScrollView>
  );
}

/**
 * Holds sizes and spacing but no colours, which the page adds inline from the theme it resolves
 * itself. `flexGrow` on `page` makes the content at least as tall as the scroll view, so a short
 * card sits in the middle and a tall one can still be scrolled.
 */
const styles = createThemedStyles(() => ({
  page: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: spacing.xl },
  card: {
    width: '100%',
    maxWidth: 440,
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.xxl,
    borderRadius: radius.xl,
    ...shadow.card,
  },
  picture: { width: 168, height: 142 },
  bubble: { width: 88, height: 88, alignItems: 'center', justifyContent: 'center', borderRadius: radius.pill },
  badge: { paddingHorizontal: spacing.md, paddingVertical: spacing.xs, borderRadius: radius.pill },
  badgeText: { fontSize: font.small, fontWeight: font.w_semibold },
  title: { fontSize: font.h1, lineHeight: 30, fontWeight: font.w_bold, textAlign: 'center' },
  message: { fontSize: font.body, lineHeight: 22, textAlign: 'center' },
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    alignSelf: 'stretch',
    padding: spacing.md,
    borderRadius: radius.md,
  },
  row: { flexDirection: 'row', gap: spacing.sm, alignSelf: 'stretch', paddingHorizontal: spacing.md },
  boxText: { flex: 1, fontSize: font.small, lineHeight: 19 },
  offline: { alignSelf: 'stretch', gap: spacing.xs, padding: spacing.md, borderWidth: 1, borderRadius: radius.md },
  offlineTitle: { fontSize: font.body, fontWeight: font.w_semibold },
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.sm,
    alignSelf: 'stretch',
    minHeight: 48,
    borderRadius: radius.md,
  },
  buttonText: { fontSize: font.h3, fontWeight: font.w_semibold },
  pressed: { opacity: 0.85 },
  footer: { fontSize: font.small, lineHeight: 19, textAlign: 'center' },
}));
