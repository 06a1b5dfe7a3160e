/*
 * Builds the home of the learning tab: the countdown, the coach's card, ways back into practice,
 * the choice of mode, the record and the tools. All but the header and the sync status wait until
 * tab.knowsWhereItWas. The sections read their state from tab, while the coach's advice is taken
 * once in LearningHome and shared by CoachCard and Continue, so both agree on whether there is a
 * next step. Practice starts through tab.starting or host.resumeSaved, and other pages open
 * through openDestination.
 */
import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLiveAiDisabled } from '@/ai/appConfig';
import { api } from '@/api';
import { PracticeAnswerSyncStatus } from '@/components/PracticeAnswerSyncStatus';
import {
  type AppDialogApi,
  Button,
  Card,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  ProgressBar,
  radius,
  ScrollableModalCard,
  SectionHeader,
  spacing,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import type { CareerProfile, CareerRank } from '@/contracts/career';
import { useGeneration } from '@/core/generation';
import { ownEntry } from '@/core/text';
import { careerQuestionsToNext } from '@/exam/career';
import { MODES } from '@/exam/modes';
import { resolveDockGeometry } from '@/navigation/dockGeometry';
import { openDestination } from '@/navigation/pendingNavigation';
import { useAuth } from '@/session/authContext';
import { CareerLevelModal } from './CareerLevelModal';
import { CoachCard } from './CoachCard';
import { CountdownEditor } from './CountdownEditor';
import { daysLeftText, examCountdownDisplayLabel, examTypeDisplayLabel, fmtExamDate } from './examDates';
import { practiceChapterDisplayName } from './practicePickers';
import { type StudyTool, studyToolGroups } from './studyTools';
import { type CoachAdvice, useCoachAdvice } from './useCoachAdvice';
import type { LearningTab } from './useLearningTab';

/**
 * ModeCards takes the same props, since it needs the dialog to explain a mode that cannot be
 * opened.
 */
type LearningHomeProps = { tab: LearningTab; dialog: AppDialogApi };

/** What to learn now: where one left off, a way of one's own, and the tools for all else. */
export function LearningHome({ tab, dialog }: LearningHomeProps) {
  useAppTheme();
  const { top, bottom: bottomInset } = useSafeAreaInsets();
  const { gutter, contentMaxWidth, isTablet } = useResponsiveLayout();
  const scroller = useRef<ScrollView>(null);
  const advice = useCoachAdvice();
  // The offset belongs to the tab and not to this component, so it is still there when the home is
  // mounted again.
  const { homeOffset } = tab;
  // Goes back to the remembered place after mounting, without animation, so the page does not
  // visibly travel there.
  useEffect(() => scroller.current?.scrollTo({ y: homeOffset.current, animated: false }), [homeOffset]);
  // Leaves room for the dock and a little more, so the last card can be scrolled clear of it.
  const paddingBottom = resolveDockGeometry({ isTablet, bottomInset }).reservedBottom + spacing.xl;

  return (
    <ScrollView
      ref={scroller}
      scrollEventThrottle={16}
      showsVerticalScrollIndicator={false}
      onScroll={({ nativeEvent }) => {
        // Writing to a ref causes no render, so this can run with each scroll event.
        homeOffset.current = nativeEvent.contentOffset.y;
      }}
      style={styles.ground}
      contentContainerStyle={[
        styles.page,
        { maxWidth: contentMaxWidth, paddingTop: top + spacing.lg, paddingBottom, paddingHorizontal: gutter },
      ]}
    >
      <Head tab={tab} />
      <PracticeAnswerSyncStatus />
      {tab.knowsWhereItWas ? (
        <>
          <CoachCard advice={advice} dialog={dialog} />
          <Continue tab={tab} advice={advice} />
          <ModeCards tab={tab} dialog={dialog} />
          <LearningRecord tab={tab} />
          <StudyTools tab={tab} />
        </>
      ) : null}
    </ScrollView>
  );
}

/**
 * Shows the countdown as a pill that opens the editor. The editor is mounted only while editing,
 * so each opening starts from the current countdown and not from entries given up earlier.
 */
function Head({ tab }: { tab: LearningTab }) {
  const { colors } = useAppTheme();
  const [editing, setEditing] = useState(false);
  const { countdown, setCountdown } = tab.progress;
  const { examType, catalog } = tab.host.s;
  // Until the catalogue is there, names are looked up in an empty map.
  const exams = catalog?.exams ?? {};
  const examLabel = examTypeDisplayLabel(examType, exams);
  const label = countdown ? examCountdownDisplayLabel(countdown, exams) : examLabel;
  // Stays null without a countdown, and the pill then leaves out the days and invites to set one.
  const days = countdown && daysLeftText(countdown.daysLeft);
  // Screen readers get a full sentence: 12 days ahead ends in 还剩 12 天, while 0 or less uses the
  // same words as the pill.
  const spoken = countdown
    ? `${label}，${fmtExamDate(countdown.examDate)}，${countdown.daysLeft > 0 ? `还剩 ${countdown.daysLeft} 天` : days}`
    : '设置考试倒计时';
  return (
    <View style={styles.head}>
      <View style={styles.fill}>
        <Text accessibilityRole="header" style={styles.pageTitle}>
          学习
        </Text>
        <Text style={styles.hint}>今天先完成一件最重要的事</Text>
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={spoken}
        onPress={() => setEditing(true)}
        style={({ pressed }) => [styles.pill, countdown && styles.counting, pressed && styles.pressed]}
      >
        <Icon
          name={countdown ? 'flag' : 'flag-outline'}
          size={iconSize.sm}
          color={countdown ? colors.gold : colors.brand}
        />
        {days ? (
          <Text numberOfLines={1} style={styles.days}>
            {days}
          </Text>
        ) : null}
        <Text numberOfLines={1} style={styles.pillText}>
          {countdown ? label : '设置倒计时'}
        </Text>
      </Pressable>
      {editing ? (
        <CountdownEditor
          examType={examType}
          examLabel={examLabel}
          countdown={countdown}
          label={label}
          onChange={setCountdown}
          onClose={() => setEditing(false)}
        />
      ) : null}
    </View>
  );
}

/** One press back into what was practised. */
function Continue({ tab, advice }: { tab: LearningTab; advice: CoachAdvice }) {
  useAppTheme();
  const { host, starting, lastConfig, catalogPage } = tab;
  const { hasSaved, catalog, examType, questionType, difficulty, loading } = host.s;
  // Once the coach has a next step, a second suggestion would only compete with it.
  const competes = advice.waiting || advice.next !== undefined;
  // While the coach is waiting the list is empty and not yet known. If the coach then has no next
  // step and the progress is known, the weak subjects are taken over once and held while the page
  // stays in view.
  const weakness = useUponArrival(competes ? [] : tab.progress.weakness, tab.progress.known && !advice.waiting);
  // Only a weak subject of the exam type now selected is offered, and of several the first in the
  // list.
  const weak = weakness.find((entry) => entry.examType === examType);
  function practiseWeak(subject: string) {
    // The unit chosen last may be about other subjects, and then has no question of this one.
    const unitId = host.selectedUnit?.subjects.includes(subject) ? host.selectedUnit.id : '';
    // Uses the question type and difficulty selected now, not those of the last practice, and
    // always the daily mode.
    starting.startWith({ mode: 'daily', examType, unitId, questionType, difficulty, subject });
  }
  // A failed catalogue takes over this section only when nothing is saved; otherwise the saved
  // session stays within reach.
  if (catalogPage.failure && !hasSaved) {
    const { title, hint } = catalogPage.failure;
    return (
      <Card style={styles.part}>
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        <Text style={styles.hint}>{hint}</Text>
        <Button
          label="重新加载"
          accessibilityLabel="重新加载学习目录"
          icon="refresh"
          variant="secondary"
          onPress={catalogPage.reload}
        />
      </Card>
    );
  }
  // With nothing to offer, the heading goes too, so no empty section is left.
  if (!hasSaved && !lastConfig && !weak) return null;
  // Parts may be missing or empty and are filtered out before joining: "A", "B", undefined and ""
  // read as "A · B". An exam type that the catalogue does not have appears under its raw key.
  const scope = lastConfig && [
    MODES.find(({ id }) => id === lastConfig.mode)?.label,
    ownEntry(catalog?.exams ?? {}, lastConfig.examType) ?? lastConfig.examType,
    lastConfig.subject,
    practiceChapterDisplayName(lastConfig.chapter ?? ''),
  ];
  // A saved session comes before the last range, so at most one of the two is shown as the main
  // shortcut. The weak subject may stand beside either, or alone.
  return (
    <Section title="继续上次" subtitle="回到未完成内容或最近使用的范围">
      {hasSaved ? (
        <Shortcut
          main
          icon="play-circle"
          title="继续未完成的学习"
          text="从上次保存的位置接着完成"
          onPress={() => void host.resumeSaved()}
        />
      ) : scope && lastConfig ? (
        <Shortcut
          main
          icon="play-circle"
          title="按当前范围开始练习"
          text={scope.filter(Boolean).join(' · ')}
          busy={loading}
          onPress={() => starting.startWith(lastConfig)}
        />
      ) : null}
      {weak ? (
        <Shortcut
          icon="trending-up-outline"
          title={`基于错题的快捷建议：${weak.subject}`}
          text="尚未形成完整教练安排时，可先按近期错题直接开始。"
          busy={loading}
          onPress={() => practiseWeak(weak.subject)}
        />
      ) : null}
    </Section>
  );
}

/** What comes up while the page is looked at would push away what the finger is about to touch. */
function useUponArrival<T>(value: T, known: boolean): T {
  const focused = useIsFocused();
  // Holds the value together with the known and focused flags under which it was taken, so the
  // next render can see whether either has changed.
  const [kept, setKept] = useState({ value, known, focused });
  // Takes a new value only when it first becomes known or when focus comes or goes. An empty list
  // gives way to the first real one, but a second list arriving in view has to wait. Setting state
  // while rendering makes React render again before anything is drawn, and the stored flags then
  // match, so it does not loop.
  if ((known && !kept.known) || focused !== kept.focused) setKept({ value, known, focused });
  return kept.value;
}

function Section({ title, subtitle, children }: { title: string; subtitle: string; children: ReactNode }) {
  useAppTheme();
  return (
    <View>
      <SectionHeader title={title} subtitle={subtitle} />
      <View style={styles.part}>{children}</View>
    </View>
  );
}

/**
 * main gives the filled look of the foremost choice; busy blocks the press while practice is being
 * loaded.
 */
type ShortcutProps = { icon: IconName; title: string; text: string; main?: boolean; busy?: boolean; onPress(): void };

/**
 * A busy shortcut is disabled as well as dimmed, so a second press cannot start the practice
 * twice, and screen readers are told of both states.
 */
function Shortcut({ icon, title, text, main = false, busy = false, onPress }: ShortcutProps) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityState={{ disabled: busy, busy }}
      disabled={busy}
      onPress={onPress}
      style={({ pressed }) => [styles.shortcut, main && styles.main, (pressed || busy) && styles.pressed]}
    >
      <Icon name={icon} size={main ? 36 : iconSize.xl} color={main ? colors.onBrand : colors.brand} />
      <View style={styles.fill}>
        <Text style={[styles.strong, main && styles.mainTitle]}>{title}</Text>
        <Text numberOfLines={2} style={[styles.hint, main && styles.onMain]}>
          {text}
        </Text>
      </View>
      <Icon name="chevron-forward" size={iconSize.md} color={main ? colors.onBrand : colors.faint} />
    </Pressable>
  );
}

