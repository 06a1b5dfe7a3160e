/*
 * Draws one fold with two blocks: a reminder switch with its time, and a panel that requests
 * generated advice and shows the result. Lasting state is read from the page object on each
 * render, while the components here keep only whether the fold or the time picker is open. User
 * input goes out through the follow and plans actions, and what the user sees next depends on the
 * page fields for busy, loading, failure and advice. Each returned advice item is joined by id to
 * a recommendation already on the page, which supplies its name and the content it opens.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import { type AiEntryHandlers, showAiEntryNotice } from '@/components/aiEntryDialogs';
import {
  AppTimePicker,
  Button,
  createThemedStyles,
  ErrorLine,
  RowGroup,
  radius,
  SelectorRow,
  SwitchRow,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { AiEntryResolution } from '@/contracts/aiEntryAvailability';
import type { AiCoachAdviceItem } from '@/contracts/learning/coachAdvice';
import { LEARNING_COACH_FOLLOW_DEFAULT_TIME } from '@/contracts/learning/coachFollow';
import { aiCoachActivityLabel, aiCoachEvidenceLabel, aiCoachGenerateControl } from './coachAdvice';
import type { CoachFollowActions } from './coachFollowActions';
import { learningActionForRecommendation } from './coachModel';
import { Badge, Fold, text } from './parts';
import type { PlanActions } from './planActions';
import type { GoalsPage } from './useGoalsPage';

type CoachToolsProps = {
  page: GoalsPage;
  follow: CoachFollowActions;
  plans: PlanActions;
  coachEntry: AiEntryResolution;
  aiEntryHandlers: AiEntryHandlers;
};

export function CoachTools(props: CoachToolsProps) {
  const [open, setOpen] = useState(false);
  // With no follow record on the page the summary reads as off. Follow applies the same fallback,
  // so the fold header and the switch inside it agree.
  const enabled = props.page.coachFollow?.enabled ?? false;
  return (
    <Fold
      icon="options-outline"
      title="教练设置与解释"
      summary={`跟随进度 ${enabled ? '已开启' : '未开启'} · 智能解释按需生成`}
      open={open}
      onToggle={() => setOpen(!open)}
    >
      <Follow {...props} />
      <Advice {...props} />
    </Fold>
  );
}

/**
 * Neither direction of the switch writes directly: it calls a confirm action for enabling or
 * disabling, and its position stays tied to the page record rather than to local state. The time
 * row exists only while follow is on, which is why the switch is the last row of the group only
 * when follow is off.
 */
function Follow({ page, follow }: CoachToolsProps) {
  useAppTheme();
  const [choosing, setChoosing] = useState(false);
  const { coachFollow, coachFollowBusy: busy } = page;
  const enabled = coachFollow?.enabled ?? false;
  // The contract default stands in when there is no record or no stored time, so the selector and
  // the picker have a starting value.
  const time = coachFollow?.reminderTime ?? LEARNING_COACH_FOLLOW_DEFAULT_TIME;
  return (
    <View style={text.stack}>
      <RowGroup>
        <SwitchRow
          title="跟随学习进度"
          subtitle="只维护一条系统学习提醒。答题、复习后，下一步会跟着掌握情况更新，不会改动你的手工计划。"
          value={enabled}
          disabled={busy}
          last={!enabled}
          onValueChange={enabled ? follow.confirmCoachFollowDisable : follow.confirmCoachFollowEnable}
        />
        {enabled ? (
          <SelectorRow
            last
            label="每天提醒"
            value={time}
            disabled={busy}
            accessibilityLabel={`每天 ${time} 提醒，修改`}
            onPress={() => setChoosing(true)}
          />
        ) : null}
      </RowGroup>
      {enabled ? null : <Text style={text.small}>默认关闭，需要你明确同意后才会创建提醒。</Text>}
      <ErrorLine text={page.coachFollowError} />
      {choosing ? (
        <AppTimePicker
          value={time}
          title="每天什么时候提醒"
          onCancel={() => setChoosing(false)}
          onConfirm={(next) => {
            // Closes the picker before the update starts, so it does not stay up while the request
            // runs. The promise is not awaited here; the error line above shows whatever the page
            // holds in coachFollowError. The picker is opened from a row shown only while follow
            // is on, hence the fixed true.
            setChoosing(false);
            void follow.updateCoachFollow(true, next);
          }}
        />
      ) : null}
    </View>
  );
}

/**
 * Chooses between two panels. If the entry cannot run, the whole panel is one pressable that
 * explains why; otherwise it shows what is sent to the model, the current outcome and perhaps a
 * button.
 */
