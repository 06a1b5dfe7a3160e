/*
 * Builds the learning coach page for the signed-in account: a scrolling column of plan, goals and
 * tools, with the plan wizard, explainer and edit sheets beside it. One page object from
 * useGoalsPage holds the shared state; the loader and the three action factories receive it, and
 * the sections read it and call those actions. Whether a plan exists decides much of the column,
 * since several coach sections are drawn just when there is none. Another screen can open the
 * wizard through route params, which are cleared once they have been acted on.
 */
import { useIsFocused, useNavigation, useRoute } from '@react-navigation/native';
import { useEffect } from 'react';
import { ActivityIndicator, RefreshControl, ScrollView, Text, View } from 'react-native';
import { useAiEntry } from '@/ai/aiEntries';
import { useLiveAiDisabled } from '@/ai/appConfig';
import { useAiEntryHandlers } from '@/components/aiEntryDialogs';
import {
  Button,
  Card,
  createThemedStyles,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  RoundButton,
  spacing,
  useAppDialog,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { useStableCallback } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { FirstPracticePrompt, LearningPath, MasteryOverview, NextStepCard } from './goals/CoachSections';
import { CoachTools } from './goals/CoachTools';
import { createCoachFollowActions } from './goals/coachFollowActions';
import { CountdownCandidate, GoalEditSheet, GoalList } from './goals/GoalSections';
import { createGoalEditorActions, type GoalActions } from './goals/goalActions';
import { LearningCoachExplainer } from './goals/LearningCoachExplainer';
import { PersonalStudyPlanOverview } from './goals/PersonalStudyPlanOverview';
import { PersonalStudyPlanWizard } from './goals/PersonalStudyPlanWizard';
import { NoteCard, text } from './goals/parts';
import { createPersonalPlanActions, type PlanActions } from './goals/planActions';
import { type GoalsPage, type PlanRouteParams, useGoalsPage } from './goals/useGoalsPage';
import { useLearningGoalsLoad } from './goals/useLearningGoalsLoad';

/**
 * Upper limit for the column. The smaller value wins: a contentMaxWidth of 1100 still gives 920,
 * while 700 stays 700.
 */
const WIDEST = 920;

export function LearningGoalsScreen() {
  // Goals takes both values as plain strings, so nothing is drawn until both are there. A change
  // of account changes the key, which unmounts the old page along with its state.
  const { token, accountId } = useAuth();
  // Another account gets a page of its own.
  return token && accountId ? <Goals key={accountId} token={token} accountId={accountId} /> : null;
}

function Goals({ token, accountId }: { token: string; accountId: string }) {
  const { colors } = useAppTheme();
  const navigation = useNavigation();
  const { contentMaxWidth, gutter } = useResponsiveLayout();
  const isFocused = useIsFocused();
  const dialog = useAppDialog();
  const coachEntry = useAiEntry('learning_coach');
  const aiEntryHandlers = useAiEntryHandlers(dialog.showDialog);
  const page = useGoalsPage(token, accountId);
  const loading = useLearningGoalsLoad(page, isFocused);
  // Plans and goals call each other, so one of them has to be made before the other exists.
  const plans: PlanActions = createPersonalPlanActions({
    page,
    loading,
    showNotice: dialog.showNotice,
    // The arrow looks up goals when it is called, not now. Passing goals.openEdit directly would
    // read the const before its declaration has run and throw.
    openEdit: (goal) => goals.openEdit(goal),
  });
  // Taken out here because plans is complete by now and both the goal actions and the route wish
  // below need this function.
  const { openPersonalPlanWizard } = plans;
  const goals: GoalActions = createGoalEditorActions({ page, loading, dialog, openPersonalPlanWizard });
  const follow = createCoachFollowActions({ page, dialog, coachEntry, aiEntryHandlers });
  useWizardWish(isFocused, openPersonalPlanWizard);

  const liveAiDisabled = useLiveAiDisabled();
  const clearCoachAdvice = useStableCallback(loading.clearCoachAdvice);
  // Runs on mount as well as on a change, so advice is dropped both when live AI is already off
  // and when it is switched off while the page is open.
  useEffect(() => {
    if (liveAiDisabled) clearCoachAdvice();
  }, [liveAiDisabled, clearCoachAdvice]);

  // Shared by the retry buttons of the notes and by refresh. The promise is discarded, so callers
  // can't wait for the load to end.
  const reload = () => void loading.load(true);
  // Raises the flag before the load starts, so that the pull-down spinner and the plan overview
  // show the refresh from its first moment. The retry buttons call reload instead and leave the
  // flag alone.
  function refresh() {
    page.setRefreshing(true);
    reload();
  }
  // A plan replaces the next step, mastery overview, countdown and learning path, while the goal
  // list and coach tools stay in both cases. A non-null wizard mounts the wizard, and one opened
  // to reuse a goal locks that goal's definition. Until setup arrives the wizard gets an empty
  // subject list and a null program id.
  const { plan, wizard, setup } = page;
  // Spread into the sections that need all four, so a new shared prop has to be added just once,
  // here.
  const sections = { page, plans, goals, reload };
  return (
    <View style={styles.ground}>
      <GlassHeaderScreen
        title="珀珀学习教练"
        onBack={() => navigation.goBack()}
        right={<RoundButton label="新建学习目标" icon="add" onPress={goals.openCreate} />}
      >
        {page.loading ? (
          <View style={styles.waiting}>
            <ActivityIndicator color={colors.brand} />
            <Text style={text.small}>正在整理你的学习方向…</Text>
          </View>
        ) : (
          <ScrollView
            ref={page.scroller}
            refreshControl={
              <RefreshControl refreshing={page.refreshing} tintColor={colors.brand} onRefresh={refresh} />
            }
            contentContainerStyle={[
              styles.page,
              { maxWidth: Math.min(contentMaxWidth, WIDEST), paddingHorizontal: gutter },
            ]}
          >
            <Text style={text.small}>路线和每日行动，都跟着你的真实学习记录走</Text>
            {plan ? (
              <PersonalStudyPlanOverview
                plan={plan}
                refreshing={page.refreshing}
                progressUpdated={page.planProgressed}
                onOpenAction={plans.openPersonalPlanAction}
                onRefresh={refresh}
                onEditDate={plans.editPersonalPlanDate}
                onRetune={plans.retunePersonalPlan}
              />
            ) : null}
            <PlanNotes page={page} reload={reload} />
            {page.planPresentation === 'missing' ? <PlanInvitation {...sections} /> : null}
            {plan ? null : <NextStepCard {...sections} />}
            <ListNotes page={page} reload={reload} />
            {plan ? null : (
              <>
                <MasteryOverview page={page} />
                <CountdownCandidate page={page} actions={goals} />
              </>
            )}
            <GoalList page={page} actions={goals} />
            {plan ? null : <LearningPath {...sections} />}
            <CoachTools {...{ page, follow, plans, coachEntry, aiEntryHandlers }} />
          </ScrollView>
        )}
      </GlassHeaderScreen>
      {wizard ? (
        <PersonalStudyPlanWizard
          programs={page.programs}
          routeParams={wizard.params}
          initialDraft={wizard.initialDraft}
          lockGoalDefinition={wizard.reuse !== null}
          subjects={setup?.subjects ?? []}
          subjectsProgramId={setup?.program.programId ?? null}
          subjectsLoading={page.setupLoading}
          subjectsError={page.setupError}
          submitting={page.submitting}
          onProgramChange={(programId) => void plans.loadPersonalPlanSetup(programId)}
          onSubmit={(draft) => void plans.submitPersonalPlanCustomization(draft)}
          onDismiss={() => page.setWizard(null)}
        />
      ) : null}
      <LearningCoachExplainer
        visible={page.explaining}
        hasGoal={(page.goals?.goals.length ?? 0) > 0}
        onClose={() => page.setExplaining(false)}
        onStart={goals.startFromExplainer}
      />
      <FirstPracticePrompt page={page} plans={plans} />
      <GoalEditSheet page={page} actions={goals} />
      {dialog.dialog}
    </View>
  );
}

/** Other pages send the user here right into the wizard. */
function useWizardWish(isFocused: boolean, open: PlanActions['openPersonalPlanWizard']) {
  // Opens the wizard when the route asks for it and then withdraws the request, so that coming
  // back to this screen doesn't open it again.
  const navigation = useNavigation();
  // Partial, because the screen can also be opened with no params or with some of them.
  const params = useRoute().params as Partial<PlanRouteParams> | undefined;
  // Waits for focus, so a request that arrives while another screen is in front is kept until this
  // one is shown.
  const asked = isFocused && params?.openCustomization === true;
  // The params are handed to open before they are cleared; the other way round, the preset program
  // and candidate could be lost.
  const act = useStableCallback(() => {
    open(params as PlanRouteParams);
    // React Navigation merges new params into the old ones, so a key left out would survive. Each
    // value of the request is therefore named and set to undefined, and the flag to false. A later
    // request turns the flag true again, which makes the effect run once more.
    const done = {
      openCustomization: false,
      presetProgramId: undefined,
      legacyCandidate: undefined,
      source: undefined,
    };
    navigation.setParams(done as never);
  });
  useEffect(() => {
    if (asked) act();
  }, [asked, act]);
}

type NotesProps = { page: GoalsPage; reload(): void };

/**
 * Says at most one thing about the plan. The unsupported state is tested first and hides any plan
 * error, and its note has no retry button.
 */
function PlanNotes({ page, reload }: NotesProps) {
  if (page.planPresentation === 'unsupported') {
    return (
      <NoteCard
        icon="git-compare-outline"
        title="当前使用兼容版学习教练"
        text="专属路线服务连接后会自动出现；现有目标、掌握度和练习仍可正常使用。"
      />
    );
  }
  if (!page.planError) return null;
  // With a plan still on screen the note says that the last one is being shown. Without one it
  // shows the error text itself, as there is nothing else to look at.
  return (
    <NoteCard
      icon="cloud-offline-outline"
      title={page.plan ? '计划暂时没更新' : '专属计划暂时没加载出来'}
      text={page.plan ? '当前展示上一次有效计划，网络恢复后再刷新。' : page.planError}
      onRetry={reload}
    />
  );
}

/**
 * The two errors are independent, so both notes can stand together. A failed goal load follows the
 * same pattern as the plan: earlier goals stay and get a soft note, no goals means the error's own
 * text.
 */
function ListNotes({ page, reload }: NotesProps) {
  return (
    <>
      {page.goalsError ? (
        <NoteCard
          icon="cloud-offline-outline"
          title={page.goals ? '目标列表暂时没更新' : '目标列表暂时没加载出来'}
          text={page.goals ? '先保留当前内容，不影响你查看；网络恢复后再刷新。' : page.goalsError}
          onRetry={reload}
        />
      ) : null}
      {page.catalogError ? (
        <NoteCard
          icon="library-outline"
          title="学习目录正在重新连接"
          text="现有目标仍可查看；新建目标和直接练习会在目录恢复后可用。"
          onRetry={reload}
        />
      ) : null}
    </>
  );
}

/**
 * Shown when the plan presentation is 'missing'. It offers to build on the current primary goal,
 * or to create one if there is none.
 */
function PlanInvitation({ page, plans, goals }: { page: GoalsPage; plans: PlanActions; goals: GoalActions }) {
  // Undefined in three cases: goals not loaded, no active id, or an id that is not in the list.
  // With goals a and b and b active, the card offers to reuse b; in the other cases a single start
  // button opens the goal editor.
  const primary = page.goals?.goals.find(({ id }) => id === page.goals?.activePrimaryGoalId);
  return (
    <Card style={text.stack}>
      <View>
        <Text style={text.eyebrow}>从目标到今天能做的一步</Text>
        <Text accessibilityRole="header" style={text.headline}>
          定制你的专属学习计划
        </Text>
      </View>
      <Text style={text.body}>不超过 5 步，珀珀会把目标日期、每日时间和真实掌握证据整理成阶段路线。</Text>
      {primary ? (
        <>
          <View style={text.wrap}>
            <Button label={`沿用“${primary.title}”`} onPress={() => plans.reuseCurrentGoalForPersonalPlan(primary)} />
            <Button label="另建一个主目标" variant="ghost" onPress={goals.openCreate} />
          </View>
          <Text style={text.small}>沿用不会暗改当前日期和科目；另建时旧目标会保留为非主目标。</Text>
        </>
      ) : (
        <Button label="开始定制" size="lg" full onPress={goals.openCreate} />
      )}
    </Card>
  );
}

/**
 * The page style takes the full width and centres itself; the maxWidth added at render then leaves
 * equal space on both sides of a wide window.
 */
const styles = createThemedStyles((colors) => ({
  ground: { flex: 1, backgroundColor: colors.bg },
  waiting: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.md },
  page: {
    width: '100%',
    alignSelf: 'center',
    gap: spacing.lg,
    paddingTop: HEADER_CONTENT_INSET,
    paddingBottom: spacing.xxl,
  },
}));
