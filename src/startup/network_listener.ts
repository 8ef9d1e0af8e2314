import { ServiceKey } from '~/base/services.ts';
import { send } from '~/bridge/dispatch.ts';
import { logRefusal } from '~/bridge/log_refusal.ts';
import { NetworkTypePB } from '~proto/cloud_pb.ts';

/** What some browsers know of the way into the network, beyond whether there is one. */
interface Connection extends EventTarget {
  readonly type?: string;
}

const types: Record<string, NetworkTypePB> = {
  bluetooth: NetworkTypePB.Bluetooth,
  cellular: NetworkTypePB.Cell,
  ethernet: NetworkTypePB.Ethernet,
  wifi: NetworkTypePB.Wifi,
};

/** Tells the core each time the device comes into another network, or loses it. */
class NetworkListener {
  readonly #end = new AbortController();
  readonly #connection = (navigator as { connection?: Connection }).connection;

  constructor() {
    const options = { signal: this.#end.signal };
    const report = () => void this.report();
    addEventListener('online', report, options);
    addEventListener('offline', report, options);
    this.#connection?.addEventListener('change', report, options);
  }

  async report(): Promise<void> {
    const type = navigator.onLine ? types[this.#connection?.type ?? ''] : undefined;
    const answer = await send('UpdateNetworkState', { ty: type ?? NetworkTypePB.NetworkUnknown });
    if (answer.kind === 'failure') logRefusal(answer.failure);
  }

  dispose(): void {
    this.#end.abort();
  }
}

export const networkListenerKey = new ServiceKey<NetworkListener>('NetworkListener', {
  make: () => new NetworkListener(),
  dispose: (listener) => listener.dispose(),
});
