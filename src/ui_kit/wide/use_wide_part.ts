import { useEffect, useState } from 'react';
import { logError } from '~/bridge/log.ts';
import { isWide, useWindow } from './is_wide.ts';

/**
 * What a page is drawn with in a wide window only, or wherever there is a mouse (`hasMouse`). It is loaded when there is
 * one.
 */
export class WidePart<Part> {
  readonly #load: () => Promise<Part>;
  part: Part | undefined;

  constructor(
    load: () => Promise<Part>,
    readonly isWanted: () => boolean = isWide,
  ) {
    this.#load = load;
    // Loaded together with its page. A failure is reported where the part is drawn.
    if (isWanted()) this.load().catch(() => {});
  }

  async load(): Promise<Part> {
    this.part ??= await this.#load();
    return this.part;
  }
}

interface LoadedPart<Part> {
  /** Undefined in a narrow window, and in one that has become wide until it is there. */
  readonly part: Part | undefined;
  /** The window was wide from the start: the page waits, and shows no narrow clothes first. */
  readonly isAwaited: boolean;
}

export function useWidePart<Part>(widePart: WidePart<Part>): LoadedPart<Part> {
  const isNowWide = useWindow(widePart.isWanted);
  const [wasWide] = useState(widePart.isWanted);
  const [loading, setLoading] = useState<'done' | 'failed'>();
  const { part } = widePart;
  useEffect(() => {
    if (!isNowWide || widePart.part) return;
    widePart.load().then(
      () => setLoading('done'),
      (error) => {
        logError(error);
        setLoading('failed');
      },
    );
  }, [widePart, isNowWide]);
  return {
    part: isNowWide ? part : undefined,
    isAwaited: isNowWide && wasWide && !part && loading !== 'failed',
  };
}
