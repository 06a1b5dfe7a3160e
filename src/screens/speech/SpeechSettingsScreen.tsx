/*
 * Lays out the page on which the user sets how things are read aloud. Values come from the speech
 * settings hook, and most controls write a single field straight back through update, so there is
 * no save step. The offline voice hook supplies the pack's status and the plan for its section,
 * and an effect moves the backend preference when that status calls for it. The voice test reads
 * the same settings, and its note about the voice used is cleared when the backend changes.
 */
import { type ReactNode, useEffect } from 'react';
import { Text, View } from 'react-native';
import {
  Button,
  ChipRow,
  createThemedStyles,
  font,
  RadioRow,
  RowGroup,
  SettingsDisclosure,
  SwitchRow,
  spacing,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import type { SpeechSettings } from '@/speech/speechSettings';
import { Explained, Hint, Rows, SettingsCard } from '../reminders/parts';
import { SettingsPage } from '../settings/SettingsPage';
import { OfflineVoiceSection } from './OfflineVoiceSection';
import { useOfflineVoice } from './useOfflineVoice';
import { useSpeechSettings } from './useSpeechSettings';
import { useVoiceTest } from './useVoiceTest';
import { VoiceList } from './VoiceList';

/**
 * The values are stored as they stand. Choosing a language other than the present one also clears
 * the stored voice name, which happens inside update.
 */
const LANGUAGES = [
  { value: 'auto', label: '自动' },
  { value: 'zh-CN', label: '中文' },
  { value: 'en-US', label: '美音' },
  { value: 'en-GB', label: '英音' },
] as const;

/** One more can be stored, from earlier days; it shows as none of these. */
const RATES: readonly { value: SpeechSettings['rate']; label: string }[] = [
  { value: 0.75, label: '慢' },
  { value: 0.9, label: '舒缓' },
  { value: 1, label: '正常' },
  { value: 1.15, label: '稍快' },
];

/**
 * Written to playlistPauseMs as plain numbers, so the standard pause is twice the short one.
 */
const PAUSES = [
  { value: 450, label: '短' },
  { value: 900, label: '标准' },
] as const;

/** How everything is read aloud, in the whole app. Each choice counts at once. */
export function SpeechSettingsScreen() {
  useAppTheme();
  const dialog = useAppDialog();
  // The settings are usable from the first render, because defaults stand in until the store has
  // answered. Code that acts on its own, without a tap, must therefore wait for loaded, or it
  // would judge the defaults instead of the user's choice.
  const { settings, loaded, update, adopt } = useSpeechSettings();
  const offline = useOfflineVoice();
  // Takes the offline hook's result as well, since a failed preview refreshes the pack state and
  // may reveal the offline section.
  const test = useVoiceTest({ settings, dialog, offline });
  const { language, rate, playlistPauseMs, backendPreference, autoReadCards, backgroundAudiobook } = settings;

  // The status is null until the pack has been looked at. Null is neither 'installed' nor
  // 'absent', so the offline row stays disabled meanwhile and the preference is not moved.
  const hasOffline = offline.packStatus === 'installed';

  // A voice that was downloaded is the one to hear, and one that is gone cannot be.
  const follows =
    (hasOffline && backendPreference === 'auto' && 'offline') ||
    (offline.packStatus === 'absent' && backendPreference === 'offline' && 'auto');
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each change
  useEffect(() => {
    // With an installed pack, 'auto' becomes 'offline'; on the next render follows is false, so it
    // settles after one step. With an absent pack, 'offline' becomes 'auto' in the same way. An
    // explicit 'system' matches neither case and is left alone. Waiting for loaded matters because
    // a change made earlier would be laid over the stored preference.
    if (loaded && follows) chooseBackend(follows);
  }, [loaded, follows]);

  // Both steps belong together: the note under the test button names the backend of the last
  // preview, which may no longer match once the preference changes.
  function chooseBackend(preference: SpeechSettings['backendPreference']) {
    update({ backendPreference: preference });
    test.forget();
  }

  // The system row counts as selected for 'auto' as well as 'system'. That agrees with the
  // preview, which asks for the offline backend only when the preference is exactly 'offline'.
  return (
    <SettingsPage eyebrow="声音与听书" title="朗读设置" layers={dialog.dialog}>
      <SettingsCard icon="headset-outline" title="全局朗读">
        <Hint text="卡片、知识卡和珀珀笔记共用系统语音；缺少所选语言时会尝试系统可用的同语种声音。" />
        <Choice label="朗读语言">
          <ChipRow
            label="朗读语言"
            choices={LANGUAGES}
            chosen={language}
            onChoose={(chosen) => update({ language: chosen })}
          />
        </Choice>
        <Choice label="语速">
          <ChipRow label="语速" choices={RATES} chosen={rate} onChoose={(chosen) => update({ rate: chosen })} />
        </Choice>
      </SettingsCard>
      <SettingsCard title="朗读声音">
        <Rows>
          <View role="radiogroup" aria-label="朗读声音">
            <RadioRow
              title="手机系统声音"
              selected={backendPreference !== 'offline'}
              onPress={() => chooseBackend('system')}
            />
            <RadioRow
              last
              disabled={!hasOffline}
              title={hasOffline ? '珀珀离线声音' : '珀珀声音（未安装）'}
              selected={backendPreference === 'offline'}
              onPress={() => chooseBackend('offline')}
            />
          </View>
        </Rows>
        <Hint
          text={
            hasOffline
              ? '安装语音包后默认选择珀珀离线声音；你也可以随时切回手机系统声音。下面的系统音色只在选择系统声音时生效。'
              : '当前使用手机系统声音；安装离线语音包后才可选择珀珀声音。'
          }
        />
      </SettingsCard>
      <SettingsCard title="系统声音音色">
        <Explained
          title="音色选择说明"
          text="只列中文和英文音色——珀珀只会用这两种语言朗读，其他语种选了反而读不对。仅显示设备已安装、不依赖联网的音色；换设备或音色被移除时会安全回退到系统默认。"
        />
        <VoiceList settings={settings} loaded={loaded} onChoose={(voiceName) => update({ voiceName })} />
      </SettingsCard>
      <SettingsCard title="听背停顿">
        <ChipRow
          label="听背停顿"
          choices={PAUSES}
          chosen={playlistPauseMs}
          onChoose={(chosen) => update({ playlistPauseMs: chosen })}
        />
      </SettingsCard>
      <RowGroup>
        <SwitchRow
          title="翻卡后自动朗读"
          subtitle="只在当前页面前台朗读，离开页面立即停止。"
          value={autoReadCards}
          onValueChange={(on) => update({ autoReadCards: on })}
        />
        <SwitchRow
          last
          title="允许后台听书"
          subtitle="仅在你主动点“听书”后启动媒体通知，可随时暂停或停止。"
          value={backgroundAudiobook}
          onValueChange={(on) => update({ backgroundAudiobook: on })}
        />
      </RowGroup>
      <View style={styles.test}>
        <Button
          full
          size="lg"
          icon="volume-high-outline"
          label="试听当前选择"
          loading={test.busy}
          onPress={test.listen}
        />
        {test.used ? (
          <Text aria-live="polite" style={styles.used}>
            本次实际使用：{test.used === 'offline' ? '珀珀离线语音' : '手机系统语音'}
          </Text>
        ) : null}
      </View>
      <OfflineVoiceSection
        plan={offline.section}
        onReveal={offline.reveal}
        onStateChanged={() => void offline.refresh()}
        onBackendPreferenceChanged={(preference) => {
          // Uses adopt, not update: the page's own copy changes, but nothing is written to the
          // store from here. The preview note is cleared just as in chooseBackend.
          adopt({ backendPreference: preference });
          test.forget();
        }}
      />
      <SettingsDisclosure title="朗读与隐私说明">
        <Hint
          text={
            offline.section.showSection
              ? '语音默认由设备系统文字转语音引擎生成；装了离线语音包时改由本机模型合成，全程不联网。语音包只从澄屿自己的服务器下载，并逐个校验 SHA-256 后才安装；朗读正文不写入通知，也不写进本机语音队列文件。'
              : '语音由设备的系统文字转语音引擎在本机生成，朗读正文不上传、不写入通知，也不写进本机语音队列文件。'
          }
        />
      </SettingsDisclosure>
    </SettingsPage>
  );
}

/**
 * Puts a visible label above a control. The chip rows are given the same text again as their own
 * label prop.
 */
function Choice({ label, children }: { label: string; children: ReactNode }) {
  useAppTheme();
  return (
    <View style={styles.choice}>
      <Text style={styles.label}>{label}</Text>
      {children}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  choice: { gap: spacing.sm },
  label: { fontSize: font.small, lineHeight: 18, fontWeight: font.w_medium, color: colors.inkSoft },
  test: { gap: spacing.md },
  used: { fontSize: font.small, lineHeight: 20, textAlign: 'center', color: colors.inkSoft },
}));
