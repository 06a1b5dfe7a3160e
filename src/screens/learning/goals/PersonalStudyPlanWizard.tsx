/*
 * Walks the user through five questions in a bottom sheet and hands the finished draft to
 * onSubmit. One draft, held in the wizard, is the only store of answers: each question reads it
 * and writes it back through change or setDraft, so moving between steps loses nothing. The step
 * number picks the heading, the question and the check that must pass before moving on. Picking a
 * program makes the parent load its subjects, which come back as props and are used only when they
 * belong to the program in the draft.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import {
  AppBottomSheet,
  AppDatePicker,
  Button,
  Chip,
  createThemedStyles,
  DisclosureNote,
  ErrorLine,
  font,
  ProgressBar,
  RadioRow,
  RowGroup,
  radius,
  SelectorRow,
  spacing,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import { localDayKey, shiftDayKey } from '@/core/days';
import { learningGoalDateLabel } from '@/learning/goalDates';
import { text } from './parts';
import {
  emptyPersonalStudyPlanDraft,
  type FoundationLevel,
  isPersonalStudyPlanDraftComplete,
  PERSONAL_STUDY_PLAN_DAILY_MINUTE_CHOICES,
  PERSONAL_STUDY_PLAN_WIZARD_STEPS,
  type PersonalStudyPlanDraft,
  personalStudyPlanStepIssue,
  type StudyPlanSubjectOption,
  selectAllStudyPlanSubjects,
  selectStudyPlanWeakSubject,
  toggleStudyPlanSubject,
} from './planDraft';
import type { PlanRouteParams } from './useGoalsPage';

type ProgramOption = { id: string; name: string; domainName: string };

type PersonalStudyPlanWizardProps = {
  programs: readonly ProgramOption[];
  routeParams: PlanRouteParams;
  /**
   * Read only at mount and taken whole, so the preset program and the default date are ignored
   * when it is given. A later change of this prop has no effect.
   */
  initialDraft?: PersonalStudyPlanDraft | null;
  /** The plan is made for a goal that stays as it is. */
  lockGoalDefinition?: boolean;
  subjects: readonly StudyPlanSubjectOption[];
  /**
   * The program that subjects was loaded for. While it differs from the program in the draft, the
   * list is treated as empty.
   */
  subjectsProgramId: string | null;
  subjectsLoading: boolean;
  subjectsError: string | null;
  /**
   * While true, neither the back button nor closing the sheet does anything, so the wizard stays
   * up until the request has ended.
   */
  submitting: boolean;
  /**
   * Asks the parent to load the subjects of a program. It is called when the program in the draft
   * changes, at mount if one is already known, and again with the same id when the user retries a
   * failed load.
   */
  onProgramChange(programId: string): void;
  onDismiss(): void;
  onSubmit(draft: PersonalStudyPlanDraft): void;
};

/**
 * Headings by step index. The order must match QUESTIONS and the step numbers that
 * personalStudyPlanStepIssue checks, otherwise a question shows under the wrong title or is held
 * to another question's rule.
 */
const STEPS = [
  { title: '你准备学什么', body: '先选最近最重要的一项，之后仍可调整。' },
  { title: '目标日期', body: '它只是安排节奏的锚点，不是对结果的承诺。' },
  { title: '每天留多少时间', body: '按能稳定做到的量来，今日安排不会超过它。' },
  { title: '这次覆盖哪些科目', body: '默认全选；薄弱科目只作起点参考，真实证据优先。' },
  { title: '你的起点', body: '证据不足时先建立基线，不会凭自评虚构掌握度。' },
];
/**
 * Index of the final step, counted from 0. STEPS and QUESTIONS have five entries each, so the
 * shared step count must not exceed 5: a larger one would let step run past both arrays.
 */
const LAST = PERSONAL_STUDY_PLAN_WIZARD_STEPS - 1;

const LEVELS: { value: FoundationLevel; title: string; body: string }[] = [
  { value: 'starting', title: '刚开始', body: '先熟悉框架，从基础任务起步' },
  { value: 'foundation', title: '有些基础', body: '边补薄弱边扩大稳定覆盖' },
  { value: 'reinforcing', title: '正在强化', body: '提高复测和综合练习比重' },
];

