/**
 * Whoever reads another site's answer has to name itself, and a page's name is where the app lives. So a worker
 * asks that has none: it is made of a mere text.
 */
const program = `onmessage = async ({ data: { address, longest, most }, ports: [page] }) => {
  try {
    const answer = await fetch(address, {
      credentials: 'omit',
      referrerPolicy: 'no-referrer',
      signal: longest && AbortSignal.timeout(longest),
    });
    const parts = [];
    const reader = answer.ok && answer.body.getReader();
    for (let left = most; reader && left > 0; left -= parts.at(-1).length) {
      const { done, value } = await reader.read();
      if (done) break;
      parts.push(value.subarray(0, left));
    }
    if (reader) reader.cancel();
    const type = answer.headers.get('content-type') ?? '';
    page.postMessage(reader ? { content: new Blob(parts, { type }), address: answer.url } : null);
  } catch {
    page.postMessage(null);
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

let worker: Worker | undefined;

/** What stands at an address of the web; null when its site fails, or lets no others read it. */
export function fetchUnnamed(
  address: string,
  { longest, most = Number.POSITIVE_INFINITY }: Limits = {},
): Promise<Found | null> {
  worker ??= new Worker(`data:text/javascript,${encodeURIComponent(program)}`);
  const asked = worker;
  return new Promise((resolve) => {
    const { port1: answer, port2: question } = new MessageChannel();
    const end = (found: Found | null) => {
      answer.close();
      asked.removeEventListener('error', fail);
      resolve(found);
    };
    const fail = () => end(null);
    answer.onmessage = ({ data }) => end(data);
    asked.addEventListener('error', fail);
    asked.postMessage({ address, longest, most }, [question]);
  });
}
