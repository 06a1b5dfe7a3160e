/*
 * Renders one chat reply into a set of pictures and lets the user page through, save or share
 * them. Generating, saving and sharing all pass through one guarded runner, which sets the status
 * text, catches errors and supplies a check that throws once the window is closed or the reply has
 * changed. The finished set is kept in state and must be disposed of when it is replaced or the
 * window goes away. The window shows the pages and offers to generate again as long as there is
 * none to show.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { ActivityIndicator, Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { Button, createThemedStyles, font, ModalLayer, radius, spacing, useAppTheme } from '@/components/ui';
import { useGeneration } from '@/core/generation';
import { useBusyAction, useStableCallback } from '@/core/react';
import { type ChatReplyShareArtifact, renderChatReplyShare, SHARE_CLOSED } from '@/export/chatReplyShare';
import { requireGallery, type StillWanted, shareLocalShareCard } from '@/export/shareCard';
import { saveEveryFootprintSharePage } from '@/export/sharePages';
import { AppImage } from '@/native/AppImage';
import { gallery } from '@/native/gallery';

type ChatReplyShareModalProps = {
  content: string;
  /**
   * Together with the content this decides what is rendered; a change in either starts a new
   * rendering.
   */
  userId: string;
  /** Throws when the reply has changed or left the chat. */
  assertCurrent: StillWanted;
  onClose(): void;
};

