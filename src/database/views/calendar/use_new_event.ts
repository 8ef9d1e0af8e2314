import { useCallback, useRef, useState } from 'react';
import { callKeyboard } from '~/platform/call_keyboard.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../../core/database_controller.ts';
import { historyOf } from '../history/table_history.ts';
import { eventOn } from './open_day.ts';

/** In a wide window: makes events, and remembers a new one until its card has opened its editor. */
export function useNewEvent(database: DatabaseController) {
  const [newEvent, setNewEvent] = useState<string>();
  const isMaking = useRef(false);
  const add = async (day: Date) => {
    const event = eventOn(database, day);
    // A second click that follows quickly belongs to the first.
    if (!event || isMaking.current) return;
    isMaking.current = true;
    // Catches the letters that are typed before the editor is there.
    const endCall = callKeyboard(t('grid.row.titlePlaceholder'));
    const created = await runCommand(historyOf(database).createRow(event));
    if (created.kind === 'success') setNewEvent(created.value.id);
    else endCall();
    isMaking.current = false;
  };
  const forget = useCallback(() => setNewEvent(undefined), []);
  return { newEvent, add, forget };
}
