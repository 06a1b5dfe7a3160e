import { type ReactNode, useEffect, useState } from 'react';
import { Keyboard } from 'react-native';
import { AppBottomSheet } from '@/components/ui';
import { createTaskSheetTransition } from '@/tasks/sheetTransition';

type TaskCreateSheetProps = {
  visible: boolean;
  title: string;
  /** What the close button says to listeners. */
  closeLabel: string;
  footer: ReactNode;
  /** The sheet has come to rest: what moves the page, such as the keyboard, may come now. */
  onOpened(): void;
  onCloseStarted?(): void;
  onClose(): void;
  children: ReactNode;
};

/** The sheet with the form for new plans. One that its owner hides is gone at once. */
export function TaskCreateSheet({ visible, ...sheet }: TaskCreateSheetProps) {
  return visible ? <OpenSheet {...sheet} /> : null;
}

function OpenSheet({
  title,
  closeLabel,
  footer,
  onOpened,
  onCloseStarted,
  onClose,
  children,
}: Omit<TaskCreateSheetProps, 'visible'>) {
  const [{ transition, opening }] = useState(() => {
    const guard = createTaskSheetTransition();
    return { transition: guard, opening: guard.enter() };
  });
  const [closing, setClosing] = useState<number | null>(null);
  useEffect(() => transition.cancel, [transition]);

  function close() {
    const token = transition.close();
    if (token === null) return;
    onCloseStarted?.();
    setClosing(token);
  }

  function settled() {
    if (closing === null) {
      transition.finishEnter(opening, onOpened);
      return;
    }
    transition.finishClose(closing, () => {
      Keyboard.dismiss();
      onClose();
    });
  }

  return (
    <AppBottomSheet
      visible={closing === null}
      title={title}
      animation="rise"
      maxHeight="82%"
      spoken={{ backdrop: '关闭新建面板', close: closeLabel }}
      onClose={close}
      onSettled={settled}
      footer={footer}
    >
      {children}
    </AppBottomSheet>
  );
}
