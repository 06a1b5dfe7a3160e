/*
 * Lets the user pick which phrases of one card are hidden before a recall round begins. The choice
 * is held here as a list of mask ids: a row toggles one id, the two buttons at the top replace the
 * whole list, and the footer hands the list to onStart. Closing passes on no ids, so an unfinished
 * choice is not reported.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import {
  AppBottomSheet,
  Button,
  createThemedStyles,
  EmptyState,
  font,
  Icon,
  iconSize,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { KnowledgeCardRecallPlan } from '@/knowledge/recallMasks';

type KnowledgeCardRecallSheetProps = {
  /**
   * Gives both the rows to choose from and the ids that count as recommended.
   */
  plan: KnowledgeCardRecallPlan;
  /** What was chosen the last time; empty for what the plan recommends. */
  initialMaskIds: readonly string[];
  onClose(): void;
  /**
   * Gets the ids in the order they were pressed, and at least one, since the button is disabled
   * while nothing is chosen.
   */
  onStart(ids: readonly string[]): void;
};

/** Which phrases of a card to hide. Mount it anew for each opening. */
export function KnowledgeCardRecallSheet({ plan, initialMaskIds, onClose, onStart }: KnowledgeCardRecallSheetProps) {
  const { colors } = useAppTheme();
  // useState takes its argument on the first render only, so a later change of plan or
  // initialMaskIds does not reach the choice. That is why each opening needs a new mount.
  const [chosen, setChosen] = useState(initialMaskIds.length > 0 ? initialMaskIds : plan.recommendedMaskIds);
  // Builds on the held list, not on chosen from the render, so that two quick presses both count.
  // With a and b held, a press on a leaves b; a second press gives b, a, because an id comes back
  // at the end.
  const toggle = (id: string) =>
    setChosen((held) => (held.includes(id) ? held.filter((one) => one !== id) : [...held, id]));
  return (
    <AppBottomSheet
      visible
      title="回忆遮挡"
      subtitle="先藏住关键信息，在脑中回答后逐个点开核对"
      spoken={{ backdrop: '关闭回忆遮挡设置' }}
      maxHeight="84%"
      onClose={onClose}
      footer={
        <Button
          full
          size="lg"
          icon="play"
          label={chosen.length > 0 ? `开始回忆 · ${chosen.length} 处` : '开始回忆'}
          disabled={chosen.length === 0}
          onPress={() => onStart(chosen)}
        />
      }
    >
      <View style={styles.ways}>
        <Button
          label="智能选重点"
          icon="sparkles-outline"
          variant="secondary"
          onPress={() => setChosen(plan.recommendedMaskIds)}
          style={styles.fill}
        />
        <Button
          label="自己选择"
          icon="hand-left-outline"
          variant="ghost"
          onPress={() => setChosen([])}
          style={styles.fill}
        />
      </View>
      <Text style={styles.hint}>全程只在本机按规则识别，不调用模型。点下面的词句决定本轮藏哪些内容。</Text>
      {plan.masks.length === 0 ? (
        <EmptyState
          icon="document-text-outline"
          title="这张卡暂时没有适合遮挡的短语"
          hint="可以先用“生成记忆卡”把内容拆成问答式复习。"
        />
      ) : (
        plan.masks.map(({ id, text, blockLabel }) => {
          // One flag drives the icon, the colours and aria-checked, so what is seen and what a
          // screen reader says cannot drift apart.
          const isChosen = chosen.includes(id);
          return (
            <Pressable
              key={id}
              accessibilityRole="checkbox"
              accessibilityLabel={`${text}，${blockLabel}`}
              aria-checked={isChosen}
              onPress={() => toggle(id)}
              style={({ pressed }) => [styles.phrase, isChosen && styles.chosen, pressed && styles.pressed]}
            >
              <Icon
                name={isChosen ? 'checkmark-circle' : 'ellipse-outline'}
                size={iconSize.lg}
                color={isChosen ? colors.brand : colors.faint}
              />
              <View style={styles.fill}>
                <Text style={styles.text}>{text}</Text>
                <Text style={styles.hint}>{blockLabel}</Text>
              </View>
            </Pressable>
          );
        })
      )}
    </AppBottomSheet>
  );
}

/**
 * In the style list of a row the later entry wins: chosen overrides the border colour and
 * background of phrase, and pressed then only dims the result.
 */
const styles = createThemedStyles((colors) => ({
  ways: { flexDirection: 'row', gap: spacing.sm },
  fill: { flex: 1 },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  phrase: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
    backgroundColor: colors.surface,
  },
  chosen: { borderColor: colors.brand, backgroundColor: colors.brandTint },
  pressed: { opacity: 0.75 },
  text: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_semibold, color: colors.ink },
}));
