import { useState } from 'react';
import { Text } from 'react-native';
import { AppActionSheet, AppBottomSheet, Button, Card, font, ScrollableModalCard, useAppDialog } from '@/components/ui';
import { AppAlert } from '@/components/ui/AppAlert';
import { AppTimePicker } from '@/components/ui/AppTimePicker';
import { SettingsDisclosure } from '@/components/ui/disclosures';
import { OptionSelector, PickerModal, type PickerOption } from '@/components/ui/pickers';
import { useAppTheme } from '@/components/ui/ThemeProvider';
import { createThemedStyles } from '@/components/ui/theme';
import { KitPiece, KitRow } from './KitPiece';

const MESSAGE = '删除后，这条记录和它的图片都不能恢复。已经分享出去的图片不受影响。';
const nothing = () => {};

/** What lies over a page. */
export function KitLayers() {
  return (
    <>
      <Dialogs />
      <Alerts />
      <Sheets />
      <Pickers />
    </>
  );
}

function Dialogs() {
  const { showDialog, showNotice, confirmDialog, dialog } = useAppDialog();
  const [answer, setAnswer] = useState('');
  async function ask(destructive: boolean) {
    const confirmed = await confirmDialog(
      destructive
        ? { title: '删除这条记录？', message: MESSAGE, destructive, confirmLabel: '删除' }
        : { title: '开始专注？', confirmLabel: '开始' },
    );
    setAnswer(confirmed ? '已确认' : '没有确认');
  }
  return (
    <KitPiece name="useAppDialog" use={`页面自己的弹窗；答案在弹窗消失后才执行。${answer}`}>
      <KitRow>
        {(['default', 'success', 'warning', 'danger'] as const).map((tone) => (
          <Button
            key={tone}
            size="sm"
            variant="secondary"
            label={`通知 ${tone}`}
            onPress={() => showNotice({ tone, title: '已经保存', message: '明天早上八点，珀珀会提醒你。' })}
          />
        ))}
        <Button size="sm" variant="secondary" label="确认" onPress={() => ask(false)} />
        <Button size="sm" variant="secondary" label="确认删除" onPress={() => ask(true)} />
        <Button
          size="sm"
          variant="secondary"
          label="三个按钮"
          onPress={() =>
            showDialog({
              title: '要保存这次练习吗？',
              icon: 'bookmark-outline',
              message: `${MESSAGE}\n\n`.repeat(12),
              actions: [
                { label: '保存并退出', icon: 'save-outline' },
                { label: '导出（暂不可用）', disabled: true },
                { label: '继续练习', cancel: true },
              ],
            })
          }
        />
        <Button
          size="sm"
          variant="secondary"
          label="列表"
          onPress={() =>
            showDialog({
              title: '怎么记录？',
              message: '选一种最顺手的。',
              layout: 'list',
              actions: [
                { label: '拍照', icon: 'camera-outline', description: '小票、课件、手写笔记都可以' },
                { label: '从相册选', icon: 'image-outline' },
                { label: '清空草稿', icon: 'trash-outline', tone: 'danger' },
                { label: '取消', cancel: true },
              ],
            })
          }
        />
      </KitRow>
      {dialog}
    </KitPiece>
  );
}

function Alerts() {
  return (
    <KitPiece name="AppAlert" use="没有页面的代码也能询问；一个接一个出现">
      <Button
        size="sm"
        variant="secondary"
        label="两条提醒"
        onPress={() => {
          AppAlert.alert('需要照片权限', '请允许澄屿保存图片，之后再试一次。', [
            { text: '稍后', style: 'cancel' },
            { text: '打开应用设置' },
          ]);
          AppAlert.alert('清空回收站？', undefined, [
            { text: '取消', style: 'cancel' },
            { text: '清空', style: 'destructive' },
          ]);
        }}
      />
    </KitPiece>
  );
}

