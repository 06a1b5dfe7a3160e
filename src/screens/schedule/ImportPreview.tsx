/*
 * Shows what was read from a picture in a bottom sheet and passes the user's choice on. Data comes
 * in through preview, and a press goes out through onChoose or onCreate, so nothing is saved here.
 * Warnings come first, then a card for each candidate, then the raw text. With no candidates, a
 * button for creating by hand takes the place of the cards. What is drawn comes from the last
 * preview held by useLast, while the current one decides whether the sheet is visible.
 */
import { Text, View } from 'react-native';
import {
  AppBottomSheet,
  Button,
  Card,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { ScheduleKind } from '@/contracts/schedule';
import { timeLabel } from '@/core/days';
import { useLast } from '@/core/react';
import { dateLabel } from '@/schedule/scheduleDays';
import type { ScheduleImageImportCandidate, ScheduleImageImportPreview } from '@/schedule/scheduleImageImport';

type ImportPreviewProps = {
  preview: ScheduleImageImportPreview | null;
  /**
   * The kind comes from the button pressed, not from the candidate, so the same candidate can be
   * checked as a course or as a shift. Choosing does not close the sheet here; that happens when
   * the parent sets preview to null.
   */
  onChoose(candidate: ScheduleImageImportCandidate, kind: ScheduleKind): void;
  onCreate(): void;
  onClose(): void;
};

/** What was read from a picture. Nothing of it is kept unless the user checks and saves it. */
export function ImportPreview({ preview, onChoose, onCreate, onClose }: ImportPreviewProps) {
  const { colors } = useAppTheme();
  // Drawing from last instead of preview leaves the sheet its content while visible is already
  // false. Before the first preview there is nothing to draw, so the component returns null.
  const { last } = useLast(preview);
  if (!last) return null;
  const { warnings, candidates, rawText } = last;
  return (
    <AppBottomSheet
      visible={preview !== null}
      title="核对截图识别结果"
      subtitle="只生成预览；点选并再次保存后才会写入私有日程"
      maxHeight="82%"
      onClose={onClose}
      contentStyle={styles.body}
    >
      {warnings.map((warning) => (
        <View key={warning} style={styles.warning}>
          <Icon name="warning-outline" size={iconSize.md} color={colors.warning} />
          <Text style={styles.warningText}>{warning}</Text>
        </View>
      ))}
      {candidates.map((candidate) => {
        // These three values together make the card's key, so the same title at two different
        // times still gets two separate cards.
        const { title, startAt, endAt, sourceText } = candidate;
        return (
          <Card key={`${title} ${startAt} ${endAt}`} tone="solid" style={styles.card}>
            <Text style={styles.title}>{title}</Text>
            <Text style={styles.time}>{`${dateLabel(startAt)} · ${timeLabel(startAt)}–${timeLabel(endAt)}`}</Text>
            <Text numberOfLines={3} style={styles.quiet}>
              {sourceText}
            </Text>
            <View style={styles.buttons}>
              <Button
                label="按课程核对"
                size="sm"
                variant="secondary"
                onPress={() => onChoose(candidate, 'course')}
                style={styles.button}
              />
              <Button
                label="按排班核对"
                size="sm"
                variant="secondary"
                onPress={() => onChoose(candidate, 'shift')}
                style={styles.button}
              />
            </View>
          </Card>
        );
      })}
      {candidates.length === 0 ? <Button full label="改为手动新建" onPress={onCreate} /> : null}
      {rawText ? (
        <Card tone="flat" style={styles.card}>
          <Text style={styles.time}>图片识别结果（仅本次预览，请核对）</Text>
          <Text selectable style={styles.quiet}>
            {rawText}
          </Text>
        </Card>
      ) : null}
    </AppBottomSheet>
  );
}

const styles = createThemedStyles((colors) => ({
  body: { gap: spacing.md, paddingBottom: spacing.xxl },
  warning: {
    flexDirection: 'row',
    gap: spacing.sm,
    padding: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.warningTint,
  },
  warningText: { flex: 1, fontSize: font.small, lineHeight: 19, color: colors.ink },
  card: { gap: 4 },
  title: { fontSize: font.h3, lineHeight: 22, fontWeight: font.w_semibold, color: colors.ink },
  time: { fontSize: font.small, lineHeight: 19, fontWeight: font.w_medium, color: colors.inkSoft },
  quiet: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  buttons: { flexDirection: 'row', gap: spacing.sm, marginTop: spacing.sm },
  button: { flex: 1 },
}));
