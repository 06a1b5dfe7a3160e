/*
 * Decides whether a new release has to be shown, shows it, and tells its parent how far that
 * decision has come. A release arrives either from the app configuration, where an optional one is
 * checked against an earlier dismissal in the key-value store, or from a server refusal, which
 * makes it required. Both end in one `Decision`, from which the visibility, the card and the
 * report to the parent are derived. Putting an optional release off stores its notice id and
 * clears the release but keeps the decision resolved, so whatever waits for the prompt can go on.
 */
import { useCallback, useEffect, useMemo, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useAppConfig } from '@/ai/appConfig';
import { setAppUpdateRequiredHandler } from '@/api/errors';
import { CharacterFace } from '@/components/CharacterFace';
import { useServerAvailabilityExperience } from '@/components/serverAvailability';
import {
  Button,
  createThemedStyles,
  font,
  ModalLayer,
  radius,
  spacing,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import type { AppRelease } from '@/contracts/appConfig';
import { onceUntilFailure } from '@/core/overlap';
import { useBusyAction } from '@/core/react';
import { keyValue } from '@/native/keyValue';
import { links } from '@/native/links';
import { isNewerVersion, isReleaseRequiredForCurrent, summarizeReleaseNotice } from '@/tasks/releaseNotices';
import { cleanupLegacyAppUpdateDownloads } from './legacyDownloads';

/** What the prompt tells about itself, so that nothing else speaks before it has decided. */
export type ReleasePromptPresentation = {
  /**
   * Says which release the other two fields speak of, so a parent can tell an answer about an
   * earlier release from one about the present release. Null when the configuration has none.
   */
  noticeId: string | null;
  /** It is settled whether this release is shown. */
  resolved: boolean;
  /**
   * With `resolved` true and this false, the prompt has nothing to show or has been put off.
   */
  visible: boolean;
};

/** Each gate has a prompt of its own; one of them is enough for this. */
const cleanUpOnce = onceUntilFailure(() => cleanupLegacyAppUpdateDownloads());

/**
 * Keyed by notice id, not by version, so a release published under a new id is shown again even to
 * someone who put the last one off.
 */
const dismissedKey = ({ noticeId }: AppRelease) => `dismissedAppRelease:${noticeId}`;

/**
 * `release` is what is on screen. A null there means "nothing to show" once `resolved` is true,
 * and "not known yet" before that.
 */
type Decision = { noticeId: string | null; resolved: boolean; release: AppRelease | null };
const UNDECIDED: Decision = { noticeId: null, resolved: false, release: null };

/** Which release is on screen: the one of the configuration, or the one that the server insists on. */
function useReleaseDecision() {
  const { appRelease } = useAppConfig();
  const [decision, setDecision] = useState(UNDECIDED);

  useEffect(() => {
    const noticeId = appRelease?.noticeId ?? null;
    const required = appRelease ? isReleaseRequiredForCurrent(appRelease) : false;
    // No stored answer is needed here. A required release is shown whatever was dismissed before,
    // while a missing one, or one that is not newer, resolves at once with nothing to show.
    if (!appRelease || required || !isNewerVersion(appRelease.latestVersion)) {
      setDecision({ noticeId, resolved: true, release: required ? (appRelease ?? null) : null });
      return;
    }
    // Belongs to this run of the effect. When the configuration brings another release, the
    // cleanup clears it, and a slow read for the old one can no longer overwrite the new decision.
    let current = true;
    // What was decided holds while the same release is decided again: notices that waited for it are on screen by now.
    setDecision((held) =>
      held.resolved && held.noticeId === noticeId ? held : { noticeId, resolved: false, release: null },
    );
    // A failed read counts as "never dismissed", so a storage error shows the release rather than
    // hiding it.
    keyValue
      .get(dismissedKey(appRelease))
      .catch(() => null)
      .then((dismissed) => {
        // Any stored value means dismissed. With '1' in the store the release becomes null; with
        // nothing stored it goes on screen.
        if (current) setDecision({ noticeId, resolved: true, release: dismissed === null ? appRelease : null });
      });
    return () => {
      current = false;
    };
  }, [appRelease]);

  // What the registration returns becomes the effect's cleanup.
  useEffect(
    () =>
      setAppUpdateRequiredHandler((refused) => {
        if (!refused) return;
        // Setting both flags makes the second half of `isRequired` true, which removes the later
        // button and turns `putOff` into a no-op. The store is not asked, so an earlier dismissal
        // does not matter.
        const release = { ...refused, required: true, enforceMinimumVersion: true };
        setDecision({ noticeId: release.noticeId, resolved: true, release });
      }),
    [],
  );

  // Keeps `noticeId` and `resolved`, so the parent sees the same release go from visible to
  // settled and not back to undecided.
  const hide = useCallback(() => setDecision((held) => ({ ...held, release: null })), []);
  return { ...decision, hide };
}

/** A release that a refusal brought is required whatever its versions say. */
const isRequired = (release: AppRelease) =>
  isReleaseRequiredForCurrent(release) || (release.required && release.enforceMinimumVersion);

/** Tells of a new release. The user gets it from the maker's page; the app installs nothing itself. */
export function ReleaseUpdatePrompt({
  onPresentationStateChange,
}: {
  onPresentationStateChange?(presentation: ReleasePromptPresentation): void;
}) {
  useAppTheme();
  const { noticeId, resolved, release, hide } = useReleaseDecision();
  const { showNotice, dialog } = useAppDialog();
  const opening = useBusyAction();
  const visible = release !== null;

  // Reported from an effect because the parent sets state with it, which must not happen while
  // this component renders. The dependencies are plain values besides the callback, so a render
  // that changes none of them reports nothing.
  useEffect(() => {
    onPresentationStateChange?.({ noticeId, resolved, visible });
  }, [noticeId, onPresentationStateChange, resolved, visible]);

  useEffect(() => {
    void cleanUpOnce();
  }, []);

  // Serves both the later button and the system's request to close the layer. For a required
  // release the second still arrives, and the early return leaves the prompt standing.
  async function putOff() {
    if (!release || isRequired(release)) return;
    // The write comes first, and its failure is swallowed so that the prompt closes anyway. In
    // that case nothing is remembered, and the release is offered again the next time it is
    // decided.
    await keyValue.set(dismissedKey(release), '1').catch(() => undefined);
    hide();
  }

  // The prompt stays up after the page has opened, since nothing here calls `hide`. `opening.busy`
  // disables the button meanwhile.
  const openPage = () =>
    opening.run(async () => {
      if (!release) return;
      try {
        await links.open(release.downloadUrl);
      } catch {
        showNotice({
          title: '无法打开浏览器',
          tone: 'danger',
          message: '请稍后重试，或前往澄屿官网下载最新版。',
        });
      }
    });

  return (
    <>
      <ModalLayer
        visible={visible}
        onRequestClose={putOff}
        animation="fade"
        label={release?.title}
        style={styles.place}
      >
        {release ? <ReleaseCard release={release} opening={opening.busy} onPutOff={putOff} onOpen={openPage} /> : null}
      </ModalLayer>
      {dialog}
    </>
  );
}

type ReleaseCardProps = { release: AppRelease; opening: boolean; onPutOff(): void; onOpen(): void };

function ReleaseCard({ release, opening, onPutOff, onOpen }: ReleaseCardProps) {
  const { glassSurface } = useAppTheme();
  const { mipoSkinId } = useServerAvailabilityExperience();
  // Worked out again only when the message changes, not when the busy state redraws the card.
  const points = useMemo(() => summarizeReleaseNotice(release.message), [release.message]);
  // The same test that guards `putOff`, so the later button is offered exactly when pressing it
  // would have an effect.
  const required = isRequired(release);
  return (
    <View style={[glassSurface, styles.card]}>
      <View style={styles.header}>
        <View style={styles.bubble}>
          <CharacterFace skinId={mipoSkinId} animation="idle" size={86} animated={false} optimizedWardrobePreview />
        </View>
        <View style={styles.titles}>
          <Text style={styles.eyebrow}>{required ? '珀珀提醒 · 需要更新' : '珀珀带来新版本'}</Text>
          <Text numberOfLines={2} accessibilityRole="header" style={styles.title}>
            {release.title}
          </Text>
        </View>
      </View>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.body}>
        <Text style={styles.text}>我把这次变化整理成几句话，你先看重点：</Text>
        <View style={styles.points}>
          {points.map((point) => (
            <View key={point} style={styles.point}>
              <View style={styles.dot} />
              <Text style={styles.pointText}>{point}</Text>
            </View>
          ))}
        </View>
        <Text style={styles.quiet}>完整更新日志和下载进度都放在澄屿官网下载页，这里只留最重要的内容。</Text>
      </ScrollView>
      <View style={styles.buttons}>
        {required ? null : <Button label="稍后再看" variant="secondary" onPress={onPutOff} style={styles.button} />}
        <Button
          label={opening ? '正在打开…' : '前往官网下载'}
          accessibilityLabel="前往澄屿官网下载页"
          disabled={opening}
          onPress={onOpen}
          style={styles.button}
        />
      </View>
      <Text style={styles.footnote}>会打开系统浏览器，不会在 App 内静默安装。</Text>
    </View>
  );
}

