/*
 * Draws one row per choice in a group and links it to the popover around it. On opening, the
 * chosen row is brought into view and may take the focus; a tap closes the popover and reports the
 * value.
 */
import { useEffect, useRef } from 'react';
import type { IconName } from '../icons/svg_icon.tsx';
import { ChoiceGroup } from '../option_tile/choice_group.tsx';
import { usePage } from '../stack/use_page.ts';
import css from './menu.module.css';
import { MenuRow } from './menu_row.tsx';

interface MenuChoicesProps<Value> {
  /** What is being chosen. */
  readonly label: string;
  /**
   * Values must differ from each other, as each one is also its row's React key.
   */
  readonly choices: readonly { readonly value: Value; readonly title: string; readonly icon?: IconName }[];
  readonly chosen: Value | undefined;
  readonly onChosen: (value: Value) => void;
}

/** The choices in a popover, which closes with the choice. */
export function MenuChoices<Value extends string | number>(props: MenuChoicesProps<Value>) {
  const { label, choices, chosen, onChosen } = props;
  const popover = usePage();
  const list = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // With nothing chosen there is no such row, and both steps below are skipped.
    const row = list.current!.querySelector<HTMLElement>('[aria-checked="true"]');
    row?.scrollIntoView({ block: 'nearest' });
    // The arrow keys lead on from there, unless one writes in the popover.
    if (document.activeElement?.matches('[role="dialog"]')) row?.focus({ preventScroll: true });
  }, []);
  return (
    <div ref={list} className={css.choices}>
      <ChoiceGroup label={label}>
        {choices.map(({ value, ...row }) => (
          <MenuRow
            key={value}
            {...row}
            isChosen={value === chosen}
            onTap={() => {
              // Closing is not awaited, so the choice is reported within the same tap.
              void popover.close();
              onChosen(value);
            }}
          />
        ))}
      </ChoiceGroup>
    </div>
  );
}
