/*
 * Registers a SQLite VFS whose files are entries of a `FilePool`. When SQLite opens a file,
 * `xOpen` finds or creates the pool entry, wraps it by kind, and files it in `open` under SQLite's
 * pointer. The I/O methods look it up there until `xClose` drops it. What they throw becomes a
 * result code, since SQLite understands only those. The returned function frees the structs that
 * SQLite calls through, so databases using this VFS must be closed first.
 */
import { type FilePool, NoRoomError, type PoolFile } from './file_pool.ts';
import { Journal } from './journal.ts';
import type { Sqlite } from './sqlite.ts';
import { StoreFile } from './store_file.ts';

/**
 * Lets SQLite keep its files in the pool, by the name given; what is returned ends that. They have a single
 * user, so nothing is locked.
 */
export function installPoolVfs(sqlite: Sqlite, name: string, pool: FilePool): () => void {
  const { capi, wasm } = sqlite;
  const { SQLITE_OK } = capi;
  /** By the address of SQLite's own record of each. */
  const open = new Map<number, PoolFile | Journal | StoreFile>();
  // Taken afresh for each call: when WebAssembly memory grows, older views of it are detached.
  const bytesAt = (from: number, size: number) => wasm.heap8u().subarray(from, from + size);

  /** Does the work, and tells SQLite how it went. */
  const attempt = (failure: number, work: () => void): number => {
    try {
      work();
      return SQLITE_OK;
    } catch (error) {
      // A pool without room is reported as a full disk, whichever operation met it; any other
      // error becomes the caller's own code.
      return error instanceof NoRoomError ? capi.SQLITE_FULL : failure;
    }
  };

  const io = new capi.sqlite3_io_methods();
  // Version 1 has no shared-memory methods, so SQLite can use a write-ahead log here only in
  // exclusive locking mode.
  Object.assign(io, { $iVersion: 1 });
  io.installMethods({
    xRead(pointer: number, into: number, size: number, at: bigint) {
      const bytes = bytesAt(into, size);
      let read = 0;
      const result = attempt(capi.SQLITE_IOERR_READ, () => {
        read = open.get(pointer)!.read(bytes, Number(at));
      });
      if (result !== SQLITE_OK || read === size) return result;
      // SQLite requires the missing rest of a short read to be zeroed. If 1000 of 4096 bytes were
      // read, bytes 1000 to 4095 are cleared.
      bytes.fill(0, read);
      return capi.SQLITE_IOERR_SHORT_READ;
    },
    xWrite: (pointer: number, from: number, size: number, at: bigint) =>
      attempt(capi.SQLITE_IOERR_WRITE, () => open.get(pointer)!.write(bytesAt(from, size), Number(at))),
    xTruncate: (pointer: number, size: bigint) =>
      attempt(capi.SQLITE_IOERR_TRUNCATE, () => open.get(pointer)!.truncate(Number(size))),
    xSync: (pointer: number) => attempt(capi.SQLITE_IOERR_FSYNC, () => open.get(pointer)!.flush()),
    xFileSize: (pointer: number, size: number) =>
      attempt(capi.SQLITE_IOERR_FSTAT, () => wasm.poke64(size, BigInt(open.get(pointer)!.size))),
    xClose(pointer: number) {
      open.delete(pointer);
      return SQLITE_OK;
    },
    xLock: () => SQLITE_OK,
    xUnlock: () => SQLITE_OK,
    xCheckReservedLock(_pointer: number, isLocked: number) {
      wasm.poke32(isLocked, 0);
      return SQLITE_OK;
    },
    xFileControl(_pointer: number, question: number, answer: number) {
      if (question !== capi.SQLITE_FCNTL_PERSIST_WAL) return capi.SQLITE_NOTFOUND;
      // The journal outlives its closing, since there may be no room for a new one.
      wasm.poke32(answer, 1);
      return SQLITE_OK;
    },
    xSectorSize: () => 4096,
    xDeviceCharacteristics: () => capi.SQLITE_IOCAP_UNDELETABLE_WHEN_OPEN,
  });

  const vfs = new capi.sqlite3_vfs();
  const usual = new capi.sqlite3_vfs(capi.sqlite3_vfs_find(null) as number);
  const { $xRandomness, $xSleep, $xCurrentTimeInt64 } = usual as unknown as Record<string, number>;
  usual.dispose();
  // Randomness, sleep and clock are borrowed from the default VFS; disposing of its wrapper leaves
  // these function pointers valid.
  Object.assign(vfs, { $xRandomness, $xSleep, $xCurrentTimeInt64 });
  Object.assign(vfs, {
    $iVersion: 2,
    $szOsFile: new capi.sqlite3_file().structInfo.sizeof,
    $mxPathname: 500,
  });
  vfs.setMemberCString('zName', name);
  vfs.installMethods({
    xOpen(_vfs: number, path: number, pointer: number, flags: number, flagsOut: number) {
      const name = wasm.cstrToJs(path);
      return attempt(capi.SQLITE_CANTOPEN, () => {
        // Only temporary files have no name, and those are kept in memory.
        const file = name && (pool.find(name) ?? pool.create(name));
        if (!file) throw new Error('The pool has no file left.');
        if (flags & capi.SQLITE_OPEN_WAL) open.set(pointer, new Journal(file));
        else open.set(pointer, flags & capi.SQLITE_OPEN_MAIN_DB ? new StoreFile(file) : file);
        // SQLite reaches the I/O methods through this first field of its file record.
        wasm.pokePtr(pointer, io.pointer);
        wasm.poke32(flagsOut, flags);
      });
    },
    // An empty name gives the file back to the pool; deleting a name that isn't there also
    // succeeds.
    xDelete: (_vfs: number, path: number) =>
      attempt(capi.SQLITE_IOERR_DELETE, () => pool.find(wasm.cstrToJs(path)!)?.rename('')),
    xAccess(_vfs: number, path: number, _flags: number, exists: number) {
      wasm.poke32(exists, pool.find(wasm.cstrToJs(path)!) ? 1 : 0);
      return SQLITE_OK;
    },
    xFullPathname: (_vfs: number, path: number, size: number, into: number) =>
      wasm.cstrncpy(into, path, size) < size ? SQLITE_OK : capi.SQLITE_CANTOPEN,
  });
  // With 0 it doesn't become the default; a database has to ask for it by name.
  capi.sqlite3_vfs_register(vfs.pointer, 0);

  return () => {
    capi.sqlite3_vfs_unregister(vfs.pointer);
    vfs.dispose();
    io.dispose();
  };
}