function ModeCards({ tab, dialog }: LearningHomeProps) {
  const { colors } = useAppTheme();
  const [explaining, setExplaining] = useState(false);
  const { s } = tab.host;
  // Undefined while the catalogue is missing or does not have this exam type; no mode is then held
  // back.
  const structure = ownEntry(s.catalog?.structures ?? {}, s.examType);
  /** With nothing to go on with, this is where everybody begins. */
  const isFirst = !s.hasSaved && !tab.lastConfig;
  // Answers a press on the mock exam where the course has no paper structure to build one from. A
  // structure without a name is called 当前考试类型.
  function explain() {
    const message = `${structure?.name ?? '当前考试类型'}是课程练习集合，没有官方统一的整卷结构，凑不出一份真实的模拟卷。可以用"日常刷题"或"考点背诵"练习这个课程组的内容。`;
    dialog.showNotice({ title: '这类考试暂不支持模拟考场', tone: 'warning', message });
  }
  return (
    <Section title="自己选择" subtitle="想换方向时，再从学习方式与范围开始">
      <Card style={styles.part}>
        <View style={styles.line}>
          <Text accessibilityRole="header" style={[styles.title, styles.fill]}>
            选择学习方式
          </Text>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="三种学习模式有什么不同"
            hitSlop={12}
            onPress={() => setExplaining(true)}
          >
            <Icon name="help-circle-outline" size={iconSize.lg} color={colors.muted} />
          </Pressable>
        </View>
        <View style={styles.line}>
          {MODES.map(({ id, label, icon, sub }) => {
            // Only the mock exam can be off, and only for a structure marked frameworkOnly. The
            // card stays pressable, because the press then explains why instead of doing nothing.
            const off = id === 'exam' && structure?.frameworkOnly === true;
            // Continue shows a main shortcut only with a saved session or a last range, and this
            // needs both to be absent, so the two never claim the filled look together.
            const main = isFirst && id === 'daily';
            // The replaced text also goes into the accessibility label, so the limit is heard and
            // not only seen.
            const text = off ? '课程练习' : sub;
            return (
              <Pressable
                key={id}
                accessibilityRole="button"
                accessibilityLabel={`${label}，${text}`}
                onPress={() => (off ? explain() : tab.starting.openModeSetup(id))}
                style={({ pressed }) => [
                  styles.mode,
                  main && styles.main,
                  off && styles.off,
                  pressed && styles.pressed,
                ]}
              >
                <Icon name={icon} size={28} color={main ? colors.onBrand : off ? colors.faint : colors.brand} />
                <Text style={[styles.strong, main && styles.onMain]}>{label}</Text>
                <Text style={[styles.small, main && styles.onMain]}>{text}</Text>
              </Pressable>
            );
          })}
        </View>
        <Text style={styles.small}>点一种方式后，再设置考试类型、科目、考点、题型和难度。</Text>
      </Card>
      <ScrollableModalCard
        visible={explaining}
        title="三种学习模式"
        onClose={() => setExplaining(false)}
        footer={<Button label="知道了" full onPress={() => setExplaining(false)} />}
      >
        {MODES.map(({ id, label, sub, help }) => (
          <View key={id} style={styles.help}>
            <Text style={styles.strong}>
              {label}（{sub}）
            </Text>
            <Text style={styles.hint}>{help}</Text>
          </View>
        ))}
      </ScrollableModalCard>
    </Section>
  );
}

