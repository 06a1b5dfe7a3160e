/*
 * Draws the pictures that went with a question as thumbnails and opens the tapped one in a
 * full-screen viewer. The incoming value is turned into one list of addresses, with null where a
 * picture cannot be shown, and both the thumbnails and the viewer read that list, so an index
 * means the same picture in both. The opened index is the only state of the row of pictures; each
 * thumbnail keeps its own note of whether loading failed.
 */
import { useMemo, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { chatImagePreviewUris } from '@/chat/imagePreviews';
import { FootprintImageViewer } from '@/components/FootprintImageViewer';
import { createThemedStyles, font, Icon, spacing, useAppTheme } from '@/components/ui';
import { AppImage } from '@/native/AppImage';
import { keyboard } from '@/native/keyboard';

type ChatMessageImagesProps = { imageUris: unknown; onLongPress(): void };

/** The pictures of a question, as far as this phone still has them. Each opens over the whole screen. */
export function ChatMessageImages({ imageUris, onLongPress }: ChatMessageImagesProps) {
  useAppTheme();
  // The value comes in untyped, so the list is made here and not trusted to be an array of
  // strings. It is made anew only when another value is passed.
  const uris = useMemo(() => chatImagePreviewUris(imageUris), [imageUris]);
  // Null means closed. The first picture has index 0, so openness is tested against null; a plain
  // truth test would never open it.
  const [opened, setOpened] = useState<number | null>(null);
  const multiple = uris.length > 1;
  return (
    <View style={[styles.pictures, multiple && styles.grid]}>
      {uris.map((uri, index) => (
        <Pressable
          // biome-ignore lint/suspicious/noArrayIndexKey: a picture is known by its place, and starts afresh with its address
          key={`${index}:${uri ?? 'missing'}`}
          accessibilityRole="button"
          accessibilityLabel={`查看发送的图片，第 ${index + 1} 张，共 ${uris.length} 张`}
          accessibilityHint={uri ? '点击放大查看，长按打开消息操作' : '查看本机图片说明，长按打开消息操作'}
          delayLongPress={300}
          onLongPress={onLongPress}
          onPress={() => {
            keyboard.dismiss();
            setOpened(index);
          }}
          style={({ pressed }) => [
            styles.slot,
            multiple ? styles.cell : uri ? styles.single : styles.notice,
            pressed && styles.pressed,
          ]}
        >
          <ChatImageThumbnail uri={uri} multiple={multiple} />
        </Pressable>
      ))}
      <FootprintImageViewer
        visible={opened !== null}
        localUris={uris}
        initialIndex={opened ?? 0}
        context="chat"
        onClose={() => setOpened(null)}
      />
    </View>
  );
}

/**
 * A failed load is remembered for as long as the thumbnail stays mounted. Its parent puts the
 * address into the key, so a new address mounts a new thumbnail and tries again.
 */
export function ChatImageThumbnail({ uri, multiple }: { uri: string | null; multiple: boolean }) {
  const { colors } = useAppTheme();
  const [failed, setFailed] = useState(false);
  // Both a null address and a failed load end at the placeholder below, but with different words,
  // and in a grid the words are left out for want of room.
  if (uri && !failed) return <AppImage source={uri} onError={() => setFailed(true)} style={styles.picture} />;
  return (
    <View style={styles.missing}>
      <Icon name="image-outline" size={24} color={colors.brand} />
      {multiple ? null : (
        <Text style={styles.missingText}>{uri ? '图片读取失败，点开可重试' : '这张图片在本机没有回看记录'}</Text>
      )}
    </View>
  );
}

/**
 * At the full width of 220 a cell is 31%, about 68, so three cells and two gaps of 5 take about
 * 215 and a fourth wraps to the next line. A single picture is then 148 high.
 */
const styles = createThemedStyles((colors) => ({
  pictures: { width: '100%', maxWidth: 220 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 5 },
  slot: { overflow: 'hidden', alignItems: 'center', justifyContent: 'center', backgroundColor: colors.cardTint },
  cell: { width: '31%', aspectRatio: 1, borderRadius: 10 },
  single: { width: '100%', aspectRatio: 220 / 148, borderRadius: 14 },
  notice: { width: '100%', minHeight: 108, borderRadius: 14 },
  pressed: { opacity: 0.8 },
  picture: { width: '100%', height: '100%' },
  missing: { alignItems: 'center', gap: spacing.sm, padding: spacing.sm },
  missingText: { fontSize: font.small, lineHeight: 18, textAlign: 'center', color: colors.muted },
}));
