/*
 * Shows the coach's next step and starts it with one press. Its texts follow three cases: a
 * recommendation is there, a goal is still needed, or neither. A press goes through start, which
 * opens the coach's page, explains that the step cannot be opened yet, or notes the matching plan
 * step and passes the practice on through the navigation parameters.
 */
import { useNavigation } from '@react-navigation/native';
import { Text, View } from 'react-native';
import { createLearningRequestId } from '@/api/learning';
import { type AppDialogApi, Button, Card, Icon, iconSize, TextLink, useAppTheme } from '@/components/ui';
import { queuePersonalStudyPlanActionReconcile } from '@/learning/personalStudyPlanPendingAction';
import { useAuth } from '@/session/authContext';
import {
  learningActionForRecommendation,
  learningRecommendationEvidenceLabel,
  learningRecommendationHeadline,
} from '../goals/coachModel';
import { text } from '../goals/parts';
import type { CoachAdvice } from './useCoachAdvice';

/** The coach's next step, one press away from its practice. */
export function CoachCard({ advice, dialog }: { advice: CoachAdvice; dialog: AppDialogApi }) {
  const { colors } = useAppTheme();
  const { accountId } = useAuth();
  const navigation = useNavigation();
  const { waiting, needsGoal, next, programs, plan } = advice;
  // Null has two causes, no recommendation or one without an action in the programs; start answers
  // the first with the coach's page and the second with a dialog.
  const action = next ? learningActionForRecommendation(next, programs) : null;
  const openCoach = () => navigation.navigate('学习目标');

  function start() {
    if (!next) return openCoach();
    if (!action) {
      return dialog.showDialog({
        title: '下一步正在重新连接',
        tone: 'warning',
        message: '学习目录可能刚刚更新了。先进入教练页刷新，确认范围后即可开始。',
        actions: [{ label: '进入教练页', onPress: openCoach }],
      });
    }
    // Only a pending step of today that came from this very recommendation is noted. Without one,
    // practice starts all the same and nothing is queued.
    const step = plan?.today.actions.find((one) => one.status === 'pending' && one.recommendationId === next.id);
    // The defaults turn undefined into null, so one check against null covers both, and a revision
    // of 0 still passes.
    const { snapshotRevision = null, planDigest = null } = plan?.today ?? {};
    if (accountId && plan && step && snapshotRevision !== null && planDigest !== null) {
      // Keeps the revision and digest as they are at the press, so that the later report names the
      // plan the learner saw.
      const queued = { accountId, goalId: plan.goal.id, actionId: step.id, snapshotRevision, planDigest };
      queuePersonalStudyPlanActionReconcile(queued, createLearningRequestId);
    }
    // The time makes the parameters differ when the same action is pressed again later.
    navigation.setParams({ learningActionQuick: { requestId: Date.now(), action } } as never);
  }

  const headline = next
    ? learningRecommendationHeadline(next)
    : needsGoal
      ? '先让教练认识你的目标'
      : '把今天的第一步交给珀珀';
  const goalTitle = advice.choosesGoal ? '选定一个主目标' : '告诉珀珀你准备学什么';
  const title = next?.node.name ?? (needsGoal ? goalTitle : '打开学习教练，查看下一步');
  // The question counts have no default because they are read only when there is a recommendation.
  const { durationMinutes = 10, questionTarget, retestQuestionTarget } = next?.prescription ?? {};
  const task = next
    ? `${durationMinutes} 分钟 · ${questionTarget} 题 · 完成后再做 ${retestQuestionTarget} 题复测`
    : needsGoal
      ? '设置一次即可；以后会随着真实作答与复习结果自动调整。'
      : '目标、掌握变化和下一步会集中在这里，不再让你自己在所有工具里猜。';
  const evidence = next
    ? learningRecommendationEvidenceLabel(next)
    : needsGoal
      ? '目标建立后，再用真实作答形成依据'
      : '正在等待可用的学习依据';
  // Minutes are promised only when an action was found: with 10 the button reads 开始 10 分钟练习.
  const label = needsGoal ? '设置学习目标' : action ? `开始 ${durationMinutes} 分钟练习` : '查看学习教练';
  return (
    <Card style={text.stack}>
      <View style={text.line}>
        <Icon name={needsGoal ? 'flag-outline' : 'compass-outline'} size={iconSize.xl} color={colors.brand} />
        <View style={text.fill}>
          <Text style={text.eyebrow}>珀珀学习教练</Text>
          <Text style={text.small}>按目标和真实学习结果安排下一步</Text>
        </View>
        <TextLink label={needsGoal ? '了解' : '完整计划'} onPress={openCoach} />
      </View>
      <View>
        <Text style={text.small}>{waiting ? '正在整理今天的安排' : headline}</Text>
        <Text numberOfLines={2} style={text.title}>
          {title}
        </Text>
        <Text style={text.small}>{task}</Text>
        <Text style={text.small}>{evidence}</Text>
      </View>
      <Text style={text.small}>
        目标 › 证据 › <Text style={text.eyebrow}>练习</Text> › 复测重排
      </Text>
      <Button full label={waiting ? '正在整理今天的安排…' : label} disabled={waiting} onPress={start} />
    </Card>
  );
}
