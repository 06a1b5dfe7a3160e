/*
 * Shows a bookkeeping draft as a receipt with the buttons to decide on it. The envelope is turned
 * into display texts, and the confirmation state picks the wording, the look of the buttons and
 * the actions that remain. The card holds no state and writes nothing itself: whatever other props
 * it gets are handed on to SkillButtons.
 */
import { Text, View } from 'react-native';
import { bookkeepingDraft, inButtonOrder, remainingSkillActions } from '@/chat/skillCards';
import { accentWash, createThemedStyles, font, radius, spacing, useAppTheme } from '@/components/ui';
import { DraftHead, draftButtonLook, SkillButtons, type SkillDraftCardProps, SkillFrame } from './SkillParts';

/**
 * Only the word in the head tells busy from pending. The texts below treat both alike, so none of
 * them speaks of a result before there is one.
 */
const STATUS = { pending: '待确认', busy: '写入中', confirmed: '已写入', cancelled: '未写入' };

/** An entry for the ledger, looked over before it is written. */
export function BookkeepingEnvelopeCard({ envelope, confirmationState, ...pressing }: SkillDraftCardProps) {
  const { colors } = useAppTheme();
  const confirmed = confirmationState === 'confirmed';
  const cancelled = confirmationState === 'cancelled';
  const { type, amount, category, account, target } = bookkeepingDraft(envelope);
  // A target marks a transfer: the account is then labelled as the one the money leaves, and a
  // third cell names where it goes. Without a target there are two cells, which fill one line; the
  // third wraps onto the next. The labels are also the React keys, so no two may be the same.
  const cells = [
    ['分类', category],
    [target ? '转出账户' : '账户', account],
    ...(target ? [['转入账户', target]] : []),
  ];
  const note = confirmed
    ? '已写入账本；金额、分类或账户需要调整时，可打开记账页修改。'
    : cancelled
      ? '这笔草稿没有写入账本。'
      : '核对金额、分类和账户后再写入；需要调整可先打开记账页。';

  // A long amount shrinks to fit its two lines, while the type beside it is held to 40% of the
  // width and cut off after one line. Among the buttons, a primary one asks for the full width and
  // the others for 40%.
  return (
    <SkillFrame label="记账确认卡片">
      <DraftHead
        icon="wallet-outline"
        color={colors.brand}
        tint={accentWash(colors)}
        title={confirmed ? '这笔账' : '记账草稿'}
        state={confirmationState}
        words={STATUS}
      />
      <View style={styles.receipt}>
        <View style={styles.total}>
          <View style={styles.fill}>
            <Text style={styles.caption}>{confirmed ? '已写入金额' : '本次金额'}</Text>
            <Text adjustsFontSizeToFit numberOfLines={2} style={styles.amount}>
              {amount}
            </Text>
          </View>
          <View style={styles.type}>
            <Text numberOfLines={1} style={styles.typeText}>
              {type}
            </Text>
          </View>
        </View>
        <View style={styles.cells}>
          {cells.map(([label, value]) => (
            <View key={label} style={styles.cell}>
              <Text style={styles.caption}>{label}</Text>
              <Text numberOfLines={1} style={styles.value}>
                {value}
              </Text>
            </View>
          ))}
        </View>
      </View>
      <Text style={styles.note}>{note}</Text>
      <SkillButtons
        actions={inButtonOrder(remainingSkillActions(envelope, confirmationState))}
        look={draftButtonLook(confirmationState)}
        share={(look) => (look === 'primary' ? '100%' : '40%')}
        {...pressing}
      />
      <Text style={styles.foot}>{confirmed ? '已写入个人账本 · 可随时修改' : '由你确认后写入 · 不会重复入账'}</Text>
    </SkillFrame>
  );
}

/**
 * Cells keep their distance by padding inside their 50%. A column gap would make two of them wider
 * than the line and push the second one down.
 */
const styles = createThemedStyles((colors) => ({
  receipt: { gap: spacing.md, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.cardTint },
  total: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  fill: { flex: 1, minWidth: 0 },
  caption: { fontSize: font.tiny, lineHeight: 16, color: colors.muted },
  amount: {
    fontSize: font.display,
    lineHeight: 34,
    fontWeight: font.w_bold,
    fontVariant: ['tabular-nums'],
    color: colors.ink,
  },
  type: {
    maxWidth: '40%',
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.xs,
    borderRadius: radius.pill,
    backgroundColor: colors.brandTint,
  },
  typeText: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  cells: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    rowGap: spacing.sm,
    paddingTop: spacing.md,
    borderTopWidth: 1,
    borderTopColor: colors.line,
  },
  cell: { width: '50%', paddingRight: spacing.sm },
  value: { fontSize: font.body, lineHeight: 21, fontWeight: font.w_medium, color: colors.ink },
  note: { fontSize: font.small, lineHeight: 19, color: colors.muted },
  foot: { fontSize: font.tiny, lineHeight: 16, textAlign: 'center', color: colors.muted },
}));