/** How far practice has come. */
function LearningRecord({ tab }: { tab: LearningTab }) {
  useAppTheme();
  const { stats, streak, career } = tab.host.s;
  // Null without statistics or with a total of 0, which avoids dividing by zero and shows a dash.
  // With 7 of 9 correct, 77.8 is rounded to 78.
  const accuracy = stats && stats.total > 0 ? Math.round((stats.correct / stats.total) * 100) : null;
  // At most one hint is shown, and low accuracy comes before the advice to rest. The limits are
  // exact: 39 percent gets the hint, 40 does not, and the rest is suggested from 50 questions
  // today.
  const advice =
    accuracy !== null && accuracy < 40
      ? '累计正确率还有提升空间，先背诵再刷题会更稳～'
      : streak.questionsToday >= 50
        ? `今天已经刷了 ${streak.questionsToday} 题，休息一下效率会更高哦。`
        : null;
  // Missing parts do not hide the card: without a career the pill and the way to the next level
  // are left out and the bar stands at 0, and without statistics the total is a dash.
  return (
    <Card style={styles.part}>
      <View style={styles.line}>
        <Text accessibilityRole="header" style={[styles.title, styles.fill]}>
          学习记录
        </Text>
        {career ? <LevelPill career={career} /> : null}
      </View>
      <View style={styles.figures}>
        <Text style={styles.figure}>
          今日 <Text style={styles.value}>{streak.questionsToday}</Text> 题
        </Text>
        <Text style={styles.figure}>
          累计 <Text style={styles.value}>{stats?.total ?? '—'}</Text> 题
        </Text>
        <Text style={styles.figure}>
          正确率 <Text style={styles.value}>{accuracy === null ? '—' : `${accuracy}%`}</Text>
        </Text>
      </View>
      <ProgressBar
        value={career?.levelProgress.progressPercent ?? 0}
        label="离下一级的进度"
        color={career?.title.border}
      />
      <Text style={styles.hint}>
        已累计学习 {streak.streak} 天{career ? ` · ${wayUp(career)}` : ''}
      </Text>
      {advice ? <Text style={styles.hint}>{advice}</Text> : null}
    </Card>
  );
}

