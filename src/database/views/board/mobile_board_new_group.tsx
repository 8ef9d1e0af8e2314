/*
 * Switches between a button and a small form that asks the core for a new group. The kept name is
 * what decides: undefined shows the button, and any string, even an empty one, shows the form.
 * Enter and the add button both lead to add, which on success closes the form and tells the parent
 * the name, while a failure leaves the form open. Cancelling puts the text aside for the next time
 * the form is opened.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { send } from '~/bridge/dispatch.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { runCommand } from '~/ui_kit/command/run_command.ts';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { CompactTextButton } from '~/ui_kit/elements/text_buttons.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { useKept } from '~/ui_kit/stack/use_kept.ts';
import { t } from '~/ui_kit/translations/index.ts';
import css from './board.module.css';

interface MobileBoardNewGroupProps {
  readonly viewId: string;
  /** Gets its name, which no other group has. */
  readonly onAdded: (name: string) => void;
}

/** Stands behind the last column, and makes one more. */
export function MobileBoardNewGroup({ viewId, onAdded }: MobileBoardNewGroupProps) {
  /** Only there while somebody is adding a group. */
  const [name, setName] = useKept<string>(`new group in ${viewId}`);
  // What stood in the field when it was cancelled. Somebody who types "Done", cancels and taps the
  // button again finds "Done" in the field.
  const [cancelled, setCancelled] = useState('');
  const isEditing = name !== undefined;
  // A ref rather than state, because a second call to add must see it at once, before anything is
  // drawn again.
  const isAdding = useRef(false);
  const button = useRef<HTMLButtonElement>(null);
  const wasEditing = useRef(false);
  useLayoutEffect(() => {
    // The field that had the focus is gone when the form closes, so the button takes it. On the
    // first run wasEditing is still false, and the button leaves the focus alone. Without
    // preventScroll, focusing could scroll the board.
    if (wasEditing.current) button.current?.focus({ preventScroll: true });
    wasEditing.current = isEditing;
    // After a success add leaves the flag set until the form has closed. It is cleared here, or
    // the next group couldn't be added.
    isAdding.current = false;
  }, [isEditing]);
  const add = async (wanted: string) => {
    // A second Enter or tap would ask for the same name again.
    if (isAdding.current) return;
    isAdding.current = true;
    const added = await runCommand(send('CreateGroup', { viewId, name: wanted }));
    // What the core refuses stays in the field, to be mended.
    if (added.kind === 'failure') isAdding.current = false;
    else {
      setName(undefined);
      setCancelled('');
      // Hands over the trimmed name that was sent, since the parent finds the new column by
      // comparing names exactly.
      onAdded(wanted);
    }
  };
  if (!isEditing) {
    return (
      <TapArea ref={button} data-surface className={css.newGroup} onTap={() => setName(cancelled)}>
        {t('board.column.newGroup')}
      </TapArea>
    );
  }
  const cancel = () => {
    setName(undefined);
    setCancelled(name);
  };
  return (
    <form
      data-surface
      className={css.newGroupForm}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew.
        event.preventDefault();
        void add(name.trim());
      }}
    >
      <div className={css.newGroupField}>
        <input
          // biome-ignore lint/a11y/noAutofocus: a tap has asked for it
          autoFocus
          enterKeyHint="done"
          aria-label={t('board.column.newGroup')}
          placeholder={t('board.column.newGroup')}
          value={name}
          onChange={({ target }) => setName(target.value)}
          onKeyDown={({ key, nativeEvent }) => {
            if (key === 'Escape' && !belongsToWord(nativeEvent)) cancel();
          }}
        />
        {name && (
          <TapArea label={t('button.clear')} onTap={() => setName('')}>
            <SvgIcon icon="16x/close" size={16} color="var(--icon-2)" />
          </TapArea>
        )}
      </div>
      <div className={css.newGroupButtons}>
        <CompactTextButton label={t('button.cancel')} onTap={cancel} />
        <CompactTextButton label={t('button.add')} onTap={() => void add(name.trim())} />
      </div>
    </form>
  );
}