/**
 * Five questions that a plan is made of. It starts afresh each time it is mounted and keeps its answers until then, also
 * when the list of programs comes late or gets lost.
 */
export function PersonalStudyPlanWizard(props: PersonalStudyPlanWizardProps) {
  const { programs, routeParams, initialDraft, subjectsProgramId, submitting, onProgramChange, onDismiss } = props;
  useAppTheme();
  const [step, setStep] = useState(0);
  const [issue, setIssue] = useState<string | null>(null);
  // The initializer runs once. Without an initial draft, the program is the preset one or else the
  // first in the list, and the date is the candidate's or else 90 days from today.
  const [draft, setDraft] = useState(
    () =>
      initialDraft ??
      emptyPersonalStudyPlanDraft({
        programId: routeParams.presetProgramId ?? programs.at(0)?.id,
        targetDate: routeParams.legacyCandidate?.targetDate ?? shiftDayKey(localDayKey(), 90),
      }),
  );
  const first = programs.at(0)?.id;
  // Takes the first program once a late list arrives. Setting state during render makes React
  // render again at once, and the missing programId is the guard against a loop. A program already
  // in the draft is never replaced here, even if the list becomes empty.
  if (!draft.programId && first) setDraft({ ...draft, programId: first });
  // Hides a list that still belongs to the previously chosen program. Without this, the fill below
  // could put subject ids of one program into the draft of another.
  const subjects = subjectsProgramId === draft.programId ? props.subjects : [];

  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once for each program
  useEffect(() => {
    if (draft.programId) onProgramChange(draft.programId);
  }, [draft.programId]);

  // Everything is covered to begin with. Who takes all away afterwards is told so.
  const [filledFor, setFilledFor] = useState<string | null>(null);
  // Selects all subjects when the list for a program first shows up. filledFor is set even when
  // nothing needs filling, so a user who later deselects everything does not see it all come back
  // on the next render. A draft that already covers some subjects, such as an initial one, keeps
  // its own choice.
  if (subjects.length > 0 && filledFor !== draft.programId) {
    setFilledFor(draft.programId);
    if (draft.coveredSubjectNodeIds.length === 0) setDraft(selectAllStudyPlanSubjects(draft, subjects));
  }

  // Merges into the draft of the current render, so two calls in one handler would drop the first
  // one's changes. Put fields that belong together into a single call, as the choice of a program
  // does.
  function change(changes: Partial<PersonalStudyPlanDraft>) {
    setDraft({ ...draft, ...changes });
    setIssue(null);
  }
  function back() {
    if (submitting) return;
    if (step === 0) return onDismiss();
    setIssue(null);
    setStep(step - 1);
  }
  // Checks only the current step and stays on it when an issue is found; a null result also clears
  // the older message. On the last step the whole draft is checked again before it is submitted,
  // since an earlier answer may no longer hold.
  function next() {
    const found = personalStudyPlanStepIssue(draft, step, subjects);
    setIssue(found);
    if (found) return;
    if (step < LAST) setStep(step + 1);
    else if (isPersonalStudyPlanDraftComplete(draft, subjects)) props.onSubmit(draft);
  }

  const { title, body } = STEPS[step];
  // The filtered subjects must come after the spread, because props carries the unfiltered list
  // under the same name.
  const question = { ...props, subjects, draft, change, setDraft };
  // Each step has its own component type, so moving on unmounts the question before it. Whatever
  // has to outlive a step belongs in the draft.
  const Question = QUESTIONS[step];
  return (
    <AppBottomSheet
      visible
      title={title}
      subtitle={body}
      maxHeight="94%"
      back={step > 0 ? { label: '返回上一步', onPress: back } : undefined}
      spoken={{ close: '关闭定制', backdrop: '关闭定制' }}
      onClose={() => (submitting ? undefined : onDismiss())}
      footer={
        <View style={text.stack}>
          <Button
            full
            size="lg"
            label={step < LAST ? '继续' : '生成我的专属计划'}
            accessibilityLabel={step < LAST ? '继续下一步' : '生成我的专属学习计划'}
            loading={submitting}
            onPress={next}
          />
          <DisclosureNote align="center">生成后仍可修改日期、时长和科目，路径会按新证据重排。</DisclosureNote>
        </View>
      }
    >
      <View style={text.stack}>
        <View style={text.line}>
          <View style={text.fill}>
            <ProgressBar label="定制步骤" value={step + 1} max={PERSONAL_STUDY_PLAN_WIZARD_STEPS} />
          </View>
          <Text style={text.small}>
            {step + 1}/{PERSONAL_STUDY_PLAN_WIZARD_STEPS}
          </Text>
        </View>
        <Text style={text.eyebrow}>{`第 ${step + 1} 步 · 珀珀为你定制`}</Text>
        <Question {...question} />
        <ErrorLine text={issue} />
      </View>
    </AppBottomSheet>
  );
}

