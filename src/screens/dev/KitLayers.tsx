/*
 * Opens dialogs, alerts, sheets and a form so that their layout and stacking can be tried by hand.
 * Dialogs are requested through the object from useAppDialog and appear in the element it
 * supplies, which is rendered last. The three sheets follow one local state, while alerts go
 * through AppAlert and need no element here. A sheet can start the confirmation as well, which
 * puts a dialog over an open layer.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import {
  AppAlert,
  AppBottomSheet,
  type AppDialogRequest,
  Button,
  createThemedStyles,
  FormSheet,
  font,
  ScrollableModalCard,
  TextField,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import { KitRow, KitSection } from './KitSection';

/**
 * Twelve copies make the text long enough to test scrolling; the long dialog, the bottom sheet and
 * the card all use it.
 */
const LONG = '停用后，这台手机上的草稿和图片会一起清掉，云端的记录会保留三十天。'.repeat(12);

/**
 * The keys serve as button labels and the buttons follow the order of the entries. Between them
 * the requests cover different tones, a list layout, disabled actions, descriptions and a cancel
 * action.
 */
const DIALOGS: Record<string, AppDialogRequest> = {
  成功: {
    title: '保存好了',
    message: '图片已经放进相册。',
    tone: 'success',
    actions: [{ label: '知道了', cancel: true, tone: 'primary' }],
  },
  提醒: {
    title: '手机快没有空间了',
    message: '还剩 120 MB。清理一些照片之后，离线语音才能继续下载。',
    tone: 'warning',
    actions: [
      { label: '稍后', cancel: true },
      { label: '去清理', icon: 'folder' },
    ],
  },
  很长: {
    title: '停用账号之前，请把这几件事看完',
    message: LONG,
    tone: 'danger',
    actions: [
      { label: '先不停用', cancel: true },
      { label: '我已经看完，继续停用账号', tone: 'danger' },
      { label: '导出我的全部记录', icon: 'download', disabled: true },
    ],
  },
  列表: {
    title: '这条计划',
    message: '心血管内科 · 今天 20:00',
    layout: 'list',
    actions: [
      { label: '改到明天', icon: 'time-outline', description: '时间不变，提醒也跟着走' },
      { label: '分享给同学', icon: 'share-social-outline', disabled: true, description: '联网后可用' },
      { label: '不再提醒', tone: 'neutral' },
      { label: '删除', icon: 'alert-circle-outline', tone: 'danger' },
      { label: '取消', cancel: true },
    ],
  },
};

export function KitLayers() {
  useAppTheme();
  // The returned object holds both the calls and the element to render. Without dialog.dialog in
  // the output, the requests would have nowhere on this page to appear.
  const dialog = useAppDialog();
  // One value for three layers: opening one replaces another, and null closes whichever is open.
  const [open, setOpen] = useState<'sheet' | 'card' | 'form' | null>(null);
  // Shared by the closing handlers and the buttons inside the layers; nothing is saved, so
  // finishing and cancelling come to the same thing.
  const close = () => setOpen(null);

  // Used by the 确认 button on the page and by the button inside the bottom sheet. It leaves open
  // untouched, so the sheet is still there when the dialog goes.
  async function ask() {
    // Waits for the answer, so the notice that follows cannot compete with the question for the
    // same dialog.
    const sure = await dialog.confirmDialog({
      title: '删除这条笔记？',
      message: '删掉就找不回来了。',
      destructive: true,
      confirmLabel: '删除',
    });
    // A truthy answer gives 已经删除, a falsy one 还留着. Only the wording differs; nothing is deleted.
    dialog.showNotice({ title: sure ? '已经删除' : '还留着' });
  }

  function alerts() {
    // The two alerts are requested back to back without waiting for a press, so the second arrives
    // while the first is still unanswered.
    AppAlert.alert('需要照片权限', '请允许澄屿保存图片，之后再试一次。', [
      { text: '稍后', style: 'cancel' },
      { text: '打开应用设置' },
    ]);
    // Passes no buttons, which also exercises what AppAlert shows by default.
    AppAlert.alert('第二条', '第一条关掉之后才出现。');
  }

  return (
    <KitSection title="浮在页面上的" note="返回键和 Esc 只关最上面的一层，焦点回到打开它的按钮。">
      <KitRow name="useAppDialog">
        {Object.entries(DIALOGS).map(([name, request]) => (
          <Button key={name} label={name} size="sm" variant="secondary" onPress={() => dialog.showDialog(request)} />
        ))}
        <Button label="确认" size="sm" variant="secondary" onPress={() => void ask()} />
      </KitRow>
      <KitRow name="AppAlert · AppBottomSheet · ScrollableModalCard · FormSheet">
        <Button label="两条消息" size="sm" variant="secondary" onPress={alerts} />
        <Button label="抽屉" size="sm" variant="secondary" onPress={() => setOpen('sheet')} />
        <Button label="长卡片" size="sm" variant="secondary" onPress={() => setOpen('card')} />
        <Button label="填表" size="sm" variant="secondary" onPress={() => setOpen('form')} />
      </KitRow>
      <AppBottomSheet
        visible={open === 'sheet'}
        title="复习安排"
        subtitle="改动马上生效"
        closeLabel="完成"
        onClose={close}
        footer={<Button label="恢复默认安排" variant="ghost" full onPress={close} />}
      >
        <Text style={styles.text}>{LONG}</Text>
        <Button label="在上面再开一层" size="sm" onPress={() => void ask()} />
      </AppBottomSheet>
      <ScrollableModalCard
        visible={open === 'card'}
        title="这一周的复习"
        subtitle="12 月 14 日至 20 日"
        onClose={close}
        footer={<Button label="开始" full onPress={close} />}
      >
        <Text style={styles.text}>{LONG}</Text>
      </ScrollableModalCard>
      <FormSheet visible={open === 'form'} title="给搭子取名" onClose={close}>
        <Text style={styles.text}>点旁边不会关掉，写到一半的字不会丢。</Text>
        <TextField label="名字" value="珀珀" />
        <Button label="就叫这个" full onPress={close} />
        <Button label="取消" variant="ghost" full onPress={close} />
      </FormSheet>
      {dialog.dialog}
    </KitSection>
  );
}

/**
 * The line height of 24 keeps the repeated text readable, and the margin separates it from the
 * button or field below.
 */
const styles = createThemedStyles((colors) => ({
  text: { marginBottom: 12, color: colors.inkSoft, fontSize: font.body, lineHeight: 24 },
}));
