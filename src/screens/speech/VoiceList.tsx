/*
 * Lists the system voices as radio rows under an automatic choice, and hands the chosen name, or
 * null for automatic, to the caller. It also drops a stored voice once the installed list shows
 * that it needs a reset.
 */
import { useEffect } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { RadioRow, useAppTheme } from '@/components/ui';
import type { SpeechSettings } from '@/speech/speechSettings';
import { describeSystemVoiceOptions, planStoredVoiceRepair } from '@/speech/systemVoices';
import { Hint, Rows } from '../reminders/parts';
import { useSystemVoices } from './useSystemVoices';

type VoiceListProps = { settings: SpeechSettings; loaded: boolean; onChoose(voiceName: string | null): void };

/** The phone's own voices for what is read here. */
export function VoiceList({ settings: { language, voiceName }, loaded, onChoose }: VoiceListProps) {
  const { colors } = useAppTheme();
  const voices = useSystemVoices();
  // Both sides must have answered first. Before loaded, voiceName is only a default, and null
  // voices means the device has not replied, which is different from an empty list.
  const unfit = loaded && voices !== null && planStoredVoiceRepair(voices, voiceName) === 'reset';
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when it shows
  useEffect(() => {
    // Null selects the automatic row. Once the caller applies it, the effect does not repeat while
    // unfit keeps its value.
    if (unfit) onChoose(null);
  }, [unfit]);
  // Only null shows the spinner. An empty list goes on, and leaves the automatic row with a hint
  // below it.
  if (!voices) return <ActivityIndicator color={colors.brand} accessibilityLabel="正在读取音色" />;
  const { options } = describeSystemVoiceOptions(voices, language);
  return (
    <>
      <Rows>
        <View role="radiogroup" aria-label="系统声音音色">
          <RadioRow
            last={options.length === 0}
            title="系统自动选择"
            subtitle="兼容性最好"
            selected={voiceName === null}
            onPress={() => onChoose(null)}
          />
          {options.map(({ name, title, subtitle }, at) => (
            <RadioRow
              key={name}
              last={at === options.length - 1}
              title={title}
              subtitle={subtitle}
              accessibilityLabel={`选择${title}${subtitle ? ` ${subtitle}` : ''}`}
              selected={name === voiceName}
              onPress={() => onChoose(name)}
            />
          ))}
        </View>
      </Rows>
      {options.length === 0 ? <Hint text="这台设备没有可用的中文或英文离线音色，将继续使用系统默认声音。" /> : null}
    </>
  );
}