type QuestionProps = PersonalStudyPlanWizardProps & {
  draft: PersonalStudyPlanDraft;
  /** Answers, and takes back what was found wrong. */
  change(changes: Partial<PersonalStudyPlanDraft>): void;
  /**
   * Replaces the draft as a whole, for the planDraft helpers that return a complete one. Unlike
   * change, it leaves a shown issue in place.
   */
  setDraft(draft: PersonalStudyPlanDraft): void;
};

function ProgramQuestion({ programs, lockGoalDefinition, draft, change }: QuestionProps) {
  // With a locked goal only its own program is listed, as a disabled row.
  const shown = lockGoalDefinition ? programs.filter(({ id }) => id === draft.programId) : programs;
  // Subject ids belong to one program, so both lists are emptied along with the switch. Pressing
  // the selected row must not get here: it would empty the coverage, and filledFor, already set to
  // this program, would keep it from being filled again.
  const choose = (programId: string) => change({ programId, coveredSubjectNodeIds: [], weakSubjectNodeIds: [] });
  return (
    <View role="radiogroup" aria-label="学习方向">
      <RowGroup>
        {shown.map(({ id, name, domainName }, index) => (
          <RadioRow
            key={id}
            title={name}
            subtitle={domainName}
            selected={id === draft.programId}
            disabled={lockGoalDefinition}
            last={index === shown.length - 1}
            onPress={() => (id === draft.programId ? undefined : choose(id))}
          />
        ))}
      </RowGroup>
    </View>
  );
}

function DateQuestion({ lockGoalDefinition, draft, change }: QuestionProps) {
  // The picker is mounted only while this is true, so it opens with the date now in the draft. Its
  // first selectable day is tomorrow, today plus 1.
  const [choosing, setChoosing] = useState(false);
  const label = learningGoalDateLabel(draft.targetDate);
  return (
    <>
      <SelectorRow
        last
        label="目标日期"
        value={label}
        accessibilityLabel={`目标日期，${label}`}
        disabled={lockGoalDefinition}
        onPress={() => setChoosing(true)}
      />
      <Text style={text.small}>
        {lockGoalDefinition ? '沿用当前日期。' : '按你的节奏这样安排会更稳，但不会承诺考试结果。'}
      </Text>
      {choosing ? (
        <AppDatePicker
          title="目标日期"
          value={draft.targetDate}
          firstDay={shiftDayKey(localDayKey(), 1)}
          onCancel={() => setChoosing(false)}
          onConfirm={(targetDate) => {
            setChoosing(false);
            change({ targetDate });
          }}
        />
      ) : null}
    </>
  );
}

/**
 * A chip is selected only on an exact match, so a draft whose minutes are not among the choices
 * shows none as selected.
 */
function TimeQuestion({ draft, change }: QuestionProps) {
  return (
    <View role="radiogroup" aria-label="每天的时间" style={text.wrap}>
      {PERSONAL_STUDY_PLAN_DAILY_MINUTE_CHOICES.map((minutes) => (
        <Chip
          key={minutes}
          role="radio"
          label={`${minutes} 分钟`}
          accessibilityLabel={`每天 ${minutes} 分钟`}
          selected={minutes === draft.dailyMinutes}
          onPress={() => change({ dailyMinutes: minutes })}
        />
      ))}
    </View>
  );
}

