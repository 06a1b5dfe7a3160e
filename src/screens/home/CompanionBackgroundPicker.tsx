/*
 * Shows a bottom sheet for choosing the picture behind the pet, with a rail of cards above the
 * details of the one being looked at. Pressing a card only changes a local pending id; the caller
 * hears of it through onSelect when the button below is pressed, and the sheet is then asked to
 * close. Ownership and the preview mode together decide what is marked as locked, which words
 * appear and whether the button works.
 */
import { useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { CharacterFace } from '@/components/CharacterFace';
import { RemoteAssetImage } from '@/components/RemoteAssetImage';
import {
  AppBottomSheet,
  Button,
  createThemedStyles,
  font,
  Icon,
  radius,
  spacing,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { COMPANION_BACKGROUND_GROUP_ID, type CompanionBackgroundItem } from '@/home/companionBackgrounds';

/**
 * Null as selectedId or as the argument of onSelect stands for the plain background, which is not
 * among the items.
 */
export type CompanionBackgroundPickerProps = {
  visible: boolean;
  items: readonly CompanionBackgroundItem[];
  selectedId: string | null;
  skinId: string | null;
  readOnly: boolean;
  /** Only to look at, while the pet itself is out of reach. */
  previewOnly?: boolean;
  onClose(): void;
  onSelect(backgroundId: string | null): void;
};

/** The picture behind the pet: looked at here, and put there once it is owned. */
export function CompanionBackgroundPicker({ visible, previewOnly = false, ...props }: CompanionBackgroundPickerProps) {
  return (
    <AppBottomSheet
      visible={visible}
      title={previewOnly ? '背景预览' : '布置珀珀背景'}
      subtitle={previewOnly ? '先看看背景，首页恢复后再布置。' : '只装饰珀珀卡片，不改变 App 色系和其他页面。'}
      maxHeight="78%"
      onClose={props.onClose}
      spoken={{ close: '关闭背景选择' }}
      contentStyle={{ gap: spacing.lg, paddingHorizontal: 0 }}
    >
      {visible ? <Choice previewOnly={previewOnly} {...props} /> : null}
    </AppBottomSheet>
  );
}

/**
 * Picks the text under the title. No item means the plain background. A locked item explains how
 * to get it, unless the sheet is only a preview, where the description is shown for owned and
 * locked items alike.
 */
function bodyOf(item: CompanionBackgroundItem | undefined, previewOnly: boolean): string {
  if (!item) return '保留现在的纯色空间，滚动和互动时负担最轻。';
  if (item.owned || previewOnly) return item.description;
  // An empty lockedReason also falls through to the unlock label, which ?? would not do.
  return item.lockedReason || `解锁条件：${item.unlockLabel}`;
}

type ChoiceProps = Omit<CompanionBackgroundPickerProps, 'visible'> & { previewOnly: boolean };

function Choice({ items, selectedId, skinId, readOnly, previewOnly, onClose, onSelect }: ChoiceProps) {
  const { colors } = useAppTheme();
  const { width } = useResponsiveLayout();
  // Takes selectedId only as a starting value: if the prop changes while the sheet is open, the
  // card being looked at stays the same.
  const [pendingId, setPendingId] = useState(selectedId);
  // Undefined when the pending id is null or matches no item; both cases are drawn as the plain
  // background.
  const pending = items.find(({ id }) => id === pendingId);
  // Leaves 80 of the width free, within 236 to 300. A width of 360 gives a card of 280, 300 gives
  // 236 and 420 gives 300.
  const card = Math.min(300, Math.max(236, width - 80));
  // The plain background needs no unlocking, so outside the preview it can be applied at any time;
  // an item has to be owned.
  const usable = !previewOnly && (!pending || pending.owned);
  // The preview note wins over the readOnly one. With neither flag there is no note, and its line
  // is left out.
  const note = previewOnly
    ? '这里只预览图片，不会更改你的背景。'
    : readOnly
      ? '当前显示上次同步的成就进度；联网后会自动刷新。'
      : null;
  // The order matters: the preview is tested before ownership, and ownership before the current
  // choice, so a locked item is never labelled as in use. When the pending item is already in use
  // the button stays enabled, and pressing it reports the same id again.
  const label = previewOnly
    ? '仅预览，首页恢复后可布置'
    : !usable
      ? '达成条件后自动解锁'
      : pendingId === selectedId
        ? '正在使用'
        : '应用到珀珀';
  // One element is reused on the plain card and on each picture, so the pet can be judged against
  // every background. It isn't animated, and the preview mode leaves it out.
  const face = previewOnly ? null : (
    <CharacterFace skinId={skinId} size={84} animated={false} optimizedWardrobePreview />
  );

  // The plain card comes first and is written out by hand, because it has no item to map over. Its
  // border is marked when pending is missing, and an item's border when it is pending itself, so
  // one card is marked at a time.
  return (
    <>
      <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.rail}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="预览清爽纯色背景"
          accessibilityState={{ selected: !pending }}
          onPress={() => setPendingId(null)}
          style={[styles.card, { width: card }, !pending && { borderColor: colors.brand }]}
        >
          <View style={[styles.picture, { backgroundColor: colors.bg }]}>{face}</View>
          <Text style={styles.name}>清爽纯色</Text>
          <Text style={styles.meta}>默认 · 低干扰</Text>
        </Pressable>
        {items.map((item) => {
          // In the preview mode nothing is marked as locked: the badge goes away, and so does the
          // unlock condition in the spoken label.
          const locked = !item.owned && !previewOnly;
          return (
            <Pressable
              key={item.id}
              accessibilityRole="button"
              accessibilityLabel={`预览${item.name}${locked ? `，${item.unlockLabel}` : ''}`}
              accessibilityState={{ selected: item === pending }}
              onPress={() => setPendingId(item.id)}
              style={[styles.card, { width: card }, item === pending && { borderColor: colors.brand }]}
            >
              <View style={styles.picture}>
                <RemoteAssetImage
                  assetKey={item.assetKey}
                  groupId={COMPANION_BACKGROUND_GROUP_ID}
                  intent="interactive"
                  resizeMode="cover"
                  style={styles.fill}
                />
                {face}
                {locked ? (
                  <View style={styles.lock}>
                    <Icon name="lock-closed" size={12} color={colors.white} />
                    <Text style={styles.lockText}>待解锁</Text>
                  </View>
                ) : null}
              </View>
              <Text numberOfLines={1} style={styles.name}>
                {item.name}
              </Text>
              <Text numberOfLines={2} style={styles.meta}>
                {previewOnly ? '仅预览' : item.owned ? '已解锁' : (item.progress ?? item.unlockLabel)}
              </Text>
            </Pressable>
          );
        })}
      </ScrollView>
      <View style={styles.detail}>
        <Text accessibilityRole="header" style={styles.title}>
          {pending?.name ?? '清爽纯色'}
        </Text>
        <Text style={styles.text}>{bodyOf(pending, previewOnly)}</Text>
        {note ? <Text style={styles.meta}>{note}</Text> : null}
        <Button
          full
          label={label}
          disabled={!usable}
          onPress={() => {
            // The pending id goes out before the sheet is asked to close, as closing may unmount
            // this component and its state with it.
            onSelect(pendingId);
            onClose();
          }}
        />
      </View>
    </>
  );
}

/**
 * The transparent border of card keeps its 2 points of room, so marking a card only changes a
 * colour and moves nothing. The overflow of picture is hidden so that the filling image follows
 * its rounded corners.
 */
const styles = createThemedStyles((colors) => ({
  rail: { gap: spacing.md, paddingHorizontal: spacing.xl },
  card: {
    gap: 4,
    padding: spacing.sm,
    borderWidth: 2,
    borderColor: 'transparent',
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  picture: {
    aspectRatio: 16 / 9,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 4,
    borderRadius: radius.md,
    overflow: 'hidden',
  },
  fill: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
  lock: {
    position: 'absolute',
    top: spacing.sm,
    right: spacing.sm,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: spacing.sm,
    paddingVertical: 3,
    borderRadius: radius.pill,
    backgroundColor: colors.overlay,
  },
  lockText: { fontSize: 11, color: colors.white },
  name: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  meta: { fontSize: font.small, lineHeight: 18, color: colors.muted },
  detail: { gap: spacing.md, paddingHorizontal: spacing.xl },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  text: { fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
}));
