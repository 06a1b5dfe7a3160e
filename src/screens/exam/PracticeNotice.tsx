/*
 * Draws a modal with two fixed texts about where questions come from and what they don't promise,
 * and reports how the user left it. It keeps no state: the parent shows and hides it through
 * `visible`, and the callbacks carry the answer back.
 */
import { Text, View } from 'react-native';
import {
  Button,
  createThemedStyles,
  font,
  ModalLayer,
  radius,
  shadow,
  spacing,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import { openAppLegalDocument } from '@/legal/documents';

type PracticeNoticeProps = {
  /**
   * None of the buttons hides the notice by itself; it stays until the parent turns this to false.
   */
  visible: boolean;
  /** Read and understood, for good or for now. */
  onAccept(remember: boolean): void;
  /** Left without an answer. */
  onDismiss(): void;
};

const ORIGIN =
  '题库内容来自公开资料整理、人工编辑及练习题生成。实际涉及 AI 生成或辅助处理的题目，会在内容旁显示简短标识，点击标识可随时重看本说明。';
const NO_PROMISE =
  '题目与解析仅供学习参考；澄屿不承诺考试分数、排名、通过率、录取结果或押题命中，请以官方考试大纲和权威教材为准。';

/** Where questions come from and what they are good for. */
export function PracticeNotice({ visible, onAccept, onDismiss }: PracticeNoticeProps) {
  useAppTheme();
  // A close request goes to `onDismiss`, so it is never taken for an acceptance. The link to the
  // full text calls neither callback, which leaves the question open while the document is read.
  return (
    <ModalLayer
      visible={visible}
      onRequestClose={onDismiss}
      animation="pop"
      label="题目来源与使用提示"
      style={styles.place}
    >
      <View style={styles.card}>
        <Text accessibilityRole="header" style={styles.title}>
          题目来源与使用提示
        </Text>
        <Text style={styles.text}>{ORIGIN}</Text>
        <Text style={styles.text}>{NO_PROMISE}</Text>
        <TextLink label="查看完整使用提示" onPress={() => openAppLegalDocument('disclaimer')} style={styles.link} />
        <Button full label="已知晓，以后不再提示" onPress={() => onAccept(true)} />
        <Button full variant="ghost" label="仅本次继续" onPress={() => onAccept(false)} />
      </View>
    </ModalLayer>
  );
}

/**
 * The card fills a narrow screen and stops growing at 440.
 */
const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', padding: spacing.xl },
  card: {
    width: '100%',
    maxWidth: 440,
    gap: spacing.md,
    padding: spacing.xl,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    ...shadow.float,
  },
  title: { fontSize: font.h2, fontWeight: font.w_bold, color: colors.ink },
  text: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  link: { alignSelf: 'flex-start', paddingHorizontal: 0 },
}));
