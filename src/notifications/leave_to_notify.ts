import { ServiceKey, services } from '~/base/services.ts';
import { Store } from '~/base/store.ts';
import { type Leave, notifierKey } from '~/platform/notifier.ts';

/** Whether the device lets the app notify. People can change that outside of the app at any time. */
class LeaveToNotify extends Store<Leave> {
  constructor() {
    super('prompt');
    void this.read();
  }

  async read(): Promise<Leave> {
    this.emit(await services.get(notifierKey).readLeave());
    return this.state;
  }

  /** Asks for it, unless that was done before. Call it inside the tap's handler. */
  async ask(): Promise<void> {
    if (this.state !== 'prompt') return;
    this.emit(await services.get(notifierKey).askLeave());
  }
}

export const leaveToNotifyKey = new ServiceKey<LeaveToNotify>('LeaveToNotify', {
  make: () => new LeaveToNotify(),
});
