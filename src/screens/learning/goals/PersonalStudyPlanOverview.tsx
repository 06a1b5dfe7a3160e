/*
 * Lays out a personal study plan from top to bottom: headline progress, today's steps, how the
 * coaching loop stands, the route of phases, progress by subject and the settings. The plan comes
 * in as a prop and is only read; opening a step, refreshing, changing the date and retuning go
 * back to the parent through callbacks. Local state is limited to which folds are open. The flag
 * for new evidence drives both the success banner and the last step of the loop, so the two agree.
 * The roadmap and the subject list are exported and take plain data, so they can be drawn without
 * the full plan.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import {
  Button,
  Card,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  ProgressBar,
  RoundButton,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type {
  PersonalStudyPlan,
  PersonalStudyPlanAction,
  PersonalStudyPlanPhase,
  PersonalStudyPlanSubject,
} from '@/contracts/learning/studyPlan';
import { Badge, Fold, text } from './parts';
import {
  personalStudyPlanCurrentStation,
  personalStudyPlanEvidenceLabel,
  personalStudyPlanFoundationLabel,
  personalStudyPlanPhaseLabel,
  personalStudyPlanSourceLabel,
  personalStudyPlanSubjectDetail,
} from './planDraft';

/**
 * Rounds first and then clamps to 0–100, so text and bar get the same whole number: 66.5 gives 67,
 * 104.6 gives 100 and -3 gives 0. A value of 99.6 already reads as 100.
 */
const shownPercent = (value: number) => Math.min(100, Math.max(0, Math.round(value)));

type PersonalStudyPlanOverviewProps = {
  plan: PersonalStudyPlan;
  refreshing: boolean;
  /** The last look found new evidence. */
  progressUpdated: boolean;
  /**
   * Receives the whole action rather than its id, so the parent can route on its details without
   * looking it up again.
   */
  onOpenAction(action: PersonalStudyPlanAction): void;
  onRefresh(): void;
  onEditDate(): void;
  onRetune(): void;
};

/**
 * Sets the order of the sections and passes each the part of the plan it needs; Today gets all
 * props because it also uses the refresh state and two callbacks. The settings fold starts closed,
 * and its summary shows the target date, daily minutes and foundation level so they can be read
 * without opening it.
 */
export function PersonalStudyPlanOverview(props: PersonalStudyPlanOverviewProps) {
  const { plan, progressUpdated, onEditDate, onRetune } = props;
  const { colors } = useAppTheme();
  const [settingsOpen, setSettingsOpen] = useState(false);
  const { goal, profile, overallProgress } = plan;
  return (
    <>
      <Hero plan={plan} />
      {progressUpdated ? (
        <View accessibilityRole="alert" style={[text.line, styles.success]}>
          <Icon name="checkmark-circle" size={iconSize.lg} color={colors.success} />
          <Text style={[text.small, text.fill]}>刚才的学习已形成新证据，掌握度、今日安排和下一步已经重新计算。</Text>
        </View>
      ) : null}
      <Today {...props} />
      <CoachLoop plan={plan} progressUpdated={progressUpdated} />
      <Card style={text.stack}>
        <Text accessibilityRole="header" style={text.title}>
          你的路线
        </Text>
        <StudyPlanRoadmap phases={plan.phases} milestones={plan.milestones} currentPhaseId={plan.currentPhaseId} />
      </Card>
      <Card style={text.stack}>
        <View>
          <Text accessibilityRole="header" style={text.title}>
            科目进度
          </Text>
          <Text style={text.small}>
            {`${personalStudyPlanEvidenceLabel(overallProgress.evidenceSufficiency)} · 共 ${overallProgress.evidenceCount} 条证据`}
          </Text>
        </View>
        <StudyPlanSubjectProgress subjects={plan.subjects} />
      </Card>
      <Fold
        title="目标与设置"
        summary={`${goal.targetDate} · 每天 ${profile.dailyMinutes} 分钟 · ${personalStudyPlanFoundationLabel(profile.foundationLevel)}`}
        open={settingsOpen}
        onToggle={() => setSettingsOpen(!settingsOpen)}
      >
        <View style={text.wrap}>
          <Button label="修改目标日期" variant="secondary" onPress={onEditDate} />
          <Button label="重新调整计划" variant="secondary" onPress={onRetune} />
        </View>
        <Text style={text.small}>日期变化会重排同一目标的阶段，不会另建第二份学习计划。</Text>
      </Fold>
    </>
  );
}

