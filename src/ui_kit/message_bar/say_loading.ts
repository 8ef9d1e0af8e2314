import { t } from '../translations/index.ts';
import { showMessage } from './messages.ts';

/** In milliseconds. Nobody waits for longer without knowing why. */
const patience = 1000;
const longestNotice = 600_000;

/** Says that something is loading, from when it takes long until it is there. */
export async function sayLoading<Value>(work: Promise<Value>): Promise<Value> {
  let takeBack = () => {};
  const timer = setTimeout(() => {
    takeBack = showMessage(t('editor.loading'), { duration: longestNotice });
  }, patience);
  return work.finally(() => {
    clearTimeout(timer);
    takeBack();
  });
}
