import { ServiceKey } from '~/base/services.ts';
import { browserNotifier } from './browser_notifier.ts';
import { isPackaged } from './packaged.ts';
import { phoneNotifier } from './phone_notifier.ts';

/** What the device shows outside of the app, until the person taps it or wipes it away. */
export interface Notice {
  /** What a tap on it tells the app. Another notice with the same tag takes its place. */
  readonly tag: string;
  /** Phones know a notice by a number of 32 bits, which no two may share. */
  readonly number: number;
  readonly title: string;
  readonly body: string;
}

/** A notice that a phone shows by itself when its time has come. */
export interface Alarm extends Notice {
  readonly at: Date;
}

/** Whether the app may notify. `prompt`: nobody has been asked yet. */
export type Leave = 'prompt' | 'granted' | 'denied';

/** How the device tells people something while they look elsewhere. */
export interface Notifier {
  readLeave(): Promise<Leave>;
  /** Asks the person, where nobody has yet. Call it inside the tap's handler. */
  askLeave(): Promise<Leave>;
  show(notice: Notice): Promise<void>;
  /** Calls back with the tag of each notice that is tapped, until the function that it returns is called. */
  onTap(listener: (tag: string) => void): () => void;
  /** Absent in a browser: it keeps no alarm for a page that is closed. */
  readonly alarms?: {
    pending(): Promise<readonly Alarm[]>;
    /** One with a known number takes the place of the former. */
    set(alarms: readonly Alarm[]): Promise<void>;
    takeBack(numbers: readonly number[]): Promise<void>;
  };
}

export const notifierKey = new ServiceKey<Notifier>('Notifier', {
  make: () => (isPackaged() ? phoneNotifier() : browserNotifier),
});