/**
 * The goal title is left out when the plan title already begins with it, so the same words do not
 * appear twice. The day count sits in one accessible element, which lets a screen reader speak the
 * number and its unit together.
 */
function Hero({ plan }: { plan: PersonalStudyPlan }) {
  useAppTheme();
  const { personalization, goal } = plan;
  // Worked out once and used for both the figure and the bar, so they cannot differ. The remaining
  // days below get their own lower limit: a plan 2 days past its date shows 0, not -2.
  const percent = shownPercent(plan.overallProgress.percent);
  return (
    <Card style={text.stack}>
      <View style={text.line}>
        <View style={text.fill}>
          <Text style={text.eyebrow}>{personalStudyPlanSourceLabel(plan)}</Text>
          <Text accessibilityRole="header" style={text.headline}>
            {personalization.planTitle}
          </Text>
          {personalization.planTitle.startsWith(goal.title) ? null : <Text style={text.small}>{goal.title}</Text>}
        </View>
        <View accessible accessibilityLabel={`还有 ${Math.max(0, plan.daysRemaining)} 天`} style={styles.days}>
          <Text style={styles.daysCount}>{Math.max(0, plan.daysRemaining)}</Text>
          <Text style={text.small}>天</Text>
        </View>
      </View>
      <View style={text.line}>
        <Text style={[text.small, text.fill]}>{`整体进度 · ${personalStudyPlanCurrentStation(plan)}`}</Text>
        <Text style={text.strong}>{percent}%</Text>
      </View>
      <ProgressBar label="整体进度" value={percent} />
      <Text style={text.body}>{personalization.phaseIntro}</Text>
    </Card>
  );
}

/**
 * Keeps the actions in the order the plan gives them and draws each as a finished row or as a card
 * with a start button. The refresh button is disabled while a refresh runs, but the start buttons
 * stay usable.
 */
function Today({ plan, refreshing, onOpenAction, onRefresh }: PersonalStudyPlanOverviewProps) {
  const { colors } = useAppTheme();
  const { actions, state } = plan.today;
  // The first pending action is the one to do next; it gets the highlighted card and the primary
  // button. With statuses completed, pending, pending, that is the second action. It is undefined
  // when nothing is pending, including when the list is empty, and the closing message below
  // relies on that.
  const lead = actions.find(({ status }) => status === 'pending');
  return (
    <Card style={text.stack}>
      <View style={text.line}>
        <View style={text.fill}>
          <Text accessibilityRole="header" style={text.title}>
            今日学习安排
          </Text>
          <Text style={text.small}>{plan.personalization.todayEncouragement}</Text>
        </View>
        <RoundButton label="刷新今日学习安排" icon="refresh" disabled={refreshing} onPress={onRefresh} />
      </View>
      {actions.map((action) => {
        const { id, title, description, durationMinutes, status } = action;
        // Any status other than pending takes the finished form, so a new status in the contract
        // would read as completed here until it gets a branch of its own.
        if (status !== 'pending') {
          return (
            <View key={id} accessible accessibilityLabel={`${title} 已完成`} style={[text.line, styles.done]}>
              <Icon name="checkmark-circle" size={iconSize.lg} color={colors.success} />
              <Text numberOfLines={1} style={[text.body, text.fill]}>
                {title}
              </Text>
              <Text style={text.small}>已完成</Text>
            </View>
          );
        }
        // Compared by reference, which works because lead was found in this same array. Mapping
        // over copied actions would lose the highlight on every card.
        return (
          <View key={id} style={[styles.action, action === lead && styles.lead]}>
            <Text style={text.strong}>{title}</Text>
            <Text style={text.small}>{description}</Text>
            <View style={text.line}>
              <Text style={[text.small, text.fill]}>{durationMinutes} 分钟</Text>
              <Button
                label="开始这一步"
                size="sm"
                variant={action === lead ? 'primary' : 'secondary'}
                accessibilityLabel={`开始 ${title}，约 ${durationMinutes} 分钟`}
                onPress={() => onOpenAction(action)}
              />
            </View>
          </View>
        );
      })}
      {state === 'completed' || !lead ? (
        <View style={[text.line, styles.success]}>
          <Icon name="sparkles-outline" size={iconSize.lg} color={colors.success} />
          <View style={text.fill}>
            <Text style={text.strong}>今天的安排已完成</Text>
            <Text style={text.small}>新证据已记下，明天会继续按你的节奏安排。</Text>
          </View>
        </View>
      ) : (
        <Text style={text.small}>进度只按真实作答、复习和知识练习计算，勾掉普通提醒不会变。</Text>
      )}
    </Card>
  );
}

