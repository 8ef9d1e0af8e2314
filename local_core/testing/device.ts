import type { Host, Ownership } from '../engine/host.ts';
import type { FileAccess } from '../store/file_pool.ts';
import { PoolPlace } from '../store/pool_place.ts';
import { loadSqlite } from '../store/sqlite.ts';
import { MemoryHost } from './memory_host.ts';

/** What the browser takes for a file's name. */
const nameSize = 100;

/** A device with so much room for the app, and the store's files as the browser keeps them. */
export class Device extends MemoryHost implements Host {
  room = Number.POSITIVE_INFINITY;
  /** Browsers tell of a full device by throwing or by a number that can't be. */
  throwsWhenFull = true;
  /** Called before a file is made. */
  onNewFile: () => void = () => {};
  /** Called before a file is opened. */
  onOpen: () => void = () => {};
  /** Called before a file is written to. */
  onWrite: () => void = () => {};
  readonly files = new Map<string, Uint8Array>();
  /** Files that are gone. Who has them open goes on reading and writing. */
  #removed = new Map<string, Uint8Array>();

  /** Counts the processes. Files that were opened in an earlier one can't be used any more. */
  #process = 0;

  /** The process ends that has the files open. The core lives on. */
  endProcess(): void {
    this.#process += 1;
  }

  /** The person clears what the browser has stored. */
  clear(): void {
    this.#removed = new Map(this.files);
    this.files.clear();
  }

  get used(): number {
    let used = 0;
    for (const { length } of this.files.values()) used += length + nameSize;
    return used;
  }

  /** Everything that can be read on the device. */
  get contents(): string {
    return [...this.files.values()].map((bytes) => new TextDecoder('latin1').decode(bytes)).join('\n');
  }

  override async own(path: string): Promise<Ownership | null> {
    const owned = await super.own(path);
    if (!owned) return null;
    try {
      const place = await PoolPlace.at(owned.sqlite, path, async () => this.#folder(''));
      const release = async () => {
        await place.release();
        await owned.release();
      };
      return { sqlite: await loadSqlite(), place, release };
    } catch (error) {
      await owned.release();
      throw error;
    }
  }

  #folder(path: string): FileSystemDirectoryHandle {
    const device = this;
    return {
      name: path.split('/').at(-1),
      getDirectoryHandle: async (name: string) => device.#folder(`${path}/${name}`),
      async getFileHandle(name: string) {
        device.onNewFile();
        if (device.used + nameSize > device.room) throw new DOMException('', 'QuotaExceededError');
        device.files.set(`${path}/${name}`, new Uint8Array());
        return device.#file(`${path}/${name}`);
      },
      async *values() {
        for (const file of device.files.keys()) if (file.startsWith(`${path}/`)) yield device.#file(file);
      },
    } as unknown as FileSystemDirectoryHandle;
  }

  #file(path: string): FileSystemFileHandle {
    const process = this.#process;
    const check = () => {
      if (process !== this.#process) throw new DOMException('', 'InvalidStateError');
    };
    const place = () => (this.#removed.has(path) ? this.#removed : this.files);
    const bytesOf = () => place().get(path)!;
    const resize = (size: number) => {
      const bytes = new Uint8Array(size);
      bytes.set(bytesOf().subarray(0, size));
      place().set(path, bytes);
    };
    const access: FileAccess = {
      read: (into, { at }) => {
        check();
        const bytes = bytesOf().subarray(at, at + into.length);
        into.set(bytes);
        return bytes.length;
      },
      write: (bytes, { at }) => {
        check();
        this.onWrite();
        const more = at + bytes.length - bytesOf().length;
        if (more > 0 && this.used + more > this.room) {
          if (this.throwsWhenFull) throw new DOMException('', 'QuotaExceededError');
          return 2 ** 32 - 1;
        }
        if (more > 0) resize(at + bytes.length);
        bytesOf().set(bytes, at);
        return bytes.length;
      },
      truncate: resize,
      getSize: () => bytesOf().length,
      flush() {},
      close: () => {
        if (this.#removed.has(path)) throw new Error('Chromium would never come back from here.');
      },
    };
    return {
      createSyncAccessHandle: async () => {
        this.onOpen();
        return access;
      },
      getFile: async () => {
        const bytes = this.files.get(path);
        if (!bytes) throw new DOMException('', 'NotFoundError');
        return new File([bytes as Uint8Array<ArrayBuffer>], path);
      },
    } as unknown as FileSystemFileHandle;
  }
}
