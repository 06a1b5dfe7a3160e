/*
 * Two cards with one switch each, which saves as soon as it is flipped. The first answer is kept
 * on the device through `keyValue`, the second on the server for the signed-in account. Both
 * switches start as on, load the stored answer in an effect, and ignore an answer that comes after
 * the effect was cleaned up.
 */
import { useEffect, useState } from 'react';
import { api } from '@/api';
import { SwitchRow } from '@/components/ui';
import { keyValue } from '@/native/keyValue';
import { useAuth } from '@/session/authContext';
import { PLAN_FOOTPRINT_OFF_KEY } from '@/tasks/localPrefs';
import { Explained, Rows, SettingsCard } from './parts';

/** Whether the app asks for a footprint once a plan is done. The device keeps it. */
export function FootprintQuestionCard() {
  const [asked, setAsked] = useState(true);
  useEffect(() => {
    let current = true;
    keyValue.get(PLAN_FOOTPRINT_OFF_KEY).then(
      (off) => {
        // The key holds the opposite of the switch: '1' means do not ask. Other values, a missing
        // one included, leave the question on.
        if (current) setAsked(off !== '1');
      },
      () => undefined,
    );
    return () => {
      current = false;
    };
  }, []);

  function toggle(next: boolean) {
    setAsked(next);
    keyValue.set(PLAN_FOOTPRINT_OFF_KEY, next ? '0' : '1').catch(() => undefined);
  }
  return (
    <SettingsCard>
      <Rows>
        <SwitchRow
          last
          icon="footsteps-outline"
          title="完成计划后，问我记不记足迹"
          subtitle="只在澄屿内询问，不会向系统日历写入内容。"
          value={asked}
          onValueChange={toggle}
        />
      </Rows>
    </SettingsCard>
  );
}

/** One switch for everything that the pet says about exams, rest and study of its own accord. */
export function StudyCompanionCard() {
  const { token } = useAuth();
  const [on, setOn] = useState(true);
  useEffect(() => {
    if (!token) return;
    let current = true;
    api.getCompanionSettings(token).then(
      ({ enabled }) => {
        if (current) setOn(enabled);
      },
      () => undefined,
    );
    return () => {
      current = false;
    };
  }, [token]);

  function toggle(next: boolean) {
    setOn(next);
    // The switch has already moved by now, so a failed request moves it back. Without a token the
    // flip stays on the screen and is not sent.
    if (token) api.setCompanionSettings(token, next).catch(() => setOn(!next));
  }
  return (
    <SettingsCard>
      <Rows>
        <SwitchRow last icon="school-outline" title="考前、休息与学习陪伴" value={on} onValueChange={toggle} />
      </Rows>
      <Explained
        title="学习陪伴提醒范围"
        text="统一控制考前、考后、深夜休息、学习里程碑及学习教练「今天最值得做」提醒，暂不支持分别关闭。关闭后停止新提醒，已有提醒可在计划里处理；不影响你设置的计划提醒、学习生成结果或专注结束通知。"
      />
    </SettingsCard>
  );
}
