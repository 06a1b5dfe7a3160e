/*
 * Shows tabs, chips, fields and setting rows as working controls inside one KitSection. Each
 * control reads a local state value and writes it back through its own callback, so no setting is
 * stored beyond this component. Some states are shared on purpose or reused by several rows, which
 * means that one tap can change more than one sample.
 */
import { useState } from 'react';
import { View } from 'react-native';
import {
  Button,
  Card,
  CheckRow,
  ChipRow,
  ErrorLine,
  NavRow,
  ProgressBar,
  RadioRow,
  RoundButton,
  RowGroup,
  SearchField,
  StepperRow,
  SwitchRow,
  Tabs,
  TextLink,
  useToast,
} from '@/components/ui';
import { KitRow, KitSection } from './KitSection';

/**
 * The const assertion keeps the values as literals, so they fit the 'mine' | 'partner' state that
 * Tabs reads and sets.
 */
const TABS = [
  { value: 'mine', label: '我的周期', icon: 'person-outline' },
  { value: 'partner', label: '关怀伴侣', icon: 'heart-outline' },
] as const;
/**
 * The email entry carries available: false to show a choice that is listed but not on offer. Its
 * value still belongs to the state's union type.
 */
const WAYS = [
  { value: 'phone', label: '手机号' },
  { value: 'email', label: '邮箱', available: false },
  { value: 'password', label: '密码' },
] as const;
/**
 * The array position becomes the value, so Sunday is 0 and Saturday 6, the same numbering as
 * Date.getDay. The initial day of 1 therefore selects 周一.
 */
const DAYS = ['周日', '周一', '周二', '周三', '周四', '周五', '周六'].map((label, value) => ({ value, label }));

const nothing = () => {};

export function KitRows() {
  const [tab, setTab] = useState<'mine' | 'partner'>('mine');
  const [way, setWay] = useState<'phone' | 'email' | 'password'>('phone');
  const [day, setDay] = useState(1);
  const [query, setQuery] = useState('');
  // Shared by the checkbox, the weather switch and both radio rows, so changing one moves them
  // all. The disabled switch shows the opposite value, and the two radio rows test on and !on,
  // which keeps exactly one of them selected.
  const [on, setOn] = useState(true);
  // Feeds both the progress bar and the stepper. At the initial 6 the bar has 6 of 15, or 40
  // percent. The stepper's atLeast flag turns true at 3 and its atMost flag at 15, the same figure
  // as the bar's max, so the two should change together.
  const [times, setTimes] = useState(6);
  // The hook gives back a function and an element. The element has to stay in the returned markup,
  // since calling showToast from the button does not itself place anything in this tree.
  const { showToast, toast } = useToast();
  return (
    <KitSection title="分页与设置" note="同一件事的几面用分页，一行只选一个用标签，设置一行说一件事。">
      <Tabs choices={TABS} chosen={tab} onChoose={setTab} />
      <Card tone="solid" style={{ gap: 16 }}>
        <Tabs choices={WAYS} chosen={way} onChoose={setWay} />
        <ChipRow label="每周哪天" choices={DAYS} chosen={day} onChoose={setDay} />
        <SearchField value={query} onChangeText={setQuery} placeholder="搜索计划…" />
        <ProgressBar label="本周计划" value={times} max={15} />
        <CheckRow label="我已满 18 周岁，并同意用户协议" checked={on} onChange={setOn} />
        <ErrorLine text="验证码不正确或已过期，请重新获取。" />
        <TextLink label="换个方式" onPress={nothing} />
      </Card>
      <RowGroup title="学习与提醒">
        <NavRow icon="paw-outline" title="悬浮搭子" value="已开启" onPress={nothing} />
        <NavRow
          icon="key-outline"
          title="AI 密钥（自带）"
          subtitle="填自己申请的密钥，解锁需要模型的功能"
          attention
          onPress={nothing}
        />
        <SwitchRow icon="flower-outline" title="天气变化时提醒我" value={on} onValueChange={setOn} />
        <SwitchRow
          icon="aperture-outline"
          title="桌面图标跟随珀珀装扮"
          subtitle="关闭后桌面保持默认绿芽图标；装扮仍作用于悬浮珀珀和小组件"
          value={!on}
          disabled
          onValueChange={nothing}
        />
        <View role="radiogroup" aria-label="到点还没完成时">
          <RadioRow title="只提醒一次" subtitle="到点响一次就结束。" selected={on} onPress={() => setOn(true)} />
          <RadioRow title="持续提醒" selected={!on} onPress={() => setOn(false)} />
        </View>
        <StepperRow
          title="每天最多"
          subtitle="所有场景合计"
          value={`${times} 次`}
          atLeast={times <= 3}
          atMost={times >= 15}
          onStep={(by) => setTimes(times + by)}
        />
        <NavRow icon="medkit-outline" title="医疗急救 120" external tone="danger" last onPress={nothing} />
      </RowGroup>
      <KitRow name="RoundButton">
        <RoundButton label="刷新" icon="refresh-outline" onPress={nothing} />
        <RoundButton label="刷新" icon="refresh-outline" disabled onPress={nothing} />
        <RoundButton label="正在刷新" icon="refresh-outline" busy onPress={nothing} />
      </KitRow>
      <KitRow name="useToast">
        <Button
          label="说一句话"
          size="sm"
          variant="secondary"
          onPress={() => showToast('已加入复习提醒，明天这个点提醒你～')}
        />
      </KitRow>
      {toast}
    </KitSection>
  );
}
