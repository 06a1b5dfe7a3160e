/*
 * Puts together the page for using an own model key: which engine is used, the saved key, and the
 * form for entering one. Which cards appear follows from three things: whether the platform's live
 * AI is off, whether own keys are enabled, and whether a profile is saved. The engine choice is
 * held by one hook, whose state the choice card and the saved key card read and which the setup
 * card can set to the own key. One dialog is shared by the hook and the cards, and is drawn once
 * at the end.
 */
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useAppConfig } from '@/ai/appConfig';
import { useByokProfile } from '@/ai/byokRuntime';
import {
  Card,
  createThemedStyles,
  DisclosureNote,
  font,
  GlassHeaderScreen,
  HEADER_CONTENT_INSET,
  Icon,
  radius,
  spacing,
  useAppDialog,
  useAppTheme,
  useResponsiveLayout,
} from '@/components/ui';
import { BYOK_PRIVACY_PROMISE } from '@/contracts/aiEntryAvailability';
import { OFFERED_AI_PROVIDER_IDS } from '@/contracts/aiProviderCatalog';
import { CardHead } from './aiKeyParts';
import { EngineChoiceCard } from './EngineChoiceCard';
import { KeySetupCard } from './KeySetupCard';
import { SavedKeyCard } from './SavedKeyCard';
import { useEngineChoice } from './useEngineChoice';

const BENEFITS = [
  { title: '服务商和模型自己选', text: '可在当前支持的厂商中选择适合自己的模型。' },
  { title: '用量和账单自己掌握', text: '费用、额度和撤销都在你的厂商控制台查看。' },
  { title: '不合适可以随时切回', text: '删除本机密钥不会影响刷题、复习等基础功能。' },
];

/** Where the user brings an own model key, tries it, and says when it is used. */
export function AiKeySettingsScreen() {
  useAppTheme();
  const navigation = useNavigation();
  const { gutter } = useResponsiveLayout();
  // The two switches are independent. With live AI off there is no engine to choose between, so an
  // explanation replaces the choice card. With byokEnabled off a key can still be entered, and a
  // note says that it takes effect later.
  const { liveAiDisabled, byokEnabled } = useAppConfig();
  // Null while no key is saved. The page then shows the benefits and leaves out the saved key
  // card.
  const { profile } = useByokProfile();
  const dialog = useAppDialog();
  const scroll = useRef<ScrollView>(null);
  // A ref, not state, since the position is needed only at the moment of scrolling and a new
  // layout should not cause a render.
  const setupTop = useRef(0);
  // The callback brings the setup card into view, stopping a little above it. Math.max keeps the
  // target from going below 0 when the card lies nearer to the top than that margin.
  const engine = useEngineChoice(dialog, () =>
    scroll.current?.scrollTo({ y: Math.max(0, setupTop.current - spacing.md), animated: true }),
  );

  // A saved key counts as in use when live AI is off, whatever engine was chosen, or else when the
  // applied engine is byok. The setup card is offered if there is a provider to choose or a
  // profile exists already, so a saved key stays editable even when the list of providers is
  // empty.
  return (
    <GlassHeaderScreen eyebrow="智能服务" title="AI 密钥" onBack={navigation.goBack}>
      <ScrollView
        ref={scroll}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.content, { paddingHorizontal: gutter }]}
      >
        <Card>
          <CardHead
            icon="lock-closed-outline"
            title="你的密钥，只留在这台手机"
            text={`${BYOK_PRIVACY_PROMISE} 对话内容仍会先经过澄屿的安全检查，再发送给你选择的模型厂商。`}
          />
        </Card>
        {liveAiDisabled ? (
          <Card style={styles.card}>
            <CardHead
              icon="key-outline"
              title="需要模型的功能，用你自己的密钥"
              text="在下面填一个你自己申请的密钥就能用。不填也不影响刷题、复习、记账、计划、笔记这些功能，它们本来就不需要模型。"
            />
            <DisclosureNote separated>
              聊天问答时你输入的文字仍会经澄屿服务器做安全检查——这是合规要求，不能省；「让模型直接看图」时，图片仅直达所选厂商，问题和识别结果会经澄屿做安全检查。
            </DisclosureNote>
          </Card>
        ) : (
          <EngineChoiceCard engine={engine} hasKey={profile !== null} />
        )}
        {profile ? null : <Benefits />}
        {byokEnabled ? null : <Paused platformOff={liveAiDisabled} />}
        {profile ? (
          <SavedKeyCard profile={profile} inUse={liveAiDisabled || engine.applied === 'byok'} dialog={dialog} />
        ) : null}
        <View
          onLayout={({ nativeEvent }) => {
            // Measured from the parent, which is the scrolled content, so it serves directly as a
            // scroll offset. It is reported again when cards above appear or go and move this
            // view.
            setupTop.current = nativeEvent.layout.y;
          }}
        >
          {profile || OFFERED_AI_PROVIDER_IDS.length > 0 ? (
            <KeySetupCard profile={profile} dialog={dialog} useOwnKey={() => engine.apply('byok')} />
          ) : (
            <Card>
              <CardHead
                icon="cloud-offline-outline"
                title="这个版本还没有接上服务商"
                text="接上以后，就能在这里填密钥。"
              />
            </Card>
          )}
        </View>
      </ScrollView>
      {dialog.dialog}
    </GlassHeaderScreen>
  );
}

