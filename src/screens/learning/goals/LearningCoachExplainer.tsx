/*
 * Explains in a bottom sheet how the coach reaches its advice, using four fixed steps and two
 * footer buttons. The parent owns visibility and receives both button presses. Having a goal
 * changes only the wording of the main button, so the parent must decide where onStart leads in
 * each case.
 */
import { Text, View } from 'react-native';
import { AppBottomSheet, Button, Icon, type IconName, iconSize, useAppTheme } from '@/components/ui';
import { LEARNING_COACH_EVIDENCE_COPY, LEARNING_COACH_REFRESH_COPY } from './coachModel';
import { text } from './parts';

/**
 * Shown in array order. The numbers are part of the titles, so moving a step means renumbering by
 * hand. Each title also serves as the React key and must stay unique. Two bodies take shared copy
 * from coachModel, so a wording change there shows up here too.
 */
const STEPS: { icon: IconName; title: string; body: string }[] = [
  {
    icon: 'flag-outline',
    title: '1. 你先决定方向',
    body: '选择考试或课程作为主目标。珀珀不会从聊天、记忆或普通待办里偷偷猜目标。',
  },
  { icon: 'pulse-outline', title: '2. 学习变成真实证据', body: LEARNING_COACH_EVIDENCE_COPY },
  {
    icon: 'bar-chart-outline',
    title: '3. 判断你的真实难点',
    body: '知识点会区分“没证据、学习中、薄弱、较稳定”，还会看把握度、遗忘和题型表现。别人的难题不会自动变成你的难点。',
  },
  {
    icon: 'navigate-outline',
    title: '4. 给出能执行的下一步',
    body: `${LEARNING_COACH_REFRESH_COPY} 你可以采纳、忽略或自己改目标，系统不会自动替你做决定。`,
  },
];

/**
 * The main button calls only onStart, so a parent that wants the sheet gone after starting has to
 * change visible itself.
 */
type LearningCoachExplainerProps = { visible: boolean; hasGoal: boolean; onClose(): void; onStart(): void };

/** How the coach comes to its advice. */
export function LearningCoachExplainer({ visible, hasGoal, onClose, onStart }: LearningCoachExplainerProps) {
  const { colors } = useAppTheme();
  return (
    <AppBottomSheet
      visible={visible}
      title="它不是一张不会变的计划表"
      subtitle="澄屿核心学习能力"
      maxHeight="91%"
      spoken={{ backdrop: '关闭功能说明' }}
      onClose={onClose}
      footer={
        <View style={text.stack}>
          <Button full label={hasGoal ? '看看我的下一步' : '现在建立第一个目标'} onPress={onStart} />
          <Button full variant="ghost" label="先了解这些就够了" onPress={onClose} />
        </View>
      }
    >
      <View style={text.stack}>
        <Text style={text.body}>
          它不发一份人人相同的“重点题”清单，而是根据你真正做过什么，持续调整“下一步先学什么”。
        </Text>
        {STEPS.map(({ icon, title, body }) => (
          <View key={title} style={text.line}>
            <Icon name={icon} size={iconSize.xl} color={colors.brand} />
            <View style={text.fill}>
              <Text style={text.strong}>{title}</Text>
              <Text style={text.small}>{body}</Text>
            </View>
          </View>
        ))}
        <Text style={text.small}>
          智能学习教练只把已有的确定性建议讲得更具体，不替你改目标、不自动建计划，也不把生成文字当成掌握证据。
        </Text>
      </View>
    </AppBottomSheet>
  );
}