function Sheets() {
  useAppTheme();
  const [open, setOpen] = useState<'sheet' | 'actions' | 'card' | null>(null);
  const close = () => setOpen(null);
  const paragraphs = Array.from({ length: 12 }, (_, at) => (
    <Text key={String(at)} style={styles.text}>{`${at + 1}. ${MESSAGE}`}</Text>
  ));
  return (
    <KitPiece name="AppBottomSheet · AppActionSheet · ScrollableModalCard" use="选择、阅读，而不离开当前页面">
      <KitRow>
        <Button size="sm" variant="secondary" label="底部面板" onPress={() => setOpen('sheet')} />
        <Button size="sm" variant="secondary" label="操作列表" onPress={() => setOpen('actions')} />
        <Button size="sm" variant="secondary" label="居中卡片" onPress={() => setOpen('card')} />
      </KitRow>
      <SettingsDisclosure title="提醒方式" summary="每天 08:00，震动但不响铃">
        {paragraphs}
      </SettingsDisclosure>
      <AppBottomSheet
        visible={open === 'sheet'}
        title="使用说明"
        subtitle="大约一分钟读完"
        closeLabel="完成"
        onClose={close}
        footer={<Button full label="我知道了" onPress={close} />}
      >
        {paragraphs}
      </AppBottomSheet>
      <AppActionSheet
        visible={open === 'actions'}
        title="这条计划"
        cancelLabel="先不动"
        onClose={close}
        onSelect={close}
        actions={[
          { key: 'move', label: '改到明天', description: '提醒一起挪过去', icon: 'calendar-outline' },
          { key: 'share', label: '分享给同学', icon: 'share-social-outline', disabled: true },
          { key: 'mute', label: '静音提醒', icon: 'notifications-off-outline', tone: 'muted' },
          { key: 'remove', label: '删除计划', icon: 'trash-outline', tone: 'danger' },
        ]}
      />
      <ScrollableModalCard
        visible={open === 'card'}
        title="本周总结"
        subtitle="9 月 1 日至 7 日"
        onClose={close}
        footer={<Button full label="收进笔记" onPress={close} />}
      >
        {paragraphs}
      </ScrollableModalCard>
    </KitPiece>
  );
}

const SUBJECTS: PickerOption[] = [
  ['内科学', '临床医学 / 心血管、呼吸、消化'],
  ['外科学', '临床医学'],
  ['妇产科学', '临床医学'],
  ['儿科学', '临床医学'],
  ['病理生理学', '基础医学 / 水、电解质代谢紊乱与酸碱平衡失调'],
  ['药理学', '基础医学'],
  ['医学微生物学', '基础医学'],
  ['流行病学', '公共卫生'],
  ['核医学', '本学期未开放'],
].map(([label, sub]) => ({ key: label, label, sub, disabled: label === '核医学' }));

const MOODS: PickerOption[] = ['不限心情', '平静', '有点累', '很开心', '紧张'].map((label) => ({ key: label, label }));

function Pickers() {
  const [subject, setSubject] = useState('药理学');
  const [mood, setMood] = useState('不限心情');
  const [time, setTime] = useState('08:05');
  const [open, setOpen] = useState<'list' | 'time' | null>(null);
  const close = () => setOpen(null);
  return (
    <KitPiece name="OptionSelector · PickerModal · AppTimePicker" use="超过 8 个选项时出现搜索">
      <Card>
        <OptionSelector label="科目" options={SUBJECTS} selected={subject} onSelect={({ key }) => setSubject(key)} />
        <OptionSelector label="老师" options={[]} selected="" onSelect={nothing} disabled placeholder="先选科目" />
      </Card>
      <KitRow>
        <OptionSelector compact label="心情" options={MOODS} selected={mood} onSelect={({ key }) => setMood(key)} />
        <OptionSelector
          compact
          label="科目"
          options={SUBJECTS}
          selected={subject}
          onSelect={({ key }) => setSubject(key)}
        />
      </KitRow>
      <KitRow>
        <Button size="sm" variant="secondary" label="列表选择" onPress={() => setOpen('list')} />
        <Button size="sm" variant="secondary" icon="time-outline" label={time} onPress={() => setOpen('time')} />
      </KitRow>
      <PickerModal
        visible={open === 'list'}
        variant="list"
        title="选择心情"
        options={MOODS}
        selected={mood}
        onSelect={setMood}
        onClose={close}
      />
      {open === 'time' ? (
        <AppTimePicker
          value={time}
          onCancel={close}
          onConfirm={(next) => {
            setTime(next);
            close();
          }}
        />
      ) : null}
    </KitPiece>
  );
}

const styles = createThemedStyles((colors) => ({
  text: { marginBottom: 12, fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
}));