/** Makes and hands over the pictures of one reply. It lives as long as it is open: what comes later falls silent. */
function useReplyShare({ content, userId, assertCurrent }: Omit<ChatReplyShareModalProps, 'onClose'>) {
  // Owns the rendered pictures. Whatever is stored here is released by the cleanup effect below.
  const [artifact, setArtifact] = useState<ChatReplyShareArtifact | null>(null);
  const [status, setStatus] = useState('');
  const [error, setError] = useState('');
  const { busy, run } = useBusyAction();
  // Indexes of the pages already in the album. It outlives a failed attempt, so a retry goes on
  // with the rest instead of saving duplicates.
  const saved = useRef(new Set<number>());
  const generation = useGeneration();
  // One ticket for as long as it is open: the pictures go on asking with that of the run that made them.
  const isOpen = useMemo(() => generation.next(), [generation]);
  // The runner depends on this function, generating depends on the runner, and the opening effect
  // depends on generating. If its identity changed with every render of the parent, the pictures
  // would be made again each time.
  const checkReply = useStableCallback(assertCurrent);

  /** Runs one step at a time and tells what went wrong, unless nobody is there any more. */
  const act = useCallback(
    (first: string, failureText: (failure: unknown) => string, work: (check: StillWanted) => Promise<void>) =>
      run(async () => {
        // Passed into the work, to be called between its steps. Being closed is tested first, so
        // the reply is not asked about once nobody is looking.
        const check = () => {
          if (!isOpen()) throw new Error(SHARE_CLOSED);
          checkReply();
        };
        // Clears the last failure before the new step begins, so an old error does not stand
        // beside fresh progress.
        setError('');
        setStatus(first);
        try {
          await work(check);
        } catch (failure) {
          // Closing makes the check throw, and that error ends up here too; it is dropped because
          // there is no one left to read it.
          if (isOpen()) setError(failureText(failure));
        }
      }),
    [checkReply, isOpen, run],
  );

  // Serves both the automatic start and the button for generating again.
  const generate = useCallback(
    () =>
      act(
        '正在生成完整图片…',
        (failure) => userFacingErrorMessage(failure, '生成失败，请重试。'),
        async (check) => {
          const made = await renderChatReplyShare({
            content,
            userId,
            assertCurrent: check,
            // Replaces the opening status as pages are finished, for example with 2/5.
            onProgress: (done, total) => setStatus(`正在生成 ${done}/${total} 张`),
          });
          // The window may close or the reply may change while the last page is being finished.
          // The new set is not in state yet, so no effect would release it; it has to be disposed
          // of here before the error goes on to the runner.
          try {
            check();
          } catch (late) {
            made.dispose();
            throw late;
          }
          // From here on the cleanup effect is responsible for releasing the set.
          setArtifact(made);
          setStatus('');
        },
      ),
    [act, content, userId],
  );

  // Starts on opening, and again when the content or the user changes.
  useEffect(() => {
    void generate();
  }, [generate]);
  // The cleanup closes over the set of its own render, so it releases the old one when a new one
  // takes its place, and the last one on unmount.
  useEffect(() => () => artifact?.dispose(), [artifact]);

  // Common path for saving and sharing. It does nothing until there are pictures, and adds the
  // set's own validity check to that of the runner.
  const deliver = (first: string, work: (made: ChatReplyShareArtifact, check: StillWanted) => Promise<void>) => {
    if (!artifact) return;
    void act(
      first,
      (failure) => {
        const done = saved.current.size;
        // Comparing the function tells a save from a share, so the count appears only after a save
        // that got part of the way. If three of five pages were stored before the failure, the
        // message says that 3 are saved and a retry will continue, followed by the error itself.
        const kept = work === saveAll && done > 0 ? `已保存 ${done} 张，重试会继续保存剩余图片。` : '';
        return kept + userFacingErrorMessage(failure, '操作未完成，请重试。');
      },
      async (checkOpen) => {
        const check = () => {
          checkOpen();
          artifact.assertCurrent();
        };
        // Checked once before any work, so a stale set does not get as far as a permission prompt
        // or the share sheet.
        check();
        await work(artifact, check);
      },
    );
  };

  // Hands over the live set of saved indexes, the same one that grows as pages are stored.
  async function saveAll({ pages }: ChatReplyShareArtifact, check: StillWanted) {
    await saveEveryFootprintSharePage(pages, {
      assertCurrent: check,
      alreadySaved: saved.current,
      // The two texts cover a refusal that can be asked about again and one that only the system
      // settings can undo.
      requestPermission: () =>
        requireGallery(check, {
          now: '允许保存照片后才能保存图片。',
          forGood: '请在系统设置中允许澄屿保存照片后重试。',
        }),
      save: (page) => gallery.save(page.uri),
      onSaved(index) {
        // Recorded right after each page, not at the end, so a failure on page four does not lose
        // track of the first three.
        saved.current.add(index);
        setStatus(`已保存 ${saved.current.size}/${pages.length} 张`);
      },
    });
    // Looks once more after the last page, so success is not announced for a reply that has
    // changed meanwhile.
    check();
    setStatus(`全部 ${pages.length} 张已保存到相册。`);
  }

  return {
    pages: artifact?.pages ?? null,
    busy,
    status,
    error,
    generate,
    save: () => deliver('正在保存图片…', saveAll),
    // Takes a zero-based index and shows it one-based: index 0 of three pages is titled 1/3.
    share: (index: number) =>
      deliver('正在打开系统分享…', async ({ pages }, check) => {
        await shareLocalShareCard(pages[index], `分享珀珀回复 · ${index + 1}/${pages.length}`, check);
        setStatus('');
      }),
  };
}

/**
 * Separates the close handler from the rest, which goes to the hook unchanged. Closing needs no
 * cancel call; the hook's checks and cleanup see to it.
 */
