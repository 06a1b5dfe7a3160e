/*
 * Explains how personal data is protected and what its owner can do with it. The text of the two
 * lists comes from PROTECTION and CONTROL, and both go through the same list component, so wording
 * is changed there and looks are changed here. Around them stand an opening statement, a warning
 * note and two rows that lead to the full policy and to feedback. The page holds no state and
 * makes no request of its own while rendering.
 */
import { useNavigation } from '@react-navigation/native';
import { Text, View } from 'react-native';
import {
  createThemedStyles,
  font,
  Icon,
  iconSize,
  NavRow,
  RowGroup,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { openAppLegalDocument } from '@/legal/documents';
import { PageNote } from './PageNote';
import { CONTROL, PROTECTION, type PrivacyItem } from './privacyItems';
import { SettingsPage } from './SettingsPage';

export function PrivacyDataScreen() {
  // Serves the feedback row alone. The policy row goes through openAppLegalDocument, which is
  // given the kind of document instead of a route name.
  const navigation = useNavigation();
  return (
    <SettingsPage eyebrow="个人信息保护" title="我的数据与隐私">
      <Opening />
      <Items title="这些数据怎样保护" items={PROTECTION} />
      <PageNote text="记账不需要你的支付密码、短信验证码或网银登录信息。遇到任何索要这些信息的提示，请不要填写，并通过问题反馈告诉我们。" />
      <Items title="你的数据由你管理" items={CONTROL} />
      <RowGroup title="完整说明">
        <NavRow
          icon="lock-closed-outline"
          title="查看完整隐私政策"
          subtitle="收集范围、保存期限、第三方服务与联系方式"
          onPress={() => openAppLegalDocument('privacy')}
        />
        <NavRow
          last
          icon="chatbubble-ellipses-outline"
          title="仍有疑问或发现问题"
          subtitle="告诉我们你担心的数据和具体功能"
          onPress={() => navigation.navigate('反馈')}
        />
      </RowGroup>
    </SettingsPage>
  );
}

/**
 * The title has the header role, so a screen reader can jump to it as it does to the titles of the
 * items below.
 */
function Opening() {
  const { colors } = useAppTheme();
  return (
    <View style={styles.opening}>
      <Icon name="shield-checkmark" size={iconSize.xl} color={colors.brandDark} />
      <View style={styles.texts}>
        <Text accessibilityRole="header" style={styles.openingTitle}>
          先把最重要的说清楚
        </Text>
        <Text style={styles.body}>
          密码不会以原文保存，账本、聊天和学习数据按账号隔离。需要云同步的数据会保存在服务器，因此不等于“只有你自己持有密钥”的端到端加密。
        </Text>
      </View>
    </View>
  );
}

/**
 * Titles serve as React keys, so they have to differ within one list; two equal ones would confuse
 * React when it matches rows between renders.
 */
function Items({ title, items }: { title: string; items: readonly PrivacyItem[] }) {
  const { colors } = useAppTheme();
  // The line is drawn between items and not after the last. With three items, positions 0 and 1
  // get it and position 2 yields false, which React Native ignores in a style array.
  return (
    <RowGroup title={title}>
      {items.map((item, at) => (
        <View key={item.title} style={[styles.item, at < items.length - 1 && styles.line]}>
          <View style={styles.badge}>
            <Icon name={item.icon} size={20} color={colors.brandDark} />
          </View>
          <View style={styles.texts}>
            <Text accessibilityRole="header" style={styles.title}>
              {item.title}
            </Text>
            <Text style={styles.body}>{item.body}</Text>
          </View>
        </View>
      ))}
    </RowGroup>
  );
}

/**
 * The badge is a circle because its radius of 17 is half of its 34 by 34 size. The texts take the
 * remaining width through flex, so long sentences wrap beside the icon instead of running out of
 * the row.
 */
const styles = createThemedStyles((colors) => ({
  opening: {
    flexDirection: 'row',
    gap: spacing.md,
    padding: spacing.lg,
    borderRadius: radius.lg,
    backgroundColor: colors.brandTint,
  },
  openingTitle: { fontSize: font.h3, lineHeight: 24, fontWeight: font.w_bold, color: colors.brandDark },
  item: { flexDirection: 'row', gap: spacing.md, padding: spacing.lg },
  line: { borderBottomWidth: 1, borderBottomColor: colors.line },
  badge: {
    width: 34,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 17,
    backgroundColor: colors.brandTint,
  },
  texts: { flex: 1, gap: spacing.xs },
  title: { fontSize: font.body, lineHeight: 24, fontWeight: font.w_bold, color: colors.ink },
  body: { fontSize: font.small, lineHeight: 21, color: colors.inkSoft },
}));
