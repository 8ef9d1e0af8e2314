import { LocalCore } from '../local_core.ts';
import { MemoryPlace } from '../store/memory_place.ts';
import { loadSqlite } from '../store/sqlite.ts';
import { CoreClient } from './core_client.ts';
import { MemoryHost } from './memory_host.ts';

const path = '/data';

/** A whole core in memory. */
export class TestCore extends CoreClient {
  readonly host: MemoryHost;
  declare readonly core: LocalCore;

  constructor(host = new MemoryHost()) {
    super(new LocalCore(host));
    this.host = host;
  }

  /** Starts on an empty store, or on the bytes of an earlier one. */
  static async start(bytes?: Uint8Array, host = new MemoryHost()): Promise<TestCore> {
    const test = new TestCore(host);
    if (bytes) host.places.set(path, new MemoryPlace(await loadSqlite(), bytes));
    const code = await test.init(path);
    if (code !== 0) throw new Error(`The core didn't start: ${code}. ${host.logLines.join('\n')}`);
    return test;
  }

  /** Starts with a guest signed in. */
  static async withGuest(): Promise<TestCore> {
    const test = await TestCore.start();
    await test.send('SignUp', { email: 'guest@nuvex.io', name: 'Me', password: 'secret' });
    test.takeNotifications();
    return test;
  }

  /** A new core on what this one has stored, as after a restart of the browser. This one ends. */
  async reopen(): Promise<TestCore> {
    await this.core.stop();
    return TestCore.start(undefined, this.host);
  }
}
