/*
 * Offers the starting choices again to someone who already uses the app, and closes by going back.
 */
import { useNavigation } from '@react-navigation/native';
import { pushDestination } from '@/navigation/pendingNavigation';
import { useBeginOnboardingExploration } from './OnboardingExploration';
import { StartPage } from './onboarding/StartPage';

/** The choices of the first start, at any later time. */
export function NewUserGuideScreen() {
  const { goBack } = useNavigation();
  const begin = useBeginOnboardingExploration();
  return (
    <StartPage
      title="按用途开始"
      leave={{ label: '关闭', accessibilityLabel: '关闭新手教程', onPress: goBack }}
      lead="今天想做哪件事？开始后，底部“返回选择”会陪你探索。没做完也能返回选择，已有记录和学习进度都会保留。"
      hint="结束探索后，仍可从设置里的新手使用教程重新开始。功能中心可搜索全部功能并管理常用入口。智能服务仅在你主动使用时确认授权，不会因选择用途自动生成内容。"
      onChoose={(destination) => {
        // Announces the exploration before moving to the destination. Where no provider is
        // mounted, begin does nothing and the choice still navigates.
        begin(destination);
        pushDestination(destination);
      }}
    />
  );
}
