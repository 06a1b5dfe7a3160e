/*
 * Renders the setup page for a practice or exam session, working from the session state `s` that
 * the host inside `tab` owns. practiceChoices turns that state and the chapter catalogue into
 * rows, pickers and mode texts; a tapped row opens the shared PickerModal, and the chosen key goes
 * back to the host as a dispatched action. Chapters and question counts come from the server,
 * asked with a scope cut from the same state. useCorrections dispatches when exam mode doesn't fit
 * the chosen exam type or lacks a unit. The bar at the bottom starts a session, or resumes or
 * drops a saved one.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { api } from '@/api';
import { PracticeAnswerSyncStatus } from '@/components/PracticeAnswerSyncStatus';
import {
  AppBottomSheet,
  Button,
  Card,
  createThemedStyles,
  ErrorView,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Icon,
  type IconName,
  iconSize,
  PickerModal,
  radius,
  Screen,
  spacing,
  TextLink,
  useAppDialog,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import type { PracticeChapterCatalog, PracticeScopeInventory } from '@/contracts/practice';
import { useLast } from '@/core/react';
import { RANDOM_CHOICE } from '@/exam/batchChoices';
import type { ExamSessionState } from '@/exam/session';
import { hasChapter, type PickerKind, practiceChoices, practiceInventoryCopy } from './practicePickers';
import type { LearningTab } from './useLearningTab';
import { useScopeAnswer } from './useScopeAnswer';

/** The scope that the server is asked about. */
function scopeOf({ examType, unitId, subject, chapter, questionType, difficulty, mode }: ExamSessionState) {
  // Only 'memorize' keeps its own mode; the others are sent as 'daily', so 'exam' and 'daily' with
  // the same fields give equal scopes. A new object is built on each call, so compare its fields,
  // not its identity, to tell whether the scope changed.
  return {
    examType,
    unitId,
    subject,
    chapter,
    questionType,
    difficulty,
    mode: mode === 'memorize' ? 'memorize' : 'daily',
  };
}