export function ChatReplyShareModal({ onClose, ...reply }: ChatReplyShareModalProps) {
  const { colors } = useAppTheme();
  const { pages, busy, status, error, generate, save, share } = useReplyShare(reply);
  const { top, bottom } = useSafeAreaInsets();
  const [shown, setShown] = useState(0);
  // Undefined until the pictures exist. The lower buttons depend on it: with a page they save and
  // share, without one they offer to generate again.
  const page = pages?.[shown];

  // Reading past either end gives undefined, which disables the button without comparing bounds:
  // on the last of three pages, a step of 1 aims at index 3, and there is none. Work in progress
  // also blocks turning.
  const turn = (label: string, step: number) => {
    const target = shown + step;
    const disabled = busy || !pages?.[target];
    return <Button label={label} size="sm" variant="secondary" disabled={disabled} onPress={() => setShown(target)} />;
  };

  return (
    <ModalLayer visible onRequestClose={onClose} animation="slide" scrim={false} label="以图片分享">
      <View style={[styles.page, { paddingTop: spacing.lg + top, paddingBottom: spacing.lg + bottom }]}>
        <View style={styles.header}>
          <Text accessibilityRole="header" style={styles.title}>
            以图片分享
          </Text>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="关闭回复分享"
            onPress={onClose}
            style={styles.close}
          >
            <Text style={styles.closeText}>关闭</Text>
          </Pressable>
        </View>
        <ScrollView contentContainerStyle={styles.body}>
          <Text style={styles.hint}>仅包含这条回复；长内容会完整分成多张图片。</Text>
          {pages && page ? (
            <>
              <AppImage
                source={{ uri: page.uri }}
                accessibilityLabel={`珀珀回复分享预览，第${shown + 1}张`}
                style={[styles.picture, { aspectRatio: page.width / page.height }]}
              />
              {pages.length > 1 ? (
                <Text style={styles.hint}>分享每次发送当前一张，也可保存全部后在相册多选发送。</Text>
              ) : null}
            </>
          ) : null}
        </ScrollView>
        {pages ? (
          <View style={styles.pager}>
            {pages.length > 1 ? turn('上一张', -1) : null}
            <Text accessibilityLiveRegion="polite" style={styles.place}>
              {`第 ${shown + 1} / ${pages.length} 张`}
            </Text>
            {pages.length > 1 ? turn('下一张', 1) : null}
          </View>
        ) : null}
        <View style={styles.progress}>
          {busy ? <ActivityIndicator color={colors.brand} /> : null}
          <Text accessibilityLiveRegion="polite" style={styles.status}>
            {status}
          </Text>
        </View>
        {error ? (
          <Text accessibilityRole="alert" style={styles.error}>
            {error}
          </Text>
        ) : null}
        <View style={styles.row}>
          {page ? (
            <>
              <Button label="保存全部图片" variant="secondary" disabled={busy} onPress={save} style={styles.action} />
              <Button label="分享当前图片" disabled={busy} onPress={() => share(shown)} style={styles.action} />
            </>
          ) : (
            <Button
              label={busy ? '生成中…' : '重新生成'}
              disabled={busy}
              onPress={() => void generate()}
              style={styles.action}
            />
          )}
        </View>
      </View>
    </ModalLayer>
  );
}

/**
 * The progress row keeps a least height, so the layout stays put when the status is empty, and
 * equal-width digits keep the page number from shifting while turning.
 */
const styles = createThemedStyles((colors) => ({
  page: { flex: 1, gap: spacing.md, paddingHorizontal: spacing.lg, backgroundColor: colors.bgSolid },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  close: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  closeText: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.brandDark },
  body: { gap: spacing.md, alignItems: 'center', paddingBottom: spacing.lg },
  hint: { fontSize: font.small, lineHeight: 19, textAlign: 'center', color: colors.muted },
  picture: { width: '100%', maxWidth: 560, borderRadius: radius.md, backgroundColor: colors.white },
  progress: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: spacing.sm, minHeight: 20 },
  pager: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: spacing.lg },
  place: { fontSize: font.small, fontVariant: ['tabular-nums'], color: colors.inkSoft },
  row: { flexDirection: 'row', gap: spacing.md, justifyContent: 'center' },
  action: { flex: 1 },
  status: { fontSize: font.small, color: colors.inkSoft },
  error: { fontSize: font.small, lineHeight: 19, textAlign: 'center', color: colors.dangerText },
}));
