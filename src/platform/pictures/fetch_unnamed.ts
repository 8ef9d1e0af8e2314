/**
 * Whoever reads another site's answer has to name itself, and a page's name is where the app lives. So a worker
 * asks that has none: it is made of a mere text.
 */
const program = `onmessage = async ({ data: address, ports: [page] }) => {
  try {
    const answer = await fetch(address, { credentials: 'omit', referrerPolicy: 'no-referrer' });
    page.postMessage(answer.ok ? await answer.blob() : null);
  } catch {
    page.postMessage(null);
  }
}`;

let worker: Worker | undefined;

/** What stands at an address of the web; null when its site fails, or lets no others read it. */
export function fetchUnnamed(address: string): Promise<Blob | null> {
  worker ??= new Worker(`data:text/javascript,${encodeURIComponent(program)}`);
  const asked = worker;
  return new Promise((resolve) => {
    const { port1: answer, port2: question } = new MessageChannel();
    const end = (content: Blob | null) => {
      answer.close();
      asked.removeEventListener('error', fail);
      resolve(content);
    };
    const fail = () => end(null);
    answer.onmessage = ({ data }) => end(data);
    asked.addEventListener('error', fail);
    asked.postMessage(address, [question]);
  });
}
