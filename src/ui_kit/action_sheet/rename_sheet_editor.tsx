import { useLayoutEffect, useRef, useState } from 'react';
import { longestShortText } from '~/base/short_text.ts';
import type { TextPlace } from '~/bridge/unsaved/stored_texts.ts';
import { useHeldText } from '../draft_text_field/use_held_text.ts';
import { StyledTextField } from '../elements/styled_text_field.tsx';
import { RoundedTextButton } from '../elements/text_buttons.tsx';
import { useClosingWork } from '../stack/use_page.ts';
import { t } from '../translations/index.ts';
import css from './action_sheet.module.css';

interface RenameSheetEditorProps {
  name: string;
  /** Where the name is stored, and what is there: something else may be shown in place of a missing name. */
  place: TextPlace;
  stored: string;
  /**
   * Given the new name by Enter, by the button, or by whoever leaves the sheet with one. Whoever opened the editor
   * closes it.
   */
  onRename: (name: string) => void;
}

/** A sheet's content for giving a new name: the old one is selected, so that typing replaces it. */
export function RenameSheetEditor({ name, place, stored, onRename }: RenameSheetEditorProps) {
  const [text, setText] = useState(name);
  const field = useRef<HTMLInputElement>(null);
  const isGiven = useRef(false);
  const rename = (newName: string) => {
    isGiven.current = true;
    onRename(newName);
  };
  const isNew = text !== name && text.trim() !== '';
  useHeldText(place, stored, isNew ? text : '');
  useClosingWork((isGivenUp) => {
    if (!isGivenUp && !isGiven.current && isNew) rename(text);
  });
  useLayoutEffect(() => {
    field.current!.focus({ preventScroll: true });
    field.current!.select();
  }, []);
  return (
    <div className={css.rename}>
      <StyledTextField
        ref={field}
        label={t('button.rename')}
        text={text}
        height={42}
        maxLength={longestShortText}
        showCounter={false}
        textInputAction="done"
        onChanged={setText}
        onSubmitted={rename}
      />
      <RoundedTextButton title={t('button.save')} height={42} radius={8} onPressed={() => rename(text)} />
    </div>
  );
}
