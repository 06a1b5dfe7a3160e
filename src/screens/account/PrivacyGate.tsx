/*
 * Keeps the wrapped tree unmounted until the reader has accepted the privacy notice, and remembers
 * the acceptance under a stored key. The stored flag decides between loading, notice and children;
 * a local flag adds a goodbye page for a reader who declined while the app went on running.
 * Accepting saves first and opens afterwards, while declining writes nothing, so the next start
 * asks again.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, ScrollView, StatusBar, Text, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { LegalDocumentLink } from '@/components/LegalDocumentLink';
import { Button, createThemedStyles, font, radius, spacing, useAppTheme, useResponsiveLayout } from '@/components/ui';
import { AppImage } from '@/native/AppImage';
import { exitApp } from '@/native/appExit';
import { resolveBundledCharacterFaceSource } from '@/pet/pictures';
import { GateLoading } from './GateLoading';
import { useStoredFlagGate } from './useStoredFlagGate';

const LEAD =
  '澄屿为登录、学习记录、同步、提醒和安全防护处理必要信息，账号与业务数据主要存储在中国内地。敏感功能与可选授权都要你主动使用并同意后才开启。';
/**
 * Each text is also the React key of its row, so no two points may be worded alike.
 */
const POINTS = [
  '澜汐来信开启后才从你的足迹里挑选经安全筛查的文字；私密短笺仅在你另行授权 AI 智能服务后生成。',
  '性别、生日可跳过并随时清除；周期关怀默认关闭，仅在你开启「我的周期」后随账号保存周期日期、关闭即清除；伴侣关怀只保存你选的提醒时间，不记录或推断对方信息。',
  '医学学习的「有帮助/没帮助」只保存严格枚举和随机幂等号，不保存问题或回复正文、账号、邮箱、IP 地址或 User-Agent；登录只用于请求限流。',
];
const RIGHTS = '你可以随时在设置中查看、导出、删除数据或撤回授权。';
/**
 * Used for the button and quoted in the note above it, so the two cannot drift apart. The tests
 * find the button by this wording and spell it out themselves.
 */
const AGREE = '同意并继续';

/** What an installation keeps once the notice was accepted. A new notice is a new key. */
export const PRIVACY_CONSENT = { key: 'zounpet.privacyConsent.v9', value: '1' };

/** Until the notice is accepted, once per installation, nothing of what it wraps exists. */
export function PrivacyGate({ children }: { children: ReactNode }) {
  const { state, open, save } = useStoredFlagGate(PRIVACY_CONSENT.key, PRIVACY_CONSENT.value);
  // Lives in memory only: a fresh mount starts at false and shows the notice again.
  const [left, setLeft] = useState(false);

  // The write is attempted before the children mount, the reverse of the welcome letter's order.
  // Since open() waits for save(), a rejected save() would leave the reader on the notice; the
  // gate tests therefore make the store fail and still expect to get through.
  async function agree() {
    await save();
    open();
  }

  // Children arrive as elements, which are mere descriptions until returned here. None of their
  // components render and none of their effects run before this line is reached.
  if (state === 'granted') return children;
  // Waiting comes before the notice, so somebody who accepted earlier does not see it flash up
  // while the flag is being read.
  if (state === 'loading') return <GateLoading />;
  if (left) return <Farewell />;
  // exitApp() answers whether the app is ending. On a false answer left becomes true and the
  // goodbye page replaces the notice; on a true one the notice simply stays until the app is gone.
  return <Notice onAgree={agree} onDecline={() => setLeft(!exitApp())} />;
}

