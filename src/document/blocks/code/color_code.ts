import type { CodeRun } from './code_lines.ts';

export type HighlightRequest = {
  readonly id: number;
  readonly text: string;
  /** Null to find it out. */
  readonly language: string | null;
};
type HighlightAnswer = { readonly id: number; readonly runs: readonly CodeRun[] };

/** It starts with the first code that is shown. */
let worker: Worker | null = null;
let lastId = 0;
const waiting = new Map<number, (runs: readonly CodeRun[] | null) => void>();

/** Tells what is what in code, while people go on writing. Null when nobody can tell: it then stays as it is. */
export function colorCode(text: string, language: string | null): Promise<readonly CodeRun[] | null> {
  worker ??= startWorker();
  const request: HighlightRequest = { id: ++lastId, text, language };
  worker.postMessage(request);
  return new Promise((resolve) => waiting.set(request.id, resolve));
}

function startWorker(): Worker {
  const started = new Worker(new URL('./highlight_code_worker.ts', import.meta.url), { type: 'module' });
  started.onmessage = ({ data: { id, runs } }: MessageEvent<HighlightAnswer>) => {
    waiting.get(id)?.(runs);
    waiting.delete(id);
  };
  // Its program couldn't be loaded. The next letter tries again.
  started.onerror = () => {
    started.terminate();
    worker = null;
    for (const answer of waiting.values()) answer(null);
    waiting.clear();
  };
  return started;
}
