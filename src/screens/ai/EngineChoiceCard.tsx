/*
 * Shows which engine answers, the platform's or the user's own key, and lets the user change it.
 * What is drawn depends on `hasKey`: without a key there is a status card with one row leading
 * towards setup, with a key there are two radio options. A tap on an option only records a wish
 * through `choose`; `apply` does the switching, so the confirm button is there just while
 * `pending` differs from `applied`. `Option` is exported because the list of models in the key
 * setup draws its rows with it too.
 */
import { Pressable, Text, View } from 'react-native';
import {
  Button,
  Card,
  createThemedStyles,
  DisclosureNote,
  font,
  Icon,
  NavRow,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { AiEngineChoice } from '@/contracts/aiEntryAvailability';
import { CardHead } from './aiKeyParts';
import type { useEngineChoice } from './useEngineChoice';

/**
 * The order here is the order on screen. `choice` is the list key and also the value that is
 * compared with `applied` and `pending`.
 */
const OPTIONS: readonly { choice: AiEngineChoice; title: string; text: string }[] = [
  { choice: 'platform', title: '用澄屿提供的（默认）', text: '不用配置，打开就能用，费用我们出。' },
  { choice: 'byok', title: '用我自己申请的密钥', text: '用量走你自己的账户，可以自己挑模型；下面填好密钥后生效。' },
];

/** What is in use while the platform's model can be had, and the way to change it. */
export function EngineChoiceCard({
  engine: { applied, pending, choose, switching, apply },
  hasKey,
}: {
  engine: ReturnType<typeof useEngineChoice>;
  hasKey: boolean;
}) {
  // Has to stay above the early return, as hooks must run in the same order whether or not there
  // is a key.
  useAppTheme();
  // With no key saved, `apply('byok')` does not switch: it finds no profile and opens a dialog
  // that can lead to the key setup.
  if (!hasKey) {
    return (
      <Card style={styles.card}>
        <CardHead
          icon="cloud-outline"
          title="正在使用澄屿提供的"
          text="无需配置，打开支持的平台智能功能即可使用。"
          badge="当前"
        />
        <View style={styles.way}>
          <NavRow
            last
            icon="key-outline"
            title="想改用自己的密钥？"
            subtitle="先完成配置和验证，再切换使用方式"
            onPress={() => apply('byok')}
          />
        </View>
      </Card>
    );
  }
  // Say `applied` is 'platform'. A tap on the other option makes `pending` 'byok' and the button
  // appears; a tap back makes both equal again and it goes. The mark for "in use" follows
  // `applied`, the tick follows `pending`, so both can be seen at once on different rows.
  return (
    <Card style={styles.card}>
      <CardHead title="当前使用方式" badge="可随时切换" />
      <View role="radiogroup" aria-label="当前使用方式" style={styles.options}>
        {OPTIONS.map(({ choice, title, text }) => (
          <Option
            key={choice}
            title={choice === applied ? `${title}　· 当前在用` : title}
            text={text}
            selected={choice === pending}
            onPress={() => choose(choice)}
          />
        ))}
      </View>
      {pending === applied ? null : (
        <Button
          full
          label={switching ? '正在切换…' : pending === 'byok' ? '确认切换到我自己的密钥' : '确认切换回澄屿提供的'}
          disabled={switching}
          onPress={() => apply(pending)}
        />
      )}
      <DisclosureNote separated>
        两种方式随时可以切换，选完按一下确认才生效。聊天问答不管用哪种方式，你输入的文字都会经澄屿服务器做安全检查——这是合规要求，不能省；用自己的密钥「让模型直接看图」时，图片仅直达所选厂商，问题和识别结果会经澄屿做安全检查。
      </DisclosureNote>
    </Card>
  );
}

type OptionProps = {
  title: string;
  text: string;
  selected: boolean;
  disabled?: boolean;
  accessibilityLabel?: string;
  onPress(): void;
};

/** One of several of which one is chosen, with room for a sentence. */
export function Option({ title, text, selected, disabled = false, accessibilityLabel, onPress }: OptionProps) {
  // Later styles win: `selected` replaces the plain border color of `option`, and `pressed` sets
  // its opacity last.
  const { colors } = useAppTheme();
  return (
    <Pressable
      accessibilityRole="radio"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ checked: selected, disabled }}
      aria-checked={selected}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.option,
        selected && styles.selected,
        disabled && styles.disabled,
        pressed && styles.pressed,
      ]}
    >
      <Icon
        name={selected ? 'checkmark-circle' : 'ellipse-outline'}
        size={20}
        color={selected ? colors.brand : colors.faint}
      />
      <View style={styles.fill}>
        <Text style={styles.title}>{title}</Text>
        <Text style={styles.text}>{text}</Text>
      </View>
    </Pressable>
  );
}

/**
 * `flex: 1` on `fill` gives the texts the width left beside the icon, so they wrap. `overflow` on
 * `way` cuts the row inside to the rounded corners.
 */
const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.md },
  fill: { flex: 1, gap: 2 },
  way: { borderRadius: radius.md, backgroundColor: colors.cardTint, overflow: 'hidden' },
  options: { gap: spacing.sm },
  option: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 56,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.md,
  },
  selected: { borderColor: colors.brandSoft, backgroundColor: colors.brandTint },
  disabled: { opacity: 0.5 },
  pressed: { opacity: 0.8 },
  title: { fontSize: font.body, lineHeight: 21, fontWeight: font.w_medium, color: colors.ink },
  text: { fontSize: font.small, lineHeight: 19, color: colors.muted },
}));
