/*
 * Shows who is answering in a chat, in which mode, and offers a button towards help. The
 * configured chat mode picks one set of wording, and the same mode picks the stored flag that says
 * whether its notice was acknowledged on this device. While that flag is known to be unset, a
 * notice strip appears below the name line; tapping its text or the pet's face opens a dialog with
 * the full explanation. Acknowledging in the strip or the dialog hides the strip and stores the
 * flag, while backing out of the dialog changes nothing.
 */
import { useEffect, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useAppConfig } from '@/ai/appConfig';
import { DialogText, ShellDialog } from '@/components/dialogs/ShellDialog';
import {
  accentWash,
  Button,
  createThemedStyles,
  font,
  Icon,
  RoundButton,
  radius,
  spacing,
  TextLink,
  useAppTheme,
} from '@/components/ui';
import { keyValue } from '@/native/keyValue';
import { DISCLAIMER_ACK_KEYS } from './chatScreenShared';

/**
 * The keys are the chat modes, and the mode type is derived from them. A further mode also needs
 * its own entry in DISCLAIMER_ACK_KEYS and a choice of dialog text, because the dialog treats
 * whatever is not curated as model.
 */
const WORDS = {
  curated: {
    spoken: '珀珀，规则模式说明',
    hint: '规则回复仅供参考，注意核实',
    notice: '规则模式 · 固定场景由审核内容库回应',
    icon: 'library-outline',
  },
  model: {
    spoken: '珀珀，智能辅助说明',
    hint: 'AI生成可能有误，注意核实',
    notice: '智能调度 · 模型理解意图，系统工具执行操作',
    icon: 'shield-checkmark-outline',
  },
} as const;

type Mode = keyof typeof WORDS;

/** Whether the notice of this way of answering was read on this device; unknown until the device has told. */
function useAcknowledged(mode: Mode) {
  // Null means storage has not answered yet. The mode is kept beside the answer so that, right
  // after a mode change, the answer for the previous mode is not taken for the new one.
  const [read, setRead] = useState<{ mode: Mode; yes: boolean } | null>(null);
  useEffect(() => {
    // Cleared by the cleanup when the mode changes or the header unmounts, so that a slow read
    // cannot set state for a mode that is no longer shown.
    let current = true;
    // A failed read is turned into null, which is not '1', so it counts as unread and the notice
    // is shown rather than lost.
    keyValue
      .get(DISCLAIMER_ACK_KEYS[mode])
      .catch(() => null)
      .then((stored) => current && setRead({ mode, yes: stored === '1' }));
    return () => {
      current = false;
    };
  }, [mode]);
  // Two conditions must hold before the notice shows: the answer belongs to the present mode, and
  // it says no. While the read is pending the result is false, so people who acknowledged earlier
  // see no flash of the notice.
  return {
    isNew: read?.mode === mode && !read.yes,
    // State changes first, so the strip goes at once without waiting for storage. If the write
    // fails the error is swallowed, and the notice can come back when the header is next mounted.
    acknowledge() {
      setRead({ mode, yes: true });
      keyValue.set(DISCLAIMER_ACK_KEYS[mode], '1').catch(() => undefined);
    },
  };
}

type ChatHeaderProps = { petName: string; onHelp(): void };

