/*
 * Lists the features by category in a bottom sheet and lets the user pick a limited number of
 * them. The selection belongs to the parent: a press is checked against the limit here, passed on
 * as an id, and comes back as a new list of selected ids. The only state kept here is whether the
 * last press was refused, which turns the hint into a warning. Each tile gets its place in the
 * selection and shows it as a number.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import {
  AppBottomSheet,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { QUICK_TOOLS_CARD_SIZE } from '@/features/quickTools';
import { FEATURE_CATEGORY_LABELS, type FeatureCategory, type FeatureRegistryEntry } from '@/features/registry';

export type QuickToolsSelectionSheetProps = {
  visible: boolean;
  features: readonly FeatureRegistryEntry[];
  /**
   * The order counts, since a tile's number is its index in this list plus one.
   */
  selectedIds: readonly string[];
  onClose(): void;
  /**
   * Called for adding and removing alike; an addition beyond the limit never gets this far.
   */
  onToggle(id: string): void;
};

/** Chooses the tools of the home page's card. Each press counts at once. */
export function QuickToolsSelectionSheet(props: QuickToolsSelectionSheetProps) {
  const { visible, features, selectedIds, onClose, onToggle } = props;
  useAppTheme();
  // True after a refused press, not merely when the selection is full. Filling the last place
  // therefore leaves the normal hint standing.
  const [full, setFull] = useState(false);
  // Withdraws the warning during render as soon as there is room again, even if the parent
  // shortened the list by itself. React allows a component to set its own state this way, and the
  // test of full keeps it from looping.
  if (full && selectedIds.length < QUICK_TOOLS_CARD_SIZE) setFull(false);

  function press(id: string) {
    // Only a new id can be refused. With every place taken, pressing a selected tool still removes
    // it, which is the way to make room.
    const refused = selectedIds.length >= QUICK_TOOLS_CARD_SIZE && !selectedIds.includes(id);
    // Set on every press, so an accepted one also clears an earlier warning.
    setFull(refused);
    if (!refused) onToggle(id);
  }
  return (
    <AppBottomSheet
      visible={visible}
      title="编辑常用工具"
      subtitle={`已选 ${selectedIds.length}/${QUICK_TOOLS_CARD_SIZE} · 这张卡片固定只显示 ${QUICK_TOOLS_CARD_SIZE} 个`}
      closeLabel="完成"
      maxHeight="82%"
      onClose={onClose}
    >
      <Text accessibilityLiveRegion="polite" style={[styles.hint, full && styles.full]}>
        {full ? `已经选满 ${QUICK_TOOLS_CARD_SIZE} 个了，先取消一个再选新的` : '点一下选用，再点一下取消'}
      </Text>
      {(Object.keys(FEATURE_CATEGORY_LABELS) as FeatureCategory[]).map((category) => (
        <View key={category} style={styles.block}>
          <Text accessibilityRole="header" style={styles.heading}>
            {FEATURE_CATEGORY_LABELS[category]}
          </Text>
          <View style={styles.grid}>
            {features
              .filter((feature) => feature.category === category)
              .map((feature) => (
                <ToolTile
                  key={feature.id}
                  feature={feature}
                  position={selectedIds.indexOf(feature.id) + 1}
                  onPress={() => press(feature.id)}
                />
              ))}
          </View>
        </View>
      ))}
    </AppBottomSheet>
  );
}

function ToolTile({
  feature,
  position,
  onPress,
}: {
  feature: FeatureRegistryEntry;
  /**
   * Counted from 1; 0 means not selected, because indexOf gives -1 for a missing id and the caller
   * adds one. The third id in the list arrives as 3.
   */
  position: number;
  onPress(): void;
}) {
  const { colors } = useAppTheme();
  const { name, icon, color, tint } = feature;
  const selected = position > 0;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${name}，${selected ? `已选为第 ${position} 个常用工具` : '未选'}`}
      accessibilityHint={selected ? '取消这个常用工具' : '选为常用工具'}
      accessibilityState={{ selected }}
      onPress={onPress}
      style={({ pressed }) => [styles.tile, selected && { borderColor: colors.brand }, pressed && styles.pressed]}
    >
      <View style={[styles.well, { backgroundColor: tint }]}>
        <Icon name={icon as IconName} size={20} color={color} />
      </View>
      <Text numberOfLines={1} style={styles.name}>
        {name}
      </Text>
      {selected ? <Text style={styles.badge}>{position}</Text> : null}
    </Pressable>
  );
}

/**
 * A basis of 30% keeps a fourth tile off the row, as four would need 120%. Tiles grow to fill the
 * row, but the cap of 33% stops a lone last tile from stretching across it.
 */
const styles = createThemedStyles((colors) => ({
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  full: { fontWeight: font.w_semibold, color: colors.warning },
  block: { gap: spacing.sm },
  heading: { fontSize: font.body, fontWeight: font.w_bold, color: colors.ink },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  tile: {
    flexBasis: '30%',
    flexGrow: 1,
    maxWidth: '33%',
    alignItems: 'center',
    gap: 6,
    paddingVertical: spacing.md,
    paddingHorizontal: 4,
    borderWidth: 1.5,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  pressed: { opacity: 0.7 },
  well: { width: 38, height: 38, borderRadius: 19, alignItems: 'center', justifyContent: 'center' },
  name: { fontSize: font.small, color: colors.ink },
  badge: {
    position: 'absolute',
    top: 6,
    right: 6,
    width: 20,
    borderRadius: 10,
    overflow: 'hidden',
    textAlign: 'center',
    fontSize: 12,
    lineHeight: 20,
    fontWeight: font.w_bold,
    color: colors.onBrand,
    backgroundColor: colors.brand,
  },
}));
