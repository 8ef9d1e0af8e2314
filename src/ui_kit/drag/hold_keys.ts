/**
 * Holds back the keys that come before something listens to them. Soon after the end of it, with which this answers, the
 * page gets them one by one.
 */
export function holdKeys(): () => void {
  const held: KeyboardEvent[] = [];
  const hold = (event: KeyboardEvent) => {
    if (!event.isTrusted) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    held.push(event);
  };
  const giveOn = () => {
    const next = held.shift();
    if (!next) return removeEventListener('keydown', hold, true);
    document.body.dispatchEvent(new KeyboardEvent('keydown', next));
    // What it does is drawn first.
    setTimeout(giveOn);
  };
  addEventListener('keydown', hold, true);
  return () => void setTimeout(giveOn);
}
