/*
 * Loads one pack and shows it as in progress, failed or ready, asking again at intervals while it
 * is being made. PackDetail owns the loaded pack and its deletion; Ready shows the summary,
 * questions and cards, and opens readers and sheets over them one at a time. Changes made in the
 * question reader come back through onChanged and are adopted into the loaded pack, so Ready keeps
 * no copy of its own. Links to other study tools go through a single helper that reports success
 * or failure in the shared dialog, which PackDetail renders.
 */
import { useState } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { SaveToMipoNotesModal } from '@/components/SaveToMipoNotesModal';
import {
  type AppDialogApi,
  Button,
  Card,
  createThemedStyles,
  DataState,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Icon,
  type IconName,
  RoundButton,
  radius,
  Screen,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { useServerData } from '@/components/useServerData';
import type {
  PackLinkKind,
  PersonalStudyPack,
  PersonalStudyPackCapabilities,
  PersonalStudyPackLinkRequest,
} from '@/contracts/studyPacks';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { CardReader } from './CardReader';
import { ContinueSheet } from './ContinueSheet';
import { isBeingMade, packMeta, personalStudyPackQuestionHint, requestId } from './packTexts';
import { QuestionReader } from './QuestionReader';
import { TreePicker } from './TreePicker';

type PackDetailProps = {
  packId: string;
  capabilities: PersonalStudyPackCapabilities | null;
  dialog: AppDialogApi;
  onBack(): void;
  /** Another batch of the same material. */
  onOpen(packId: string): void;
};

const POLL_MS = 2500;
const DAY_MS = 24 * 60 * 60_000;
/**
 * Serves both as the text for a failed load and as the fallback when a caught error is turned into
 * a message.
 */
const FAILED = '操作没有完成，请稍后重试。';

/**
 * Success texts for the links that need nothing but a press. knowledge_tree is excluded because
 * its message names the node chosen. The Record type makes the compiler demand an entry when
 * another kind is added to PackLinkKind.
 */
const LINKED: Readonly<Record<Exclude<PackLinkKind, 'knowledge_tree'>, string>> = {
  personal_question_bank: '题目已保存到你的个人收藏题库。',
  knowledge_cards: '知识卡已保存到收藏夹，可以继续整理到珀珀笔记。',
  review_plan: '已创建一条复习计划。',
  learning_coach: '学习教练会依据这份资料的掌握变化维护后续练习。',
};

/** One pack: on its way, failed, or ready to be practised and taken further. */
export function PackDetail({ packId, capabilities, dialog, onBack, onOpen }: PackDetailProps) {
  useAppTheme();
  const { token } = useAuth();
  // Kept as state because the polling interval is an argument of the very call that returns the
  // pack. It starts false, and the first accepted answer decides whether to go on asking.
  const [waiting, setWaiting] = useState(false);
  const page = useServerData({
    key: packId,
    // The token handed in by useServerData is named asker so that it does not shadow the session
    // token, which remove uses.
    ask: async (asker) => (await api.getPersonalStudyPack(asker, packId)).pack,
    // Runs for an accepted answer: a pack still being made sets the interval to 2,500 ms, and the
    // first answer that is finished or failed sets it back to 0.
    accepted: (pack) => setWaiting(isBeingMade(pack)),
    everyMs: waiting ? POLL_MS : 0,
    failed: FAILED,
  });
  const { run } = useBusyAction();
  // Null until a pack has been loaded. The delete button is then absent and DataState stands in
  // for the content. Once loaded, isBeingMade is tested first, then 'failed'; any other status is
  // shown as ready.
  const pack = page.data;

  async function remove() {
    const sure = await dialog.confirmDialog({
      title: '删除这份学习包？',
      message:
        '原文、生成题、答题记录、收藏夹中的关联题目和知识卡，以及本学习包创建的复习提醒都会一并清理。已经另存到珀珀笔记的副本不会自动删除，可在对应笔记本中继续管理。',
      confirmLabel: '删除',
      destructive: true,
    });
    // Tested after the confirmation, so declining or having no session ends here before any
    // request is sent.
    if (!sure || !token) return;
    await run(async () => {
      try {
        await api.deletePersonalStudyPack(token, packId);
        // Leaves only after the server has confirmed the deletion. The screen's onBack also
        // reloads the list, so going back earlier could fetch a list that still holds this pack.
        // On failure the page stays and a notice explains.
        onBack();
      } catch (error) {
        const message = userFacingErrorMessage(error, FAILED);
        dialog.showNotice({ title: '没有删除成功', tone: 'danger', message });
      }
    });
  }

  return (
    <GlassHeaderScreen
      title="个人资料学习包"
      onBack={onBack}
      right={pack ? <RoundButton icon="trash-outline" label="删除学习包" onPress={() => void remove()} /> : null}
    >
      <Screen contentStyle={styles.page}>
        {pack ? (
          <>
            <View>
              <Text accessibilityRole="header" style={styles.title}>
                {pack.title}
              </Text>
              <Text style={styles.hint}>{packMeta(pack)}</Text>
            </View>
            {isBeingMade(pack) ? (
              <BeingMade />
            ) : pack.status === 'failed' ? (
              <Failed pack={pack} />
            ) : (
              <Ready
                pack={pack}
                capabilities={capabilities}
                dialog={dialog}
                onOpen={onOpen}
                onChanged={(change) => page.adopt(change)}
              />
            )}
          </>
        ) : (
          <DataState page={page} failed="学习包暂时没有读出来" />
        )}
      </Screen>
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

function BeingMade() {
  const { colors } = useAppTheme();
  return (
    <View accessibilityLiveRegion="polite" style={styles.state}>
      <ActivityIndicator size="large" color={colors.brand} />
      <Text style={styles.strong}>珀珀正在后台整理</Text>
      <Text style={styles.centred}>可以离开页面，完成后会在计划里提醒；重新打开会继续恢复进度。</Text>
    </View>
  );
}

/**
 * failureMessage is optional and left out when empty, while the refunded amount is shown in either
 * case.
 */
function Failed({ pack: { failureMessage, refundedCoins } }: { pack: PersonalStudyPack }) {
  const { colors } = useAppTheme();
  return (
    <View style={styles.state}>
      <Icon name="alert-circle-outline" size={40} color={colors.warning} />
      <Text style={styles.strong}>这次没有生成成功</Text>
      {failureMessage ? <Text style={styles.centred}>{failureMessage}</Text> : null}
      <Text style={styles.centred}>已退回 {refundedCoins} 金币。你可以删除后缩短、整理资料再试。</Text>
    </View>
  );
}

/**
 * Turns a pack into the source for the notes dialog. Empty pieces are dropped before joining, so
 * no stray blank lines remain: summary S and a card A with no content and evidence E give "S", a
 * blank line, "【A】", then "依据：E". The id is built from the pack's id, so the same pack gives the
 * same source id at each call.
 */
const notesOf = ({ id, title, summary, cards }: PersonalStudyPack) => ({
  id: `personal-study-pack:${id}`,
  type: 'personal_study_pack' as const,
  title,
  excerpt: summary?.text || '个人资料学习包',
  detail: [
    summary?.text,
    ...cards.map((card) =>
      [`【${card.title}】`, card.content, `依据：${card.evidenceText}`].filter(Boolean).join('\n'),
    ),
  ]
    .filter(Boolean)
    .join('\n\n'),
  route: '资料学习包',
  routeParams: { packId: id },
});

type ReadyProps = Pick<PackDetailProps, 'capabilities' | 'dialog' | 'onOpen'> & {
  pack: PersonalStudyPack;
  /**
   * Takes a function from the held pack to the new one instead of a finished pack, so a change is
   * applied to what PackDetail holds at that moment.
   */
  onChanged(change: (held: PersonalStudyPack) => PersonalStudyPack): void;
};
/**
 * One value for everything that can lie over the page, so two sheets cannot be open at once. Only
 * cards and questions carry an id; null means nothing is open.
 */
type Layer = { kind: 'card' | 'question'; id: string } | { kind: 'continue' | 'notes' | 'tree' } | null;

function Ready({ pack, capabilities, dialog, onOpen, onChanged }: ReadyProps) {
  useAppTheme();
  const { token } = useAuth();
  const { busy, run } = useBusyAction();
  // Stores ids and not the card or question itself, so an open reader gets its content from the
  // current pack after a change is adopted.
  const [layer, setLayer] = useState<Layer>(null);
  const close = () => setLayer(null);
  // summary and mastery may be absent, and their parts are then left empty or out. A null
  // masteryScore is shown as a dash, while a score of 0 shows as 0%, so "not scored" and "nothing
  // right" stay distinct.
  const { summary, mastery, cards, questions } = pack;
  const kind = layer?.kind;

  // Shared by the simple links and the knowledge tree. The caller gives the success text, while
  // the request id is added here. Errors are caught inside and shown as a notice, which is why
  // callers can drop the promise with void.
  const link = (request: Omit<PersonalStudyPackLinkRequest, 'clientRequestId'>, message: string) =>
    run(async () => {
      if (!token) return;
      try {
        // Made anew for each press, unlike the id for creating or continuing a pack, which lasts
        // as long as its component. The kind is part of the prefix, such as link-review_plan.
        const clientRequestId = requestId(`link-${request.kind}`);
        await api.linkPersonalStudyPack(token, pack.id, { ...request, clientRequestId });
        dialog.showNotice({ title: '已经关联', tone: 'success', message });
      } catch (error) {
        dialog.showNotice({ title: '没有关联成功', tone: 'danger', message: userFacingErrorMessage(error, FAILED) });
      }
    });
  // more carries fields that only some kinds need, such as dueAt or durationMinutes; the others
  // send just their kind.
  const keep = (kept: Exclude<PackLinkKind, 'knowledge_tree'>, more = {}) =>
    void link({ kind: kept, ...more }, LINKED[kept]);

  // Four entries send a link at once; notes and tree open a layer first because they need a
  // further choice. The array is rebuilt on each render, but Date.now() sits inside the callback,
  // so the plan falls due 86,400,000 ms after the press, not after the page was drawn. While a
  // link is running, busy disables all six.
  const steps: readonly [IconName, string, () => void][] = [
    ['bookmark-outline', '个人题库', () => keep('personal_question_bank')],
    ['albums-outline', '保存知识卡', () => keep('knowledge_cards')],
    ['document-text-outline', '珀珀笔记', () => setLayer({ kind: 'notes' })],
    ['git-network-outline', '关联知识树', () => setLayer({ kind: 'tree' })],
    ['calendar-outline', '复习计划', () => keep('review_plan', { dueAt: Date.now() + DAY_MS })],
    ['compass-outline', '学习教练', () => keep('learning_coach', { durationMinutes: 10 })],
  ];

  // A question tile takes icon and colour from answerResult: none gives an arrow in the brand
  // colour, a correct one a tick, a wrong one a retry sign. Its hint is the part of the question
  // type's text before the first space until there is an answer. Card tiles are numbered by
  // position and padded to two digits: 01, 09, 10.
  return (
    <>
      <Card style={styles.card}>
        <Text accessibilityRole="header" style={styles.heading}>
          资料重点
        </Text>
        <Text style={styles.text}>{summary?.text}</Text>
        <View style={styles.labels}>
          {summary?.knowledgeLabels.map((label) => (
            <Text key={label} style={styles.label}>
              {label}
            </Text>
          ))}
        </View>
        {mastery ? (
          <View style={styles.line}>
            <Text style={styles.score}>{mastery.masteryScore === null ? '—' : `${mastery.masteryScore}%`}</Text>
            <Text style={styles.hint}>
              掌握分 · 已答 {mastery.attempted}/{mastery.total} · 正确 {mastery.correct}
            </Text>
          </View>
        ) : null}
      </Card>

      <Heading title="开始练习" hint={`${questions.length} 道题 · 选择题卡进入作答`} />
      <View style={styles.grid}>
        {questions.map(({ id, ordinal, question, questionType, answerResult }) => (
          <Tile
            key={id}
            top={`${ordinal}`}
            icon={!answerResult ? 'arrow-forward' : answerResult.correct ? 'checkmark-circle' : 'refresh-circle'}
            tone={!answerResult ? 'brand' : answerResult.correct ? 'success' : 'warning'}
            title={question}
            hint={answerResult ? '查看解析' : personalStudyPackQuestionHint(questionType).split(' ')[0]}
            onPress={() => setLayer({ kind: 'question', id })}
          />
        ))}
      </View>
      <Card style={styles.card}>
        <Text style={styles.strong}>想从同一份资料继续练？</Text>
        <Text style={styles.hint}>保留这批题与作答，另建一个续练批次，并避开已经生成的题目。</Text>
        <Button label="继续出题" variant="secondary" full onPress={() => setLayer({ kind: 'continue' })} />
      </Card>

      {cards.length > 0 ? (
        <>
          <Heading title="知识卡" hint={`${cards.length} 张卡片 · 点开专注阅读`} />
          <View style={styles.grid}>
            {cards.map(({ id, title, content }, at) => (
              <Tile
                key={id}
                top={String(at + 1).padStart(2, '0')}
                title={title}
                hint={content}
                onPress={() => setLayer({ kind: 'card', id })}
              />
            ))}
          </View>
        </>
      ) : null}

      <Heading title="把学习结果带到下一步" />
      <View style={styles.grid}>
        {steps.map(([icon, label, act]) => (
          <Pressable
            key={label}
            accessibilityRole="button"
            disabled={busy}
            onPress={act}
            style={({ pressed }) => [styles.step, (pressed || busy) && styles.pressed]}
          >
            <StepIcon name={icon} />
            <Text style={styles.strong}>{label}</Text>
          </Pressable>
        ))}
      </View>

      <CardReader card={layer && 'id' in layer ? cards.find(({ id }) => id === layer.id) : undefined} onClose={close} />
      <QuestionReader
        pack={pack}
        questionId={layer?.kind === 'question' ? layer.id : null}
        dialog={dialog}
        onTurn={(id) => setLayer({ kind: 'question', id })}
        onChanged={onChanged}
        onClose={close}
      />
      <ContinueSheet
        visible={kind === 'continue'}
        packId={pack.id}
        capabilities={capabilities}
        dialog={dialog}
        onClose={close}
        onMade={onOpen}
      />
      <TreePicker
        visible={kind === 'tree'}
        onClose={close}
        onChoose={({ treeId, nodeId, title }) => {
          // Closes the picker before the request starts, so the result notice is not raised with
          // the picker still open. The ids and title are already held as arguments and survive the
          // closing.
          close();
          const message = `这份资料已关联到“${title}”，不会新建或改写官方知识树。`;
          void link({ kind: 'knowledge_tree', treeId, nodeId }, message);
        }}
      />
      <SaveToMipoNotesModal
        visible={kind === 'notes'}
        token={token}
        source={notesOf(pack)}
        onClose={close}
        onSaved={() =>
          dialog.showNotice({ title: '已存入笔记', tone: 'success', message: '可以在珀珀书页里继续整理。' })
        }
      />
    </>
  );
}

function Heading({ title, hint }: { title: string; hint?: string }) {
  useAppTheme();
  return (
    <View>
      <Text accessibilityRole="header" style={styles.heading}>
        {title}
      </Text>
      {hint ? <Text style={styles.hint}>{hint}</Text> : null}
    </View>
  );
}

function StepIcon({ name }: { name: IconName }) {
  const { colors } = useAppTheme();
  return <Icon name={name} size={20} color={colors.brand} />;
}

type TileProps = {
  top: string;
  icon?: IconName;
  /**
   * Used only together with icon; card tiles pass neither, so they show just their number.
   */
  tone?: 'brand' | 'success' | 'warning';
  title: string;
  hint: string;
  onPress(): void;
};

function Tile({ top, icon, tone = 'brand', title, hint, onPress }: TileProps) {
  const { colors } = useAppTheme();
  // The label joins number, title and hint into one phrase for screen readers, since the whole
  // tile is a single button.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${top}，${title}，${hint}`}
      onPress={onPress}
      style={({ pressed }) => [styles.tile, pressed && styles.pressed]}
    >
      <View style={styles.tileTop}>
        <Text style={styles.number}>{top}</Text>
        {icon ? <Icon name={icon} size={18} color={colors[tone]} /> : null}
      </View>
      <Text numberOfLines={3} style={styles.tileText}>
        {title}
      </Text>
      <Text numberOfLines={2} style={styles.hint}>
        {hint}
      </Text>
    </Pressable>
  );
}

/**
 * Tiles and steps have a basis of 45% and may grow, which gives two to a row: two take 90% and
 * leave room for the gap, a third would need 135% and wraps. An odd last one stretches over the
 * full row. The label's hidden overflow clips its background to the rounded corners.
 */
const styles = createThemedStyles((colors) => ({
  page: { gap: spacing.lg, paddingTop: HEADER_CONTENT_INSET },
  title: { fontSize: font.h1, fontWeight: font.w_bold, color: colors.ink },
  heading: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  strong: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  text: { fontSize: font.body, lineHeight: 24, color: colors.inkSoft },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  centred: { fontSize: font.body, lineHeight: 23, textAlign: 'center', color: colors.muted },
  state: { alignItems: 'center', gap: spacing.md, paddingVertical: spacing.xxxl },
  card: { gap: spacing.md },
  labels: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  label: {
    paddingHorizontal: spacing.md,
    paddingVertical: 4,
    borderRadius: 12,
    overflow: 'hidden',
    fontSize: 12,
    color: colors.brandDark,
    backgroundColor: colors.brandTint,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  score: { fontSize: font.h1, fontWeight: font.w_bold, color: colors.brand },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  tile: {
    flexGrow: 1,
    flexBasis: '45%',
    gap: spacing.xs,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  tileTop: { flexDirection: 'row', justifyContent: 'space-between' },
  number: { fontSize: font.small, fontWeight: font.w_bold, color: colors.muted },
  tileText: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_medium, color: colors.ink },
  step: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    flexGrow: 1,
    flexBasis: '45%',
    minHeight: 52,
    paddingHorizontal: spacing.lg,
    borderRadius: radius.lg,
    backgroundColor: colors.brandTint,
  },
  pressed: { opacity: 0.7 },
}));
