/*
 * Asks for a further batch of questions from the material of an existing pack. The chosen size and
 * a request id go to feature.start, which receives both a platform call and the paths and parser
 * for the other route. Either way the outcome is a pack id, which onMade passes upwards so that
 * the new batch can be opened.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { BYOK_FEATURE_PATHS } from '@/ai/byokFeature';
import { api } from '@/api';
import { AppBottomSheet, type AppDialogApi, Button, createThemedStyles, font, useAppTheme } from '@/components/ui';
import { useAiFeature } from '@/components/useAiFeature';
import type { PackSize, PersonalStudyPackCapabilities } from '@/contracts/studyPacks';
import { PackSizes } from './PackSizes';
import { parsePackResult } from './packResult';
import { requestId } from './packTexts';

type ContinueSheetProps = {
  visible: boolean;
  packId: string;
  capabilities: PersonalStudyPackCapabilities | null;
  dialog: AppDialogApi;
  onClose(): void;
  onMade(packId: string): void;
};

/** More questions of the same material. */
export function ContinueSheet({ visible, packId, capabilities, dialog, onClose, onMade }: ContinueSheetProps) {
  useAppTheme();
  const feature = useAiFeature('personal_study_pack', dialog);
  const [count, setCount] = useState<PackSize>(10);
  // Made once per mount through the lazy initialiser, so pressing the button again after a failure
  // sends the same id instead of a new one.
  const [clientRequestId] = useState(() => requestId('study-pack-continue'));

  async function goOn() {
    const request = { clientRequestId, questionCount: count };
    // The same request object is given to both routes, so size and id cannot differ between them.
    // Failure texts are handed over as well, which leaves only the successful id to handle here.
    const next = await feature.start({
      platform: async (token) => (await api.continuePersonalStudyPack(token, packId, request)).pack.id,
      paths: BYOK_FEATURE_PATHS.personalStudyPackContinue(packId),
      request,
      parseResult: parsePackResult,
      failed: { title: '没有生成续练批次', fallback: '操作没有完成，请稍后重试。' },
    });
    // No id means nothing was made: the sheet stays open with the chosen size, ready for another
    // try.
    if (next) onMade(next);
  }
  return (
    <AppBottomSheet
      visible={visible}
      title="继续出题"
      subtitle="从同一资料生成新的私有续练批次，原题、作答和掌握记录都会保留。"
      onClose={onClose}
      footer={<Button label="生成续练批次" full loading={feature.busy} onPress={() => void goOn()} />}
    >
      <PackSizes capabilities={capabilities} chosen={count} onChoose={setCount} />
      <Text style={styles.hint}>
        {capabilities?.coinsPerQuestion === 0
          ? '继续生成是新的学习任务，已有题目继续免费练习；不会重复扣金币。'
          : '会尽量避开同一资料已生成的题目；仍按最终有效题量结算，多预留金币自动退回。'}
      </Text>
    </AppBottomSheet>
  );
}

const styles = createThemedStyles((colors) => ({
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
}));