/**
 * Turns the plan into four steps: goal, evidence, action and rearrangement. Each step has its own
 * done flag, so a later one can be ticked while an earlier one is still open. For example,
 * finished actions without new evidence tick the third step but not the fourth.
 */
function CoachLoop({ plan, progressUpdated }: { plan: PersonalStudyPlan; progressUpdated: boolean }) {
  const { colors } = useAppTheme();
  const [open, setOpen] = useState(false);
  const { evidenceCount } = plan.overallProgress;
  // The full list is needed here, not just the first entry: its length goes into the summary and
  // decides whether the action step is done, while its first title names what comes next. An empty
  // day counts as done, as it does in Today.
  const pending = plan.today.actions.filter(({ status }) => status === 'pending');
  // Labels serve as React keys and must stay distinct. Position gives the number in the dot until
  // the step is done, when a tick replaces it; with 0 pieces of evidence the second dot shows 2.
  const steps = [
    { label: '目标', value: plan.goal.title, done: true },
    {
      label: '证据',
      value: evidenceCount > 0 ? `已记录 ${evidenceCount} 条真实学习结果` : '完成第一步后建立掌握起点',
      done: evidenceCount > 0,
    },
    { label: '行动', value: pending.at(0)?.title ?? '今天的行动已经完成', done: pending.length === 0 },
    {
      label: '重排',
      value: progressUpdated ? '刚刚已按新结果更新' : '复测完成后自动更新下一步',
      done: progressUpdated,
    },
  ];
  return (
    <Fold
      title="你的教练正在这样工作"
      summary={`${evidenceCount} 条真实证据 · ${pending.length > 0 ? `今日还差 ${pending.length} 步` : '今日行动已完成'}`}
      accessibilityLabel="学习教练闭环"
      open={open}
      onToggle={() => setOpen(!open)}
    >
      {steps.map(({ label, value, done }, index) => (
        <View key={label} style={text.line}>
          <View style={[styles.dot, done && styles.dotDone]}>
            {done ? (
              <Icon name="checkmark" size={iconSize.sm} color={colors.onBrand} />
            ) : (
              <Text style={text.small}>{index + 1}</Text>
            )}
          </View>
          <Text style={text.strong}>{label}</Text>
          <Text numberOfLines={2} style={[text.small, text.fill]}>
            {value}
          </Text>
        </View>
      ))}
    </Fold>
  );
}

/**
 * Milestones come as one flat list for all phases and are matched to their phase by phaseId while
 * drawing. One whose phaseId matches no phase is not shown.
 */
type StudyPlanRoadmapProps = {
  phases: readonly PersonalStudyPlanPhase[];
  milestones: PersonalStudyPlan['milestones'];
  /**
   * May be null, in which case only a phase's own status can mark it as current.
   */
  currentPhaseId: string | null;
};

/**
 * Draws the phases as a vertical route in the order given, without sorting by date. Each stop has
 * a dot on the rail and a card with its dates and milestones.
 */
