/** What only workers have, and the page's types therefore lack. */
export interface FileAccess {
  read(into: Uint8Array, options: { at: number }): number;
  write(bytes: Uint8Array, options: { at: number }): number;
  truncate(size: number): void;
  getSize(): number;
  flush(): void;
  close(): void;
}

/** The browser has no more room for the app, or the device none for anybody. */
export class NoRoomError extends Error {}

const folderOfFiles = '.opaque';

/**
 * Some files, opened ahead: so SQLite finds, makes and deletes files without waiting. A file's head says what
 * SQLite calls it. Only one pool at a time can hold a folder.
 */
export class FilePool {
  readonly #openFolder: () => Promise<FileSystemDirectoryHandle>;
  readonly #files: PoolFile[];

  private constructor(openFolder: () => Promise<FileSystemDirectoryHandle>, files: PoolFile[]) {
    this.#openFolder = openFolder;
    this.#files = files;
  }

  /** `parent` finds the folder that holds the pool's, or makes it. */
  static async open(parent: () => Promise<FileSystemDirectoryHandle>): Promise<FilePool> {
    const openFolder = async () => (await parent()).getDirectoryHandle(folderOfFiles, { create: true });
    const opening: Promise<PoolFile>[] = [];
    for await (const file of (await openFolder()).values()) {
      opening.push(PoolFile.open(file as FileSystemFileHandle));
    }
    const opened = await Promise.allSettled(opening);
    const pool = new FilePool(
      openFolder,
      opened.flatMap((one) => (one.status === 'fulfilled' ? one.value : [])),
    );
    const failed = opened.find((one) => one.status === 'rejected');
    if (!failed) return pool;
    pool.close();
    throw failed.reason;
  }

