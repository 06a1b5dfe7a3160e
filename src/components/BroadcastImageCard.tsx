/*
 * Shows the picture of a notice as a tappable card, with a full-screen view and buttons to save or
 * share it. Both buttons go through one starter, which runs the work under a shared busy flag and
 * turns any error into a notice. Saving and sharing download a fresh copy into the cache first,
 * once permission or the share feature has been confirmed. A picture that fails to load gives way
 * to an icon until the address or the retry count changes.
 */
import { type ReactNode, useState } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import { userFacingErrorMessage } from '@/api/userFacingError';
import {
  AppAlert,
  createThemedStyles,
  font,
  Icon,
  ModalLayer,
  radius,
  spacing,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import { useBusyAction } from '@/core/react';
import { AppImage } from '@/native/AppImage';
import { files } from '@/native/files';
import { gallery } from '@/native/gallery';
import { links } from '@/native/links';
import { useNetworkRetry } from '@/native/networkBack';
import { shareSheet } from '@/native/shareSheet';

/** Fetches the picture of a notice into a file of its own. */
async function cacheBroadcastImage(url: string): Promise<string> {
  // Time plus a random part keeps two downloads from writing to the same file, even within one
  // millisecond. The slice drops the leading "0." of the base-36 number: 0.5 becomes "0.i", of
  // which "i" is kept.
  const name = `norvane-broadcast-${Date.now()}-${Math.random().toString(36).slice(2)}.png`;
  const uri = files.uri('cache', name);
  // The address is returned after the download has finished, so callers can use the file at once;
  // a failed download rejects and reaches the notice in the starter.
  await files.download(url, uri);
  return uri;
}

/** The picture under the text of a notice: opened full screen, saved or shared. */
export function BroadcastImageCard({ url, alt }: { url: string; alt?: string }) {
  const { colors } = useAppTheme();
  const { showNotice, dialog } = useAppDialog();
  const { busy, run } = useBusyAction();
  // Tells which of the two buttons shows the spinner. It is read only together with the busy flag,
  // so the initial value has no effect on screen.
  const [action, setAction] = useState<'save' | 'share'>('save');
  const [open, setOpen] = useState(false);
  const { attempt, fail } = useNetworkRetry();
  // By its address: the next notice comes in the same place.
  const asked = `${attempt} ${url}`;
  // Holds the key of the request that failed, not a plain yes or no. If attempt 0 fails for
  // address A, the value is "0 A"; a later "1 A" or "0 B" no longer equals it, and the image is
  // mounted again without any reset.
  const [missing, setMissing] = useState<string | null>(null);
  // An empty description counts as none here.
  const name = alt || '通知图片';

  // Asks for permission before downloading, so a refusal costs no traffic. Errors are not caught
  // here; they travel up to the starter, which words them for the user.
  async function save() {
    const permission = await gallery.requestPermission();
    if (permission.granted) {
      await gallery.save(await cacheBroadcastImage(url));
      showNotice({
        title: '保存成功',
        tone: 'success',
        message: '图片已经保存到系统相册。请勿公开分享含有个人信息的图片。',
      });
    } else if (permission.canAskAgain) {
      // The system may still show its prompt next time, so a hint to try again is enough.
      AppAlert.alert('需要照片权限', '请允许澄屿保存图片，之后再试一次。');
    } else {
      // The system will not prompt any more, so the way forward leads through its settings. If
      // those cannot be opened, the error is swallowed and the alert text remains the guidance.
      AppAlert.alert(
        '系统不会再弹保存授权了',
        '之前拒绝过保存到相册（或选了“不再询问”），需要去系统设置里手动允许，再回来重试。',
        [
          { text: '知道了', style: 'cancel' },
          { text: '去系统设置', onPress: () => void links.openAppSettings().catch(() => undefined) },
        ],
      );
    }
  }

  // A device without a share feature gets a warning and no download. This is a normal return, so
  // no failure notice follows it.
  async function share() {
    if (!(await shareSheet.available())) {
      showNotice({ title: '暂不支持分享', tone: 'warning', message: '这台设备当前没有可用的系统分享功能。' });
      return;
    }
    const uri = await cacheBroadcastImage(url);
    await shareSheet.share(uri, { mimeType: 'image/png', dialogTitle: alt || '分享澄屿通知图片' });
  }

  // Picks the work and its two failure texts together, so a failed save cannot be reported as a
  // failed share. The fallback text is passed along for errors that have no better wording of
  // their own.
  function start(kind: 'save' | 'share') {
    const [work, title, fallback] =
      kind === 'save'
        ? ([save, '保存失败', '请检查网络和照片权限后重试。'] as const)
        : ([share, '分享失败', '请检查网络后重试。'] as const);
    void run(async () => {
      // Set inside the guarded run, next to the work it names, so that the spinner belongs to the
      // action that is really under way.
      setAction(kind);
      try {
        await work();
      } catch (error) {
        // Catching here covers permission, download, gallery and share sheet alike, and keeps the
        // unawaited run from ending in an unhandled rejection.
        showNotice({ title, tone: 'danger', message: userFacingErrorMessage(error, fallback) });
      }
    });
  }

  // While either action runs, both buttons are disabled and dimmed, but only the one that was
  // pressed swaps its label for a spinner and reports itself as busy.
  const button = (kind: 'save' | 'share', label: string): ReactNode => (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled: busy, busy: busy && action === kind }}
      disabled={busy}
      onPress={() => start(kind)}
      style={({ pressed }) => [styles.button, (pressed || busy) && styles.pressed]}
    >
      {busy && action === kind ? (
        <ActivityIndicator size="small" color={colors.brandDark} />
      ) : (
        <Text style={styles.buttonText}>{label}</Text>
      )}
    </Pressable>
  );

  return (
    <View style={styles.card}>
      <Pressable
        accessibilityRole="imagebutton"
        accessibilityLabel={`${name}，点按查看大图`}
        onPress={() => setOpen(true)}
        style={styles.frame}
      >
        {missing === asked ? (
          <View style={[styles.picture, styles.missing]}>
            <Icon name="image-outline" size={40} color={colors.faint} />
          </View>
        ) : (
          <AppImage
            source={{ uri: url }}
            accessibilityLabel={name}
            onError={() => {
              // Stores the key of this very render, then reports the failure to the retry hook.
              // When that hook raises its count, the key changes and the picture is tried again.
              setMissing(asked);
              fail();
            }}
            style={styles.picture}
          />
        )}
        <View style={styles.badge}>
          <Icon name="expand-outline" size={13} color={colors.white} />
          <Text style={styles.badgeText}>查看大图</Text>
        </View>
      </Pressable>
      {alt ? <Text style={styles.caption}>{alt}</Text> : null}
      <View style={styles.buttons}>
        {button('save', '保存图片')}
        {button('share', '分享图片')}
      </View>
      <ModalLayer visible={open} onRequestClose={() => setOpen(false)} animation="fade" scrim={false} label={name}>
        <View style={styles.viewer}>
          <View style={styles.viewerHeader}>
            <Text numberOfLines={1} style={styles.viewerTitle}>
              {name}
            </Text>
            <Pressable
              accessibilityRole="button"
              accessibilityLabel="关闭大图"
              onPress={() => setOpen(false)}
              style={styles.close}
            >
              <Text style={styles.buttonText}>关闭</Text>
            </Pressable>
          </View>
          <AppImage
            source={{ uri: url }}
            contentFit="contain"
            accessibilityLabel={alt || '通知图片大图'}
            style={styles.whole}
          />
          <Text style={styles.caption}>原图已完整显示，可返回后保存或分享</Text>
        </View>
      </ModalLayer>
      {dialog}
    </View>
  );
}