export function StudyPlanRoadmap({ phases, milestones, currentPhaseId }: StudyPlanRoadmapProps) {
  const { colors } = useAppTheme();
  return (
    <View role="list">
      {phases.map(({ id, kind, title, startDate, endDate, status }, index) => {
        // Either the plan's pointer or the phase's own status is enough to mark the current stop,
        // so the marker still appears when just one of them is set.
        const here = id === currentPhaseId || status === 'current';
        // Being current outranks being completed. A phase with status completed that the plan
        // still points to is shown as the current stop, so icon, spoken text and colours all tell
        // one story.
        const done = !here && status === 'completed';
        const label = personalStudyPlanPhaseLabel(kind);
        // Goes into the accessibility label because sighted users read the same standing from the
        // icon and colour. The connecting track further down is drawn after every stop but the
        // last, so three phases get two tracks, and it is coloured only once its phase is done.
        const standing = here ? '当前站' : done ? '已完成' : '未开始';
        return (
          <View
            key={id}
            role="listitem"
            accessibilityLabel={`${label}阶段，${title}，${standing}`}
            aria-current={here ? 'step' : undefined}
            style={styles.phase}
          >
            <View style={styles.rail}>
              <View style={[styles.dot, (here || done) && styles.dotDone]}>
                <Icon
                  name={here ? 'navigate' : done ? 'checkmark' : 'ellipse'}
                  size={here ? iconSize.md : iconSize.sm}
                  color={here || done ? colors.onBrand : colors.faint}
                />
              </View>
              {index < phases.length - 1 ? <View style={[styles.track, done && styles.dotDone]} /> : null}
            </View>
            <View style={[styles.action, text.fill, styles.station, here && styles.lead]}>
              <View style={text.wrap}>
                <Text style={text.eyebrow}>{label}站</Text>
                {here ? <Badge label="当前站" /> : null}
              </View>
              <Text style={text.strong}>{title}</Text>
              <Text style={text.small}>{`${startDate} — ${endDate}`}</Text>
              {milestones
                .filter(({ phaseId }) => phaseId === id)
                .map((milestone) => {
                  // Depends on the milestone's own status, not on that of its phase, so a
                  // completed phase can still show an open flag and the current one can show a
                  // tick.
                  const reached = milestone.status === 'completed';
                  return (
                    <View key={milestone.id} style={text.line}>
                      <Icon
                        name={reached ? 'checkmark-circle' : 'flag-outline'}
                        size={iconSize.md}
                        color={reached ? colors.success : colors.muted}
                      />
                      <Text style={[text.small, text.fill]}>{milestone.title}</Text>
                    </View>
                  );
                })}
            </View>
          </View>
        );
      })}
    </View>
  );
}

/**
 * One row per subject, in the order given and keyed by nodeId, which must therefore be unique in
 * the list. An empty list leaves an empty container with no message.
 */
export function StudyPlanSubjectProgress({ subjects }: { subjects: readonly PersonalStudyPlanSubject[] }) {
  useAppTheme();
  return (
    <View role="list" style={styles.subjects}>
      {subjects.map((subject) => {
        // The same rounded and limited number feeds the spoken label, the figure and the bar. The
        // weight in the caption is only rounded, not limited, so 33.4 reads as 33%; as each
        // subject is rounded separately, the shown weights need not add up to exactly 100.
        const percent = shownPercent(subject.progressPercent);
        // Kept in a variable because both the spoken label and the visible caption use it, so
        // screen reader users hear the same detail that is shown.
        const detail = personalStudyPlanSubjectDetail(subject);
        return (
          <View
            key={subject.nodeId}
            role="listitem"
            accessibilityLabel={`${subject.name}，进度 ${percent}%，${detail}`}
            style={styles.subject}
          >
            <View style={text.line}>
              <View style={[text.wrap, text.fill]}>
                <Text style={text.strong}>{subject.name}</Text>
                {subject.selfReportedPriority ? <Badge tone="gold" label="起点关注" /> : null}
              </View>
              <Text style={text.strong}>{percent}%</Text>
            </View>
            <Text style={text.small}>{`${detail} · 下一阶段占 ${Math.round(subject.weightPercent)}%`}</Text>
            <ProgressBar label={`${subject.name}的进度`} value={percent} />
          </View>
        );
      })}
    </View>
  );
}

/**
 * Some entries are shared across sections: action frames both today's cards and the roadmap stops,
 * lead highlights the next step as well as the current stop, and dotDone fills finished dots and
 * tracks. In each case the second style must come later in the style array, since later entries
 * override earlier ones.
 */
const styles = createThemedStyles((colors) => ({
  days: {
    minWidth: 68,
    height: 68,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    backgroundColor: colors.brandTint,
  },
  daysCount: { fontSize: font.h1, fontVariant: ['tabular-nums'], fontWeight: font.w_bold, color: colors.brandDark },
  success: { padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.successTint },
  done: { minHeight: 44, paddingHorizontal: spacing.md },
  action: { gap: 6, padding: spacing.md, borderWidth: 1, borderColor: colors.line, borderRadius: radius.md },
  lead: { borderColor: colors.brand, backgroundColor: colors.brandTint },
  dot: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    backgroundColor: colors.brandTintStrong,
  },
  dotDone: { backgroundColor: colors.brand },
  phase: { flexDirection: 'row', gap: spacing.md },
  rail: { alignItems: 'center' },
  track: { flex: 1, width: 2, backgroundColor: colors.line },
  station: { marginBottom: spacing.md },
  subjects: { gap: spacing.lg },
  subject: { gap: 6 },
}));
