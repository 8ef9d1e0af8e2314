import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type IncomingMessage, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { buffer } from 'node:stream/consumers';
import type { FileAccess } from '../../local_core/store/file_pool.ts';
import { writeAppFiles } from '../../vite.offline.ts';

/**
 * Runs in the core's worker, before its own program. The server learns of each change within the same call, so that
 * whatever ends the worker, the next one finds all.
 */
function keepFilesAt(server: string): void {
  interface FileHandle {
    readonly name: string;
    createSyncAccessHandle(): Promise<FileAccess>;
  }
  const { prototype } = FileSystemFileHandle as unknown as { prototype: FileHandle };
  let areLost = false;
  const line = new BroadcastChannel('kept files');
  line.onmessage = () => {
    areLost = true;
    line.postMessage('');
  };
  prototype.createSyncAccessHandle = async function () {
    const check = () => {
      if (areLost) throw new DOMException('The object is in an invalid state.', 'InvalidStateError');
    };
    const ask = (change: string, bytes?: Uint8Array<ArrayBuffer>) => {
      check();
      const request = new XMLHttpRequest();
      request.open('POST', `${server}/${this.name}/${change}`, false);
      request.responseType = 'arraybuffer';
      request.send(bytes);
      return new Uint8Array(request.response);
    };
    let file = ask('read');
    const resize = (size: number) => {
      const old = file;
      file = new Uint8Array(size);
      file.set(old.subarray(0, size));
    };
    return {
      read(into, { at }) {
        check();
        const bytes = file.subarray(at, at + into.length);
        into.set(bytes);
        return bytes.length;
      },
      write(bytes, { at }) {
        if (file.length < at + bytes.length) resize(at + bytes.length);
        file.set(bytes, at);
        ask(`write/${at}`, new Uint8Array(bytes));
        return bytes.length;
      },
      truncate(size) {
        resize(size);
        ask(`truncate/${size}`);
      },
      getSize: () => file.length,
      flush() {},
      close() {},
    };
  };
}

/** Runs in the page. An iPhone may end the process that holds the files: whatever core has them open has lost them. */
export function takeFilesAway(): Promise<void> {
  return new Promise((taken) => {
    const line = new BroadcastChannel('kept files');
    line.onmessage = () => taken();
    line.postMessage('');
  });
}

/**
 * The system's WebKit lacks one call that the core's files need, `createSyncAccessHandle`; Safari has it. Here a server
 * keeps what they contain. They are never full, no other tab holds them, and `getFile()` finds them empty.
 */
export class KeptFiles {
  readonly #server: Server;
  readonly #files = new Map<string, Buffer>();
  /** The built app, with a core that keeps its files here. */
  readonly app = mkdtempSync(join(tmpdir(), 'nuvex-webkit-app-'));

  private constructor() {
    this.#server = createServer(async (request, response) => {
      response.setHeader('access-control-allow-origin', '*');
      response.end(await this.#answer(request).catch(() => ''));
    });
  }

  static async open(builtApp: string): Promise<KeptFiles> {
    const files = new KeptFiles();
    await new Promise<void>((listening) => files.#server.listen(0, '127.0.0.1', listening));
    const { port } = files.#server.address() as AddressInfo;
    cpSync(builtApp, files.app, { recursive: true });
    const page = readFileSync(join(files.app, 'index.html'), 'utf8');
    const core = join(files.app, /name="core-program" content="(.*?)"/.exec(page)![1]!);
    const program = readFileSync(core, 'utf8');
    writeFileSync(core, `(${keepFilesAt})('http://127.0.0.1:${port}');\n${program}`);
    writeAppFiles(files.app);
    return files;
  }

  async close(): Promise<void> {
    this.#server.closeAllConnections();
    await new Promise((closed) => this.#server.close(closed));
    rmSync(this.app, { recursive: true, force: true });
  }

  async #answer(request: IncomingMessage): Promise<Buffer | string> {
    const [, name, change, number] = request.url!.split('/');
    const bytes = await buffer(request);
    const old = this.#files.get(name!) ?? Buffer.alloc(0);
    if (change === 'read') return old;
    const at = Number(number);
    const size = change === 'truncate' ? at : Math.max(old.length, at + bytes.length);
    const file = old.length === size ? old : Buffer.concat([old], size);
    if (change === 'write') file.set(bytes, at);
    this.#files.set(name!, file);
    return '';
  }
}