function SubjectQuestion(props: QuestionProps) {
  const { lockGoalDefinition, subjects, subjectsLoading, subjectsError, draft, setDraft, onProgramChange } = props;
  // An error is shown only when no load is running, so a retry replaces it with the spinner. The
  // retry calls onProgramChange directly because the wizard's effect runs only when the program id
  // changes.
  if (subjects.length === 0) {
    return subjectsError && !subjectsLoading ? (
      <View style={text.stack}>
        <ErrorLine text={subjectsError} />
        <Button label="重新读取" variant="secondary" onPress={() => onProgramChange(draft.programId)} />
      </View>
    ) : (
      <View style={text.line}>
        <ActivityIndicator />
        <Text style={text.small}>正在读取这个方向的科目…</Text>
      </View>
    );
  }
  // Filtering the subjects, not the ids, keeps the order of the list and drops ids it does not
  // contain. The chips below rely on these being the same objects when they test
  // includes(subject).
  const covered = subjects.filter(({ nodeId }) => draft.coveredSubjectNodeIds.includes(nodeId));
  // The draft holds a list of weak subjects, but a single one is shown: the first match in subject
  // order. With no match, the leading chip with a null nodeId is selected. Under a locked goal the
  // coverage chips are disabled, while this choice stays open.
  const weakest = subjects.find(({ nodeId }) => draft.weakSubjectNodeIds.includes(nodeId));
  return (
    <>
      <View style={text.line}>
        <Text style={[text.strong, text.fill]}>学习范围</Text>
        <TextLink
          label={lockGoalDefinition ? '沿用当前范围' : '全选'}
          disabled={lockGoalDefinition}
          onPress={() => setDraft(selectAllStudyPlanSubjects(draft, subjects))}
        />
      </View>
      <View style={text.wrap}>
        {subjects.map((subject) => (
          <Chip
            key={subject.nodeId}
            label={subject.name}
            selected={covered.includes(subject)}
            disabled={lockGoalDefinition}
            onPress={() => setDraft(toggleStudyPlanSubject(draft, subject.nodeId, subjects))}
          />
        ))}
      </View>
      <Text style={text.strong}>目前最薄弱（可不选）</Text>
      <View role="radiogroup" aria-label="目前最薄弱" style={text.wrap}>
        {[{ nodeId: null, name: '暂不确定' }, ...covered].map(({ nodeId, name }) => (
          <Chip
            key={nodeId ?? ''}
            role="radio"
            label={name}
            selected={(weakest?.nodeId ?? null) === nodeId}
            onPress={() => setDraft(selectStudyPlanWeakSubject(draft, nodeId, subjects))}
          />
        ))}
      </View>
    </>
  );
}

function LevelQuestion({ programs, subjects, draft, change }: QuestionProps) {
  useAppTheme();
  // A number here, not the list that SubjectQuestion keeps under this name. With 6 subjects loaded
  // and 4 of their ids in the draft, the summary shows 4.
  const covered = subjects.filter(({ nodeId }) => draft.coveredSubjectNodeIds.includes(nodeId)).length;
  const weakest = subjects.find(({ nodeId }) => draft.weakSubjectNodeIds.includes(nodeId));
  return (
    <>
      <View role="radiogroup" aria-label="你的起点">
        <RowGroup>
          {LEVELS.map(({ value, title, body }, index) => (
            <RadioRow
              key={value}
              title={title}
              subtitle={body}
              selected={value === draft.foundationLevel}
              last={index === LEVELS.length - 1}
              onPress={() => change({ foundationLevel: value })}
            />
          ))}
        </RowGroup>
      </View>
      <View style={styles.summary}>
        <Text style={styles.summaryTitle}>你的定制摘要</Text>
        <Text style={text.body}>{programs.find(({ id }) => id === draft.programId)?.name ?? '尚未选择方向'}</Text>
        <Text style={text.body}>{`${learningGoalDateLabel(draft.targetDate)} · 每天 ${draft.dailyMinutes} 分钟`}</Text>
        <Text style={text.body}>
          {`覆盖 ${covered} 个科目 · ${weakest ? `先关注 ${weakest.name}` : '薄弱科目待证据确认'}`}
        </Text>
      </View>
    </>
  );
}

/**
 * Indexed by step, in the same order as STEPS.
 */
const QUESTIONS = [ProgramQuestion, DateQuestion, TimeQuestion, SubjectQuestion, LevelQuestion];

const styles = createThemedStyles((colors) => ({
  summary: { gap: 4, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.brandTint },
  summaryTitle: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
}));