function Advice(props: CoachToolsProps) {
  const { page, follow, coachEntry, aiEntryHandlers } = props;
  useAppTheme();
  const explain = () => showAiEntryNotice(coachEntry, aiEntryHandlers);
  const runs = coachEntry.action.kind === 'run';
  // Visibility, label, enabled state and mode of the button are all decided by this helper. A
  // failure counts as an outcome just as advice does, so after a failed request hasOutcome is true
  // and failureKind carries the reason. In guide mode the button opens the notice instead of
  // requesting advice.
  const control = aiCoachGenerateControl({
    aiRunnable: runs,
    recommendationsReady: page.recommendations?.state === 'ready',
    loading: page.coachLoading,
    failureKind: page.coachFailure?.kind ?? null,
    hasOutcome: Boolean(page.coachAdvice ?? page.coachFailure),
  });
  if (!runs) {
    return (
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="了解为什么智能学习建议现在用不了"
        onPress={explain}
        style={({ pressed }) => [styles.advice, pressed && text.pressed]}
      >
        <Text style={text.strong}>智能学习建议需要先配置</Text>
        <Text style={text.small}>{coachEntry.statusLabel}。点这里看怎么启用。</Text>
      </Pressable>
    );
  }
  return (
    <View style={styles.advice}>
      <Text style={text.strong}>把已有推荐讲得更具体</Text>
      <Text style={text.small}>
        会向模型发送科目名称、掌握摘要和最多 3 条确定性建议；不发送目标标题、备注、聊天、记忆或任务。
      </Text>
      <Outcome {...props} />
      {control.visible ? (
        <Button
          label={control.label}
          icon="sparkles-outline"
          variant="secondary"
          disabled={!control.enabled}
          onPress={control.mode === 'guide' ? explain : () => void follow.requestCoachAdvice()}
        />
      ) : null}
    </View>
  );
}

/**
 * The order of the checks sets which state wins: loading, then failure, then advice with a draft,
 * then advice without one, then the hint. While a repeat request loads, an earlier failure or
 * draft is therefore hidden even if the page still holds it.
 */
function Outcome(props: CoachToolsProps) {
  const { coachLoading, coachFailure, coachAdvice, recommendations } = props.page;
  const navigation = useNavigation();
  if (coachLoading) {
    return (
      <View style={text.line}>
        <ActivityIndicator />
        <Text style={[text.small, text.fill]}>正在整理只读建议，不会自动创建计划或修改学习数据……</Text>
      </View>
    );
  }
  if (coachFailure) {
    return (
      <View accessibilityRole="alert" style={text.stack}>
        <Text style={text.strong}>{coachFailure.title}</Text>
        <Text style={text.small}>{coachFailure.message}</Text>
        {coachFailure.action === 'open_settings' ? (
          <Button label="前往设置" variant="ghost" onPress={() => navigation.navigate('设置')} />
        ) : null}
      </View>
    );
  }
  if (coachAdvice?.draft) {
    return (
      <View style={text.stack}>
        <Text style={text.body}>{coachAdvice.draft.summary}</Text>
        {coachAdvice.draft.items.map((item) => (
          <AdviceItem key={item.recommendationId} item={item} {...props} />
        ))}
        <Text style={text.small}>这是只读学习建议，不会自动建计划、改目标、修改掌握度或执行任务。</Text>
      </View>
    );
  }
  // Reached only when advice came back without a draft. It is shown as an alert with its own
  // message, or a general retry text when that message is null or undefined.
  if (coachAdvice) {
    return (
      <View accessibilityRole="alert">
        <Text style={text.strong}>本次没有生成建议</Text>
        <Text style={text.small}>{coachAdvice.safeMessage ?? '请稍后再试。'}</Text>
      </View>
    );
  }
  return (
    <Text style={text.small}>
      {recommendations?.state === 'ready'
        ? '点击后才会调用模型；首次使用如未授权，会先显示授权说明。'
        : '请先设置主学习目标，并让上方生成可用的下一步推荐。'}
    </Text>
  );
}

function AdviceItem({ item, page, plans }: CoachToolsProps & { item: AiCoachAdviceItem }) {
  useAppTheme();
  const { recommendations, catalogVerified, programs } = page;
  // Matches by id, and only while recommendations are ready. An item with no match still shows its
  // guidance under a title built from its rank: rank 2 becomes "2. 学习重点 2".
  const found =
    recommendations?.state === 'ready'
      ? recommendations.recommendations.find(({ id }) => id === item.recommendationId)
      : undefined;
  // An unverified catalogue is passed as an empty program list, so no action is worked out from
  // unconfirmed content. Without an action the row loses its button role and is disabled; the hint
  // about the catalogue appears only when the catalogue is the unverified part.
  const action = found && learningActionForRecommendation(found, catalogVerified ? programs : []);
  return (
    <Pressable
      accessibilityRole={action ? 'button' : undefined}
      disabled={!action}
      onPress={() => found && plans.openRecommendationAction(found)}
      style={({ pressed }) => [styles.item, pressed && text.pressed]}
    >
      <Text style={text.strong}>{`${item.rank}. ${found?.node.name ?? `学习重点 ${item.rank}`}`}</Text>
      <View style={text.wrap}>
        <Badge tone="neutral" label={aiCoachActivityLabel(item.activityType)} />
        <Badge tone="neutral" label={aiCoachEvidenceLabel(item.evidenceCaution)} />
      </View>
      <Text style={text.body}>{item.guidance}</Text>
      {action ? (
        <Text style={text.link}>
          {action.activityType === 'practice_questions' ? '点这里，直接开始这组练习' : '点这里，打开对应知识卡'}
        </Text>
      ) : catalogVerified ? null : (
        <Text style={text.small}>学习目录恢复后可打开对应内容</Text>
      )}
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  advice: { gap: spacing.md, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.violetTint },
  item: { gap: 6, padding: spacing.md, borderRadius: radius.md, backgroundColor: colors.surface },
}));
