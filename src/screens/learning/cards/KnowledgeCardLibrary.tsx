/*
 * Shows the knowledge card library: a head with source tabs and search, the current card or what
 * explains its absence, and a floating bar for moving on. The library control supplies the current
 * card, the matches and the steps between them, while cards holds the loaded subject. Recall state
 * is shared between the card and the bar, so revealing and grading in the card change which
 * buttons the bar offers. Tools, mask choice, questions and note saving open as layers over the
 * page. The imported and community sources replace the card with their own panel.
 */
import { startTransition, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SaveToMipoNotesModal } from '@/components/SaveToMipoNotesModal';
import { StudyContentLibraryPanel } from '@/components/studyImport/StudyContentLibraryPanel';
import {
  AppActionSheet,
  type AppDialogApi,
  Button,
  createThemedStyles,
  DataState,
  dragToHideKeyboard,
  EmptyState,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  OptionSelector,
  SearchField,
  spacing,
  Tabs,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import type { ExamCatalog } from '@/contracts/examCatalog';
import type { KnowledgeCard } from '@/contracts/knowledgeCard';
import { ownEntry } from '@/core/text';
import type { KnowledgeCardLibraryState } from '@/knowledge/cardLibrary';
import { KNOWLEDGE_CARD_LIBRARY_SOURCES, knowledgeCardBlocks } from '@/knowledge/cardText';
import { BlurTarget, type BlurTargetRef } from '@/native/blur';
import { useAuth } from '@/session/authContext';
import { speechCoordinator } from '@/speech/SpeechCoordinator';
import { ExamGlassNavBar } from '../../exam/ExamGlassNavBar';
import { CardPage, RelatedCards } from './CardPage';
import { CardQuestions } from './CardQuestions';
import { KnowledgeCardRecallSheet } from './KnowledgeCardRecallSheet';
import { type CardRecall, useCardRecall } from './useCardRecall';
import { useCardTools } from './useCardTools';
import type { KnowledgeCardLibraryControl } from './useExamKnowledgeCards';

/** What the floating bar covers. */
const BAR_SPACE = 88;

type LibraryProps = {
  /**
   * What the user is doing: source, search, matches, current card and the functions that change
   * them.
   */
  library: KnowledgeCardLibraryControl;
  /**
   * What has been loaded: exam type, subject, card list and the position within it.
   */
  cards: KnowledgeCardLibraryState;
  /**
   * May be null; exam title and subject list then fall back to what cards already knows.
   */
  catalog: ExamCatalog | null;
  /**
   * Notices are opened through this, but it is the caller that draws the dialog.
   */
  dialog: AppDialogApi;
  onBack(): void;
};

/** The key points of a subject, one card at a time. */
export function KnowledgeCardLibrary({ library, cards, catalog, dialog, onBack }: LibraryProps) {
  useAppTheme();
  const { token, accountId } = useAuth();
  // Counted in two places that must agree: the bar's margin and the list's bottom padding. An
  // inset of 34 gives 34 + 88 = 122 plus spacing.lg, so the last line can scroll clear of the bar.
  const { bottom } = useSafeAreaInsets();
  const { gutter, contentMaxWidth } = useResponsiveLayout();
  // Links the bar to the content it blurs. The bar sits beside the BlurTarget and not inside it,
  // so it isn't part of its own background.
  const ground: BlurTargetRef = useRef(null);
  const scroller = useRef<ScrollView>(null);
  const [toolsOpen, setToolsOpen] = useState(false);
  // Without a current card there is no tools button and no bar.
  const { current: card } = library;
  // Made before the tools, because one of them starts a recall.
  const recall = useCardRecall(card, dialog);
  const closeSheet = () => setToolsOpen(false);
  const tools = useCardTools({ library, dialog, closeSheet, startRecall: () => void recall.choose() });
  // The scroll reset depends on the id and not on the object, so new data for the same card
  // doesn't throw the reader back to the top. As a layout effect it runs before paint, and the
  // next card is never seen at the old offset.
  const cardId = card?.id;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each card begins at its first line
  useLayoutEffect(() => scroller.current?.scrollTo({ y: 0, animated: false }), [cardId]);

  // Reads the card aloud as an audiobook. The title is passed separately as the name of the
  // reading, and is also put back into the card for knowledgeCardBlocks.
  async function listen({ title, ...text }: KnowledgeCard) {
    // Flattens headings and texts into one list in reading order. A missing heading becomes an
    // empty array and vanishes: a block with heading A and text x, then one with just text y, give
    // A, x, y.
    const segments = knowledgeCardBlocks({ title, ...text }).flatMap((block) =>
      [block.heading ?? [], block.text].flat(),
    );
    const result = await speechCoordinator.startAudiobookForAccount(accountId, title, segments);
    if (result.accepted) return;
    // Uses || so that an empty message gets the general hint too.
    const message = result.message || '请检查系统朗读设置。';
    dialog.showNotice({ title: '暂时不能听书', tone: 'warning', message });
  }

  // The source is tested before the card: 'imported' opens the panel as private, 'community' as
  // community, and just 'system' goes on to the card or NoCard. The action sheet reports a key,
  // which is looked up in the same tools list that drew it.
  return (
    <GlassHeaderScreen
      title="知识卡片"
      onBack={onBack}
      right={
        card ? (
          <Button
            label="工具"
            accessibilityLabel="打开卡片工具"
            size="sm"
            variant="secondary"
            onPress={() => setToolsOpen(true)}
          />
        ) : null
      }
    >
      <View style={styles.fill}>
        <BlurTarget ref={ground} style={styles.fill}>
          <ScrollView
            {...dragToHideKeyboard}
            ref={scroller}
            keyboardShouldPersistTaps="handled"
            showsVerticalScrollIndicator={false}
            contentContainerStyle={[
              styles.page,
              { maxWidth: contentMaxWidth, paddingHorizontal: gutter, paddingBottom: bottom + BAR_SPACE + spacing.lg },
            ]}
          >
            <LibraryHead library={library} cards={cards} catalog={catalog} />
            {library.source !== 'system' ? (
              <StudyContentLibraryPanel intent={library.source === 'imported' ? 'private' : 'community'} />
            ) : card ? (
              <>
                <CardPage card={card} recall={recall} onListen={() => void listen(card)} />
                <RelatedCards cards={cards} cardId={card.id} onOpen={library.openRelated} />
                <Place library={library} idx={cards.idx} />
              </>
            ) : (
              <NoCard library={library} cards={cards} />
            )}
          </ScrollView>
        </BlurTarget>
        {card ? (
          <ExamGlassNavBar blurTarget={ground} marginBottom={bottom + spacing.sm}>
            <LibraryBar library={library} cards={cards} recall={recall} />
          </ExamGlassNavBar>
        ) : null}
      </View>
      <AppActionSheet
        visible={toolsOpen}
        title="这张卡可以做什么"
        subtitle="收藏、存入笔记，或生成进一步练习"
        cancelLabel="取消"
        spoken={{ backdrop: '关闭卡片工具', close: '关闭卡片工具' }}
        actions={tools.tools}
        onClose={closeSheet}
        onSelect={(key) => void tools.tools.find((tool) => tool.key === key)?.run()}
      />
      {recall.recall?.choosing ? (
        <KnowledgeCardRecallSheet
          plan={recall.recall.plan}
          initialMaskIds={recall.recall.initialIds}
          onClose={recall.stopChoosing}
          onStart={recall.start}
        />
      ) : null}
      {tools.questions ? (
        <CardQuestions title={tools.questions.title} questions={tools.questions.list} onClose={tools.closeQuestions} />
      ) : null}
      <SaveToMipoNotesModal
        visible={tools.capture !== null}
        token={token}
        source={tools.capture}
        onClose={tools.endCapture}
        onSaved={tools.noteSaved}
      />
    </GlassHeaderScreen>
  );
}

function LibraryHead({ library, cards, catalog }: Pick<LibraryProps, 'library' | 'cards' | 'catalog'>) {
  useAppTheme();
  const { examType } = cards;
  const { source } = library;
  // Each source needs an entry here, since the result is destructured at once. For system cards
  // the catalog's exam title is used, or the raw examType when the catalog is null or has no such
  // entry.
  const [title, lead] = {
    system: [ownEntry(catalog?.exams ?? {}, examType) ?? examType, '先选科目，再按考点或知识点搜索已审核卡片。'],
    imported: ['我的导入', '导入资料、复核知识卡，随时打开阅读和编辑。'],
    community: ['共创题库', '查看共创内容，自主练习，也可以提交自己的资料。'],
  }[source];
  return (
    <View style={styles.head}>
      <View>
        <Text style={styles.small}>知识卡片库</Text>
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        <Text style={styles.small}>{lead}</Text>
      </View>
      <Tabs choices={KNOWLEDGE_CARD_LIBRARY_SOURCES} chosen={source} onChoose={library.chooseSource} />
      {source === 'system' ? <SystemSearch library={library} cards={cards} catalog={catalog} /> : null}
    </View>
  );
}

function SystemSearch({ library, cards, catalog }: Pick<LibraryProps, 'library' | 'cards' | 'catalog'>) {
  useAppTheme();
  // The count falls back to the list's length when undefined, so list has to be destructured
  // before it. With 40 cards listed and 3 matches the line reads "3 / 40"; with an available count
  // of 120 it reads "3 / 120".
  const { examType, subject, list, availableCardCount = list.length, coachSessionTarget } = cards;
  // search.round is the key of the search box: a new round mounts a fresh box and so empties the
  // field.
  const { search, matches } = library;
  // With no subjects known for the exam, the current one is the single choice.
  const subjects = ownEntry(catalog?.subjects ?? {}, examType) ?? [subject];
  const round = coachSessionTarget ? ` · 教练本轮最多 ${coachSessionTarget} 张` : '';
  return (
    <>
      <OptionSelector
        label="科目"
        title="选择知识卡片科目"
        options={subjects.map((name) => ({ key: name, label: name }))}
        selected={subject}
        onSelect={({ key }) => {
          // Picking the subject that is already open does nothing, so the cards aren't opened anew
          // for it.
          if (key !== subject) library.openCardsForScope(examType, key);
        }}
      />
      <KnowledgeCardSearchBox key={search.round} onSearch={library.searchFor} />
      <Text style={styles.small}>
        {subject} · 当前显示 {matches.length} / {availableCardCount} 张已审核系统卡{round}
      </Text>
    </>
  );
}

/** Typing redraws only the field; the cards follow when there is time. */
function KnowledgeCardSearchBox({ onSearch }: { onSearch(query: string): void }) {
  // Starts empty and is never filled from the library's query; a remount is the way to clear it
  // from outside.
  const [draft, setDraft] = useState('');
  return (
    <SearchField
      value={draft}
      onChangeText={(text) => {
        // Stays outside the transition. A controlled field has to take its new value at once, or
        // typing would lag behind the filtering.
        setDraft(text);
        // Marks the filtering as work that React may interrupt, so a further keystroke goes ahead
        // of redrawing the matches.
        startTransition(() => onSearch(text));
      }}
      placeholder="搜索考点、知识点或正文"
      accessibilityLabel="搜索系统知识卡的考点或知识点"
      clearLabel="清空知识卡搜索"
    />
  );
}

function NoCard({ library, cards }: Pick<LibraryProps, 'library' | 'cards'>) {
  const { search, loading, error, reload } = library;
  // Waiting and failure come first. An empty list during a load would otherwise claim that the
  // subject has no cards.
  if (loading || error || cards.generating) {
    const page = { data: null, error, reload };
    return <DataState page={page} loading="🐾 珀珀正在整理这个科目的核心考点卡片，稍等片刻～" />;
  }
  // Tells an empty subject from an empty search: no cards at all suggests another subject, while
  // cards without a match suggest a shorter query and quote it trimmed.
  return cards.list.length === 0 ? (
    <EmptyState icon="albums-outline" title="这个科目暂时还没有已审核知识卡片。" hint="换一个科目看看。" />
  ) : (
    <EmptyState
      icon="search-outline"
      title={`没有匹配“${search.query.trim()}”的已审核系统卡。`}
      hint="试试缩短关键词或切换科目。"
    />
  );
}

function Place({ library: { matches }, idx }: { library: KnowledgeCardLibraryControl; idx: number }) {
  useAppTheme();
  // Both matches and idx count positions in the whole list, so the rank is where idx stands among
  // the matches. With matches 2, 5, 9 and idx 5 this shows "2 / 3". A card outside the matches
  // gives -1 + 1 = 0.
  const rank = matches.indexOf(idx) + 1;
  return (
    <Text accessibilityLabel={`筛选结果第 ${rank} 张，共 ${matches.length} 张`} style={styles.place}>
      {rank} / {matches.length}
    </Text>
  );
}

type BarProps = Pick<LibraryProps, 'library' | 'cards'> & { recall: CardRecall };

/**
 * Offers two buttons that depend on the recall: previous and next without a round, leave and
 * reveal during one, and cover again and next once it is graded.
 */
function LibraryBar({ library, cards, recall }: BarProps) {
  useAppTheme();
  // Null marks the end of the matches. Position 0 is a valid card, so the tests compare with null.
  const { previous, next } = library;
  const { round, isComplete } = recall;
  // The round can be finished at the last card, if the coach set a target and no search is active,
  // because the last match of a search isn't the end of the round. Spaces alone don't count as a
  // search. With a target of 10 and an empty query the last card offers "完成本轮"; with a query the
  // button is disabled and reads "已到末张".
  const canFinish = next === null && cards.coachSessionTarget !== undefined && !library.search.query.trim();
  /** On to the next card, or out of the round that the coach has set. */
  const onward = (spoken: string, label: string) => (
    <Button
      size="lg"
      label={next !== null ? label : canFinish ? '完成本轮' : '已到末张'}
      accessibilityLabel={next !== null ? spoken : canFinish ? '完成本轮知识卡复习' : '已经是最后一张知识卡'}
      disabled={next === null && !canFinish}
      onPress={() => (next === null ? library.finishRound() : library.show(next))}
      style={styles.fill}
    />
  );
  if (!round) {
    return (
      <>
        <Button
          size="lg"
          variant="ghost"
          label="‹ 上一张"
          accessibilityLabel={previous === null ? '已经是筛选结果第一张知识卡' : '上一张知识卡'}
          disabled={previous === null}
          onPress={() => previous !== null && library.show(previous)}
          style={styles.fill}
        />
        {onward('下一张知识卡', '下一张 ›')}
      </>
    );
  }
  // The same test as in the card's assessment, so an empty schedule counts as graded in both
  // places. Until then there is no way onward in the bar: with 1 of 3 masks open it offers to
  // reveal all, and with all open that button is disabled until the grade is given in the card.
  const assessed = round.schedule !== undefined;
  return (
    <>
      <Button
        size="lg"
        variant="ghost"
        label={assessed ? '再遮一遍' : '退出遮挡'}
        accessibilityLabel={assessed ? '重新遮挡当前知识卡' : '退出回忆遮挡，继续查看当前知识卡'}
        onPress={assessed ? recall.again : recall.leave}
        style={styles.fill}
      />
      {assessed ? (
        onward('继续下一张知识卡', '继续下一张 ›')
      ) : (
        <Button
          size="lg"
          label={isComplete ? '请先自评' : '全部揭晓'}
          accessibilityLabel={isComplete ? '请先完成回忆自评' : '揭晓全部遮挡内容'}
          disabled={isComplete}
          onPress={recall.revealAll}
          style={styles.fill}
        />
      )}
    </>
  );
}

/**
 * fill stretches the page containers and also gives the two bar buttons equal widths. Tabular
 * digits keep the place counter from shifting as its numbers change.
 */
const styles = createThemedStyles((colors) => ({
  fill: { flex: 1 },
  page: { width: '100%', alignSelf: 'center', gap: spacing.lg, paddingTop: HEADER_CONTENT_INSET },
  head: { gap: spacing.sm },
  title: { fontSize: font.h1, fontWeight: font.w_bold, color: colors.ink },
  small: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  place: { textAlign: 'center', fontSize: font.small, fontVariant: ['tabular-nums'], color: colors.muted },
}));
