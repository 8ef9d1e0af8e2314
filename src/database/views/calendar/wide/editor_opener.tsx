import { useEffect, useRef } from 'react';
import type { DatabaseController } from '../../../core/database_controller.ts';
import { openEventEditor } from './open_event_editor.tsx';

interface EditorOpenerProps {
  readonly database: DatabaseController;
  readonly rowId: string;
  /** Where the card comes into sight: one that still grows while its cells are read needs the room below it. */
  readonly block: 'start' | 'nearest';
  /** Called at once: whoever draws it forgets that the event is new. */
  readonly onOpened: () => void;
}

/** Stands behind the card of a new event, and opens its editor beside the card. */
export function EditorOpener({ database, rowId, block, onOpened }: EditorOpenerProps) {
  const place = useRef<HTMLElement>(null);
  useEffect(() => {
    const card = place.current!.previousElementSibling!;
    card.scrollIntoView({ block });
    openEventEditor(database, rowId, card);
    onOpened();
  }, [database, rowId, block, onOpened]);
  return <i ref={place} hidden />;
}
