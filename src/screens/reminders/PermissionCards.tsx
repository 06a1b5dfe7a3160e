/*
 * Shows two cards, one for access to the system calendar and one for the app's own notifications,
 * each with a button that asks for permission and another that opens the calendar or sends a test.
 * Both draw on one `allowed` state, which `refresh` fills. The handlers that ask for a permission
 * or send the test wait for `refresh` before they show a dialog, so the card behind the dialog is
 * already current. The cards keep no state and get their texts and handlers as props.
 */
import { useIsFocused } from '@react-navigation/native';
import { useState } from 'react';
import { Text, View } from 'react-native';
import {
  AppAlert,
  type AppDialogApi,
  Button,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { links } from '@/native/links';
import { useForegroundTask } from '@/native/useForegroundTask';
import {
  getNotificationPermissionGranted,
  requestNotificationPermissionInteractive,
  sendTestNotification,
} from '@/notifications/reminderChannel';
import {
  getSystemCalendarPermissionGranted,
  openSystemCalendarApp,
  requestSystemCalendarPermission,
} from '@/notifications/systemCalendar';
import { Explained, SettingsCard } from './parts';

/**
 * The settings open without being waited for, and a failure to open them is dropped. Nothing is
 * read again here, because `usePermissions` does that when the user returns.
 */
const offerAppSettings = (title: string, message: string) =>
  AppAlert.alert(title, message, [
    { text: '取消', style: 'cancel' },
    { text: '去设置', onPress: () => void links.openAppSettings().catch(() => undefined) },
  ]);

/**
 * Two paths share this notice: a permission answer that is neither granted nor denied, and a
 * calendar app that does not open.
 */
const NO_CALENDAR = {
  title: '没有找到系统日历',
  tone: 'warning',
  message: '这台设备没有可打开的系统日历应用。创建计划时可改用“仅保存 + 普通通知”。',
} as const;

/** What the phone lets the app do. It is read anew whenever the user comes back, perhaps from the system's settings. */
function usePermissions() {
  // Until the first reading ends, both cards show their texts for missing access, even where
  // access was given before.
  const [allowed, setAllowed] = useState({ notifications: false, calendar: false });
  async function refresh() {
    // The two readings run side by side and are set together. A calendar reading that fails counts
    // as not granted, so it cannot hold back the answer about notifications.
    const [notifications, calendar] = await Promise.all([
      getNotificationPermissionGranted(),
      getSystemCalendarPermissionGranted().catch(() => false),
    ]);
    setAllowed({ notifications, calendar });
  }
  useForegroundTask(refresh, useIsFocused());
  return { allowed, refresh };
}

/** Access to the phone's calendar, and notifications with a way to try them. */
export function PermissionCards({ showNotice }: Pick<AppDialogApi, 'showNotice'>) {
  const { allowed, refresh } = usePermissions();

  async function enableCalendarAccess() {
    const answer = await requestSystemCalendarPermission();
    await refresh();
    if (answer === 'granted') {
      showNotice({
        title: '日历访问已开启',
        tone: 'success',
        message:
          '以后选择“系统日历”的计划会直接创建；在澄屿修改、完成或删除时，也会同步对应日程。澄屿只管理本安装创建的条目。',
      });
    } else if (answer === 'denied') {
      // After a denial the app's settings are offered as the way to grant access later.
      offerAppSettings('需要日历访问权限', '没有授权时，澄屿不会读取或改动系统日历。你可以到应用设置中重新开启。');
    } else {
      // Whatever is neither granted nor denied is treated as a device with no calendar to use.
      showNotice(NO_CALENDAR);
    }
  }

  async function openCalendarManager() {
    // A rejected call and an answer of false end in the same notice. When the calendar opens,
    // nothing is shown here.
    if (!(await openSystemCalendarApp().catch(() => false))) showNotice(NO_CALENDAR);
  }

  async function enableNotifications() {
    const answer = await requestNotificationPermissionInteractive();
    await refresh();
    if (answer === 'granted') {
      showNotice({
        title: '通知权限已开启',
        tone: 'success',
        message: '系统公告、学习结果和其他澄屿通知可以正常显示。计划可以选择系统日历或澄屿普通通知。',
      });
    } else if (answer === 'denied_permanently') {
      // Only a permanent denial gets a message, since the system will not show its own dialog
      // again. After another refusal the card just keeps its button, and the user can press it
      // once more.
      offerAppSettings('需要去系统设置开启', '系统不再弹授权框了，可以到应用设置中手动打开通知。');
    }
  }

  async function testNotification() {
    const answer = await sendTestNotification();
    await refresh();
    showNotice(
      answer === 'sent'
        ? {
            title: '测试通知已发送',
            tone: 'success',
            message: '约 2 秒后会显示一条普通澄屿通知。它只用于测试澄屿通知，不代表系统日历是否保存成功。',
          }
        : {
            title: '还没有通知权限',
            tone: 'warning',
            message: '请先开启通知权限；这不会影响已经保存在系统日历中的提醒。',
          },
    );
  }

  return (
    <>
      <PermissionCard
        icon="calendar-outline"
        title="系统日历"
        allowed={allowed.calendar}
        status={allowed.calendar ? '日历访问已开启' : '尚未授权日历访问'}
        about="系统日历使用说明"
        explanation="首次授权后，澄屿可以直接新增、更新和删除自己创建的系统日程，不再每次跳到日历确认。澄屿不会修改其他应用或你手动创建的日程。"
        allow={allowed.calendar ? '日历权限已开启' : '授权日历访问'}
        onAllow={enableCalendarAccess}
        other="查看系统日历"
        onOther={openCalendarManager}
      />
      <PermissionCard
        icon="notifications-outline"
        title="澄屿普通通知"
        allowed={allowed.notifications}
        status={allowed.notifications ? '通知权限已开启' : '尚未开启通知权限'}
        about="提醒送达方式说明"
        explanation="用于系统公告、学习生成结果、考试陪伴、专注结束，以及你明确选择或系统应用不可用时的计划提醒；它不是持续响铃。"
        allow={allowed.notifications ? '通知权限已开启' : '开启通知权限'}
        onAllow={enableNotifications}
        other="发送测试通知"
        onOther={testNotification}
      />
    </>
  );
}

/**
 * `allow` and `other` are the button labels that belong to `onAllow` and `onOther`, while `about`
 * and `explanation` fill the row that opens. The handlers return promises so that the card can
 * catch their failures.
 */
type PermissionCardProps = {
  icon: IconName;
  title: string;
  allowed: boolean;
  status: string;
  about: string;
  explanation: string;
  allow: string;
  onAllow(): Promise<void>;
  other: string;
  onOther(): Promise<void>;
};

/**
 * Icons and colours follow `allowed`, but the wording comes from the props, so the caller has to
 * keep the two in step. The first button stays enabled once access is given, and pressing it asks
 * again.
 */
function PermissionCard({ icon, title, allowed, status, about, explanation, ...actions }: PermissionCardProps) {
  const { colors } = useAppTheme();
  // Makes a press handler that returns nothing out of one that returns a promise. A rejection ends
  // here, without a notice and without becoming an unhandled one.
  const quietly = (action: () => Promise<void>) => () => void action().catch(() => undefined);
  return (
    <SettingsCard icon={icon} title={title}>
      <View style={[styles.status, allowed && styles.allowed]}>
        <Icon
          name={allowed ? 'checkmark-circle' : 'alert-circle-outline'}
          size={iconSize.sm}
          color={allowed ? colors.success : colors.warning}
        />
        <Text style={[styles.statusText, allowed && styles.allowedText]}>{status}</Text>
      </View>
      <Explained title={about} text={explanation} />
      <View style={styles.actions}>
        <Button
          label={actions.allow}
          icon={allowed ? 'checkmark' : 'key-outline'}
          variant="secondary"
          onPress={quietly(actions.onAllow)}
          style={styles.action}
        />
        <Button label={actions.other} variant="ghost" onPress={quietly(actions.onOther)} style={styles.action} />
      </View>
    </SettingsCard>
  );
}

/**
 * The base entries have the warning look, and `allowed` and `allowedText` stand later in the style
 * arrays to override the colours. The two buttons share a row when 150 + 150 and the gap fit;
 * otherwise they wrap, and each grows to the full width.
 */
const styles = createThemedStyles((colors) => ({
  status: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: spacing.md,
    paddingVertical: 6,
    borderRadius: radius.pill,
    backgroundColor: colors.warningTint,
  },
  allowed: { backgroundColor: colors.successTint },
  statusText: { fontSize: font.small, lineHeight: 18, fontWeight: font.w_medium, color: colors.warning },
  allowedText: { color: colors.successText },
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  action: { flexGrow: 1, flexBasis: 150 },
}));