function Notice({ onAgree, onDecline }: { onAgree(): void; onDecline(): void }) {
  useAppTheme();
  const { gutter } = useResponsiveLayout();
  // Shared by the scrolling text and the fixed button bar, so that their edges line up at every
  // width.
  const sides = { paddingHorizontal: gutter + spacing.xs };
  return (
    <SafeAreaView edges={['top', 'bottom']} style={styles.page}>
      <StatusBar barStyle="dark-content" />
      <ScrollView bounces={false} overScrollMode="never" contentContainerStyle={[styles.content, sides]}>
        <View style={styles.column}>
          <View style={styles.head}>
            <Text accessibilityRole="header" style={styles.title}>
              隐私保护提示
            </Text>
            <AppImage
              source={resolveBundledCharacterFaceSource('sprout', 'happy')}
              contentFit="contain"
              style={styles.face}
            />
          </View>
          <Text style={styles.lead}>{LEAD}</Text>
          <View style={styles.points}>
            {POINTS.map((point) => (
              <View key={point} style={styles.point}>
                <View style={styles.dot} />
                <Text style={styles.pointText}>{point}</Text>
              </View>
            ))}
          </View>
          <Text style={styles.lead}>{RIGHTS}</Text>
          <View style={styles.documents}>
            <LegalDocumentLink type="privacy" />
            <LegalDocumentLink type="terms" />
          </View>
          <Text style={styles.note}>{`点击"${AGREE}"前，App 不会启动账号接口、业务同步或系统权限申请。`}</Text>
        </View>
      </ScrollView>
      <View style={[styles.actions, sides]}>
        <View style={styles.column}>
          <Button label={AGREE} size="lg" full onPress={onAgree} />
          <Pressable
            accessibilityRole="button"
            onPress={onDecline}
            style={({ pressed }) => [styles.decline, pressed && styles.pressed]}
          >
            <Text style={styles.declineText}>不同意并退出</Text>
          </Pressable>
        </View>
      </View>
    </SafeAreaView>
  );
}

/** Where an app cannot end itself, as in a browser. */
function Farewell() {
  // There is no button here and no way back to the notice except a new start.
  return (
    <View style={[styles.page, styles.farewell]}>
      <Text style={styles.title}>可以关闭此页面了</Text>
    </View>
  );
}

/**
 * The buttons sit outside the ScrollView, so they stay in reach however long the text gets;
 * flexGrow on content centres a short text and still lets a long one scroll. The dot's top margin
 * of 8 puts its middle at 11, close to the middle of the first 20-high text line beside it.
 */
const styles = createThemedStyles((colors) => ({
  page: { flex: 1, backgroundColor: colors.bg },
  content: { flexGrow: 1, justifyContent: 'center', paddingTop: spacing.lg, paddingBottom: spacing.md },
  column: { width: '100%', maxWidth: 560, alignSelf: 'center' },
  head: { flexDirection: 'row', alignItems: 'flex-end', justifyContent: 'space-between' },
  face: { width: 68, height: 68 },
  title: { color: colors.ink, fontSize: font.display, lineHeight: 36, fontWeight: font.w_bold },
  lead: { marginTop: spacing.md, color: colors.inkSoft, fontSize: font.body, lineHeight: 23 },
  points: {
    marginTop: spacing.md,
    gap: spacing.sm + 2,
    padding: spacing.md + 2,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  point: { flexDirection: 'row', gap: spacing.sm + 2 },
  dot: { width: 6, height: 6, marginTop: 8, borderRadius: 3, backgroundColor: colors.brand },
  pointText: { flex: 1, color: colors.inkSoft, fontSize: font.small, lineHeight: 20 },
  documents: { flexDirection: 'row', gap: spacing.lg, paddingVertical: spacing.md },
  note: { color: colors.muted, fontSize: font.small, lineHeight: 20 },
  actions: {
    paddingTop: spacing.md,
    paddingBottom: spacing.xs,
    borderTopWidth: 1,
    borderTopColor: colors.hairline,
    backgroundColor: colors.bg,
  },
  decline: { minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  declineText: { color: colors.muted, fontSize: font.body, fontWeight: font.w_medium },
  pressed: { opacity: 0.6 },
  farewell: { alignItems: 'center', justifyContent: 'center', padding: spacing.xl },
}));
