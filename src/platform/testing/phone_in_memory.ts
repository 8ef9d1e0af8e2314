import type {
  ActionPerformed,
  CancelOptions,
  LocalNotificationSchema,
  LocalNotificationsPlugin,
  ScheduleOptions,
} from '@capacitor/local-notifications';

/** A phone's side of the plugin for notifications: it keeps what is planned and shows it when its time has come. */
export class PhoneInMemory {
  /** What the person answers, or has answered. */
  leave: 'prompt' | 'granted' | 'denied' = 'granted';
  /** The tags of all that was shown, in order. */
  readonly shown: string[] = [];
  #planned = new Map<number, LocalNotificationSchema>();
  /** Those of the planned ones that will never ring. */
  readonly #silenced = new Set<number>();
  #onTap: (tapped: ActionPerformed) => void = () => {};

  /** "tag 2087-03-11 09:00" */
  get planned(): string[] {
    return [...this.#planned.values()]
      .sort((a, b) => +a.schedule!.at! - +b.schedule!.at!)
      .map(({ extra, schedule }) => `${extra.tag} ${schedule!.at!.toLocaleString('sv').slice(0, 16)}`);
  }

  /** The person forbids exact alarms: the phone drops those that it has, and still lists them. */
  silence(): void {
    for (const id of this.#planned.keys()) this.#silenced.add(id);
  }

  /** The app may be closed meanwhile. */
  waitUntil(time: Date): void {
    for (const [id, { extra, schedule }] of this.#planned) {
      if (schedule!.at! > time) continue;
      this.#planned.delete(id);
      if (!this.#silenced.has(id)) this.shown.push(extra.tag);
    }
  }

  tap(tag: string): void {
    this.#onTap({ actionId: 'tap', notification: { id: 1, title: '', body: '', extra: { tag } } });
  }

  readonly plugin = {
    checkPermissions: async () => ({ display: this.leave }),
    requestPermissions: async () => ({ display: this.leave }),
    addListener: async (_name: string, listener: (tapped: ActionPerformed) => void) => {
      this.#onTap = listener;
      return { remove: async () => {} };
    },
    schedule: async ({ notifications }: ScheduleOptions) => {
      if (this.leave !== 'granted') throw new Error('Notifications not enabled on this device');
      for (const notification of notifications) {
        const { id, schedule, extra } = notification;
        if ((id | 0) !== id) throw new Error(`${id} is no number of 32 bits`);
        this.#silenced.delete(id);
        if (schedule) this.#planned.set(id, notification);
        else this.shown.push(extra.tag);
      }
      if (this.#planned.size > 64) throw new Error('An iPhone drops what goes beyond 64');
      return { notifications };
    },
    // An iPhone doesn't say when.
    getPending: async () => ({
      notifications: [...this.#planned.values()].map(({ schedule: _, ...notification }) => notification),
    }),
    cancel: async ({ notifications }: CancelOptions) => {
      for (const { id } of notifications) this.#planned.delete(id);
    },
  } as unknown as LocalNotificationsPlugin;
}