/**
 * The missing style is laid over the picture style, so the icon keeps the same 4:3 box and the
 * card does not jump when a load fails. The frame hides its overflow to clip the picture to the
 * rounded corners.
 */
const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.sm },
  frame: { borderRadius: radius.md, overflow: 'hidden', backgroundColor: colors.cardTint },
  picture: { width: '100%', aspectRatio: 4 / 3 },
  missing: { alignItems: 'center', justifyContent: 'center' },
  badge: {
    position: 'absolute',
    right: spacing.sm,
    bottom: spacing.sm,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.xs,
    paddingHorizontal: spacing.sm,
    paddingVertical: spacing.xs,
    borderRadius: radius.pill,
    backgroundColor: colors.overlay,
  },
  badgeText: { fontSize: font.tiny, color: colors.white },
  caption: { fontSize: font.small, lineHeight: 19, textAlign: 'center', color: colors.muted },
  buttons: { flexDirection: 'row', gap: spacing.sm },
  button: {
    flex: 1,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
    backgroundColor: colors.brandTint,
  },
  pressed: { opacity: 0.7 },
  buttonText: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.brandDark },
  viewer: { flex: 1, padding: spacing.lg, gap: spacing.md, backgroundColor: colors.bgSolid },
  viewerHeader: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  viewerTitle: { flex: 1, fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  close: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
  whole: { flex: 1, width: '100%' },
}));
