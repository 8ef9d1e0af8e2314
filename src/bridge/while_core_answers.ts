import { messagesHeard } from './connection.ts';

/** No request takes a core so long, however slow the phone. */
const longestSilence = 10_000;

/** Waits for work that needs the core, unless the core has stopped answering. */
export async function whileCoreAnswers(doing: Promise<unknown>): Promise<void> {
  let isOver = false;
  const over = () => {
    isOver = true;
  };
  const done = doing.then(over, over);
  while (!isOver) {
    const heard = messagesHeard();
    let timer: ReturnType<typeof setTimeout> | undefined;
    const silence = new Promise<void>((resolve) => {
      timer = setTimeout(resolve, longestSilence);
    });
    await Promise.race([done, silence]);
    clearTimeout(timer);
    if (heard === messagesHeard()) return;
  }
}
