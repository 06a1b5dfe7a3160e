/*
 * Asks for the user's confidence in a layer above the question, before the result is shown.
 * Visibility and the switch between the choice and its explanation both live in the session
 * bundle, so this code keeps no state. Choosing a tile or skipping ends in
 * `finishPendingConfidence`, with a value or without one. Opening and closing the explanation
 * flips just the help flag and leaves the pending answer alone.
 */
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  accentWash,
  Button,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  ModalLayer,
  RoundButton,
  radius,
  shadow,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { AnswerConfidence, ExamSessionViewBundle } from './sessionBundle';

/**
 * Tiles appear in this order, from least to most certain. `value` is what reaches the session;
 * label and icon are for display.
 */
const CHOICES: readonly { value: AnswerConfidence; label: string; icon: IconName }[] = [
  { value: 'unsure', label: '不确定', icon: 'help-outline' },
  { value: 'somewhat_sure', label: '大概会', icon: 'bulb-outline' },
  { value: 'sure', label: '很确定', icon: 'checkmark-circle-outline' },
];

/** How sure the answer was, asked before anybody says whether it was right. */
export function ConfidenceSheet({ session }: { session: ExamSessionViewBundle }) {
  useAppTheme();
  // Added to the card's bottom margin so that it clears the system's home indicator or gesture
  // area; the layer itself is aligned to the bottom edge.
  const { bottom } = useSafeAreaInsets();
  // A request to close, such as the Android back button, only resets the help flag. From the
  // explanation it leads back to the tiles; on the tiles the flag is already false and nothing
  // changes.
  const { confidencePendingForCurrent, confidenceHelpOpen, setConfidenceHelpOpen, finishPendingConfidence } = session;
  return (
    <ModalLayer
      visible={confidencePendingForCurrent}
      // It stays until an answer is chosen or skipped.
      onRequestClose={() => setConfidenceHelpOpen(false)}
      animation="rise"
      label={confidenceHelpOpen ? '把握度说明' : '作答把握度'}
      style={styles.place}
    >
      <View style={[styles.card, { marginBottom: bottom + spacing.md }]}>
        {confidenceHelpOpen ? (
          <Explained onClose={() => setConfidenceHelpOpen(false)} />
        ) : (
          <Choice onChoose={finishPendingConfidence} onExplain={() => setConfidenceHelpOpen(true)} />
        )}
      </View>
    </ModalLayer>
  );
}

/**
 * `onChoose` without an argument means skipped. The skip button therefore wraps it in `() =>
 * onChoose()`: passed directly, it would receive the press event as its confidence value. Each
 * tile submits on the first tap, with no separate confirm step, which is why the spoken labels
 * announce that the answer is submitted.
 */
function Choice({ onChoose, onExplain }: { onChoose(confidence?: AnswerConfidence): void; onExplain(): void }) {
  const { colors } = useAppTheme();
  return (
    <>
      <View style={styles.head}>
        <Text accessibilityRole="header" style={styles.title}>
          刚才作答时，你有多大把握？
        </Text>
        <RoundButton icon="information-circle-outline" label="了解把握度如何联动学习" onPress={onExplain} />
      </View>
      <Text style={styles.note}>选填 · 选择后再显示对错</Text>
      <Text style={styles.text}>选择一个把握度，帮助珀珀分清“蒙对”和“真正掌握”。</Text>
      <View style={styles.tiles}>
        {CHOICES.map(({ value, label, icon }) => (
          <Pressable
            key={value}
            accessibilityRole="button"
            accessibilityLabel={`${label}，提交答案并查看结果`}
            accessibilityHint="选择后将立即显示本题对错"
            onPress={() => onChoose(value)}
            style={({ pressed }) => [
              styles.tile,
              { backgroundColor: accentWash(colors) },
              pressed && { borderColor: colors.brand },
            ]}
          >
            <Icon name={icon} size={iconSize.xl} color={colors.brandDark} />
            <Text style={styles.tileText}>{label}</Text>
            <Text style={styles.cue}>点击选择</Text>
          </Pressable>
        ))}
      </View>
      <Button
        full
        variant="ghost"
        label="暂不填写，直接看结果"
        accessibilityLabel="跳过把握度，提交答案并查看结果"
        onPress={() => onChoose()}
      />
    </>
  );
}

/**
 * Pairs of a bold lead and the text that follows it. The lead also serves as the React key, so no
 * two may be equal. Numbers aren't written here but come from the position, index 0 giving "1. ",
 * so points can be reordered freely.
 */
const POINTS = [
  ['不会改变本题对错。', '答案判定、错题记录和奖励仍以你的作答为准。'],
  ['帮助判断是否真正掌握。', '不确定但答对会先记为“可能掌握”；很确定却答错会优先标记为需要纠正的易错点。'],
  ['影响后续复习建议。', '珀珀会把对错和把握度一起作为掌握证据，用来调整复习优先级和下一步学习建议。'],
] as const;

/**
 * Takes the place of the tiles within the same card. The cross and the button at the foot share
 * `onClose`, which returns to the choice and submits nothing.
 */
function Explained({ onClose }: { onClose(): void }) {
  useAppTheme();
  return (
    <>
      <View style={styles.head}>
        <Text accessibilityRole="header" style={styles.title}>
          它会怎样联动学习？
        </Text>
        <RoundButton icon="close" label="关闭把握度说明" onPress={onClose} />
      </View>
      {POINTS.map(([lead, rest], at) => (
        <Text key={lead} style={styles.text}>
          <Text style={styles.lead}>{`${at + 1}. ${lead}`}</Text>
          {rest}
        </Text>
      ))}
      <Text style={styles.note}>这是选填项；跳过后仍会正常提交，只是不增加这条主观把握信息。</Text>
      <Button full label="我知道了，继续选择" accessibilityLabel="我知道了，继续选择把握度" onPress={onClose} />
    </>
  );
}

/**
 * A tile has a transparent border from the start, so that pressing it changes a colour and not the
 * size; adding the border on press would shift the content. The negative right margin of `head`
 * pulls the round button towards the card's edge, offsetting part of the padding.
 */
const styles = createThemedStyles((colors) => ({
  place: { justifyContent: 'flex-end', alignItems: 'center', paddingHorizontal: spacing.md },
  card: {
    width: '100%',
    maxWidth: 560,
    gap: spacing.sm,
    padding: spacing.lg,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    ...shadow.float,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, marginRight: -spacing.sm },
  title: { flex: 1, fontSize: font.h2, lineHeight: 25, fontWeight: font.w_bold, color: colors.ink },
  note: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  text: { fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
  lead: { fontWeight: font.w_semibold, color: colors.ink },
  tiles: { flexDirection: 'row', gap: spacing.sm, marginVertical: spacing.xs },
  tile: {
    flex: 1,
    minHeight: 96,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.xs,
    borderWidth: 1.5,
    borderColor: 'transparent',
    borderRadius: radius.lg,
  },
  tileText: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  cue: { fontSize: font.tiny, color: colors.muted },
}));
