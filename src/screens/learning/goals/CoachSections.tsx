/*
 * Draws the blocks that take a learner from a goal to the next piece of work: one next step, the
 * mastery figures, the ranked recommendations and a prompt for a first practice. The components
 * keep no state of their own; what is loaded, expanded or busy is read from page, and presses go
 * out through plans, goals, reload or the setters of page. The next step and the path read the
 * same list through readyItems, so the single step shown is the first item of the path. The tables
 * turn codes from the contract types into the words on screen.
 */
import { Pressable, Text, View } from 'react-native';
import {
  Button,
  Card,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  RoundButton,
  radius,
  ScrollableModalCard,
  SectionHeader,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { LearningRecommendation, LearningRecommendationSet } from '@/contracts/learning/recommendation';
import {
  buildLearningCoachMasteryOverview,
  LEARNING_BASELINE_COPY,
  learningActionForRecommendation,
  learningRecommendationEvidenceLabel,
  learningRecommendationHeadline,
  learningRecommendationOutcomeCopy,
  shouldOfferLearningBaseline,
  splitLearningGoals,
} from './coachModel';
import type { GoalActions } from './goalActions';
import { Badge, text } from './parts';
import type { PlanActions } from './planActions';
import type { GoalsPage } from './useGoalsPage';

/**
 * One shape for the sections, so that LearningPath can pass its own props on to each card
 * unchanged.
 */
type SectionProps = { page: GoalsPage; plans: PlanActions; goals: GoalActions; reload(): void };

/**
 * A Record over the state union: a state added to the contract does not compile until it has its
 * text here. The same holds for the three tables below.
 */
const STATES: Record<LearningRecommendationSet['state'], string> = {
  no_primary_goal: '你已有学习目标，请先明确选择一个主目标，珀珀不会替你猜。',
  no_explicit_goal: '先建立一个学习目标，珀珀才能结合真实学习证据给出下一步。',
  unsupported_goal: '当前倒计时还没有可用的学习目录映射。',
  invalid_goal: '当前目标日期无效，请先修改目标。',
  goal_expired: '当前目标日期已过去，请新建后续目标。',
  no_candidates: '这个目标暂时没有可推荐的稳定知识节点。',
  ready: '',
};
/**
 * A null set means that no answer is there yet. LearningPath handles that case before calling this
 * and shows a waiting line instead.
 */
export const statusCopy = (set: LearningRecommendationSet | null) => (set ? STATES[set.state] : '');

/**
 * A recommendation can carry several of these codes; the open card shows one badge for each.
 */
const REASONS: Record<LearningRecommendation['reasonCodes'][number], string> = {
  weak_mastery: '薄弱知识点',
  stale_evidence: '证据需要更新',
  learning_in_progress: '正在学习',
  no_evidence: '还没有学习证据',
  stable_maintenance: '适量巩固',
  goal_aligned: '符合主目标',
};
/**
 * Unlike the reasons, there is one weakness per prescription. It is joined with the strategy in
 * one line: concept_gap with foundation_practice reads 判断：概念没吃透 · 从基础题开始.
 */
const WEAKNESSES: Record<LearningRecommendation['prescription']['weaknessType'], string> = {
  concept_gap: '概念没吃透',
  memory_decay: '学过后遗忘',
  careless_error: '会做但易失分',
  question_type_unfamiliar: '题型不熟',
  insufficient_evidence: '先确认起点',
  stable_maintenance: '稳定维护',
};
/**
 * Second half of that line: what the task does about the weakness.
 */
const STRATEGIES: Record<LearningRecommendation['prescription']['strategy'], string> = {
  foundation_practice: '从基础题开始',
  targeted_practice: '针对薄弱点练习',
  knowledge_review: '先回顾知识，再复测',
  careful_practice: '放慢判断并检查',
  easier_practice: '切换更基础的题',
  maintenance_review: '少量复习保持熟练',
};

/**
 * A missing set and one in another state both give an empty list, so callers need to handle only
 * the empty case. A ready set can be empty as well.
 */
const readyItems = ({ recommendations }: GoalsPage) =>
  recommendations?.state === 'ready' ? recommendations.recommendations : [];

/** The one next step, for those who have no plan. */
export function NextStepCard({ page, plans, goals, reload }: SectionProps) {
  const { colors } = useAppTheme();
  // Undefined when there are no items, and the whole card turns on it: headline, icon, badges and
  // buttons.
  const first = readyItems(page).at(0);
  // Counts only the goals that splitLearningGoals sorts under current. Someone with none of those
  // is offered to create a goal, not to recompute.
  const hasGoals = splitLearningGoals(page.goals?.goals ?? []).current.length > 0;
  // A recommendation comes first. Without one, having a goal decides between a line that says the
  // next step is being worked out and one that asks for a goal.
  const title = first?.node.name ?? (hasGoals ? '正在按你的学习证据整理下一步' : '先告诉珀珀你想完成什么');
  return (
    <Card tone="flat" style={text.stack}>
      <View style={text.line}>
        <View style={text.fill}>
          <Text style={text.eyebrow}>今天只看这一件</Text>
          <Text accessibilityRole="header" style={text.headline}>
            {title}
          </Text>
          <Text style={text.small}>
            {first ? learningRecommendationHeadline(first) : statusCopy(page.recommendations)}
          </Text>
        </View>
        <Icon name={first ? 'navigate-circle' : 'compass-outline'} size={40} color={colors.brand} />
      </View>
      {first ? (
        <>
          <View style={text.wrap}>
            <Badge tone="neutral" label={`${first.prescription.durationMinutes} 分钟`} />
            <Badge tone="neutral" label={`${first.prescription.questionTarget} 题`} />
            <Badge tone="neutral" label={learningRecommendationEvidenceLabel(first)} />
          </View>
          <Text style={text.small}>这不是统一“重点题”清单。珀珀会按你的作答、复习、把握度和遗忘风险调整推荐。</Text>
          <View style={text.wrap}>
            <Button label="开始今天的练习" onPress={() => plans.openRecommendationAction(first)} />
            <Button label="查看判断依据" variant="ghost" onPress={() => goals.revealRecommendationDetails(first.id)} />
          </View>
        </>
      ) : (
        <View style={text.wrap}>
          {hasGoals ? (
            <Button label="重新整理" onPress={reload} />
          ) : (
            <Button label="建立学习目标" onPress={goals.openCreate} />
          )}
          <Button label="它怎么判断" variant="ghost" onPress={() => page.setExplaining(true)} />
        </View>
      )}
    </Card>
  );
}

/**
 * Sums up the mastery states in four figures and a line on the evidence behind them. The counting
 * is done in buildLearningCoachMasteryOverview; here the counts are only grouped, coloured and
 * labelled.
 */
export function MasteryOverview({ page }: { page: GoalsPage }) {
  const { colors } = useAppTheme();
  // States that have not arrived count as an empty list, so the card keeps its place on the page
  // from the start.
  const overview = buildLearningCoachMasteryOverview(page.mastery?.states ?? []);
  // Weak nodes and those being learned share one figure: 3 weak and 2 active show as 5. The labels
  // serve as React keys too, so they have to differ from one another.
  const figures = [
    { label: '已形成证据', value: overview.observedNodes, color: colors.brand },
    { label: '稳定掌握', value: overview.stableNodes, color: colors.brand },
    { label: '正在巩固', value: overview.weakNodes + overview.activeLearningNodes, color: colors.warning },
    { label: '需要复测', value: overview.staleNodes, color: colors.violet },
  ];
  // Each figure is a single accessible element with label and value together, for example 稳定掌握 4,
  // instead of two loose texts. When masteryError is set, the figures stay and a line below says
  // that they were not updated.
  return (
    <Card style={text.stack}>
      <View style={text.line}>
        <View style={text.fill}>
          <Text accessibilityRole="header" style={text.title}>
            掌握全景
          </Text>
          <Text style={text.small}>不只看做对多少，还看稳定性、遗忘风险和证据来源</Text>
        </View>
        <RoundButton label="它怎么判断" icon="help-circle-outline" onPress={() => page.setExplaining(true)} />
      </View>
      <View style={styles.figures}>
        {figures.map(({ label, value, color }) => (
          <View key={label} accessible accessibilityLabel={`${label} ${value}`} style={styles.figure}>
            <Text style={[styles.value, { color }]}>{value}</Text>
            <Text style={text.small}>{label}</Text>
          </View>
        ))}
      </View>
      <Text style={text.small}>
        {`已记录 ${overview.evidenceCount} 条证据 · 覆盖 ${overview.evidenceChannels}/3 种学习方式`}
      </Text>
      {page.masteryError ? (
        <Text style={[text.small, styles.warning]}>掌握全景暂未更新，下面的当前建议仍可正常使用。</Text>
      ) : null}
    </Card>
  );
}

/**
 * Lists the recommendations in the order they came, below an optional note on what changed and an
 * optional note on the baseline. When the set is not ready, one card takes the place of the list
 * and says why.
 */
export function LearningPath(props: SectionProps) {
  const { page, reload } = props;
  const { colors } = useAppTheme();
  const { progressUpdate, recommendations, recommendationError } = page;
  const items = readyItems(page);
  // Used only while the set is not ready. An error wins over the status, the status over the
  // waiting line. If a set is ready, its items stay on screen even when recommendationError is
  // set, and this text is not shown.
  const missing = recommendationError
    ? `下一步建议暂时没加载出来：${recommendationError}`
    : recommendations
      ? statusCopy(recommendations)
      : '正在整理下一步建议…';
  return (
    <View
      style={text.stack}
      onLayout={({ nativeEvent }) => {
        // y is measured from the parent view. It goes into a ref, so storing it causes no render,
        // and it is written again when the layout above shifts the section.
        page.pathTop.current = nativeEvent.layout.y;
      }}
    >
      <SectionHeader title="你的学习路径" subtitle="一次只展开一项 · 完成后按新证据重排" />
      {progressUpdate ? (
        <View style={[text.line, styles.update]}>
          <Icon name="analytics-outline" size={iconSize.lg} color={colors.brand} />
          <View style={text.fill}>
            <Text style={text.strong}>{progressUpdate.title}</Text>
            <Text style={text.small}>{progressUpdate.detail}</Text>
          </View>
          <RoundButton label="关闭学习路线更新提示" icon="close" onPress={() => page.setProgressUpdate(null)} />
        </View>
      ) : null}
      {shouldOfferLearningBaseline(items) ? (
        <View style={text.note}>
          <Text style={text.strong}>这是起点，不是给你定型</Text>
          <Text style={text.small}>{LEARNING_BASELINE_COPY}</Text>
        </View>
      ) : null}
      {recommendations?.state === 'ready' ? (
        items.map((item) => <RecommendationCard key={item.id} item={item} {...props} />)
      ) : (
        <Card style={styles.missing}>
          <Text style={[text.small, styles.centred]}>{missing}</Text>
          {recommendationError ? <Button label="重新加载" variant="secondary" onPress={reload} /> : null}
        </Card>
      )}
    </View>
  );
}

/**
 * One recommendation: a header that is always there and acts as the switch, and details that are
 * mounted only while it is open.
 */
function RecommendationCard({ item, page, plans, goals }: SectionProps & { item: LearningRecommendation }) {
  const { colors } = useAppTheme();
  const { id, rank, node, prescription, reasonCodes, explanation } = item;
  // The page holds a single expanded id, so opening one card closes the other. With a open, a
  // press on b stores b; a second press on b stores null and closes it.
  const open = page.expandedId === id;
  // Whatever action is under way on the page blocks accepting and dismissing here, not just one on
  // this card. Starting the task stays possible.
  const busy = page.busyKey !== null;
  const { durationMinutes, questionTarget, weaknessType, strategy } = prescription;
  // Programs from an unverified catalog are withheld from the lookup. If no action is found, the
  // catalog decides what is shown: unverified, a line says that starting will be possible later;
  // verified, nothing appears. The action only picks the icon and label of the button, since the
  // press passes on the whole item.
  const action = learningActionForRecommendation(item, page.catalogVerified ? page.programs : []);
  // The target of the retest is a number of its own in the prescription, apart from the question
  // target of the task, so the two may differ.
  return (
    <Card style={text.stack}>
      <Pressable
        accessibilityRole="button"
        accessibilityState={{ expanded: open }}
        aria-expanded={open}
        onPress={() => page.setExpandedId(open ? null : id)}
        style={({ pressed }) => [text.line, pressed && text.pressed]}
      >
        <Text style={[styles.rank, rank === 1 && styles.firstRank]}>{rank}</Text>
        <View style={text.fill}>
          <Text style={text.eyebrow}>{learningRecommendationHeadline(item)}</Text>
          <Text style={text.title}>{node.name}</Text>
          <Text style={text.small}>{`${learningRecommendationEvidenceLabel(item)} · ${durationMinutes} 分钟`}</Text>
        </View>
        <Icon name={open ? 'chevron-up' : 'chevron-down'} size={iconSize.md} color={colors.muted} />
      </Pressable>
      {open ? (
        <>
          <View style={text.rule} />
          <View style={text.wrap}>
            {reasonCodes.map((code) => (
              <Badge key={code} label={REASONS[code]} />
            ))}
          </View>
          <Text style={text.body}>{explanation}</Text>
          <View style={styles.update}>
            <View style={text.line}>
              <Text style={[text.strong, text.fill]}>{durationMinutes} 分钟学习任务</Text>
              <Text style={text.strong}>{questionTarget} 题</Text>
            </View>
            <Text style={text.small}>{`判断：${WEAKNESSES[weaknessType]} · ${STRATEGIES[strategy]}`}</Text>
            <Text style={text.small}>
              {`完成后用 ${prescription.retestQuestionTarget} 题复测，再按新结果安排下一步`}
            </Text>
            {prescription.plateauDetected ? <Badge tone="gold" label="检测到停滞，本次已自动换一种学法" /> : null}
          </View>
          <Text style={text.small}>{learningRecommendationOutcomeCopy(item)}</Text>
          {action ? (
            <Button
              full
              variant="secondary"
              icon={action.activityType === 'practice_questions' ? 'play' : 'book-outline'}
              label={
                action.activityType === 'practice_questions'
                  ? `开始 ${durationMinutes} 分钟 · ${questionTarget} 题`
                  : '打开对应知识卡'
              }
              onPress={() => plans.openRecommendationAction(item)}
            />
          ) : page.catalogVerified ? null : (
            <Text style={text.small}>学习目录恢复后可直接开始</Text>
          )}
          <Text style={text.small}>
            这是学习建议，不是考试押题；默认不建计划。只有你主动开启“跟随学习进度”后，系统才维护一条学习提醒。
          </Text>
          <View style={text.wrap}>
            <Button
              label="这次先不学"
              variant="ghost"
              disabled={busy}
              onPress={() => void goals.dismissRecommendation(item)}
            />
            <Button label="加入我的计划" disabled={busy} onPress={() => void goals.acceptRecommendation(item)} />
          </View>
        </>
      ) : null}
    </Card>
  );
}

/** Right after a plan was made: a first practice, so that something is known. */
export function FirstPracticePrompt({ page, plans }: Pick<SectionProps, 'page' | 'plans'>) {
  // Stands before the early return because hooks must run in the same order on each render, with
  // or without an item.
  useAppTheme();
  const { firstPractice: item, setFirstPractice } = page;
  if (!item) return null;
  // Clearing the item in page is what hides the prompt, as the component then returns null.
  // Closing, postponing and starting all pass through here.
  const close = () => setFirstPractice(null);
  // item is a constant of this render, so it is still at hand after close has cleared the page's
  // copy. It is tested again because TypeScript does not carry the check above into a function
  // declaration.
  function start() {
    close();
    if (item) plans.openRecommendationAction(item);
  }
  return (
    <ScrollableModalCard
      visible
      title="先用 10 道题看看现在掌握到哪"
      subtitle="目标已保存 · 建立学习起点"
      onClose={close}
      footer={
        <View style={text.wrap}>
          <Button label="稍后再说" variant="ghost" onPress={close} />
          <Button label="开始起点练习" onPress={start} />
        </View>
      }
    >
      <View style={text.stack}>
        <Text style={text.body}>
          {`将从“${item.node.name}”开始一组中等难度短练习。这不是正式考试，也不会凭一次结果给你定型；作答完成后，珀珀会按真实结果更新掌握度和下一步。`}
        </Text>
        <Text style={text.small}>只有真实作答会形成学习证据；跳过不会影响目标，也不会自动创建计划。</Text>
      </View>
    </ScrollableModalCard>
  );
}

/**
 * rank is a circle: width and line height are 32 and the radius of 16 is half of that. firstRank
 * is laid over it for rank 1 and changes only the colours. update is shared by the progress note
 * and the task block of an open card, so a change shows in both.
 */
const styles = createThemedStyles((colors) => ({
  figures: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  figure: {
    flexGrow: 1,
    flexBasis: '45%',
    alignItems: 'center',
    paddingVertical: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.cardTint,
  },
  value: { fontSize: font.h1, fontVariant: ['tabular-nums'], fontWeight: font.w_bold },
  warning: { color: colors.warning },
  update: { gap: spacing.sm, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.brandTint },
  missing: { alignItems: 'center', gap: spacing.md },
  centred: { textAlign: 'center' },
  rank: {
    width: 32,
    lineHeight: 32,
    borderRadius: 16,
    overflow: 'hidden',
    textAlign: 'center',
    fontWeight: font.w_bold,
    color: colors.brandDark,
    backgroundColor: colors.brandTint,
  },
  firstRank: { color: colors.onBrand, backgroundColor: colors.brand },
}));
