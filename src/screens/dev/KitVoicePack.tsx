/*
 * Draws the offline voice pack card in each listed state without downloading anything. Sample
 * inputs go through describeVoicePackCard, and the resulting view goes to the card face, so the
 * wording comes from that function and not from here.
 */
import { VoicePackCardFace } from '@/components/OfflineVoicePackCard';
import { describeVoicePackCard, type VoicePackCardInput } from '@/speech/voicePacks/card';
import { DEFAULT_VOICE_PACK_ID } from '@/speech/voicePacks/presets';
import { KitSection } from './KitSection';

const packId = DEFAULT_VOICE_PACK_ID;
/**
 * The labels are ready-made text and are not computed from each other, so they have to be kept
 * consistent by hand: 64 of 152 is about 42 percent.
 */
const progress = { percent: 42, receivedLabel: '64MB', totalLabel: '152MB', etaLabel: '还剩约 2 分钟' };

/**
 * Downloading appears twice because its phase changes what there is to say. The verifying sample
 * has run for 125,000 ms, or 2 minutes 5 seconds.
 */
const SHOWN: readonly VoicePackCardInput[] = [
  { kind: 'absent', packId },
  { kind: 'downloading', packId, phase: 'downloading', elapsedMs: 0, progress },
  { kind: 'downloading', packId, phase: 'verifying', elapsedMs: 125_000, progress },
  { kind: 'installed', packId, version: '1.0' },
  { kind: 'failed', packId, reason: 'network', message: '' },
  { kind: 'corrupt', packId },
  { kind: 'catalog_empty', packId },
];

const nothing = () => {};
/**
 * Spread before the other props, so a card can replace any of these values. The last card does so
 * with question, which would stay null if the order were reversed.
 */
const atRest = { note: null, question: null, busy: false, cancelling: false, removing: false, press: nothing };
const question = {
  message:
    '这次要下载约 152MB，暂时判断不出你连的是 Wi-Fi 还是流量。建议连上 Wi-Fi 再下；确认现在可以用流量的话也能直接开始。',
  accept: nothing,
  decline: nothing,
};

/** No browser has the engine for it, so this is where the card can be seen. */
export function KitVoicePack() {
  return (
    <KitSection title="离线语音包" note="从还没下载到装好，每一步都说清楚现在怎样、接下来能做什么。">
      {SHOWN.map((input, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes
        <VoicePackCardFace key={at} {...atRest} view={describeVoicePackCard(input)} />
      ))}
      <VoicePackCardFace {...atRest} view={describeVoicePackCard({ kind: 'absent', packId })} question={question} />
    </KitSection>
  );
}
