export interface MessageOptions {
  /** How long it stays, in milliseconds. */
  readonly duration?: number;
  readonly lines?: number;
  /** The bar's own colour, any of CSS. */
  readonly color?: string;
  /** The lower end of the screen, or another place where something there would be hidden. */
  readonly place?: 'bottom' | 'center' | 'top';
  /** Offers a button that hides the message. */
  readonly showCancel?: boolean;
  /** Takes the place of the message on screen: the answer to a key can't wait. */
  readonly isAtOnce?: boolean;
  /** Called when the message leaves the screen, by whatever road. */
  readonly onClose?: () => void;
}

export interface Message extends MessageOptions {
  readonly text: string;
}

let waiting: readonly Message[] = [];
const listeners = new Set<() => void>();

function change(next: readonly Message[]): void {
  waiting = next;
  for (const listener of [...listeners]) listener();
}

/**
 * Tells the person something in a bar over the screen, and in words to a screen reader. Messages show
 * one after the other; one that is already waiting isn't said twice. The answer takes it back.
 */
export function showMessage(text: string, options: MessageOptions = {}): () => void {
  const known = waiting.find((message) => message.text === text);
  const message = known ?? { text, ...options };
  if (options.isAtOnce && message !== currentMessage()) {
    dismissShownMessage();
    change([message, ...waiting.filter((other) => other !== message)]);
  } else if (!known) change([...waiting, message]);
  return () => dismissMessage(message);
}

/** The message on screen; the others wait behind it. */
export const currentMessage = (): Message | undefined => waiting[0];

export function dismissMessage(message: Message): void {
  if (!waiting.includes(message)) return;
  change(waiting.filter((other) => other !== message));
  message.onClose?.();
}

/** Takes back all that is said and waits to be said. */
export function dismissMessages(): void {
  for (const message of waiting) dismissMessage(message);
}

/** For what opens where the message stands, maybe only if that is `place`. Those that nobody has read yet still come. */
export function dismissShownMessage(place?: MessageOptions['place']): void {
  const message = currentMessage();
  if (message && (!place || message.place === place)) dismissMessage(message);
}

export function subscribeToMessages(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
