/*
 * Shows the learner's current title in a modal and, below it, the ladder of titles. It is visible
 * exactly while data is not null, so the parent opens and closes it by giving or withholding data.
 * One helper makes the texts of the card, another turns career and ranks into rows, and the row of
 * the current title also lends its colours to the box on top.
 */
import { Text, View } from 'react-native';
import { Button, createThemedStyles, font, radius, ScrollableModalCard, spacing, useAppTheme } from '@/components/ui';
import { buildCareerLevelCard, type CareerLevelCardData, careerRankRows } from '@/exam/career';

type CareerLevelModalProps = { data: CareerLevelCardData | null; onClose(): void; onOpenCareer(): void };

/** How far the learner has come on the way from the first title to the last. */
export function CareerLevelModal({ data, onClose, onOpenCareer }: CareerLevelModalProps) {
  useAppTheme();
  const card = data && buildCareerLevelCard(data);
  // Undefined and null ranks both become an empty list here, but the body still tells them apart
  // through data.ranks: undefined shows no ladder and no notice, while null shows the notice that
  // it could not be loaded.
  const rows = data ? careerRankRows(data.career, data.ranks ?? []) : [];
  // Rows are recognised by the wording of their status, here and in the ladder, so that text must
  // stay the same as in careerRankRows. Without ranks there is no such row, and the box keeps its
  // default colours.
  const here = rows.find(({ status }) => status === '当前职称');
  const ink = here && { color: here.ink };
  return (
    <ScrollableModalCard
      visible={data !== null}
      title="学习等级与职称"
      onClose={onClose}
      footer={
        <View style={styles.footer}>
          <Button label="知道了" variant="secondary" onPress={onClose} style={styles.fill} />
          <Button label="我的职业" onPress={onOpenCareer} style={styles.fill} />
        </View>
      }
    >
      {card ? (
        <View style={styles.content}>
          <View style={[styles.current, here && { backgroundColor: here.background, borderColor: here.ink }]}>
            <Text style={[styles.title, ink]}>{card.title}</Text>
            <Text style={[styles.small, ink]}>当前职称</Text>
          </View>
          <Text style={styles.summary}>{card.summary}</Text>
          {rows.length > 0 ? (
            <>
              <Text accessibilityRole="header" style={styles.heading}>
                职称阶梯
              </Text>
              <View style={styles.ladder}>
                {rows.map(({ title, levelLabel, status, ink: color, background }) => (
                  <View
                    key={title}
                    accessible
                    role="img"
                    accessibilityLabel={`${title}，${levelLabel}，${status}`}
                    style={[
                      styles.rank,
                      { backgroundColor: background, borderColor: status === '当前职称' ? color : background },
                    ]}
                  >
                    <Text style={[styles.rankTitle, { color }]}>{title}</Text>
                    <Text style={[styles.rankLevel, { color }]}>
                      {levelLabel}
                      {status === '当前职称' ? ' · 当前' : status === '下一目标' ? ' · 下一目标' : ''}
                    </Text>
                  </View>
                ))}
              </View>
            </>
          ) : data?.ranks === undefined ? null : (
            <Text style={styles.small}>职称阶梯暂未加载，联网后可重新打开查看。</Text>
          )}
        </View>
      ) : null}
    </ScrollableModalCard>
  );
}

/**
 * Each rank has a border of 2 that takes the background's colour unless the rank is the current
 * one. Marking the current title therefore changes no sizes, and the wrapped rows do not shift.
 */
const styles = createThemedStyles((colors) => ({
  footer: { flexDirection: 'row', gap: spacing.sm },
  fill: { flex: 1 },
  content: { gap: spacing.md },
  current: {
    gap: 2,
    padding: spacing.lg,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.lg,
    backgroundColor: colors.brandTint,
  },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  small: { fontSize: font.small, color: colors.muted },
  summary: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  heading: { fontSize: font.body, fontWeight: font.w_bold, color: colors.ink },
  ladder: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  rank: { paddingHorizontal: spacing.md, paddingVertical: spacing.sm, borderWidth: 2, borderRadius: radius.md },
  rankTitle: { fontSize: font.small, fontWeight: font.w_semibold },
  rankLevel: { marginTop: 2, fontSize: font.tiny },
}));
