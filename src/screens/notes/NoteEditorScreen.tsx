/*
 * Opens a single note and shows it either as formatted reading text or as editable title and body
 * fields. The route's parameters and the account pick the note, `OpenNote` creates the editor
 * state and the dialog for it, and `NotePage` is mounted once loading has ended in `ready`. From
 * there the one `editor` object is shared: `Writing` sends typed text to it, `Reading` draws its
 * title and body, and the hooks for repairs and imports work on it too. Short and long notes take
 * different layouts, because a long body scrolls inside its own field instead of in the page.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { memo, useDeferredValue, useMemo } from 'react';
import { ActivityIndicator, KeyboardAvoidingView, Pressable, ScrollView, Text, View } from 'react-native';
import { AssistantMessageText } from '@/components/AssistantMessageText';
import {
  type AppDialogApi,
  Button,
  Card,
  createThemedStyles,
  EmptyState,
  font,
  GlassHeaderScreen,
  Icon,
  iconSize,
  RoundButton,
  radius,
  spacing,
  Tabs,
  TextField,
  useAppDialog,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { LongTextField } from '@/components/ui/LongTextField';
import { useGrowingCount } from '@/components/useGrowingCount';
import { LONGEST_NOTE_TITLE } from '@/notes/capturedNote';
import { readingPieces } from '@/notes/readingPieces';
import { useAuth } from '@/session/authContext';
import { type NoteEditor, type NoteEditorParams, useNoteEditor } from './useNoteEditor';
import { useNoteImports } from './useNoteImports';
import { useNoteRepairs } from './useNoteRepairs';

/** One note, to read and to write. */
export function NoteEditorScreen() {
  // The account is part of the key below, so a change of account mounts a fresh `OpenNote` even
  // when the note stays the same. Writing the three values as a JSON array keeps their borders
  // clear, and an undefined id becomes null there: account `a` with note `n1` and no folder gives
  // `["a","n1",null]`.
  const { accountId } = useAuth();
  // A route opened without parameters gives undefined, and the empty object lets both ids be read
  // as undefined instead of throwing.
  const { noteId, folderId } = (useRoute().params ?? {}) as NoteEditorParams;
  // Another note has texts, saves and dialogs of its own.
  return <OpenNote key={JSON.stringify([accountId, noteId, folderId])} noteId={noteId} folderId={folderId} />;
}

/**
 * A state without an entry here shows as empty text in the header. `failed` is such a state:
 * `NotePage` answers it with `RetryBar`, which has room for the error and can be pressed.
 */
const SAVE_STATES: Partial<Record<string, string>> = { dirty: '输入中…', saving: '保存中…', saved: '已保存' };

/**
 * Holds the hooks that must outlive loading. `dialog` is made here because the editor needs it
 * before there is a page, and `NotePage` then draws that same dialog; a second `useAppDialog`
 * further down would have a state of its own.
 */
function OpenNote(params: NoteEditorParams) {
  useAppTheme();
  const { goBack } = useNavigation();
  const dialog = useAppDialog();
  const editor = useNoteEditor(params, dialog);
  const { state, error } = editor.load;
  // Mounting `NotePage` no sooner than this means that its hooks for repairs and imports first run
  // with a note that has loaded. Any state other than `ready` and `loading` ends in `NotOpened`,
  // whose button calls `editor.reload`.
  if (state === 'ready') return <NotePage editor={editor} dialog={dialog} />;
  return (
    <GlassHeaderScreen eyebrow="珀珀笔记" title="打开笔记" onBack={goBack} contentUnderHeader={false}>
      {state === 'loading' ? <Opening /> : <NotOpened error={error} onRetry={editor.reload} />}
    </GlassHeaderScreen>
  );
}

/**
 * Lays out the tools above the note and chooses where its text lives. Two flags decide this:
 * `editor.long` says which container holds `Writing`, and the deferred `reading` says whether the
 * fields or the formatted text are in sight. `Writing` stays mounted in both modes and is merely
 * hidden, whereas `Reading` is mounted for reading alone.
 */
