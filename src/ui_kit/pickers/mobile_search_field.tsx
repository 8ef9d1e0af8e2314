/*
 * A search field with a button that clears it. Typing and clearing both go through `change`, which
 * keeps the text here and reports it, so the field works with or without a `text` from its owner.
 */
import { type ClipboardEventHandler, useEffect, useRef, useState } from 'react';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { TapArea } from '../elements/tap_area.tsx';
import { SvgIcon } from '../icons/svg_icon.tsx';
import { t } from '../translations/index.ts';
import css from './pickers.module.css';

interface MobileSearchFieldProps {
  /** For whoever clears it or fills it in; otherwise the field keeps its text itself. */
  text?: string;
  /**
   * Also called with an empty text when the field is cleared.
   */
  onChanged: (text: string) => void;
  /** Enter, or the key for it on a phone's keyboard. */
  onSubmitted?: () => void;
  onPaste?: ClipboardEventHandler<HTMLInputElement>;
  hintText?: string;
  autoFocus?: boolean;
}

export function MobileSearchField({
  text: givenText,
  onChanged,
  onSubmitted,
  onPaste,
  hintText = t('search.label'),
  autoFocus = false,
}: MobileSearchFieldProps) {
  const input = useRef<HTMLInputElement>(null);
  useEffect(() => {
    // Focusing would otherwise scroll the field into view, and move the page around it.
    if (autoFocus) input.current!.focus({ preventScroll: true });
  }, [autoFocus]);
  const [ownText, setText] = useState('');
  // An empty `text` still counts as given, since `??` passes over null and undefined alone. An
  // owner who gives one must update it in `onChanged`, or what is typed won't show.
  const text = givenText ?? ownText;
  const change = (next: string) => {
    setText(next);
    onChanged(next);
  };
  return (
    <label className={css.search}>
      <SvgIcon icon="24x/m_search" size={20} color="var(--icon-2)" />
      <input
        ref={input}
        value={text}
        placeholder={hintText}
        aria-label={hintText}
        enterKeyHint="search"
        onChange={({ target }) => change(target.value)}
        onPaste={onPaste}
        onKeyDown={({ key, nativeEvent }) => {
          // An Enter that `belongsToWord` claims is part of writing and doesn't submit.
          if (key === 'Enter' && !belongsToWord(nativeEvent)) onSubmitted?.();
        }}
      />
      {text && (
        <TapArea
          label={t('search.clear')}
          onTap={() => {
            change('');
            // The clear button goes away with the text, so the focus returns to the field and
            // typing can go on.
            input.current?.focus();
          }}
        >
          <SvgIcon icon="16x/close" color="var(--icon-2)" />
        </TapArea>
      )}
    </label>
  );
}
