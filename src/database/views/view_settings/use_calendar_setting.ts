import { useState } from 'react';
import { useStore } from '~/base/react.ts';
import { send } from '~/bridge/dispatch.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { type CalendarLayoutSettingPB, DatabaseLayoutPB } from '~proto/database_pb.ts';
import type { DatabaseController } from '../../core/database_controller.ts';

type CalendarChanges = Partial<Omit<CalendarLayoutSettingPB, '$typeName'>>;

/** How a calendar shows its table, and what changes it: at once, and back again when the core refuses. */
export function useCalendarSetting(
  database: DatabaseController,
): [CalendarLayoutSettingPB | undefined, change: (changes: CalendarChanges) => Promise<void>] {
  const stored = useStore(database, ({ layoutSetting }) => layoutSetting?.calendar);
  const [wanted, setWanted] = useState<CalendarLayoutSettingPB>();
  const setting = wanted ?? stored;
  const change = async (changes: CalendarChanges) => {
    if (!setting) return;
    // It is stored as a whole.
    const calendar = { ...setting, ...changes };
    setWanted(calendar);
    const { viewId } = database;
    await runCommand(send('SetLayoutSetting', { viewId, layoutType: DatabaseLayoutPB.Calendar, calendar }));
    setWanted((latest) => (latest === calendar ? undefined : latest));
  };
  return [setting, change];
}
