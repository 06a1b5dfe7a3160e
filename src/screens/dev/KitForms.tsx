/*
 * Shows text fields, selector rows and pickers with values held in local state. A selector row
 * names the overlay to open, and the picker writes its result back into the state the row
 * displays. The option selectors are the exception: they take their options directly and are not
 * steered by the shared open state. The subject can be set from both a selector and the grouped
 * modal.
 */
import { useState } from 'react';
import {
  AppDatePicker,
  AppTimePicker,
  Card,
  OptionSelector,
  PickerModal,
  type PickerOption,
  SelectorRow,
  TextField,
} from '@/components/ui';
import { KitRow, KitSection } from './KitSection';

/**
 * Mixes entries with and without a second line, a long one and a disabled one, so that the pickers
 * meet each case.
 */
const SUBJECTS: PickerOption[] = [
  { key: '', label: '不限科目' },
  { key: 'cardio', label: '心血管内科', sub: '内科学 / 循环系统' },
  { key: 'lungs', label: '呼吸内科', sub: '内科学 / 呼吸系统' },
  { key: 'kidneys', label: '肾脏内科', sub: '内科学 / 泌尿系统与水电解质平衡' },
  { key: 'surgery', label: '普通外科', sub: '外科学' },
  { key: 'bones', label: '骨科', sub: '外科学 / 运动系统' },
  { key: 'mothers', label: '妇产科学' },
  { key: 'children', label: '儿科学' },
  { key: 'skin', label: '皮肤与性病学', sub: '即将开放', disabled: true },
  { key: 'images', label: '医学影像学', sub: '辅助检查' },
];
/**
 * The group is the part of sub before the first space: '内科学 / 循环系统' gives 内科学, and '外科学' has no
 * space and stays whole. Entries without sub fall under 其他. The disabled entry's sub is a notice,
 * so 即将开放 becomes a group of its own.
 */
const GOALS = SUBJECTS.map((subject) => ({ ...subject, group: subject.sub?.split(' ')[0] ?? '其他' }));
/**
 * Key and label are the same string, so the mood state starts from a label and still matches an
 * option.
 */
const MOODS: PickerOption[] = ['不限心情', '平静', '开心', '有点累', '想休息'].map((label) => ({ key: label, label }));

export function KitForms() {
  const [name, setName] = useState('小满');
  const [note, setNote] = useState('');
  const [subject, setSubject] = useState('cardio');
  const [mood, setMood] = useState('不限心情');
  // A 24-hour text of hours and minutes, shown in the row as it stands and passed to the time
  // picker unchanged.
  const [time, setTime] = useState('07:30');
  // Year, month and day with leading zeros, the same form as the picker's firstDay. The starting
  // value lies after that bound of 2026-09-10.
  const [day, setDay] = useState('2026-09-27');
  // One value for four overlays, so at most one of them is open and null closes whichever it was.
  // The two modals stay mounted and follow visible; the date and time pickers are mounted only
  // while open, so each opening starts afresh from the current value.
  const [open, setOpen] = useState<'time' | 'day' | 'list' | 'groups' | null>(null);
  return (
    <KitSection title="输入与选择" note="全应用只有一种输入框：输入法组词时不提交、不丢字。">
      <Card tone="solid" style={{ gap: 16 }}>
        <TextField label="昵称" value={name} onChangeText={setName} hint="最多 12 个字" maxLength={12} />
        <TextField label="密码" value="quiet-pond" secureTextEntry error="密码至少 12 位" />
        <TextField label="学校" value="" placeholder="不能修改" editable={false} />
        <TextField label="今天想记点什么" value={note} onChangeText={setNote} placeholder="写一句就够了" multiline />
      </Card>
      <Card tone="solid">
        <SelectorRow label="提醒时间" value={time} onPress={() => setOpen('time')} />
        <SelectorRow label="考试日期" value={day} onPress={() => setOpen('day')} />
        <SelectorRow label="学习目标" value="按分类选择" onPress={() => setOpen('groups')} />
        <SelectorRow label="提醒方式" value="浮窗与声音，手机静音时只震动一下" onPress={() => setOpen('list')} />
        <SelectorRow label="学校" value="登录后可选" disabled onPress={() => {}} />
        <OptionSelector label="科目" options={SUBJECTS} selected={subject} onSelect={({ key }) => setSubject(key)} />
      </Card>
      <Card tone="solid">
        <KitRow name="compact">
          <OptionSelector compact label="心情" options={MOODS} selected={mood} onSelect={({ key }) => setMood(key)} />
          <OptionSelector compact label="科目" options={SUBJECTS} selected="" onSelect={() => {}} />
        </KitRow>
      </Card>
      <PickerModal
        visible={open === 'list'}
        variant="list"
        title="选择心情"
        options={MOODS}
        selected={mood}
        onSelect={setMood}
        onClose={() => setOpen(null)}
      />
      <PickerModal
        visible={open === 'groups'}
        title="选择学习目标"
        subtitle="按考试阶段与医学课程分类，选择后再细化课程组和科目。"
        icon="school-outline"
        options={GOALS}
        selected="kidneys"
        onSelect={setSubject}
        onClose={() => setOpen(null)}
      />
      {open === 'day' ? (
        <AppDatePicker
          value={day}
          firstDay="2026-09-10"
          onCancel={() => setOpen(null)}
          onConfirm={(next) => {
            // The day changes only on confirmation; cancelling closes the picker and leaves the
            // old value in the row.
            setDay(next);
            setOpen(null);
          }}
        />
      ) : null}
      {open === 'time' ? (
        <AppTimePicker
          value={time}
          onCancel={() => setOpen(null)}
          onConfirm={(next) => {
            // Works like the date: the new time is stored first, then the shared state is cleared,
            // which unmounts the picker.
            setTime(next);
            setOpen(null);
          }}
        />
      ) : null}
    </KitSection>
  );
}
