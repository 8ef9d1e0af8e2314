import { longestShortText } from '~/base/short_text.ts';
import type { TextPlace } from '~/bridge/unsaved/stored_texts.ts';
import { selectAll } from '~/platform/select_all.ts';
import type { SaveDraft } from '~/ui_kit/draft_text_field/draft.ts';
import { DraftTextField } from '~/ui_kit/draft_text_field/draft_text_field.tsx';

export interface NameInputProps {
  /** What a screen reader calls the field. */
  readonly label: string;
  readonly hint?: string;
  readonly name: string;
  /** Where the name is stored. Without one it is reported letter by letter, and whoever hears of it keeps it. */
  readonly place: TextPlace | undefined;
  readonly onChanged: SaveDraft;
  /** Whether the first letter takes the place of the whole name: for one that nobody has given. */
  readonly isReplaced?: boolean;
  /** Whether one writes in it as soon as it is there. */
  readonly takesFocus?: boolean;
  /** By default the keyboard goes. */
  readonly onSubmitted?: () => void;
}

const putKeyboardAway = () => (document.activeElement as HTMLElement | null)?.blur();

/** The name of a field, an option or a view, without a frame of its own. */
export const NameInput = ({
  label,
  hint,
  name,
  place,
  onChanged,
  isReplaced,
  takesFocus,
  onSubmitted = putKeyboardAway,
  className,
}: NameInputProps & { className: string | undefined }) => (
  <DraftTextField
    className={className}
    aria-label={label}
    placeholder={hint}
    text={name}
    place={place ?? null}
    maxLength={longestShortText}
    autoFocus={takesFocus}
    onFocus={({ target }) => isReplaced && selectAll(target)}
    onSave={(text) => (place ? onChanged(text.trim()) : undefined)}
    onTextChanged={place ? undefined : onChanged}
    onSubmitted={onSubmitted}
  />
);