/** What to practise and how: chosen here, kept for the next time. */
export function PracticeSetup({ tab, onBack }: { tab: LearningTab; onBack(): void }) {
  const { colors } = useAppTheme();
  const { host, rememberScope, catalogPage } = tab;
  const { s, dispatch, selectedUnit } = host;
  const { showNotice, dialog } = useAppDialog();
  // Null means that no picker is open; PickerModal takes its visibility from this.
  const [picking, setPicking] = useState<PickerKind | null>(null);
  const { last } = useLast(picking);
  const isExam = s.mode === 'exam';
  // An empty subject means none is chosen. With a subject and a question type set but difficulty
  // still RANDOM_CHOICE, this is false: no chapter list is requested and the chapter row answers
  // with a notice.
  const isFixed = s.subject !== '' && s.questionType !== RANDOM_CHOICE && s.difficulty !== RANDOM_CHOICE;

  // The chapter is left out because the catalogue lists the chapters to choose from, so choosing
  // one doesn't change the question put to the server.
  const { chapter: _, ...chapterScope } = scopeOf(s);
  // Null takes the place of a scope while the learning catalogue is missing, in exam mode, or
  // until subject, type and difficulty are all fixed.
  const chapters = useScopeAnswer<PracticeChapterCatalog>(s.catalog && !isExam && isFixed ? chapterScope : null, {
    ask: api.getPracticeChapterCatalog,
    // A chapter chosen under an earlier scope may be absent from the new list. It is reset to '',
    // meaning no chapter limit; if it stayed, start() would keep refusing it.
    accepted(listed) {
      if (s.chapter && !hasChapter(listed, s.chapter)) dispatch({ type: 'SET_CHAPTER', chapter: '' });
    },
  });
  // Needs the chapter answer from above, and supplies `courses` to useCorrections below, so these
  // three calls belong in this order.
  const { structure, courses, pickers, rows, mode } = practiceChoices(s, chapters);
  // PickerModal stays mounted and reads its title and options even while hidden, so there must be
  // a picker before the first tap; 'mode' fills that gap.
  const picker = pickers[last ?? 'mode'];

  useCorrections(tab, courses);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of the scope is remembered
  useEffect(rememberScope, [
    rememberScope,
    s.catalog,
    s.mode,
    s.examType,
    s.unitId,
    s.subject,
    s.chapter,
    s.questionType,
    s.difficulty,
  ]);

  // Only the chapter picker has conditions. The subject is checked first because a missing subject
  // also makes isFixed false: in the other order, someone without a subject would be told to fix
  // type and difficulty instead.
  function pick(kind: PickerKind) {
    if (kind === 'chapter' && !s.subject) {
      const message = '章节属于科目下面的更细考点，先选科目后才能查看。';
      return showNotice({ title: '先选具体科目', tone: 'warning', message });
    }
    if (kind === 'chapter' && !isFixed) {
      const message = '章节题量需要对应具体题型和难度，固定后就能查看可靠章节。';
      return showNotice({ title: '先固定题型和难度', tone: 'warning', message });
    }
    setPicking(kind);
  }
  function start() {
    // A chosen chapter must be confirmed by a loaded list, so a remembered one blocks the start
    // while the list is loading or has failed. With chapter '' the test is skipped, and starting
    // doesn't wait for the list.
    if (s.chapter && !(chapters.status === 'ready' && hasChapter(chapters.value, s.chapter))) {
      const message = '请稍后刷新章节目录，或先选择“不限章节”再开始。';
      return showNotice({ title: '章节范围还没准备好', tone: 'warning', message });
    }
    void tab.starting.startQuiz();
  }
  // 0 stands for no selected unit or no known total. Both places that show it test for more than
  // 0, so the text drops the count rather than showing 0题.
  const size = selectedUnit?.totalQuestions ?? 0;

  // Rows need the catalogue; until it is there, CatalogState shows progress or a retry in their
  // place. The random shortcut is hidden in exam mode and also while a saved session exists, since
  // the bar then offers to resume or discard it.
  return (
    <GlassHeaderScreen title={mode?.label ?? '练习设置'} onBack={onBack}>
      <Screen contentStyle={styles.page}>
        <PracticeAnswerSyncStatus />
        <View style={styles.head}>
          <Icon name={mode?.icon ?? 'book-outline'} size={36} color={colors.brand} />
          <View style={styles.fill}>
            <Text style={styles.small}>当前学习方式</Text>
            <Text style={styles.title}>{mode?.label}</Text>
            <Text style={styles.hint}>{mode?.hint}</Text>
          </View>
          <Button label="切换方式" size="sm" variant="secondary" onPress={() => setPicking('mode')} />
        </View>
        <Card style={styles.card}>
          <View style={styles.head}>
            <View style={styles.fill}>
              <Text accessibilityRole="header" style={styles.title}>
                {isExam ? '本次考试范围' : '本次练习范围'}
              </Text>
              <Text style={styles.hint}>会记住本机上次选择，点击任一项修改</Text>
            </View>
            <Text style={styles.badge}>{isExam ? '正式组卷' : '可随时结束'}</Text>
          </View>
          <Text style={styles.hint}>{mode?.help}</Text>
          {s.catalog ? (
            <View>
              {rows.map((row, at) => (
                <ScopeRow
                  key={row.kind}
                  {...row}
                  icon={pickers[row.kind].icon}
                  last={at === rows.length - 1}
                  onPress={() => pick(row.kind)}
                />
              ))}
            </View>
          ) : (
            <CatalogState {...catalogPage} />
          )}
          {courses && structure?.description ? <Text style={styles.hint}>{structure.description}</Text> : null}
          {s.catalog && !isExam ? <PracticeInventoryCard s={s} /> : null}
          <Text style={styles.small}>
            {isExam
              ? `模拟考场${size > 0 ? ` · ${size}题` : ''} · 组卷后开始计时，交卷统一评分`
              : `${mode?.time} · 每题结束后立即得到对应反馈`}
          </Text>
        </Card>
        {isExam || s.hasSaved ? null : (
          <View style={styles.random}>
            <TextLink
              label="帮我随机选一组"
              disabled={s.loading || !s.catalog}
              onPress={tab.starting.randomChallenge}
            />
            <Text style={styles.small}>不想配置时，随机选择科目、题型和难度</Text>
          </View>
        )}
      </Screen>
      <Start tab={tab} verb={mode?.startVerb ?? '开始'} size={size} onStart={start} />
      <PickerModal
        visible={picking !== null}
        title={picker.title}
        subtitle={picker.subtitle}
        icon={picker.icon}
        columns={picker.columns}
        options={picker.options}
        selected={picker.selected}
        onSelect={(key) => dispatch(picker.choose(key))}
        onClose={() => setPicking(null)}
      />
      <GenerationSheet {...tab.starting} />
      {dialog}
    </GlassHeaderScreen>
  );
}

/**
 * `last` drops the divider under the final row. The page sets icon, last and onPress after
 * spreading the row from practiceChoices.
 */
type ScopeRowProps = { icon: IconName; label: string; value: string; disabled?: boolean; last: boolean };

/**
 * A disabled row can't be pressed, so it never reaches pick(). It is dimmed with the same style as
 * a pressed row, loses its chevron, and reports its state to screen readers.
 */