/**
 * Shows the level and opens the modal that explains it. The ranks are asked for only on a press,
 * so the learning home itself does not wait for them.
 */
function LevelPill({ career }: { career: CareerProfile }) {
  useAppTheme();
  const { token } = useAuth();
  const [open, setOpen] = useState(false);
  /** Null when it did not come. */
  const [ranks, setRanks] = useState<CareerRank[] | null>();
  const rounds = useGeneration(token);

  async function show() {
    // Opens before the request, so the current title can be read while the ladder is still on its
    // way.
    setOpen(true);
    // Ranks that were loaded are kept for later openings. After a failure they are null, so
    // opening the modal again also tries again.
    if (ranks || !token) return;
    const isCurrent = rounds.next();
    // Undefined takes the notice of an earlier failure out of the modal while the new try runs.
    setRanks(undefined);
    // A failed request becomes null, so show itself does not reject and the modal can tell the
    // learner.
    const catalog = await api.getCareerCatalog(token).catch(() => null);
    // Only the latest round may write. A catalogue without an entry for this role counts like one
    // that did not come.
    if (isCurrent()) setRanks(catalog ? (ownEntry(catalog.ranks, career.role) ?? null) : null);
  }
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`当前 LV${career.level}，看等级怎么算`}
        hitSlop={12}
        onPress={() => void show()}
        style={({ pressed }) => pressed && styles.pressed}
      >
        <Text style={styles.level}>LV{career.level}</Text>
      </Pressable>
      <CareerLevelModal
        data={open ? { career, ranks } : null}
        onClose={() => setOpen(false)}
        onOpenCareer={() => {
          // Navigating does not change this flag by itself, so the modal is closed here before the
          // other page opens.
          setOpen(false);
          openDestination({ route: '我的职业' });
        }}
      />
    </>
  );
}

