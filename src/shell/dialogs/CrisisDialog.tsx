/*
 * Shows a person in danger what to do now and whom to call, with one dial button per hotline
 * between the body and the footnote. The parent holds the crisis: a value opens the dialog, null
 * hides it, and the button at the bottom is what asks for it to be cleared.
 */
import { Button } from '@/components/ui';
import type { CrisisHotline } from '@/contracts/chat';
import { links } from '@/native/links';
import { DialogText, ShellDialog } from './ShellDialog';

export type Crisis = { hotlines: CrisisHotline[]; acute: boolean };

const WORDS = {
  acute: {
    title: '先让专业的人帮到你',
    body: '如果你已经伤害了自己、或者马上就会，请立刻拨打 120（医疗急救）。我是自动回应程序、帮不了现场的你，但你的命很重要。',
    footnote: '在等人来之前：把身边的药、刀或危险物品放到拿不到的地方；现在就叫一个人来陪着你，别一个人待着。',
  },
  worried: {
    title: '我很担心你',
    body: '我是自动回应程序，不是真人，也不能替代专业的帮助。但你现在的痛苦是真实的，请让能真正帮到你的人知道。',
    footnote: '如果你现在有立即的危险，请拨打 120 或 110，或者立刻告诉身边的一个人。',
  },
};

/** Help for a person in danger. The back action does not close it: it is too easy to press by accident. */
export function CrisisDialog({ crisis, onClose }: { crisis: Crisis | null; onClose(): void }) {
  // Null falls through to the milder words, which merely gives the hidden dialog a title and text
  // to render with.
  const words = crisis?.acute ? WORDS.acute : WORDS.worried;
  return (
    <ShellDialog
      visible={crisis !== null}
      title={words.title}
      tone="danger"
      actions={<Button full variant="secondary" label="我知道了" onPress={onClose} />}
    >
      <DialogText>{words.body}</DialogText>
      {crisis?.hotlines.map(({ name, tel }) => (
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