  /** Makes files until there are so many. An earlier start may have ended after any of them. */
  async provide(count: number): Promise<void> {
    if (this.#files.length >= count) return;
    const folder = await this.#openFolder();
    while (this.#files.length < count) {
      const file = await folder.getFileHandle(crypto.randomUUID(), { create: true });
      this.#files.push(await PoolFile.open(file));
    }
  }

  /** Forgets those files that the browser has removed. They stay open: from closing one Chromium never comes back. */
  async forgetRemoved(files: readonly PoolFile[] = this.#files): Promise<void> {
    for (const file of [...files]) {
      if (await file.isRemoved()) this.#files.splice(this.#files.indexOf(file), 1);
    }
  }

  get files(): readonly PoolFile[] {
    return this.#files;
  }

  /**
   * Whether the browser has taken the files away: iPhones may end the process that holds them while the page lives on.
   * What was open then can't be read any more, and says so by an `InvalidStateError`, unlike a fault of the disk.
   */
  get isLost(): boolean {
    try {
      for (const file of this.#files) file.read(new Uint8Array(1), 0);
      return false;
    } catch (error) {
      return (error as Error).name === 'InvalidStateError';
    }
  }

  find(name: string): PoolFile | undefined {
    return this.#files.find((file) => file.name === name);
  }

  /** Gives the name to a free file. One with contents has lost its name by damage. */
  create(name: string): PoolFile | undefined {
    const file = this.#files.find((one) => !one.name && one.size === 0);
    file?.truncate(0);
    file?.rename(name);
    return file;
  }

  close(): void {
    for (const file of this.#files) file.close();
  }
}

/** The pool's own part of each file. SQLite's begins behind it. */
const headSize = 4096;
const longestName = 512;
const checksumAt = longestName + 4;
/** Stands between the name and its checksum: SQLite's flags of a file that stays, and one for the checksum. */
const flags = [0, 0, 0x01, 0x86];

/** In milliseconds. */
const longestWait = 10_000;
const pause = 50;

/**
 * Opens a file. Where the last owner of the store has been killed, the browser hands over its lock first and closes its
 * files a moment later.
 */
async function whenFree(file: FileSystemFileHandle): Promise<FileAccess> {
  const opening = file as unknown as { createSyncAccessHandle(): Promise<FileAccess> };
  for (let waited = 0; ; waited += pause) {
    try {
      return await opening.createSyncAccessHandle();
    } catch (error) {
      const isHeld = error instanceof DOMException && error.name === 'NoModificationAllowedError';
      if (!isHeld || waited >= longestWait) throw error;
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
  }
}

/** A file of the pool. It is free while it has no name. */
export class PoolFile {
  name: string;
  readonly #handle: FileSystemFileHandle;
  readonly #access: FileAccess;

  private constructor(handle: FileSystemFileHandle, access: FileAccess) {
    this.#handle = handle;
    this.#access = access;
    this.name = nameIn(access);
  }

  static async open(file: FileSystemFileHandle): Promise<PoolFile> {
    return new PoolFile(file, await whenFree(file));
  }

  get size(): number {
    return Math.max(0, this.#access.getSize() - headSize);
  }

  /** Fills `into`, and gives the number of bytes that were there to read. */
  read(into: Uint8Array, at: number): number {
    return this.#access.read(into, { at: headSize + at });
  }

  write(bytes: Uint8Array, at: number): void {
    writeAll(this.#access, bytes, headSize + at);
  }

  truncate(size: number): void {
    this.#access.truncate(headSize + size);
  }

  /** Makes the file as long as that, if there is room. */
  grow(size: number): boolean {
    try {
      if (this.size < size) this.clear(this.size, size);
      return true;
    } catch (error) {
      if (error instanceof NoRoomError) return false;
      throw error;
    }
  }

  /** Overwrites a part with zeros. */
  clear(from: number, to: number): void {
    const zeros = new Uint8Array(Math.min(to - from, 2 ** 20));
    for (let at = from; at < to; at += zeros.length) this.write(zeros.subarray(0, to - at), at);
  }

  flush(): void {
    this.#access.flush();
  }

  /** Its contents, to be read also when the pool is closed. */
  async contents(): Promise<Blob> {
    return (await this.#handle.getFile()).slice(headSize);
  }

  /** Whether the browser has removed the file. Who has it open can still read and write it. */
  isRemoved(): Promise<boolean> {
    return this.#handle.getFile().then(
      () => false,
      (error: Error) => error.name === 'NotFoundError',
    );
  }

  /** Gives it a name, or none: then it is empty and free. */
  rename(name: string): void {
    // Contents without a name are those of a damaged file.
    if (!name) this.truncate(0);
    writeAll(this.#access, headFor(name), 0);
    this.flush();
    this.name = name;
  }

  close(): void {
    this.#access.close();
  }
}

/** Browsers tell of missing room in two ways: some throw, others give a number that can't be. */
function writeAll(access: FileAccess, bytes: Uint8Array, at: number): void {
  let written: number;
  try {
    written = access.write(bytes, { at });
  } catch (error) {
    throw (error as Error).name === 'QuotaExceededError' ? new NoRoomError() : error;
  }
  if (written !== bytes.length) throw new NoRoomError();
}

function headFor(name: string): Uint8Array {
  const head = new Uint8Array(checksumAt + 8);
  const { read } = new TextEncoder().encodeInto(name, head.subarray(0, longestName - 1));
  if (read < name.length) throw new Error('The name of a file is too long.');
  if (!name) return head;
  head.set(flags, longestName);
  head.set(checksumOf(head), checksumAt);
  return head;
}

function nameIn(access: FileAccess): string {
  const head = new Uint8Array(checksumAt + 8);
  access.read(head, { at: 0 });
  const name = new TextDecoder().decode(head.subarray(0, head.indexOf(0)));
  // The core may have ended while it wrote the head. With contents behind it, it is whole.
  const isWhole =
    access.getSize() > headSize || checksumOf(head).every((byte, i) => byte === head[checksumAt + i]);
  return isWhole ? name : '';
}

function checksumOf(head: Uint8Array): Uint8Array {
  let first = 0xdeadbeef;
  let second = 0x41c6ce57;
  for (const byte of head.subarray(0, checksumAt)) {
    first = Math.imul(first ^ byte, 0x9e3779b1);
    second = Math.imul(second ^ byte, 104729);
  }
  const sum = new DataView(new ArrayBuffer(8));
  sum.setUint32(0, first, true);
  sum.setUint32(4, second, true);
  return new Uint8Array(sum.buffer);
}