/**
 * Tells how far the next goal is. At level 3 with 120 of 200 experience, 80 are missing: the goal
 * is the next title if it needs level 4, but LV4 if it needs level 6.
 */
function wayUp({ level, nextTitle, levelProgress }: CareerProfile): string {
  const { currentExp, nextLevelExp } = levelProgress;
  // Without a further title there is no goal to name, so only the bare figures are given, such as
  // 120/200.
  if (!nextTitle) return `${currentExp}/${nextLevelExp}`;
  // Experience already past the mark counts as nothing missing, not as a negative number.
  const missing = Math.max(0, nextLevelExp - currentExp);
  // The next title may be several levels away.
  const goal = nextTitle.levelRequired <= level + 1 ? nextTitle.title : `LV${level + 1}`;
  return `还差 ${missing} 经验（约 ${careerQuestionsToNext(missing)} 题）升到 ${goal}`;
}

function StudyTools({ tab }: { tab: LearningTab }) {
  const { colors } = useAppTheme();
  const { isTablet } = useResponsiveLayout();
  const liveAiDisabled = useLiveAiDisabled();
  // Without statistics this is 0, and the badge on the wrong book stays away.
  const wrong = tab.host.s.stats?.wrong ?? 0;
  // Two tools open inside this tab and are matched by name first; what remains is a destination
  // for openDestination. A new tool within the tab needs a branch of its own here.
  function open({ to }: StudyTool) {
    if (to === 'wrong-book') tab.openWrongBook();
    else if (to === 'knowledge-cards') tab.library.openCards();
    else openDestination(to);
  }
  // The groups come from studyToolGroups, which is told whether live AI is disabled, so the choice
  // of tools is made there and not in this markup. Their titles and the tools' keys serve as React
  // keys and must differ from one another.
  return (
    <Section title="复习与学习工具" subtitle="按目的进入，不需要先配置上面的刷题范围">
      {studyToolGroups(liveAiDisabled).map(({ title, subtitle, icon, tools }) => (
        <Card key={title} style={styles.part}>
          <View style={styles.line}>
            <Icon name={icon} size={iconSize.xl} color={colors.brand} />
            <View style={styles.fill}>
              <Text accessibilityRole="header" style={styles.title}>
                {title}
              </Text>
              <Text style={styles.hint}>{subtitle}</Text>
            </View>
          </View>
          <View style={styles.grid}>
            {tools.map((tool) => (
              <Pressable
                key={tool.key}
                accessibilityRole="button"
                accessibilityLabel={`${tool.label}，${tool.text}`}
                onPress={() => open(tool)}
                style={({ pressed }) => [styles.tool, isTablet && styles.third, pressed && styles.pressed]}
              >
                <View style={styles.line}>
                  <Icon name={tool.icon} size={iconSize.lg} color={colors.brand} />
                  <Text numberOfLines={1} style={[styles.strong, styles.fill]}>
                    {tool.label}
                  </Text>
                  {tool.to === 'wrong-book' && wrong > 0 ? <Text style={styles.badge}>{wrong}</Text> : null}
                </View>
                <Text numberOfLines={2} style={styles.small}>
                  {tool.text}
                </Text>
              </Pressable>
            ))}
          </View>
        </Card>
      ))}
    </Section>
  );
}

