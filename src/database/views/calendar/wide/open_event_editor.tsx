import { openPopover } from '~/ui_kit/popover/open_popover.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import type { DatabaseController } from '../../../core/database_controller.ts';
import css from './event_editor.module.css';
import { EventEditor } from './event_editor.tsx';

/** Opens the editor of an event beside its card. It stays where it is when the event goes to another day. */
export function openEventEditor(database: DatabaseController, rowId: string, card: Element): void {
  card.classList.add(css.edited!);
  let place = card.getBoundingClientRect();
  openPopover({
    target: () => {
      if (card.isConnected) place = card.getBoundingClientRect();
      return { getBoundingClientRect: () => place };
    },
    draw: () => <EventEditor database={database} rowId={rowId} />,
    direction: 'rightWithCenterAligned',
    offset: { x: 10, y: 0 },
    surface: { inlineSize: 330, maxBlockSize: 348 },
    label: t('calendar.addEvent'),
    asBarrier: true,
    onClose: () => card.classList.remove(css.edited!),
  });
}
