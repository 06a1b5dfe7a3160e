/*
 * Lets the user pick one model to extract and a different one to check the result. The choice
 * itself lives in `models`: the chips show its current pair and report a press back to it, so this
 * component keeps nothing of its own.
 */
import { useNavigation } from '@react-navigation/native';
import { Text } from 'react-native';
import { Button, Card, ChipRow, createThemedStyles, font, spacing, useAppTheme } from '@/components/ui';
import { AI_PROVIDER_CATALOG } from '@/contracts/aiProviderCatalog';
import { modelChoiceKey, type StudyContentImportModelChoice } from '@/studyContent/importReview';
import type { ImportModels } from './useImportModels';

/**
 * Chips are matched by `modelChoiceKey`, the same key that marks the chosen one. The label drops
 * what follows the first full-width bracket: a provider labelled '甲（乙）' with model 'm' reads '甲 ·
 * m'.
 */
const choicesOf = (models: readonly StudyContentImportModelChoice[]) =>
  models.map((model) => ({
    value: modelChoiceKey(model),
    label: `${AI_PROVIDER_CATALOG[model.providerId].label.split('（')[0]} · ${model.modelId}`,
  }));

/** Which of the own models reads, and which one judges. */
export function ImportModelChoice({ models, withImages }: { models: ImportModels; withImages: boolean }) {
  useAppTheme();
  const navigation = useNavigation();
  // The first row offers `all`, the second only `others`. The button to the key page appears when
  // loading has ended and the pair still isn't ready.
  const { all, others, primary, secondary, loading, ready } = models;
  return (
    <Card style={styles.card}>
      <Text accessibilityRole="header" style={styles.strong}>
        两个模型，各做一次
      </Text>
      <Text style={styles.hint}>同一家可共用同一把本机密钥，但主提取和独立复核必须选择不同模型。</Text>
      <Text style={styles.strong}>{'1\u3000主提取模型'}</Text>
      <ChipRow
        flow
        label="主提取模型"
        choices={choicesOf(all)}
        chosen={primary ? modelChoiceKey(primary) : null}
        onChoose={models.choosePrimary}
      />
      <Text style={styles.strong}>{'2\u3000独立复核模型'}</Text>
      <ChipRow
        flow
        label="独立复核模型"
        choices={choicesOf(others)}
        chosen={secondary ? modelChoiceKey(secondary) : null}
        onChoose={models.chooseSecondary}
      />
      {ready || loading ? null : (
        <Button
          label={withImages ? '配置第二个视觉模型' : '配置第二家服务商或模型'}
          variant="secondary"
          onPress={() => navigation.navigate('AI密钥')}
        />
      )}
      <Text style={styles.hint}>
        完整 API Key 只从本机安全存储发往所选模型厂商；不会上传到澄屿服务器，也不会把同一次输出复制成两次审核。
      </Text>
    </Card>
  );
}

const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.sm },
  strong: { fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
}));