/** Who answers here, and how; and the way to people who can help. */
export function ChatHeader({ petName, onHelp }: ChatHeaderProps) {
  const { colors } = useAppTheme();
  const { chatMode: mode, aiBetaNotice } = useAppConfig();
  const { isNew, acknowledge } = useAcknowledged(mode);
  // Independent of the acknowledgement: the face opens the explanation even after the strip has
  // gone.
  const [explained, setExplained] = useState(false);
  const { spoken, hint, notice, icon } = WORDS[mode];
  // Shared by the strip and the dialog. Closing is harmless when the dialog was not open.
  const understood = () => {
    acknowledge();
    setExplained(false);
  };
  return (
    <View style={styles.header}>
      <View style={styles.line}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={spoken}
          hitSlop={8}
          onPress={() => setExplained(true)}
          style={({ pressed }) => [styles.face, { backgroundColor: accentWash(colors) }, pressed && styles.pressed]}
        >
          <Text style={styles.sprout}>🌱</Text>
          <View style={styles.badge}>
            <Icon name={icon} size={11} color={colors.brand} />
          </View>
        </Pressable>
        <View style={styles.texts}>
          <Text accessibilityRole="header" numberOfLines={1} style={styles.name}>
            {petName}
          </Text>
          <Text numberOfLines={1} style={styles.hint}>
            {hint}
          </Text>
        </View>
        <RoundButton icon="heart-outline" label="求助：心理援助与急救热线" onPress={onHelp} />
      </View>
      {isNew ? (
        <View style={styles.notice}>
          <Pressable accessibilityRole="button" onPress={() => setExplained(true)} style={styles.texts}>
            <Text numberOfLines={2} style={styles.noticeText}>
              {notice}
            </Text>
          </Pressable>
          <TextLink label="我已知晓" onPress={understood} />
        </View>
      ) : null}
      <ShellDialog
        visible={explained}
        title={`${mode === 'curated' ? '📚' : '🛡️'} 关于 ${petName} 的回答`}
        onBack={() => setExplained(false)}
        actions={
          <>
            <Button full label="我已知晓，精简提示" onPress={understood} />
            <Button full variant="ghost" label="先不了" onPress={() => setExplained(false)} />
          </>
        }
      >
        {(mode === 'curated' ? curatedText(petName) : modelText(petName, aiBetaNotice ?? null)).map((paragraph) => (
          <DialogText key={paragraph}>{paragraph}</DialogText>
        ))}
      </ShellDialog>
    </View>
  );
}

/**
 * Each paragraph also serves as its React key in the dialog, so no two in one list may be equal.
 */
const curatedText = (petName: string) => [
  `${petName}当前使用审核内容库和关键词规则自动回应，不实时生成这条回复。它不是真人，能听懂的范围有限；没有可靠的匹配时，会直接告诉你。`,
  '这些回答只用于日常聊天和学习辅助，不能替代现实中的关系、专业心理帮助、教材、医生或临床决策。数据授权和线下资源的说明都在设置里。',
];

/**
 * The beta paragraph is spread in only for a non-empty notice: three paragraphs without it, four
 * with it, and it then stands third.
 */
const modelText = (petName: string, betaNotice: string | null) => [
  `${petName}采用“智能调度 + 系统工具”的回应方式：你的聊天会先由外部模型理解；需要用到澄屿的功能时，模型只能从服务器允许的工具里选择。提醒、计划这类真正的操作仍由规则检查，并先给你一张确认卡，你点了才会写入。一条消息只处理一件主要的事。`,
  `${petName}不是真人，生成的内容会在页面上标明来源，也可能出错。请以权威教材、历年真题和专业帮助为准。`,
  ...(betaNotice ? [`内测说明：${betaNotice}`] : []),
  '你提交的内容和授权范围，可以在设置和隐私政策里查看和关闭。',
];

/**
 * The texts style serves both the name column and the tappable notice. Its flex of 1 with minWidth
 * 0 lets long text shrink and be cut off instead of pushing the button beside it out of the row.
 */
const styles = createThemedStyles((colors) => ({
  header: {
    gap: spacing.sm,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.sm,
    borderBottomWidth: 1,
    borderBottomColor: colors.hairline,
    backgroundColor: colors.surface,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  face: { width: 40, height: 40, borderRadius: 20, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.7 },
  sprout: { fontSize: 20, lineHeight: 26 },
  badge: {
    position: 'absolute',
    right: -3,
    bottom: -3,
    width: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    backgroundColor: colors.surface,
  },
  texts: { flex: 1, minWidth: 0 },
  name: { fontSize: font.h3, lineHeight: 23, fontWeight: font.w_bold, color: colors.ink },
  hint: { fontSize: font.tiny, lineHeight: 16, color: colors.muted },
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingLeft: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.brandTint,
  },
  noticeText: { fontSize: font.small, lineHeight: 19, color: colors.inkSoft },
}));
