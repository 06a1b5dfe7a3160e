import { useState } from 'react';
import { Text, View } from 'react-native';
import {
  Button,
  ChipRow,
  createThemedStyles,
  font,
  StepperRow,
  SwitchRow,
  Tabs,
  TextField,
  TextLink,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import type { CycleCare } from '@/contracts/wellbeingCare';
import { localDayKey } from '@/core/days';
import { estimateCycleCalendar, nextCycleCareOccurrence } from '@/wellbeing/cycle';
import { CycleEstimateCard } from './CycleEstimateCard';
import { GuideBox, Hint, Rows, SettingsCard } from './parts';
import type { CareSettings } from './useCareSettings';

export type CareTab = 'self' | 'partner';
type Props = { care: CareSettings };

const WEEKDAYS = ['周日', '周一', '周二', '周三', '周四', '周五', '周六'].map((label, value) => ({ value, label }));

type CareSectionProps = Props & { tab: CareTab; onChooseTab(tab: CareTab): void };

/** Care around the user's own cycle, or a weekly thought for a partner, and the button that saves both. */
export function CareSection({ care, tab, onChooseTab }: CareSectionProps) {
  useAppTheme();
  const [methodOpen, setMethodOpen] = useState(false);
  const { cycle, partner, loading, saving, unsaved, save } = care;
  const { width, fontScale } = useResponsiveLayout();
  const roomy = width >= 380 * fontScale;
  const on = (enabled: boolean) => (enabled ? ' · 已开启' : '');
  return (
    <>
      <SettingsCard
        icon="flower-outline"
        title="珀珀周期关怀"
        right={
          <Button
            size="sm"
            variant="secondary"
            icon="information-circle-outline"
            label={methodOpen ? '收起' : '怎么算'}
            accessibilityLabel="查看周期推算方法"
            onPress={() => setMethodOpen(!methodOpen)}
          />
        }
      >
        {methodOpen ? <GuideBox title="这是日历估算，不是身体监测" text={METHOD} /> : null}
        <Tabs
          choices={[
            { value: 'self', label: `我的周期${on(cycle.enabled)}`, icon: roomy ? 'person-outline' : undefined },
            { value: 'partner', label: `关怀伴侣${on(partner.enabled)}`, icon: roomy ? 'heart-outline' : undefined },
          ]}
          chosen={tab}
          onChoose={onChooseTab}
        />
        {tab === 'self' ? <OwnCycle care={care} /> : <Partner care={care} />}
      </SettingsCard>
      <Button
        full
        size="lg"
        variant={unsaved ? 'primary' : 'secondary'}
        label={saving ? '保存中…' : unsaved ? '保存关怀设置' : '关怀设置已保存'}
        disabled={!unsaved || loading || saving}
        onPress={save}
      />
    </>
  );
}

const METHOD = [
  '下次经期约等于“最近一次经期首日＋平均周期”；估算排卵日放在下次经期前约 14 天附近，可能受孕窗口显示为其前 5 天至后 1 天。',
  '压力、疾病、旅行、产后与哺乳、青春期或围绝经期、激素药物等都可能让周期变化。请勿把图示用于避孕、确认怀孕、备孕结论或疾病判断。',
].join('\n\n');

const STEPPERS = [
  { field: 'cycleLengthDays', title: '周期长度', least: 21, most: 45 },
  { field: 'advanceDays', title: '提前提醒', least: 0, most: 7 },
  { field: 'periodLengthDays', title: '通常持续天数', least: 1, most: 10 },
] as const;

function OwnCycle({ care: { cycle, changeCycle, loading, saving } }: Props) {
  useAppTheme();
  return (
    <>
      <Rows>
        <SwitchRow
          last
          title="我的周期关怀"
          subtitle="只根据你主动填写的数据生成提醒与估算图。"
          value={cycle.enabled}
          disabled={loading || saving}
          onValueChange={(enabled) => changeCycle(enabled ? { enabled } : { enabled, lastPeriodStart: null })}
        />
      </Rows>
      <Hint text="珀珀可提前 0–7 天提醒，并在估算日期当天再关心一次。图示会随日期和你填写的平均周期更新，但不保证实际经期或排卵日期。" />
      {cycle.enabled ? <CycleForm cycle={cycle} change={changeCycle} /> : null}
    </>
  );
}

function CycleForm({ cycle, change }: { cycle: CycleCare; change(changes: Partial<CycleCare>): void }) {
  useAppTheme();
  const next = nextCycleCareOccurrence(cycle, Date.now());
  const estimate = estimateCycleCalendar(cycle);
  const stepper = ({ field, title, least, most }: (typeof STEPPERS)[number], last = false) => (
    <StepperRow
      last={last}
      title={title}
      value={`${cycle[field]} 天`}
      atLeast={cycle[field] <= least}
      atMost={cycle[field] >= most}
      onStep={(step) => change({ [field]: cycle[field] + step })}
    />
  );
  const [length, advance, period] = STEPPERS;
  return (
    <>
      <TextField
        label="最近一次开始日期"
        placeholder="YYYY-MM-DD"
        keyboardType="numbers-and-punctuation"
        maxLength={10}
        value={cycle.lastPeriodStart ?? ''}
        onChangeText={(text) => change({ lastPeriodStart: text.trim() || null })}
        right={<TextLink label="今天" onPress={() => change({ lastPeriodStart: localDayKey() })} />}
      />
      <Rows>
        {stepper(length)}
        {stepper(advance, true)}
      </Rows>
      {next ? <Hint text={`下次估算日期：${next.predictedStart}（会提前 ${cycle.advanceDays} 天提醒）`} /> : null}
      <Rows>{stepper(period, true)}</Rows>
      {estimate ? <CycleEstimateCard estimate={estimate} /> : null}
      <TimeField value={cycle.reminderTime} onChange={(reminderTime) => change({ reminderTime })} />
      <Rows>
        <SwitchRow
          last
          title="锁屏隐私文案"
          subtitle="开启后通知不出现“生理期”等字样，默认开启。"
          value={cycle.discreetMode}
          onValueChange={(discreetMode) => change({ discreetMode })}
        />
      </Rows>
      <GuideBox
        title="珀珀会这样关心你"
        text="提前准备常用卫生用品，尽量规律作息；当天注意保暖、补水和适当休息。若疼痛明显、出血异常或持续不适，请及时就医。"
      />
    </>
  );
}

const TimeField = ({ value, onChange }: { value: string; onChange(time: string): void }) => (
  <TextField
    label="提醒时间（24 小时制）"
    placeholder="20:00"
    keyboardType="numbers-and-punctuation"
    maxLength={5}
    value={value}
    onChangeText={onChange}
  />
);

function Partner({ care: { partner, changePartner, loading, saving } }: Props) {
  useAppTheme();
  return (
    <>
      <Rows>
        <SwitchRow
          last
          title="伴侣关怀提醒"
          subtitle="保存你选择的星期和时间，提醒你主动询问。"
          value={partner.enabled}
          disabled={loading || saving}
          onValueChange={(enabled) => changePartner({ enabled })}
        />
      </Rows>
      <Hint text="这里不记录对方身份、周期或健康信息，也不会替对方推算经期或排卵。若对方愿意分享日期，请尊重其选择并由对方使用自己的周期工具。" />
      {partner.enabled ? (
        <>
          <View style={styles.field}>
            <Text style={styles.label}>每周哪天</Text>
            <ChipRow
              label="每周哪天"
              choices={WEEKDAYS}
              chosen={partner.weekday}
              onChoose={(weekday) => changePartner({ weekday })}
            />
          </View>
          <TimeField value={partner.reminderTime} onChange={(reminderTime) => changePartner({ reminderTime })} />
          <GuideBox
            title="珀珀给你的建议"
            text="先问“今天身体舒服吗，需要我做什么吗？”可以提供热水、休息、陪伴或代买用品等选项，但让对方自己选择。先倾听，不用“是不是生理期”解释情绪，也不要强迫照顾。"
          />
        </>
      ) : null}
    </>
  );
}

const styles = createThemedStyles((colors) => ({
  field: { gap: 6 },
  label: { fontSize: font.small, lineHeight: 18, fontWeight: font.w_medium, color: colors.inkSoft },
}));