/**
 * The card grows with its text up to 88% of the height. From there `scroll` gives way, as it may
 * shrink but not grow, and the header and buttons stay in view.
 */
const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', padding: spacing.xl },
  card: { width: '100%', maxWidth: 440, maxHeight: '88%', padding: spacing.xl },
  header: { flexDirection: 'row', alignItems: 'center', gap: spacing.lg },
  bubble: {
    width: 92,
    height: 92,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    overflow: 'hidden',
    backgroundColor: colors.brandTint,
  },
  titles: { flex: 1, gap: spacing.xs },
  eyebrow: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brand },
  title: { fontSize: font.h3, lineHeight: 22, fontWeight: font.w_bold, color: colors.ink },
  scroll: { flexGrow: 0, flexShrink: 1, marginTop: spacing.lg },
  body: { gap: spacing.md },
  text: { fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
  points: { gap: spacing.sm, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.cardTint },
  point: { flexDirection: 'row', gap: spacing.sm },
  dot: { width: 6, height: 6, marginTop: 8, borderRadius: 3, backgroundColor: colors.brand },
  pointText: { flex: 1, fontSize: font.body, lineHeight: 22, color: colors.ink },
  quiet: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  buttons: { flexDirection: 'row', gap: spacing.md, marginTop: spacing.lg },
  button: { flex: 1 },
  footnote: { marginTop: spacing.sm, fontSize: font.tiny, textAlign: 'center', color: colors.faint },
}));