/**
 * Shown only until a key is saved, as it argues for a step the user has then taken.
 */
function Benefits() {
  const { colors } = useAppTheme();
  return (
    <Card style={styles.card}>
      <Text accessibilityRole="header" style={styles.title}>
        为什么选择自己的密钥？
      </Text>
      {BENEFITS.map(({ title, text }) => (
        <View key={title} style={styles.benefit}>
          <Icon name="checkmark-circle" size={18} color={colors.success} />
          <View style={styles.fill}>
            <Text style={styles.strong}>{title}</Text>
            <Text style={styles.text}>{text}</Text>
          </View>
        </View>
      ))}
    </Card>
  );
}

/**
 * The closing sentence depends on platformOff. With the platform off too, pointing to its services
 * would be untrue, so the text names the functions that need no model instead.
 */
function Paused({ platformOff }: { platformOff: boolean }) {
  const { colors } = useAppTheme();
  const meanwhile = platformOff
    ? '刷题、复习、记账、计划、笔记这些不需要模型的功能不受影响。'
    : '这期间澄屿提供的智能服务照常可用。';
  return (
    <View style={styles.paused}>
      <Icon name="pause-circle-outline" size={20} color={colors.warning} />
      <Text style={[styles.text, styles.fill]}>
        {`「用自己的密钥」这条路当前暂未开放（我们在做最后的核查）。密钥可以先填好，开放后自动生效。${meanwhile}`}
      </Text>
    </View>
  );
}

/**
 * The content fills a phone's width but stops at 680 and is centred, which keeps lines readable on
 * a tablet. The top padding makes room for the header.
 */
const styles = createThemedStyles((colors) => ({
  content: {
    width: '100%',
    maxWidth: 680,
    alignSelf: 'center',
    gap: spacing.lg,
    paddingTop: HEADER_CONTENT_INSET,
    paddingBottom: spacing.xxxl,
  },
  card: { gap: spacing.md },
  fill: { flex: 1 },
  title: { fontSize: font.h3, lineHeight: 23, fontWeight: font.w_semibold, color: colors.ink },
  benefit: { flexDirection: 'row', gap: spacing.sm },
  strong: { fontSize: font.body, lineHeight: 20, fontWeight: font.w_medium, color: colors.ink },
  text: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  paused: {
    flexDirection: 'row',
    gap: spacing.sm,
    padding: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.warningTint,
  },
}));
