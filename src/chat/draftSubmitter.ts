import type { ChatDraftAccess } from './draft';

/**
 * Sends the draft, one send at a time. `send` calls `start` once the message stands in the chat, which moves it out of
 * the composer; a send that then fails puts it back. Answers whether the text was emptied after a send without `start`.
 */
export function createChatDraftSubmitter(access: ChatDraftAccess, isAllowed: () => boolean) {
  let running = false;
  return async function submit(send: (start: () => void) => Promise<boolean>): Promise<boolean> {
    if (running || !isAllowed() || !access.current()) return false;
    running = true;
    const editor = access.editor();
    const { images } = access.read();
    let started = false;
    let restore = () => {};
    let sent = false;
    try {
      sent = await send(() => {
        if (started || !access.current()) return;
        started = true;
        restore = access.transferSubmission(editor, images);
      });
      return sent && !started && access.acknowledge(editor);
    } finally {
      if (!sent) restore();
      running = false;
    }
  };
}
