import { Button } from '@/components/ui';
import type { CrisisHotline } from '@/contracts/chat';
import { useLast } from '@/core/react';
import { links } from '@/native/links';
import { DialogText, ShellDialog } from './ShellDialog';

export type Crisis = {
  hotlines: readonly CrisisHotline[];
  acute: boolean;
  /** The user has asked for the numbers; nothing has happened. */
  asked?: boolean;
};

/** What it is that speaks: no human, whoever writes the answers. */
const SELF = '自动回应程序';

const wordsOf = ({ acute, asked }: Crisis, self: string) => {
  if (asked) {
    return {
      title: '心理援助 · 求助热线',
      body: `如果你或身边的人遇到情绪困扰、压力或危机，随时可以联系下面这些热线——都是全天开通、免费、保密的。珀珀是${self}，不能替代专业帮助，把它们收着，需要时用得上。`,
      footnote: '这些热线全天都在，需要的时候随时拨打就好。',
    };
  }
  if (acute) {
    return {
      title: '先让专业的人帮到你',
      body: `如果你已经伤害了自己、或者马上就会，请立刻拨打 120（医疗急救）。我是${self}、帮不了现场的你，但你的命很重要。`,
      footnote: '在等人来之前：把身边的药、刀或危险物品放到拿不到的地方；现在就叫一个人来陪着你，别一个人待着。',
    };
  }
  return {
    title: '我很担心你',
    body: `我是一个${self}，不是真人，也不能替代专业的帮助。但你现在的痛苦是真实的，请让能真正帮到你的人知道。`,
    footnote: '如果你现在有立即的危险，请拨打 120 或 110，或者立刻告诉身边的一个人。',
  };
};

type CrisisDialogProps = { crisis: Crisis | null; self?: string; onClose(): void };

/** Help for a person in danger. The back action does not close it: it is too easy to press by accident. */
export function CrisisDialog({ crisis, self = SELF, onClose }: CrisisDialogProps) {
  const { last } = useLast(crisis);
  const words = wordsOf(last ?? { hotlines: [], acute: false }, self);
  return (
    <ShellDialog
      visible={crisis !== null}
      title={words.title}
      tone="danger"
      actions={<Button full variant="secondary" label="我知道了" onPress={onClose} />}
    >
      <DialogText>{words.body}</DialogText>
      {last?.hotlines.map(({ name, tel }) => (
        <Button
          key={`${name} ${tel}`}
          full
          variant="danger"
          label={`📞 ${name} ${tel}`}
          onPress={() => void links.open(`tel:${tel}`).catch(() => undefined)}
        />
      ))}
      <DialogText quiet>{words.footnote}</DialogText>
    </ShellDialog>
  );
}
