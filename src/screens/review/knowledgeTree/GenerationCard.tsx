/*
 * Shows one of two cards: an introduction to the curated trees when generation is not available,
 * or a form that takes a topic and starts generating. Text, source and busy state live in
 * `generation`, and permission in `consent`; the card only reads them and calls back. Consent
 * gates the main button, which asks for permission until it is given and generates from then on.
 */
import { Pressable, Text } from 'react-native';
import { Button, Card, createThemedStyles, font, radius, spacing, TextField, useAppTheme } from '@/components/ui';
import type { ContributionConsent } from '@/components/useContributionConsent';
import { ownEntry } from '@/core/text';
import type { TreeGenerationState } from './useTreeGeneration';

/**
 * Names where prefilled text came from, keyed by `sourceType`. If the lookup finds no name, the
 * line about brought-in content is left out.
 */
const BROUGHT: Readonly<Record<string, string>> = {
  wrong_question: '这道错题',
  text: '这道题',
  schedule: '这门课',
  chat: '刚才的聊天回复',
};

type GenerationCardProps = { generation: TreeGenerationState; consent: ContributionConsent };

/** Where a topic is planted. */
export function GenerationCard({ generation, consent }: GenerationCardProps) {
  // Hooks must run in the same order on every render, so this call stays above the early return.
  useAppTheme();
  const { available, explain, text, setText, sourceType, busy, generate } = generation;
  if (!available) {
    return (
      <Card style={styles.card}>
        <Text accessibilityRole="header" style={styles.title}>
          🌳 精选知识树
        </Text>
        <Text style={styles.text}>
          按标准医学教材整理的高频考点知识树，点开可分层复习，还能收藏节点、加入复习计划。
        </Text>
        <Button
          label="想生成自己的知识树？看这里"
          accessibilityLabel="了解如何生成自己的知识树"
          variant="ghost"
          full
          onPress={explain}
        />
      </Card>
    );
  }
  const source = ownEntry(BROUGHT, sourceType);
  // Either kind of waiting locks the text field and shows the main button as loading. The long
  // progress message below depends on `busy` alone, as asking for consent grows no tree.
  const waiting = busy || consent.busy;
  // Empty text disables the button only once consent is given: input of just spaces trims to ''
  // and blocks generating. Before that the button stays pressable, since its job is then to ask
  // for consent, which needs no text.
  return (
    <Card style={styles.card}>
      {consent.given ? null : (
        <Pressable
          accessibilityRole="button"
          disabled={consent.busy}
          onPress={() => consent.request()}
          style={({ pressed }) => [styles.consent, pressed && styles.pressed]}
        >
          <Text style={styles.strong}>🔐 同意公共内容共创后可生成</Text>
          <Text style={styles.hint}>
            合格整理结果会经隐私拦截、去重和多轮自动复核后进入公共知识池；不同意时仍可查看已有内容。
          </Text>
        </Pressable>
      )}
      {source ? <Text style={styles.hint}>{`已从${source}带入内容，确认无误后点击生成～`}</Text> : null}
      <TextField
        label="输入一个医学主题，或粘贴一段内容"
        placeholder="例如：子痫前期 / 急性心肌梗死 / 一段病例或笔记…"
        value={text}
        onChangeText={setText}
        multiline
        editable={!waiting}
        inputStyle={styles.input}
      />
      <Button
        label={consent.given ? '🌱 生成知识树' : '继续前确认用途'}
        full
        loading={waiting}
        disabled={consent.given && !text.trim()}
        onPress={consent.given ? generate : () => consent.request()}
      />
      <Text accessibilityLiveRegion="polite" style={styles.hint}>
        {busy
          ? '🐾 珀珀正在整理知识树，通常十几秒，复杂主题会久一些。你可以先去干别的：整理得久了珀珀会转到后台接着长，长好在「计划」里提醒你，点开就是这棵树。'
          : '珀珀会把主题整理成结构化知识树。生成后默认加入公共学习池，只公开整理后的树，不公开原始输入或账号身份；隐私或结构检查不通过时仅自己可见。'}
      </Text>
    </Card>
  );
}

const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.md },
  title: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.ink },
  text: { fontSize: font.body, lineHeight: 23, color: colors.inkSoft },
  strong: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  consent: { gap: 4, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.brandTint },
  pressed: { opacity: 0.75 },
  input: { minHeight: 96, textAlignVertical: 'top' },
}));
