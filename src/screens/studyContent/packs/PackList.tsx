/*
 * Shows the user's study packs as a list of pressable rows, with their coin balance in the header
 * and two ways to start a new pack. The page object comes in from the owner, and presses go back
 * out through the callbacks, so nothing is fetched or stored here. While `page.data` is null the
 * list receives an empty array, and the element for an empty list becomes `DataState`; once data
 * has arrived with no packs, it becomes the invitation to create one. Each row derives its icon,
 * colours and outcome line from the pack's status.
 */
import { Pressable, Text, View } from 'react-native';
import {
  Button,
  createThemedStyles,
  DataState,
  EmptyState,
  FeatureGuideCard,
  font,
  GlassHeaderScreen,
  Icon,
  type IconName,
  RoundButton,
  radius,
  shadow,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { TopList } from '@/components/ui/TopList';
import { accentWash } from '@/components/ui/themeGrounds';
import type { PersonalStudyPack, PersonalStudyPackCapabilities } from '@/contracts/studyPacks';
import { packMeta } from './packTexts';

type PackListProps = {
  page: {
    /**
     * Null and an empty `packs` array mean different things here: null leads to `DataState` and a
     * dash in place of the coin balance, while an empty array leads to the create prompt.
     */
    data: (PersonalStudyPackCapabilities & { packs: PersonalStudyPack[] }) | null;
    error: string | null;
    /**
     * Handed to the list unchanged as its refresh handler, so it must work without arguments and
     * without a `this`.
     */
    reload(): Promise<unknown>;
  };
  onBack(): void;
  onCreate(): void;
  onOpen(packId: string): void;
};

export function PackList({ page, onBack, onCreate, onOpen }: PackListProps) {
  useAppTheme();
  return (
    <GlassHeaderScreen
      title="个人资料学习包"
      onBack={onBack}
      right={<RoundButton icon="add" label="创建学习包" onPress={onCreate} />}
    >
      <TopList
        data={page.data?.packs ?? []}
        keyExtractor={({ id }) => id}
        gap={spacing.sm}
        onRefresh={page.reload}
        header={
          <View style={styles.head}>
            <Text style={styles.hint}>把自己的资料变成可练、可复习、可追踪的学习内容</Text>
            <FeatureGuideCard
              title="资料仅存个人空间"
              description="资料只进入你的个人空间。图片由 AI 看图读取，核对并清理后再生成学习内容。"
            />
            <View style={styles.line}>
              <Text accessibilityRole="header" style={styles.heading}>
                我的学习包
              </Text>
              <Text style={styles.hint}>金币 {page.data?.currentCoins ?? '—'}</Text>
            </View>
          </View>
        }
        empty={
          page.data ? (
            <EmptyState
              icon="documents-outline"
              title="还没有个人资料学习包"
              hint="可粘贴文字，或选择图片、TXT、Word、PDF。"
              action={<Button label="创建第一份" onPress={onCreate} />}
            />
          ) : (
            <DataState page={page} />
          )
        }
        renderItem={({ item }) => <PackRow pack={item} onPress={() => onOpen(item.id)} />}
      />
    </GlassHeaderScreen>
  );
}

/**
 * Partial on purpose of the lookup in `PackRow`: a status with no entry falls back to the
 * hourglass, so a pack still being made needs no line here.
 */
const ICONS: Readonly<Partial<Record<PersonalStudyPack['status'], IconName>>> = {
  ready: 'checkmark-circle-outline',
  failed: 'alert-circle-outline',
};

/**
 * Builds the third line of a row. A ready pack with 10 questions, 20 coins settled and 5 refunded
 * reads "10 题 · 实扣 20 金币 · 已退 5 金币"; with 0 refunded the last part is dropped. For any other
 * status the failure message wins, and because of `||` an empty message counts as none and gives
 * way to the reserved coins.
 */
function outcomeOf(pack: PersonalStudyPack): string {
  const { status, generatedQuestionCount, settledCoins, refundedCoins, failureMessage, reservedCoins } = pack;
  if (status !== 'ready') return failureMessage || `预留 ${reservedCoins} 金币`;
  const refund = refundedCoins ? ` · 已退 ${refundedCoins} 金币` : '';
  return `${generatedQuestionCount} 题 · 实扣 ${settledCoins} 金币${refund}`;
}

/**
 * `failed` switches three things together: the tile's ground, the icon's colour and the colour of
 * the outcome line. Other statuses share the brand colours and differ by icon and text alone.
 */
function PackRow({ pack, onPress }: { pack: PersonalStudyPack; onPress(): void }) {
  const { colors } = useAppTheme();
  const failed = pack.status === 'failed';
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={[styles.tile, { backgroundColor: failed ? colors.dangerTint : accentWash(colors) }]}>
        <Icon
          name={ICONS[pack.status] ?? 'hourglass-outline'}
          size={22}
          color={failed ? colors.danger : colors.brand}
        />
      </View>
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.title}>
          {pack.title}
        </Text>
        <Text numberOfLines={1} style={styles.hint}>
          {packMeta(pack)}
        </Text>
        <Text numberOfLines={2} style={[styles.hint, failed && styles.failed]}>
          {outcomeOf(pack)}
        </Text>
      </View>
      <Icon name="chevron-forward" size={18} color={colors.faint} />
    </Pressable>
  );
}

/**
 * `failed` and `pressed` hold a single property each, because they are laid over `hint` and `row`
 * and must come after them in the style array to win.
 */
const styles = createThemedStyles((colors) => ({
  head: { gap: spacing.sm },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  heading: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  failed: { color: colors.dangerText },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.hairline,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
    ...shadow.soft,
  },
  pressed: { opacity: 0.75 },
  tile: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center', borderRadius: radius.md },
  texts: { flex: 1 },
  title: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
}));
