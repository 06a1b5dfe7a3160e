/*
 * Shows the user's learning goals and the sheet that edits one of them. The page object holds the
 * shared state: the goals, the edit draft and a busy key, while the fold and the date picker keep
 * their own open flags locally. Cards hand the goal to the actions to edit it, make it primary,
 * resume it or open its menu. The edit sheet is driven by the draft alone: it appears when a draft
 * exists, each field writes back into that draft, and saving goes through the actions.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import {
  AppBottomSheet,
  AppDatePicker,
  Button,
  Card,
  ChipRow,
  createThemedStyles,
  Icon,
  iconSize,
  RoundButton,
  RowGroup,
  radius,
  SectionHeader,
  SelectorRow,
  SwitchRow,
  spacing,
  TextField,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import type { LearningGoal } from '@/contracts/learning/goals';
import { localDayKey } from '@/core/days';
import { learningGoalDateLabel } from '@/learning/goalDates';
import {
  LEARNING_GOAL_COUNT_COPY,
  LEARNING_GOAL_PRIORITY_COPY,
  learningGoalPriorityLabel,
  splitLearningGoals,
} from './coachModel';
import type { GoalActions } from './goalActions';
import { Badge, Fold, text } from './parts';
import { personalStudyPlanGoalRequiresTargetDate } from './planDraft';
import type { GoalsPage } from './useGoalsPage';

type SectionProps = { page: GoalsPage; actions: GoalActions };

/**
 * Indexed directly by a goal's status, so a new status in the contract needs an entry here, or
 * cards and history would show no label for it.
 */
const STATUS = { active: '进行中', paused: '已暂停', completed: '已完成', abandoned: '已放弃' };

/** The countdown of the learning tab, offered as a goal. */
export function CountdownCandidate({ page, actions }: SectionProps) {
  // The hook runs before the early return because React needs the same hooks in the same order on
  // every render, whether or not a candidate exists.
  useAppTheme();
  const candidate = page.goals?.legacyExamCountdownCandidate;
  if (!candidate) return null;
  return (
    <View style={styles.candidate}>
      <Text style={text.eyebrow}>已有考试倒计时</Text>
      <Text style={text.title}>{candidate.title}</Text>
      <Text style={text.small}>{`截止 ${candidate.targetDate}。只有你确认后，它才会成为结构化学习目标。`}</Text>
      <Button label="确认转为学习目标" variant="secondary" onPress={actions.convertLegacyCandidate} />
    </View>
  );
}

/**
 * Splits goals into current ones, drawn as cards, and archived ones, drawn as plain rows in a fold
 * that starts closed. The prompt to create a first goal needs a loaded list with no goals at all,
 * so it stays hidden while the goals are absent and also when only archived goals remain.
 */
export function GoalList({ page, actions }: SectionProps) {
  const { colors } = useAppTheme();
  const [historyOpen, setHistoryOpen] = useState(false);
  // Goals that are not there yet are treated as an empty list, so the header counts 0 and the
  // archive fold is left out.
  const { current, archived } = splitLearningGoals(page.goals?.goals ?? []);
  return (
    <>
      <View>
        <SectionHeader
          title="学习方向"
          subtitle={`当前 ${current.length} 个 · 珀珀只围绕主目标推荐`}
          right={<TextLink label="新建目标" onPress={actions.openCreate} />}
        />
        <View style={text.stack}>
          {current.map((goal) => (
            <GoalCard key={goal.id} goal={goal} page={page} actions={actions} />
          ))}
          {page.goals && page.goals.goals.length === 0 ? (
            <Pressable
              accessibilityRole="button"
              onPress={actions.openCreate}
              style={({ pressed }) => [styles.empty, pressed && text.pressed]}
            >
              <Icon name="flag-outline" size={iconSize.xl} color={colors.brand} />
              <Text style={text.title}>还没有结构化学习目标</Text>
              <Text style={[text.small, styles.centred]}>点这里新建。普通任务、聊天和记忆不会自动变成目标。</Text>
            </Pressable>
          ) : null}
        </View>
      </View>
      {archived.length > 0 ? (
        <Fold
          icon="archive-outline"
          title={`历史目标 ${archived.length}`}
          summary="已完成和已放弃默认收起，不再占用学习主页"
          open={historyOpen}
          onToggle={() => setHistoryOpen(!historyOpen)}
        >
          {archived.map(({ id, title, status, closedAt }) => (
            <View key={id} style={text.line}>
              <View style={text.fill}>
                <Text style={text.strong}>{title}</Text>
                <Text style={text.small}>
                  {closedAt ? `${STATUS[status]} · ${new Date(closedAt).toLocaleDateString('zh-CN')}` : STATUS[status]}
                </Text>
              </View>
              <Icon name="checkmark-done" size={iconSize.md} color={colors.faint} />
            </View>
          ))}
        </Fold>
      ) : null}
    </>
  );
}

/**
 * One current goal with its actions. An active goal offers the primary toggle, and a goal in
 * another status offers to return to active instead, so a paused goal cannot be made primary from
 * its card.
 */
