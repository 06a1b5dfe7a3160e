import { Text, View } from 'react-native';
import { ActivityCountdownText } from '@/components/pet/ActivityCountdownText';
import { EducationOutfitProgressCard } from '@/components/pet/EducationOutfitProgressCard';
import {
  AppBottomSheet,
  type AppDialogApi,
  Button,
  createThemedStyles,
  font,
  ProgressBar,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { PetJob } from '@/contracts/pet';
import { useLast } from '@/core/react';
import { costsOf, jobState, minutesOf } from '@/home/jobs';
import { activityStops, type PetAction, petActions, studyStart, workStart } from '@/home/petActions';
import { petNameOf } from '@/home/petChanges';
import { type ActivityRequest, mipoActiveActivity } from '@/pet/careRecovery';
import { canStartStudy, educationLabel, educationProgressLabel } from '@/pet/catalogPolicy';
import { finishedSchoolText, type StudySubject, studyStage } from '@/pet/studyStage';
import type { Home } from '../useHomePet';

export type ActivityPanel = 'work' | 'study' | 'rest';

type PanelProps = {
  home: Home;
  busy: boolean;
  act(title: string, action: PetAction): Promise<void>;
  dialog: AppDialogApi;
  /** Offers the care that is needed first, and tells whether any is. */
  explainRecovery(kind: ActivityRequest['kind'], staminaRequired?: number): boolean;
  onClose(): void;
};
export type ActivitySheetProps = PanelProps & { visible: boolean; panel: ActivityPanel | null };

const TITLES: Record<ActivityPanel, string> = {
  work: '打工 · 赚金币',
  study: '自习 · 升学历',
  rest: '休息 · 回精力',
};
const PANELS = { work: WorkPanel, study: StudyPanel, rest: RestPanel };

/** What the pet does right now, to look at, to end, or to begin anew. */
export function ActivitySheet({ visible, panel, ...props }: ActivitySheetProps) {
  useAppTheme();
  const kind = useLast(panel).last ?? 'rest';
  const Panel = PANELS[kind];
  return (
    <AppBottomSheet visible={visible} title={TITLES[kind]} onClose={props.onClose} spoken={{ backdrop: '关闭面板' }}>
      {props.home.readOnly ? (
        <Text style={styles.text}>当前展示上次同步的目录，仅供查看；联网刷新后可继续操作。</Text>
      ) : null}
      <Panel {...props} />
    </AppBottomSheet>
  );
}

/** Ends what runs; the time that is left stands beside it. */
function StopRow({ label, endsAt, busy, onPress }: { label: string; endsAt: number; busy: boolean; onPress(): void }) {
  useAppTheme();
  return (
    <View style={styles.stop}>
      <ActivityCountdownText active prefix="还剩 " targetMs={endsAt} style={styles.remaining} />
      <Button label={label} variant="danger" loading={busy} onPress={onPress} />
    </View>
  );
}

function WorkPanel({ home, busy, act, dialog, explainRecovery }: PanelProps) {
  useAppTheme();
  const { pet, catalog, readOnly } = home;
  const jobs = catalog.jobs.map((job) => ({ job, state: jobState(catalog, pet, job) }));
  const [open, later] = [jobs.filter(({ state }) => !state.locked), jobs.filter(({ state }) => state.locked)];

  function start(job: PetJob) {
    if (explainRecovery('work', job.staminaCost)) return;
    const { canStart, reason } = jobState(catalog, pet, job);
    if (canStart) void act('打工', workStart(job.id));
    else dialog.showNotice({ title: '暂时不能打工', message: reason, tone: 'warning' });
  }
  const row = ({ job, state }: (typeof jobs)[number]) => {
    const running = pet.isWorking && pet.workingJobId === job.id;
    const reason = !running && state.reason;
    return (
      <View key={job.id} style={[styles.card, state.locked && styles.faint]}>
        <View style={styles.fill}>
          <Text style={styles.title}>{job.name}</Text>
          <Text style={styles.text}>{`${minutesOf(job.durationMs)} 分钟 · +${job.coinReward} 金币`}</Text>
          <Text style={styles.text}>{costsOf(job)}</Text>
          {reason ? <Text style={styles.warning}>{`🔒 ${reason}`}</Text> : null}
        </View>
        {running ? (
          <StopRow label="停止" endsAt={pet.workEndsAt} busy={busy} onPress={() => void act(...activityStops.work)} />
        ) : (
          <Button
            size="sm"
            label="开始"
            accessibilityLabel={`开始${job.name}`}
            disabled={busy || readOnly || state.locked}
            onPress={() => start(job)}
          />
        )}
      </View>
    );
  };
  return (
    <>
      <Text style={styles.heading}>⭐ 当前可做</Text>
      {open.length > 0 ? (
        open.map(row)
      ) : (
        <Text style={styles.text}>{`暂时没有可做的工作，先照顾好${petNameOf(pet)}的状态吧～`}</Text>
      )}
      {later.length > 0 ? <Text style={styles.heading}>未来职业 · 解锁后可做</Text> : null}
      {later.map(row)}
    </>
  );
}

const SUBJECT_SIGNS: Record<StudySubject['state'], string> = { completed: '✅', current: '📖', ahead: '🔒' };

function StudyPanel({ home, busy, act, dialog, explainRecovery, onClose }: PanelProps) {
  useAppTheme();
  const { pet, catalog, readOnly } = home;
  const { policy, done, required, subjects } = studyStage(catalog, pet);
  const highest = catalog.policy?.educationOrder?.at(-1) === pet.education;
  const current = subjects.findIndex(({ state }) => state === 'current');

  function start(subject: StudySubject) {
    if (explainRecovery('study', policy?.staminaCost)) return;
    if (canStartStudy(catalog, pet)) void act('自习', studyStart(policy ? subject.name : undefined));
    else {
      const message = '当前阶段暂时不能开始，请刷新后查看。';
      dialog.showNotice({ title: '暂时不能学习', message, tone: 'warning' });
    }
  }
  const detailOf = (subject: StudySubject, index: number) => {
    if (subject.state === 'completed') return '已完成';
    if (subject.state === 'current') return `${subject.learned}/${subject.lessons} 学时`;
    if (index === current + 1) return `完成"${subjects[current].name}"后解锁`;
    const before = subjects.slice(0, index).reduce((sum, { lessons }) => sum + lessons, 0);
    return `还需 ${Math.max(0, before - done)} 学时解锁`;
  };
  return (
    <>
      <EducationOutfitProgressCard pet={pet} catalog={catalog} readOnly={readOnly} onBeforeOpen={onClose} />
      {highest && policy && done >= required ? (
        <Text style={styles.text}>{`🎓 ${finishedSchoolText(petNameOf(pet))}`}</Text>
      ) : (
        <>
          <Text style={styles.heading}>{`自习 · ${educationLabel(catalog, pet.education)}`}</Text>
          <Text style={styles.text}>
            {policy
              ? `每次 ${minutesOf(policy.durationMs)} 分钟 · ${costsOf(policy)}`
              : '具体时长与状态消耗由服务端校验。'}
          </Text>
          {subjects.map((subject, index) => (
            <View key={subject.name} style={[styles.card, subject.state === 'ahead' && styles.faint]}>
              <View style={styles.fill}>
                <Text style={styles.title}>{`${SUBJECT_SIGNS[subject.state]} ${subject.name}`}</Text>
                <Text style={styles.text}>{detailOf(subject, index)}</Text>
                {subject.state === 'current' ? (
                  <ProgressBar label={subject.name} value={subject.learned} max={Math.max(1, subject.lessons)} />
                ) : null}
              </View>
              {subject.state !== 'current' ? null : pet.isStudying ? (
                <StopRow
                  label="停止"
                  endsAt={pet.studyEndsAt}
                  busy={busy}
                  onPress={() => void act(...activityStops.study)}
                />
              ) : (
                <Button size="sm" label="开始" disabled={busy || readOnly} onPress={() => start(subject)} />
              )}
            </View>
          ))}
          <Text style={styles.text}>
            {`${educationProgressLabel(catalog, pet)} · 还需 ${Math.max(0, required - done)} 次自习升学`}
          </Text>
        </>
      )}
    </>
  );
}

function restText({ pet, catalog: { policy } }: Home): string {
  const running = mipoActiveActivity(pet);
  if (running && running.key !== 'rest') return `🔒 ${petNameOf(pet)}正在忙，先停下当前的事才能休息`;
  if (pet.isResting) return '正在休息，时间到了会自动醒来～';
  if (!policy?.restDurationMs) return '休息会逐步恢复状态；具体时长与恢复量由服务端校验。';
  const gains = `${policy.restStaminaRecovery ?? '—'} 精力和 ${policy.restSpiritRecovery ?? '—'} 心情`;
  return `完整休息 ${minutesOf(policy.restDurationMs)} 分钟，逐步恢复约 ${gains}。也可以在「饱腹度 → 喂食」里补给。`;
}

function RestPanel({ home, busy, act, explainRecovery }: PanelProps) {
  useAppTheme();
  const { pet, readOnly } = home;
  return (
    <>
      <View style={{ gap: 6 }}>
        <Text style={styles.title}>{`精力 ${Math.round(pet.stamina)}/${pet.maxStamina}`}</Text>
        <ProgressBar label="精力" value={pet.stamina} max={pet.maxStamina} />
      </View>
      <Text style={styles.text}>{restText(home)}</Text>
      {pet.isResting ? (
        <StopRow label="叫醒" endsAt={pet.restEndsAt} busy={busy} onPress={() => void act(...activityStops.rest)} />
      ) : (
        <Button
          full
          label="开始休息"
          loading={busy}
          disabled={readOnly || pet.isStudying || pet.isWorking}
          onPress={() => {
            if (!explainRecovery('rest')) void act('休息', petActions.restStart);
          }}
        />
      )}
    </>
  );
}

const styles = createThemedStyles((colors) => ({
  heading: { fontSize: font.body, fontWeight: font.w_bold, color: colors.ink },
  card: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  faint: { opacity: 0.62 },
  fill: { flexGrow: 1, flexShrink: 1, flexBasis: 160, gap: 4 },
  title: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  text: { fontSize: font.small, lineHeight: 20, color: colors.inkSoft },
  warning: { fontSize: font.small, lineHeight: 20, color: colors.warning },
  stop: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: spacing.md },
  remaining: { fontSize: font.small, fontVariant: ['tabular-nums'], color: colors.muted },
}));
