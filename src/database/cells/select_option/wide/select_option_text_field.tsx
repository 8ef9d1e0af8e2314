import { type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { isReversed } from '~/ui_kit/elements/is_reversed.ts';
import { Told } from '~/ui_kit/elements/told.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { WideCellEditorProps } from '../../cell_editor.ts';
import type { CellProps } from '../../cell_kind.ts';
import { setChosen } from '../change_options.ts';
import { SelectOptionTag } from '../select_option_tag.tsx';
import type { useOptionChoice } from '../use_option_choice.ts';
import css from './select_option_cell_editor.module.css';
import { splitNames } from './split_names.ts';

interface SelectOptionTextFieldProps
  extends Pick<
    ReturnType<typeof useOptionChoice>,
    'search' | 'setSearch' | 'submit' | 'paste' | 'options' | 'chosen'
  > {
  readonly cell: CellProps;
  readonly ref: Ref<HTMLInputElement>;
  readonly onLeft: WideCellEditorProps['onLeft'];
}

/** The chosen options, and the text that finds further ones. A comma chooses the one that is named before it. */
export function SelectOptionTextField(props: SelectOptionTextFieldProps) {
  const { cell, search, setSearch, submit, paste, options, chosen, onLeft } = props;
  const field = useRef<HTMLInputElement>(null);
  useImperativeHandle(props.ref, () => field.current!);
  const chips = useRef<HTMLDivElement>(null);
  const count = chosen.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the one that has just come is at the end
  useEffect(() => {
    chips.current?.scrollTo({ left: chips.current.scrollWidth * (isReversed() ? -1 : 1) });
  }, [count]);

  const holdsOne = cell.field.field.fieldType === FieldType.SingleSelect;
  const type = (text: string) => {
    // Where only one can be chosen, a comma belongs to its name.
    if (holdsOne) return setSearch(text);
    const { named, rest } = splitNames(text, options);
    setSearch(rest);
    for (const option of named) void setChosen(cell, option, true);
  };
  return (
    <label className={css.field}>
      {/* The field is empty again, and everybody else sees what has been chosen. */}
      <Told>
        {chosen.map(({ id, name }) => (
          <span key={id}>{name} </span>
        ))}
      </Told>
      {count > 0 && (
        <div ref={chips} className={css.chips}>
          {chosen.map((option) => (
            <SelectOptionTag
              key={option.id}
              option={option}
              onRemove={() => {
                void setChosen(cell, option, false);
                field.current?.focus();
              }}
            />
          ))}
        </div>
      )}
      <input
        ref={field}
        // biome-ignore lint/a11y/noAutofocus: whoever opens the editor writes or walks from here
        autoFocus
        data-step
        aria-label={t('grid.selectOption.searchOption')}
        placeholder={count > 0 ? undefined : t('grid.selectOption.searchOption')}
        value={search}
        onChange={({ target, nativeEvent }) => {
          if ((nativeEvent as InputEvent).isComposing) setSearch(target.value);
          else type(target.value);
        }}
        onPaste={paste}
        onCompositionEnd={({ currentTarget }) => type(currentTarget.value)}
        onKeyDown={(event) => {
          const { key, shiftKey, nativeEvent, currentTarget } = event;
          const { selectionStart: start, selectionEnd: end } = currentTarget;
          // Marked words go first, the editor with the next Escape.
          if (key === 'Escape' && !belongsToWord(nativeEvent) && start !== end) {
            event.preventDefault();
            currentTarget.setRangeText('', start!, end!, 'start');
            setSearch(currentTarget.value);
          }
          if (belongsToWord(nativeEvent) || shiftKey || !(key === 'Enter' || (key === 'Tab' && onLeft)))
            return;
          event.preventDefault();
          const hasName = search.trim() !== '';
          if (hasName) submit();
          if (key === 'Tab') onLeft?.('next');
          else if (!hasName || holdsOne) onLeft?.('below');
        }}
      />
    </label>
  );
}
