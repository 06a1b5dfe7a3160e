/*
 * Shows one of two reminders, about long use or about relying on the chat, and words both to fit
 * the current chat mode. A null reminder hides the dialog.
 */
import { useChatMode } from '@/ai/appConfig';
import { DialogText, ShellDialog } from '@/components/dialogs/ShellDialog';
import { Button } from '@/components/ui';

export type UsageReminder = { kind: 'duration'; hours: number } | { kind: 'dependency' };

/** What 珀珀 is has to be said in the words of how it answers at the moment. */
const WORDS = {
  curated: {
    duration: '珀珀是规则驱动的自动回应程序，当前回复来自审核文案组合，不调用云端大模型',
    dependency: '珀珀是规则驱动的自动回应程序，当前回复来自审核文案组合',
  },
  model: {
    duration: '珀珀是 AI 程序，当前聊天回复由模型生成',
    dependency: '珀珀是 AI 程序，当前聊天回应由人工智能生成',
  },
};

export function UsageDialog({ reminder, onClose }: { reminder: UsageReminder | null; onClose(): void }) {
  // Any mode other than 'curated' falls to the model wording, including one added later.
  const words = WORDS[useChatMode() === 'curated' ? 'curated' : 'model'];
  // TypeScript narrows `reminder` through this constant, which is why `reminder.hours` below needs
  // no check of its own. It is false for null too, so the hidden dialog holds the dependency text.
  const duration = reminder?.kind === 'duration';
  return (
    <ShellDialog
      visible={reminder !== null}
      title={duration ? `你已经连续使用 ${reminder.hours} 小时啦` : '关于珀珀聊天的小提醒'}
      onBack={onClose}
      actions={<Button full label="我知道了" onPress={onClose} />}
    >
      <DialogText>
        {duration
          ? '起来活动一下、看看远处，别把眼睛和腰累坏了。'
          : `最近你使用珀珀聊天比较多，提醒你留意一下：${words.dependency}，内容可能存在错误，也不能替代可靠资料、真实的人际关系或专业帮助。`}
      </DialogText>
      <DialogText>
        {duration
          ? `另外提醒你一句：${words.duration}。它不是真人，不能替代真实的人际关系和专业帮助。`
          : '涉及学习结论、医疗知识或重要决定时，请结合可靠来源再次核实。'}
      </DialogText>
    </ShellDialog>
  );
}
