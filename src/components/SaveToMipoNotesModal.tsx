/*
 * Shows a preview of captured study content and stores it as a note through the API. Each opening
 * draws one writerId, which goes along with every attempt made during that opening and also tells
 * a late answer whether its opening is still the current one. A successful save calls onSaved and
 * then onClose; a failed one leaves the sheet open with an error, ready for another press.
 */
import { useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { api } from '@/api';
import {
  Button,
  createThemedStyles,
  ErrorLine,
  font,
  Icon,
  ModalLayer,
  radius,
  shadow,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { CapturedNoteSource } from '@/contracts/notes';
import { useBusyAction, useLast } from '@/core/react';
import { takeUnits } from '@/core/text';
import { random } from '@/native/random';
import { capturedNoteBody, capturedNoteTitle, LONGEST_CAPTURE } from '@/notes/capturedNote';

/**
 * Handed out only after createNote has answered with a note.
 */
export type SavedCapture = { noteId: string; added: true };

type SaveToMipoNotesModalProps = {
  /**
   * Going from false to true starts a new opening, with a new writerId and no error.
   */
  visible: boolean;
  token: string | null;
  source: CapturedNoteSource | null;
  /** Also called after a save; the owner then hides it. */
  onClose(): void;
  onSaved?(result: SavedCapture): void;
};

/** More than four lines hold; a capture can be a whole manuscript. */
const PREVIEW = 600;

/** Turns study content from anywhere in the app into a note of one's own. */
export function SaveToMipoNotesModal({ visible, token, source, onClose, onSaved }: SaveToMipoNotesModalProps) {
  const { colors } = useAppTheme();
  const { busy, run } = useBusyAction();
  // For the preview only. Saving reads source itself, so with a null source nothing is sent,
  // whatever is still on view.
  const { last: shown } = useLast(source);
  const [error, setError] = useState<string | null>(null);
  // One for each opening: pressed again after a lost answer, it is still one note.
  const writerId = useRef('');
  // Depends on visible alone: another source counts as a new note only after the sheet was hidden
  // and shown again.
  useEffect(() => {
    if (!visible) return;
    writerId.current = random.uuid();
    setError(null);
  }, [visible]);

  const save = () =>
    run(async () => {
      // Without a token or a source the press ends here, with no request and no message.
      if (!token || !source) return;
      // Copied before the request, because the ref may hold the id of a later opening by the time
      // the answer comes.
      const opening = writerId.current;
      // Left with the back key meanwhile, and opened anew for something else, it stays.
      const isCurrent = () => writerId.current === opening;
      setError(null);
      try {
        const { note } = await api.createNote(token, {
          title: capturedNoteTitle(source),
          body: takeUnits(capturedNoteBody(source), LONGEST_CAPTURE),
          source: 'study_save',
          writerId: opening,
        });
        // Told even if the sheet was left meanwhile, since the note exists by now. Closing is
        // different: it would shut the sheet that was opened for the next capture.
        onSaved?.({ noteId: note.id, added: true });
        if (isCurrent()) onClose();
      } catch {
        // A late failure of an earlier opening is dropped, or its message would appear under
        // another capture.
        if (isCurrent()) setError('这次没有保存好，原内容不受影响，请稍后再试。');
      }
    });

  // During a save the cancel button is disabled and the backdrop has no label, but onRequestClose
  // stays connected. That is how an opening can end before its answer arrives.
  return (
    <ModalLayer
      visible={visible}
      onRequestClose={onClose}
      label="保存到珀珀笔记"
      backdropLabel={busy ? undefined : '关闭保存面板'}
      style={styles.place}
    >
      <View style={styles.card}>
        <View style={styles.head}>
          <Icon name="bookmark-outline" color={colors.brand} />
          <Text accessibilityRole="header" style={styles.heading}>
            保存到珀珀笔记
          </Text>
        </View>
        {shown ? (
          <>
            <View style={styles.preview}>
              <Text numberOfLines={2} style={styles.title}>
                {shown.title || '学习摘录'}
              </Text>
              <Text numberOfLines={4} style={styles.body}>
                {takeUnits(capturedNoteBody(shown), PREVIEW)}
              </Text>
            </View>
            <Text style={styles.hint}>会以「学习摘录」存进笔记书架，随时可以编辑或挪进分组。</Text>
          </>
        ) : null}
        <ErrorLine text={error} />
        <View style={styles.actions}>
          <Button label="取消" variant="ghost" disabled={busy} onPress={onClose} style={styles.action} />
          <Button label="保存" accessibilityLabel="保存到笔记" loading={busy} onPress={save} style={styles.action} />
        </View>
      </View>
    </ModalLayer>
  );
}

/**
 * The card fills a narrow screen and stops at 440 on a wide one; the two buttons share its width
 * equally.
 */
const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', padding: spacing.lg },
  card: {
    width: '100%',
    maxWidth: 440,
    gap: spacing.md,
    padding: spacing.xl,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    ...shadow.float,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  heading: { flex: 1, color: colors.ink, fontSize: font.h2, fontWeight: font.w_bold },
  preview: { gap: spacing.xs, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.cardTint },
  title: { color: colors.ink, fontSize: font.h3, lineHeight: 22, fontWeight: font.w_semibold },
  body: { color: colors.inkSoft, fontSize: font.body, lineHeight: 21 },
  hint: { color: colors.muted, fontSize: font.small, lineHeight: 19 },
  actions: { flexDirection: 'row', gap: spacing.md, marginTop: spacing.xs },
  action: { flex: 1 },
}));