function ScopeRow({ icon, label, value, disabled = false, last, onPress }: ScopeRowProps & { onPress(): void }) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${label}：${value}`}
      accessibilityState={{ disabled }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.row, !last && styles.divided, (pressed || disabled) && styles.pressed]}
    >
      <Icon name={icon} size={iconSize.lg} color={disabled ? colors.faint : colors.brand} />
      <Text style={styles.rowLabel}>{label}</Text>
      <Text numberOfLines={1} style={[styles.rowValue, disabled && styles.quiet]}>
        {value}
      </Text>
      {disabled ? null : <Icon name="chevron-forward" size={iconSize.sm} color={colors.faint} />}
    </Pressable>
  );
}

/** A mock exam needs a paper: a unit, and an exam type that has any. */
function useCorrections({ host: { s, dispatch } }: LearningTab, courses: boolean) {
  // Stricter than the page's own isExam: the catalogue must be loaded too, so neither correction
  // is dispatched before the exam structures are known.
  const isExam = s.mode === 'exam' && s.catalog !== null;
  // Undefined without a catalogue, without a structure for this exam type, or when its unit list
  // is empty. The effect then leaves the unit unset.
  const first = s.catalog?.structures[s.examType]?.units[0];
  // Requires an empty unitId, so a unit that was already chosen is not overwritten.
  const needsUnit = isExam && !courses && !s.unitId;
  // Dispatching changes state that the host owns, so it waits for an effect instead of happening
  // during render. The dependencies are the derived values, so an unrelated change in `s` doesn't
  // run it again.
  useEffect(() => {
    // Exam types with courses go back to daily practice. That makes isExam false, so the
    // correction doesn't repeat.
    if (isExam && courses) dispatch({ type: 'SET_MODE', mode: 'daily' });
    else if (needsUnit && first) {
      const { id: unitId, subjects, questionTypes } = first;
      // Unit, subject and question type travel in one action, so no render pairs the new unit with
      // the old subject. Subjects ['A', 'B'] give 'A'; an empty list gives ''.
      dispatch({ type: 'SET_UNIT', unitId, subject: subjects[0] ?? '', questionType: questionTypes[0] });
    }
  }, [isExam, courses, needsUnit, first, dispatch]);
}

function CatalogState({ failure, reload }: LearningTab['catalogPage']) {
  const { colors } = useAppTheme();
  // A failure takes precedence over the spinner, which covers the remaining cases.
  if (failure) return <ErrorView {...failure} onRetry={reload} />;
  return (
    <View accessibilityLiveRegion="polite" style={styles.loading}>
      <ActivityIndicator color={colors.brand} />
      <Text style={styles.title}>正在加载学习目录…</Text>
      <Text style={styles.hint}>目录加载完成后才能选择考试、科目和查看真实题量。</Text>
    </View>
  );
}

/**
 * Mounted only with a catalogue and outside exam mode, so it can always pass a scope. Unlike the
 * chapter request, this one includes the chapter and is also sent while type or difficulty is
 * random.
 */
function PracticeInventoryCard({ s }: { s: ExamSessionState }) {
  const { colors } = useAppTheme();
  const { status, value, reload } = useScopeAnswer<PracticeScopeInventory>(scopeOf(s), {
    ask: api.getPracticeScopeInventory,
  });
  const loading = status === 'loading';
  // The error is tested first, so a count still held after a failed request isn't shown as
  // current. After that a value wins over the waiting text, whatever the status.
  const { primary, secondary } =
    status === 'error'
      ? { primary: '题量暂时没加载出来', secondary: '点这里重新加载，不影响正常开始练习' }
      : value
        ? practiceInventoryCopy(value)
        : { primary: '正在核对当前范围题量…', secondary: '按真实可下发题目口径计算' };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="刷新当前范围可练题量"
      accessibilityState={{ disabled: loading, busy: loading }}
      disabled={loading}
      onPress={reload}
      style={({ pressed }) => [styles.inventory, pressed && styles.pressed]}
    >
      <Icon name="library-outline" size={iconSize.lg} color={colors.brand} />
      <View accessibilityLiveRegion="polite" style={styles.fill}>
        <Text style={styles.strong}>{primary}</Text>
        <Text style={styles.hint}>{secondary}</Text>
      </View>
      {loading ? (
        <ActivityIndicator size="small" color={colors.brand} />
      ) : (
        <Icon name="refresh" size={iconSize.md} color={colors.muted} />
      )}
    </Pressable>
  );
}

type StartProps = { tab: LearningTab; verb: string; size: number; onStart(): void };

/** Always at hand, however long the page is. */
function Start({ tab, verb, size, onStart }: StartProps) {
  useAppTheme();
  const { bottom } = useSafeAreaInsets();
  const { gutter, contentMaxWidth } = useResponsiveLayout();
  // With a saved session the start button gives way to resume and discard. Those call the host
  // directly and bypass onStart with its chapter check.
  const { s, resumeSaved, discardSavedAndStartFresh } = tab.host;
  const isExam = s.mode === 'exam';
  // The missing catalogue is reported before loading, and loading before the ready label. An exam
  // with size 100 reads 开始考试（100题）, one with size 0 just 开始考试; other modes use `verb`.
  function label() {
    if (!s.catalog) return '请先加载学习目录';
    if (s.loading) return isExam ? '正在组卷…' : '正在检查题库…';
    return isExam ? `开始考试${size > 0 ? `（${size}题）` : ''}` : verb;
  }
  // The bar pads one gutter on each side, so the buttons' limit is two gutters less: a content
  // width of 600 and a gutter of 16 leave 568. The bottom inset keeps them above the system's
  // gesture area.
  return (
    <View style={[styles.bar, { paddingBottom: bottom + spacing.md, paddingHorizontal: gutter }]}>
      <View style={[styles.start, { maxWidth: contentMaxWidth - 2 * gutter }]}>
        {s.hasSaved ? (
          <>
            <Button label="继续上次的进度" size="lg" full disabled={s.loading} onPress={() => void resumeSaved()} />
            <Button
              label={s.loading ? 'AI 出题中…' : '放弃存档，重新开始'}
              variant="ghost"
              full
              disabled={s.loading}
              onPress={() => void discardSavedAndStartFresh()}
            />
          </>
        ) : (
          <Button label={label()} size="lg" full disabled={s.loading || !s.catalog} onPress={onStart} />
        )}
      </View>
    </View>
  );
}

/**
 * Each number is both the button's label and the count passed to runTypedGen.
 */
const COUNTS = [10, 20, 30, 40, 50];

/** Where nobody has written such questions yet, a model can. */
function GenerationSheet({ offer, declineOffer, writing, runTypedGen }: LearningTab['starting']) {
  useAppTheme();
  // The sheet stays mounted and shows while there is an offer, hence the fallback word in the
  // subtitle for when it is null.
  return (
    <AppBottomSheet
      visible={offer !== null}
      title="题库不足，让珀珀出一批？"
      subtitle={`这个范围的${offer?.label ?? '题目'}还太少。可以让 AI 现出一批（会加入公共题库，大家都能刷）。选择数量：`}
      onClose={() => {
        // Closing is ignored while questions are being written, matching the disabled buttons, so
        // the progress text stays in view.
        if (!writing) declineOffer();
      }}
    >
      <View style={styles.counts}>
        {COUNTS.map((count) => (
          <Button
            key={count}
            label={`${count} 题`}
            size="sm"
            variant="secondary"
            disabled={writing}
            onPress={() => runTypedGen(count)}
          />
        ))}
      </View>
      <Text accessibilityLiveRegion="polite" style={styles.hint}>
        {writing ? '🐾 珀珀正在出题，请稍等…' : 'AI 出的题仅供练习参考；每天出题量有上限，省着点用哦～'}
      </Text>
      <Button label="先不用" variant="ghost" full disabled={writing} onPress={declineOffer} />
    </AppBottomSheet>
  );
}

/**
 * Shared by all the components above. The badge is a Text with a background, and iOS needs
 * overflow 'hidden' to clip that to the rounded corners.
 */
const styles = createThemedStyles((colors) => ({
  page: { gap: spacing.lg, paddingTop: HEADER_CONTENT_INSET },
  fill: { flex: 1 },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  card: { gap: spacing.md },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  strong: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  small: { fontSize: font.tiny, lineHeight: 17, color: colors.muted },
  badge: {
    paddingHorizontal: spacing.md,
    paddingVertical: 4,
    borderRadius: 12,
    overflow: 'hidden',
    fontSize: font.tiny,
    color: colors.brandDark,
    backgroundColor: colors.brandTint,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: 50 },
  divided: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: colors.line },
  rowLabel: { fontSize: font.body, color: colors.inkSoft },
  rowValue: {
    flex: 1,
    fontSize: font.body,
    fontWeight: font.w_semibold,
    textAlign: 'right',
    color: colors.brandDark,
  },
  quiet: { color: colors.muted },
  loading: { alignItems: 'center', gap: spacing.sm, paddingVertical: spacing.xl },
  inventory: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 62,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: radius.md,
    backgroundColor: colors.brandTint,
  },
  pressed: { opacity: 0.6 },
  bar: {
    alignItems: 'center',
    paddingTop: spacing.md,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.line,
    backgroundColor: colors.bg,
  },
  start: { width: '100%', gap: spacing.sm },
  random: { alignItems: 'center' },
  counts: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
}));