function GoalCard({ goal, page, actions }: SectionProps & { goal: LearningGoal }) {
  useAppTheme();
  const { status, isPrimary, title, scope, targetDate, priority } = goal;
  // Any busy key counts, not just one for this goal. While one operation runs, the primary and
  // resume links are disabled on every card, which keeps a second status change from starting
  // here; edit and manage stay available.
  const busy = page.busyKey !== null;
  // If the goal's program is not in the page's list, a general label takes the place of its name
  // and the card still renders.
  const program = page.programs.find(({ id }) => id === scope.programId)?.name ?? '学习项目';
  // A goal scoped to knowledge nodes shows how many it covers, so three ids give "3 个知识点"; another
  // scope reads as the whole program. The caption below drops an unset date, leaving no stray
  // separator.
  const reach = scope.kind === 'knowledge_nodes' ? `${scope.knowledgeNodeIds.length} 个知识点` : '整个项目';
  return (
    <Card style={[text.stack, isPrimary && styles.primary]}>
      <View style={text.wrap}>
        <Badge label={STATUS[status]} tone={status === 'active' ? 'success' : 'neutral'} />
        {isPrimary ? <Badge label="主目标" /> : null}
        <Text style={text.small}>{learningGoalPriorityLabel(priority)}</Text>
      </View>
      <View>
        <Text style={text.title}>{title}</Text>
        <Text style={text.small}>
          {[program, reach, targetDate && `截止 ${targetDate}`].filter(Boolean).join(' · ')}
        </Text>
      </View>
      <View style={text.rule} />
      <View style={text.line}>
        <TextLink label="编辑" accessibilityLabel={`编辑 ${title}`} onPress={() => actions.openEdit(goal)} />
        <View style={text.fill}>
          {status === 'active' ? (
            <TextLink
              label={isPrimary ? '取消主目标' : '设为主目标'}
              disabled={busy}
              onPress={() => void actions.updatePrimary(goal)}
            />
          ) : (
            <TextLink label="恢复" disabled={busy} onPress={() => void actions.transition(goal, 'active')} />
          )}
        </View>
        <RoundButton
          label={`管理目标 ${title}`}
          icon="ellipsis-horizontal"
          onPress={() => actions.openGoalManageMenu(goal)}
        />
      </View>
    </Card>
  );
}

/**
 * Chips need a value and a text label, so 3 becomes { value: 3, label: '3' }. The numeric value is
 * what goes into the draft. Built once at module level because the choices do not change between
 * renders.
 */
const PRIORITIES = [1, 2, 3, 4, 5].map((value) => ({ value, label: String(value) }));

/**
 * The draft doubles as the open flag: null renders nothing, and closing the sheet sets it to null,
 * which discards unsaved edits. The title field updates from the latest held draft and leaves null
 * as null, so a late text event cannot reopen a closed sheet. The primary switch is offered only
 * for an active goal.
 */
export function GoalEditSheet({ page, actions }: SectionProps) {
  useAppTheme();
  // Declared above the early return so that the hook order stays the same when the draft appears
  // or goes away.
  const [choosingDate, setChoosingDate] = useState(false);
  const { draft, setDraft } = page;
  if (!draft) return null;
  const { title, targetDate, priority, makePrimary, editing } = draft;
  // Compares the goal behind the current plan with the one being edited. When a date is required,
  // the label loses its "optional" wording and the clear link is not offered, so the sheet gives
  // no way to remove a date the plan depends on.
  const needsDate = personalStudyPlanGoalRequiresTargetDate(page.plan?.goal.id, editing.id);
  return (
    <AppBottomSheet
      visible
      title="编辑学习目标"
      subtitle={LEARNING_GOAL_COUNT_COPY}
      onClose={() => setDraft(null)}
      footer={
        <Button
          full
          label={page.busyKey === 'save' ? '保存中…' : '确认保存'}
          loading={page.busyKey === 'save'}
          onPress={() => void actions.saveDraft()}
        />
      }
    >
      <View style={text.stack}>
        <TextField
          label="目标名称"
          placeholder="例如：通过口腔执业医师考试"
          maxLength={100}
          value={title}
          onChangeText={(next) => setDraft((held) => held && { ...held, title: next })}
        />
        <SelectorRow
          last
          label={needsDate ? '截止日期' : '截止日期（可选）'}
          value={learningGoalDateLabel(targetDate)}
          accessibilityLabel={targetDate ? `截止日期 ${learningGoalDateLabel(targetDate)}` : '选择截止日期'}
          onPress={() => setChoosingDate(true)}
        />
        {targetDate && !needsDate ? (
          <TextLink
            label="清空"
            accessibilityLabel="清空截止日期"
            onPress={() => setDraft({ ...draft, targetDate: '' })}
          />
        ) : null}
        <View>
          <Text style={text.strong}>优先级</Text>
          <Text style={text.small}>{LEARNING_GOAL_PRIORITY_COPY}</Text>
        </View>
        <ChipRow
          label="优先级"
          choices={PRIORITIES}
          chosen={priority}
          onChoose={(next) => setDraft({ ...draft, priority: next })}
        />
        {editing.status === 'active' ? (
          <RowGroup>
            <SwitchRow
              last
              title="设为主目标"
              subtitle="下一步推荐只围绕你明确选择的主目标"
              value={makePrimary}
              onValueChange={(next) => setDraft({ ...draft, makePrimary: next })}
            />
          </RowGroup>
        ) : null}
      </View>
      {choosingDate ? (
        <AppDatePicker
          title="截止日期"
          value={targetDate || localDayKey()}
          onCancel={() => setChoosingDate(false)}
          onConfirm={(day) => {
            // Closes the picker and puts the chosen day in the draft only; nothing is stored until
            // the save button runs saveDraft. Cancelling leaves the draft as it was. With no date
            // set, the picker starts from localDayKey().
            setChoosingDate(false);
            setDraft({ ...draft, targetDate: day });
          }}
        />
      ) : null}
    </AppBottomSheet>
  );
}

const styles = createThemedStyles((colors) => ({
  candidate: { gap: spacing.sm, padding: spacing.lg, borderRadius: radius.lg, backgroundColor: colors.goldTint },
  primary: { borderWidth: 2, borderColor: colors.brandSoft },
  empty: {
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.xl,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: colors.line,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  centred: { textAlign: 'center' },
}));
