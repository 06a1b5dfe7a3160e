/*
 * Draws four groups of settings rows: companion, learning, appearance and service. A row either
 * navigates to a screen by its route name or calls a handler from the settings object that the
 * caller passes in, so neither the busy flags nor the switch value are kept here. The learning
 * group needs no settings object, because its rows just navigate. The service group also picks one
 * of two notices, depending on whether live AI is disabled.
 */
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useLiveAiDisabled } from '@/ai/appConfig';
import { DockPreferenceControls } from '@/components/dock/DockPreferenceControls';
import { createThemedStyles, NavRow, RowGroup, SwitchRow, spacing, useAppTheme } from '@/components/ui';
import { appVersion } from '@/core/appManifest';
import { AI_PROVIDER } from '@/legal/publicLinks';
import type { Settings } from './useSettings';

type Props = { settings: Settings };

export function CompanionGroup({ settings }: Props) {
  const { navigate } = useNavigation();
  const { mipoBusy, handleChangeMipoAvatar, openRename } = settings;
  return (
    <RowGroup>
      <NavRow icon="create-outline" title="给搭子取名" onPress={openRename} />
      <NavRow
        icon="happy-outline"
        title={mipoBusy ? '处理中…' : '搭子聊天头像'}
        subtitle="跟随当前装扮，或从相册自定义"
        onPress={handleChangeMipoAvatar}
      />
      <NavRow icon="bulb-outline" title="记忆管理" onPress={() => navigate('记忆')} />
      <NavRow icon="paw-outline" title="悬浮搭子" last onPress={() => navigate('悬浮宠物')} />
    </RowGroup>
  );
}

export function LearningGroup() {
  const { navigate } = useNavigation();
  return (
    <RowGroup>
      <NavRow icon="medkit-outline" title="我的职业" onPress={() => navigate('我的职业')} />
      <NavRow icon="book-outline" title="学习偏好" onPress={() => navigate('学习偏好')} />
      <NavRow icon="volume-high-outline" title="朗读设置" onPress={() => navigate('朗读设置')} />
      <NavRow icon="flower-outline" title="珀珀关怀与提醒" last onPress={() => navigate('提醒设置')} />
    </RowGroup>
  );
}

/**
 * The switch is controlled: it shows launcherFollowOutfit and reports a tap through
 * onToggleLauncherFollow. It has no value of its own, so what it shows changes when the caller
 * renders with new settings.
 */
export function AppearanceGroup({ settings }: Props) {
  useAppTheme();
  const { navigate } = useNavigation();
  return (
    <View style={styles.parts}>
      <DockPreferenceControls compact />
      <RowGroup>
        <NavRow icon="apps-outline" title="桌面小组件" onPress={() => navigate('桌面小组件')} />
        <SwitchRow
          icon="aperture-outline"
          title="桌面图标跟随珀珀装扮"
          subtitle="关闭后桌面保持默认绿芽图标；装扮仍作用于悬浮珀珀和小组件"
          last
          value={settings.launcherFollowOutfit}
          onValueChange={settings.onToggleLauncherFollow}
        />
      </RowGroup>
    </View>
  );
}

/**
 * The notice for when live AI is disabled. The two entries are joined by a blank line, so each
 * reads as a paragraph.
 */
const CURATED = {
  title: '学习搭子说明',
  message: [
    '珀珀当前使用审核内容库、关键词规则和学习数据自动回应，不实时生成这条回复。',
    '规则模式适合日常状态、学习进度和小选择；没有可靠匹配时会直接说明。它不提供疾病诊断、用药指导或健康咨询。数据授权和离线资源改进规则可在本页单独查看与关闭。',
  ].join('\n\n'),
};
/**
 * The notice for when live AI is available. The inner array is joined by single newlines and the
 * outer one by blank lines, which keeps the three filing lines together as one paragraph between
 * the other two.
 */
const GENERATED = {
  title: '智能服务说明',
  message: [
    '固定提醒、已有题库、医学公式和多数页面操作不需要模型生成。你主动使用并授权后，珀珀的开放式对话、实时补题和学习建议等功能会由 DeepSeek（深度求索）提供生成服务。',
    [
      '当前接入 DeepSeek-V4 系列。服务来源备案信息：',
      `· Deepseek Chat：${AI_PROVIDER.modelFiling}`,
      `· 深度求索大模型算法：${AI_PROVIDER.algorithmFiling}`,
    ].join('\n'),
    '生成内容会在对应页面标明来源，可能有误，请结合教材和考试大纲核对。提交内容范围和授权管理见隐私政策及本页「AI 智能服务授权」。',
  ].join('\n\n'),
};

/**
 * Two rows lead to the same feedback route. The one for reports passes initialCategory as well, so
 * the target can tell a report from ordinary feedback.
 */
export function ServiceGroup({ settings }: Props) {
  const { navigate } = useNavigation();
  // One object supplies both the title of the row and the notice it opens, so the two cannot
  // disagree when the AI setting changes.
  const description = useLiveAiDisabled() ? CURATED : GENERATED;
  return (
    <RowGroup>
      <NavRow icon="leaf-outline" title="新手使用教程" onPress={() => navigate('新手使用教程')} />
      <NavRow icon="sparkles-outline" title="新功能介绍" onPress={() => navigate('新功能介绍')} />
      <NavRow icon="chatbubble-ellipses-outline" title="问题反馈" onPress={() => navigate('反馈')} />
      <NavRow
        icon="flag-outline"
        title="内容举报与投诉"
        subtitle="3 个工作日内受理，15 个工作日内反馈结果"
        onPress={() => navigate('反馈', { initialCategory: 'content_report' })}
      />
      <NavRow icon="sparkles-outline" title={description.title} onPress={() => settings.showNotice(description)} />
      <NavRow
        icon="information-circle-outline"
        title="关于 澄屿"
        subtitle={`版本 v${appVersion}`}
        last
        onPress={() => navigate('关于')}
      />
    </RowGroup>
  );
}

/**
 * The gap separates the dock controls from the row group below them.
 */
const styles = createThemedStyles(() => ({ parts: { gap: spacing.lg } }));
