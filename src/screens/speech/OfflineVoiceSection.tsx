/*
 * Draws the offline voice part of the speech page as a link, as nothing, or as a heading with the
 * voice pack card, whichever the plan calls for.
 */
import { View } from 'react-native';
import { OfflineVoicePackCard } from '@/components/OfflineVoicePackCard';
import { SectionHeader, TextLink } from '@/components/ui';
import type { VoicePackCardEvents } from '@/components/useVoicePackCard';
import type { OfflineVoicePackSectionPlan } from '@/speech/voicePacks/section';

function hintOf({ manageOnly, reason }: OfflineVoicePackSectionPlan): string {
  // Checked before manageOnly, so this reason decides the text whatever that flag says.
  if (reason === 'catalog_empty_files_on_disk') {
    return '本机还留着一份用不上的语音包文件，而我们这边暂时没有可以重新下载的语音包。可以在下面删掉释放空间。';
  }
  return manageOnly
    ? '这台手机现在用不了离线语音，但本机还留着已下载的语音包文件。可以在下面删掉释放空间。'
    : '装了之后珀珀用自己的声音读，不依赖系统语音引擎。模型文件存在本机，合成全程在手机上完成，朗读内容不会上传。';
}

type OfflineVoiceSectionProps = VoicePackCardEvents & { plan: OfflineVoicePackSectionPlan; onReveal(): void };

export function OfflineVoiceSection({ plan, onReveal, ...events }: OfflineVoiceSectionProps) {
  // Comes before the showSection check, so a plan with both flags set shows just the link until it
  // is revealed.
  if (plan.showAdvancedLink) return <TextLink label="离线语音包（高级）" onPress={onReveal} />;
  if (!plan.showSection) return null;
  return (
    <View>
      <SectionHeader title="离线语音包" subtitle={hintOf(plan)} />
      <OfflineVoicePackCard visible {...events} />
    </View>
  );
}