/**
 * In a style array the later entry wins, so main, onMain and third stand after the styles they
 * change. A tool's basis of 45% puts two in a row and 30% puts three, and flexGrow shares out what
 * is left. The level and the badge are Text with a background, and overflow hidden clips it to
 * their round corners.
 */
const styles = createThemedStyles((colors) => ({
  ground: { flex: 1, backgroundColor: colors.bg },
  page: { width: '100%', alignSelf: 'center', gap: spacing.lg },
  fill: { flex: 1 },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  part: { gap: spacing.md },
  pageTitle: { fontSize: font.h1, fontWeight: font.w_bold, color: colors.ink },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  strong: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  small: { fontSize: font.tiny, lineHeight: 17, color: colors.muted },
  pressed: { opacity: 0.75 },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    maxWidth: '46%',
    minHeight: 44,
    paddingHorizontal: spacing.md,
    borderRadius: radius.pill,
    backgroundColor: colors.brandTint,
  },
  counting: { backgroundColor: colors.goldTint },
  pillText: { flexShrink: 1, fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  days: { flexShrink: 0, fontSize: font.body, fontWeight: font.w_bold, color: colors.gold },
  shortcut: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 72,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.md,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  main: { borderColor: colors.brand, backgroundColor: colors.brand },
  mainTitle: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.onBrand },
  onMain: { color: colors.onBrand },
  mode: {
    flex: 1,
    alignItems: 'center',
    gap: 4,
    paddingVertical: spacing.lg,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
  },
  off: { opacity: 0.52 },
  help: { gap: 4, paddingVertical: spacing.sm },
  level: {
    paddingHorizontal: spacing.md,
    paddingVertical: 3,
    borderRadius: 12,
    overflow: 'hidden',
    fontSize: font.tiny,
    fontWeight: font.w_bold,
    color: colors.brandDark,
    backgroundColor: colors.brandTint,
  },
  figures: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: spacing.sm },
  figure: { fontSize: font.small, color: colors.muted },
  value: { fontSize: font.h2, fontVariant: ['tabular-nums'], fontWeight: font.w_bold, color: colors.ink },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  tool: {
    flexGrow: 1,
    flexBasis: '45%',
    gap: 4,
    padding: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.brandTint,
  },
  third: { flexBasis: '30%' },
  badge: {
    paddingHorizontal: 7,
    borderRadius: 9,
    overflow: 'hidden',
    fontSize: font.tiny,
    lineHeight: 18,
    fontWeight: font.w_bold,
    color: colors.white,
    backgroundColor: colors.danger,
  },
}));
