/**
 * Whoever reads another site's answer has to name itself, and a page's name is where the app lives. So a worker
 * asks that has none: it is made of a mere text.
 */
const program = `onmessage = async ({ data: { address, longest, most } }) => {
  try {
    const answer = await fetch(address, {
      credentials: 'omit',
      referrerPolicy: 'no-referrer',
      signal: longest && AbortSignal.timeout(longest),
    });
    if (!answer.ok) throw answer;
    const parts = [];
    const reader = answer.body.getReader();
    for (let left = most; left > 0; left -= parts.at(-1).length) {
      const { done, value } = await reader.read();
      if (done) break;
      parts.push(value.subarray(0, left));
    }
    const type = answer.headers.get('content-type') ?? '';
    // By hand: in Safari a blob can't be read where there is no name.
    const bytes = new Uint8Array(parts.reduce((size, part) => size + part.length, 0));
    let size = 0;
    for (const part of parts) {
      bytes.set(part, size);
      size += part.length;
    }
    postMessage({ found: { type, bytes, address: answer.url } });
  } catch {
    postMessage({});
  }
}`;

interface Limits {
  /** In milliseconds. */
  readonly longest?: number;
  /** In bytes: the rest isn't even loaded. */
  readonly most?: number;
}

export interface Found {
  readonly content: Blob;
  /** Where it was found in the end. */
  readonly address: string;
}

/**
 * What stands at an address of the web. Null when its site fails or lets no others read it, and where the browser
 * takes no such worker.
 */
export function fetchUnnamed(
  address: string,
  { longest, most = Number.POSITIVE_INFINITY }: Limits = {},
): Promise<Found | null> {
  return new Promise<Found | null>((resolve) => {
    const worker = new Worker(`data:text/javascript,${encodeURIComponent(program)}`);
    const end = (found: Found | null) => {
      worker.terminate();
      resolve(found);
    };
    // Straight from the worker, and as bytes: Firefox keeps back what comes through a channel.
    worker.onmessage = ({ data: { found } }) =>
      end(found ? { content: new Blob([found.bytes], { type: found.type }), address: found.address } : null);
    worker.onerror = (event) => {
      event.preventDefault();
      end(null);
    };
    worker.postMessage({ address, longest, most });
  }).catch(() => null);
}
