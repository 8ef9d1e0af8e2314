import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import type { KeyedEditing } from './cell_kind.ts';

interface LeftToTableProps extends Pick<KeyedEditing, 'onPressed'> {
  readonly onPaste: NonNullable<KeyedEditing['onPaste']>;
  readonly onTaken: () => void;
  readonly children?: ReactNode;
}

/** Around a cell's editor: until somebody writes in it, what is pasted may be meant for the cells, and some keys for the table. */
export function LeftToTable({ onPaste, onPressed, onTaken, children }: LeftToTableProps) {
  const place = useRef<HTMLDivElement>(null);
  const isWritten = useRef(false);
  const placeOfKeys = () => {
    const { activeElement } = document;
    if (!place.current!.contains(activeElement)) return undefined;
    return activeElement!.matches('input, textarea') ? 'text' : 'cell';
  };
  const offer = (event: Event, takes: (into: 'text' | 'cell') => boolean | undefined) => {
    const into = placeOfKeys();
    if (!into || (into === 'text' && isWritten.current) || !takes(into)) return;
    event.preventDefault();
    event.stopPropagation();
    onTaken();
  };
  // Where no text has the focus, browsers paste into the page as a whole.
  const paste = useEffectEvent((event: ClipboardEvent) =>
    offer(event, (into) => event.clipboardData !== null && onPaste(event.clipboardData, into)),
  );
  const press = useEffectEvent((event: KeyboardEvent) => offer(event, () => onPressed?.(event)));
  /** Safari pastes only where somebody says that there is a place for it. */
  const allow = useEffectEvent((event: Event) => {
    if (placeOfKeys() === 'cell') event.preventDefault();
  });
  useEffect(() => {
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    document.addEventListener('beforepaste', (event) => allow(event), options);
    document.addEventListener('paste', (event) => paste(event), options);
    document.addEventListener('keydown', (event) => press(event), options);
    return () => listening.abort();
  }, []);
  return (
    <div
      ref={place}
      style={{ display: 'contents' }}
      onInput={() => {
        isWritten.current = true;
      }}
    >
      {children}
    </div>
  );
}