function NotePage({ editor, dialog }: { editor: NoteEditor; dialog: AppDialogApi }) {
  useAppTheme();
  const { gutter } = useResponsiveLayout();
  const { goBack } = useNavigation();
  // Repairs get the whole editor, imports no more than its `append`, so an imported section can
  // reach the note by that one way.
  const repairs = useNoteRepairs(editor, dialog);
  const imports = useNoteImports({ dialog, append: editor.append });
  const { save } = editor;
  // The tabs answer at once; a long text may take a moment longer.
  const reading = useDeferredValue(editor.reading);
  // A long text scrolls in its own field, so that only what is in sight has to be laid out.
  const apart = editor.long && !reading;
  // Built once and placed in one of two spots. With `apart` true the page's ScrollView is hidden,
  // so the offer has to stand above the long field; otherwise it stands at the top of the
  // ScrollView. The two conditions exclude each other, so it never shows twice.
  const offer = repairs.offers.layout ? <LayoutOffer repairs={repairs} /> : null;
  // Goes back to the fields. The preview has to be dropped on the way, because `Reading` prefers
  // `repairs.preview.body` to `editor.body`: a preview that stayed would cover newly typed text at
  // the next reading.
  function write() {
    repairs.dropPreview();
    editor.write();
  }
  // The Tabs follow `editor.reading`, while title and panes follow the deferred `reading`. When
  // reading is chosen for a long note, the tab can change in a first render in which `reading` is
  // still false and the field still in sight; the next render hides the field and shows the
  // ScrollView with `Reading`. Using the deferred value for the tabs as well would make the press
  // seem to lag behind the text.
  return (
    <GlassHeaderScreen
      eyebrow="珀珀笔记"
      title={reading ? '阅读笔记' : editor.isNew ? '新建笔记' : '编辑笔记'}
      onBack={goBack}
      right={
        <View style={styles.controls}>
          <Text style={styles.saveState}>{SAVE_STATES[save.state] ?? ''}</Text>
          <RoundButton
            label={imports.recognising ? '正在识别图片' : '从学习记录导入'}
            icon="download-outline"
            busy={imports.recognising}
            onPress={imports.openMenu}
          />
        </View>
      }
      contentUnderHeader={false}
    >
      <KeyboardAvoidingView behavior="padding" style={styles.page}>
        <View style={[styles.tools, { paddingHorizontal: gutter }]}>
          {save.state === 'failed' ? <RetryBar error={save.error} onRetry={editor.retrySave} /> : null}
          <Tabs
            choices={[
              { value: 'read', label: '阅读', icon: 'book-outline', accessibilityLabel: '阅读笔记' },
              { value: 'write', label: '编辑', icon: 'create-outline', accessibilityLabel: '编辑笔记' },
            ]}
            chosen={editor.reading ? 'read' : 'write'}
            onChoose={(mode) => (mode === 'read' ? editor.read() : write())}
          />
          {repairs.offers.optionLabels > 0 ? (
            <Button
              label={`整理重复选项序号 · ${repairs.offers.optionLabels} 处`}
              accessibilityLabel="整理重复选项序号"
              icon="sparkles-outline"
              size="sm"
              variant="secondary"
              onPress={repairs.repairOptionLabels}
            />
          ) : null}
        </View>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          style={[styles.page, apart && styles.hidden]}
          contentContainerStyle={[styles.content, { paddingHorizontal: gutter }]}
        >
          {apart ? null : offer}
          <View style={styles.paper}>
            {reading ? <Reading title={editor.title} body={repairs.preview?.body ?? editor.body} /> : null}
            {editor.long ? null : <Writing editor={editor} hidden={reading} />}
          </View>
        </ScrollView>
        {editor.long ? (
          <View style={[styles.content, styles.page, { paddingHorizontal: gutter }, reading && styles.hidden]}>
            {apart ? offer : null}
            <View style={[styles.paper, styles.page]}>
              <Writing editor={editor} hidden={reading} />
            </View>
          </View>
        ) : null}
      </KeyboardAvoidingView>
      {imports.sheet}
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

function Opening() {
  const { colors } = useAppTheme();
  return <ActivityIndicator color={colors.brand} accessibilityLabel="正在打开笔记" style={styles.opening} />;
}

/**
 * The error text itself serves as the title, so the caller has to hand over wording that is fit to
 * be read by the user.
 */
function NotOpened({ error, onRetry }: { error: string; onRetry(): void }) {
  useAppTheme();
  return (
    <Card tone="solid" padding={0} style={styles.notOpened}>
      <EmptyState icon="alert-circle-outline" title={error} action={<Button label="重试打开" onPress={onRetry} />} />
    </Card>
  );
}

/**
 * The whole bar is the button, and its text is a polite live region, so that a screen reader can
 * speak the failure without the bar taking focus. An empty `error` falls back to a general wording
 * through `||`, where `??` would have kept the empty string.
 */
function RetryBar({ error, onRetry }: { error: string; onRetry(): void }) {
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="重试保存"
      onPress={onRetry}
      style={({ pressed }) => [styles.retry, pressed && styles.pressed]}
    >
      <Icon name="cloud-offline-outline" size={iconSize.md} color={colors.dangerText} />
      <Text accessibilityLiveRegion="polite" style={styles.retryText}>{`${error || '保存失败'} · 点此重试`}</Text>
    </Pressable>
  );
}

/**
 * Has two faces, chosen by `repairs.preview`. Without a preview there is one button, which asks
 * for it; with one there are the buttons to save the layout or to drop it. While the preview is
 * held `Reading` shows its body in place of the note's own.
 */
function LayoutOffer({ repairs }: { repairs: ReturnType<typeof useNoteRepairs> }) {
  useAppTheme();
  return (
    <View style={styles.offer}>
      <Text style={styles.offerText}>
        {repairs.preview
          ? '正在预览整理后的排版，只补充分段，不改文字。旧内容缺失的部分无法自动补回。'
          : '这篇旧笔记的分段可能丢失，可以先预览整理效果。'}
      </Text>
      {repairs.preview ? (
        <View style={styles.offerActions}>
          <Button label="保存此排版" size="sm" onPress={repairs.saveLayout} />
          <Button label="取消，保留原文" size="sm" variant="ghost" onPress={repairs.dropPreview} />
        </View>
      ) : (
        <Button label="预览整理排版" size="sm" variant="secondary" onPress={repairs.previewLayout} />
      )}
    </View>
  );
}

/**
 * Drawing a long text is costly, so `memo` skips it while title and body are the same strings.
 * This is what makes the deferred `reading` pay off: renders of the page for a save state or a
 * busy import do not draw the text anew. Passing an object or an inline function as a further prop
 * would undo that.
 */
const Reading = memo(function Reading({ title, body }: { title: string; body: string }) {
  useAppTheme();
  const userId = useAuth().user?.id ?? '';
  // Cut anew for another `body` alone, not for each step of `count`, which renders this component
  // as well.
  const pieces = useMemo(() => readingPieces(body), [body]);
  // Limits how many pieces are mounted, counted from the front: with 40 pieces and a count of 3,
  // pieces 0 to 2 are shown. As pieces are added at the end, their index can serve as the key.
  const count = useGrowingCount(pieces.length, 1);
  return (
    <View style={styles.reading}>
      <Text selectable accessibilityRole="header" style={styles.title}>
        {title.trim() || '无标题'}
      </Text>
      {pieces.slice(0, count).map((piece, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a piece is known by its place alone
        <AssistantMessageText key={at} selectable userId={userId} content={piece} style={styles.text} />
      ))}
      {pieces.length === 0 ? <Text style={styles.nothing}>这篇笔记还没有正文，点“编辑”开始写。</Text> : null}
    </View>
  );
});

/** The fields stay while the note is read, and with them the place of the cursor. */
function Writing({ editor, hidden }: { editor: NoteEditor; hidden: boolean }) {
  useAppTheme();
  // `body` reaches the two kinds of field differently. The short one is controlled and follows
  // `value` at each render. The long one takes `body` as `initialText` and has `revision` as its
  // key, so a new revision builds the field again with the body of that moment.
  const { title, body, long, revision, type } = editor;
  // Shared by both body fields, so that placeholder, spoken label and the way back to the editor
  // stay the same whichever is shown.
  const field = {
    placeholder: '写点什么…',
    accessibilityLabel: '笔记正文',
    // Hands over the changed part alone; the title field does the same with `title`, so neither
    // overwrites the other with an old value.
    onChangeText: (next: string) => type({ body: next }),
  };
  return (
    <View aria-hidden={hidden} style={[styles.writing, editor.long && styles.page, hidden && styles.hidden]}>
      <TextField
        bare
        value={title}
        onChangeText={(next) => type({ title: next })}
        maxLength={LONGEST_NOTE_TITLE}
        placeholder="标题"
        accessibilityLabel="笔记标题"
        inputStyle={[styles.field, styles.title]}
      />
      <View style={styles.rule} />
      {long ? (
        <LongTextField key={revision} {...field} initialText={body} style={styles.text} />
      ) : (
        <TextField
          {...field}
          bare
          multiline
          value={body}
          style={styles.grow}
          boxStyle={styles.bodyBox}
          inputStyle={[styles.field, styles.text, styles.body]}
        />
      )}
    </View>
  );
}

/**
 * `tools` and `content` share the width limit of 800 and are both centred, so the tabs line up
 * with the paper on a wide screen; change the two together. `hidden` uses `display: 'none'`, which
 * takes a pane out of the layout but leaves it mounted. The short body field fills the paper
 * through a chain of `grow`, `bodyBox` and `body`, and a break in it leaves the field no taller
 * than its text or its least height of 240.
 */
const styles = createThemedStyles((colors) => ({
  page: { flex: 1 },
  controls: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
  saveState: { color: colors.muted, fontSize: font.small },
  tools: { width: '100%', maxWidth: 800, alignSelf: 'center', gap: spacing.sm, paddingBottom: spacing.sm },
  content: {
    flexGrow: 1,
    width: '100%',
    maxWidth: 800,
    alignSelf: 'center',
    gap: spacing.sm,
    paddingBottom: spacing.lg,
  },
  // A sheet of paper that reaches the end of the page, so that a press anywhere on it begins to write.
  paper: { flexGrow: 1, borderRadius: radius.lg, backgroundColor: colors.surface },
  reading: { padding: spacing.xl, gap: spacing.sm },
  title: { color: colors.ink, fontSize: font.h1, lineHeight: 30, fontWeight: font.w_bold },
  text: { color: colors.inkSoft, fontSize: font.h3, lineHeight: 27 },
  nothing: { color: colors.muted, fontSize: font.body, lineHeight: 22 },
  writing: { flexGrow: 1, paddingVertical: spacing.sm },
  hidden: { display: 'none' },
  field: { paddingHorizontal: spacing.xl },
  rule: { height: 1, marginHorizontal: spacing.xl, backgroundColor: colors.line },
  grow: { flexGrow: 1 },
  bodyBox: { flexGrow: 1, alignItems: 'stretch' },
  body: { minHeight: 240, paddingBottom: spacing.xl },
  retry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: 44,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: radius.md,
    backgroundColor: colors.dangerTint,
  },
  pressed: { opacity: 0.7 },
  retryText: { flex: 1, color: colors.dangerText, fontSize: font.small, lineHeight: 19 },
  offer: { gap: spacing.md, padding: spacing.lg, borderRadius: radius.lg, backgroundColor: colors.infoTint },
  offerText: { color: colors.inkSoft, fontSize: font.body, lineHeight: 22 },
  offerActions: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  opening: { marginTop: spacing.xxxl },
  notOpened: { margin: spacing.lg },
}));
