/*
 * Draws a group of rows: one calls back for the rules, one navigates to the read-aloud settings,
 * and one folds out the hidden word cards. It keeps no state: whether the panel is open and which
 * tab it shows come in as `hidden`, and every change goes out through `onHidden` for the parent to
 * store. The cards are mounted only while the panel is open.
 */
import { useNavigation } from '@react-navigation/native';
import { Pressable, Text, View } from 'react-native';
import {
  type AppDialogApi,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  NavRow,
  RowGroup,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { HiddenWordCards } from './HiddenWordCards';

/**
 * The tab is kept while the panel is closed, so opening it again shows the one that was last in
 * sight.
 */
export type HiddenPanel = { open: boolean; tab: 'archived' | 'recently_deleted' };

type CardsAreaProps = {
  hidden: HiddenPanel;
  dialog: AppDialogApi;
  /**
   * Receives the whole panel, not just the changed part: a press on the header flips `open` and
   * repeats `tab`, and a change of tab repeats `open`.
   */
  onHidden(hidden: HiddenPanel): void;
  onRules(): void;
  onRestored(): void;
};

/** What goes with the daily cards: their rules, their voice, and the words that were put away. */
export function CardsArea({ hidden, dialog, onHidden, onRules, onRestored }: CardsAreaProps) {
  const { colors } = useAppTheme();
  const navigation = useNavigation();
  const { open, tab } = hidden;
  return (
    <RowGroup>
      <NavRow icon="analytics-outline" title="进度与复习规则" onPress={onRules} />
      <NavRow icon="volume-high-outline" title="朗读设置" onPress={() => navigation.navigate('朗读设置')} />
      <View style={styles.hidden}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="管理已归档与最近删除的单词卡"
          accessibilityState={{ expanded: open }}
          aria-expanded={open}
          onPress={() => onHidden({ open: !open, tab })}
          style={({ pressed }) => [styles.toggle, pressed && styles.pressed]}
        >
          <Icon name="archive-outline" size={iconSize.lg} color={colors.brand} />
          <Text style={styles.title}>已归档 · 最近删除</Text>
          <Icon name={open ? 'chevron-up' : 'chevron-down'} size={iconSize.sm} color={colors.faint} />
        </Pressable>
        {open ? (
          <HiddenWordCards
            tab={tab}
            dialog={dialog}
            onTab={(next) => onHidden({ open, tab: next })}
            onRestored={onRestored}
          />
        ) : null}
      </View>
    </RowGroup>
  );
}

const styles = createThemedStyles((colors) => ({
  hidden: { paddingHorizontal: spacing.lg },
  toggle: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, minHeight: 56 },
  title: { flex: 1, fontSize: font.body, fontWeight: font.w_medium, color: colors.ink },
  pressed: { opacity: 0.6 },
}));
