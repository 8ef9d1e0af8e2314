import type { TextPlace } from '~/bridge/unsaved/stored_texts.ts';
import { holdText, textToStore, type UnsavedText } from '~/bridge/unsaved/unsaved_text.ts';

/** What a save comes to. A failure keeps the words in the field, to be saved again. */
// biome-ignore lint/suspicious/noConfusingVoidType: most saves return nothing
type Saved = void | { readonly kind: 'success' | 'failure' };
export type SaveDraft = (text: string) => Saved | Promise<Saved>;

const pause = 300;
/** The stored text may come back later than the answer to its save. The field waits this long for it. */
const longestWait = 1000;

/** What the store has refused from fields that are gone, by its place. The next field there takes it and goes on. */
const refused = new Map<string, Pick<UnsavedText, 'from' | 'text'>>();
const keyOf = (place: TextPlace) => JSON.stringify(place);

/** What a field that opens there goes on with, if anything. `isWords` is false for what makes no sense half typed. */
export function refusedText(place: TextPlace, stored: string, isWords = true): string | undefined {
  const left = refused.size > 0 ? refused.get(keyOf(place)) : undefined;
  const text = left && textToStore(left.text, left.from, stored, isWords);
  return text === stored ? undefined : text;
}

/** What a person types into a field whose text is stored elsewhere, until the store has it. */
export class Draft {
  /** What isn't saved yet, with the save that belonged to it when it was typed. */
  #unsaved: { text: string; save: SaveDraft } | undefined;
  #stored = '';
  /** What the store may have at this moment: what was there before the first letter, and what was sent since. */
  #sent: string[] = [];
  #release: (() => void) | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #running = 0;
  #isFocused = false;
  /** Entered while nothing stood in it, and nothing typed since. */
  #isBlank = false;
  #isComposing = false;
  #isClosed = false;
  #isRefused = false;
  #hasLeft = false;

  /**
   * `show` gets the text to show in place of the stored one; undefined when that can be shown again. What isn't
   * stored when the page goes is put aside for `place`; without one it is a secret, and lost.
   */
  constructor(
    private readonly show: (typed: string | undefined) => void,
    private readonly savesInPauses: boolean,
    private readonly place: TextPlace | null,
  ) {}

  readonly change = (text: string, save: SaveDraft): void => {
    this.#isBlank = false;
    this.#unsaved = { text, save };
    this.#hold();
    this.show(text);
    this.#schedule();
  };

  /** Goes on with what was refused from an earlier field. It is saved again when this one is left. */
  readonly resume = (stored: string, save: SaveDraft): void => {
    const text = this.place ? refusedText(this.place, stored, this.savesInPauses) : undefined;
    if (text === undefined) return;
    refused.delete(keyOf(this.place!));
    this.#stored = stored;
    this.#isRefused = true;
    this.#unsaved = { text, save };
    this.#hold();
    this.show(text);
  };

  /** From here on the stored text is held back: one that arrives would move the caret. A blank field shows it. */
  readonly enter = (text: string): void => {
    this.#isFocused = true;
    this.#isBlank = text === '';
    this.show(text);
  };

  readonly leave = (): void => {
    this.#isFocused = false;
    this.#isComposing = false;
    if (this.#unsaved) void this.flush();
    else this.#settle();
  };

  /** A word in the making isn't saved before it is done. */
  readonly compose = (isComposing: boolean): void => {
    this.#isComposing = isComposing;
    if (isComposing) this.#isBlank = false;
    clearTimeout(this.#timer);
    if (!isComposing && this.#unsaved) this.#schedule();
  };

  /** The stored text has changed. */
  readonly arrive = (stored: string): void => {
    const hasChanged = stored !== this.#stored;
    this.#stored = stored;
    if (hasChanged && this.#isRefused && !this.#isFocused) this.#rethink();
    // Else whoever writes now would write over a text that they can't see.
    if (this.#isFocused && this.#isBlank) this.enter(stored);
    this.#settle();
  };

  /** Saves at once what is unsaved. */
  readonly flush = async (): Promise<void> => {
    clearTimeout(this.#timer);
    const draft = this.#unsaved;
    this.#unsaved = undefined;
    if (!draft) return;
    this.#running++;
    this.#sent.push(draft.text);
    let isSaved = false;
    try {
      isSaved = (await draft.save(draft.text))?.kind !== 'failure';
    } finally {
      this.#running--;
      this.#isRefused = !isSaved;
      if (isSaved) {
        if (this.place) refused.delete(keyOf(this.place));
        if (!this.#unsaved && this.#running === 0) this.#letGo();
      } else {
        this.#unsaved ??= draft;
        if (this.#isClosed) this.#leaveBehind();
      }
      setTimeout(() => this.#settle(), longestWait);
    }
  };

  /** Follows the field's life; a field that is taken away saves first. */
  readonly attend = (): (() => void) => {
    this.#isClosed = false;
    this.#hasLeft = false;
    const onHidden = () => {
      if (document.visibilityState === 'hidden') void this.flush();
    };
    window.addEventListener('pagehide', this.flush);
    document.addEventListener('visibilitychange', onHidden);
    return () => {
      this.#isClosed = true;
      window.removeEventListener('pagehide', this.flush);
      document.removeEventListener('visibilitychange', onHidden);
      // At once, as the next field may be there before the answer.
      if (this.#isRefused) this.#leaveBehind();
      void this.flush();
    };
  };

  /** What was refused here has been written anew elsewhere. */
  #rethink(): void {
    const draft = this.#unsaved;
    if (!draft) return;
    const text = textToStore(draft.text, this.#sent, this.#stored, this.savesInPauses);
    if (text === draft.text) return;
    if (text === this.#stored) {
      this.#unsaved = undefined;
      this.#isRefused = false;
      this.#letGo();
    } else {
      this.change(text, draft.save);
      void this.flush();
    }
  }

  /** Once: the next field may have taken it by the time that it is refused again. */
  #leaveBehind(): void {
    if (!this.place || !this.#unsaved || this.#hasLeft) return;
    this.#hasLeft = true;
    refused.set(keyOf(this.place), { from: this.#sent, text: this.#unsaved.text });
  }

  #hold(): void {
    if (!this.place || this.#release) return;
    this.#sent.push(this.#stored);
    this.#release = holdText(this.place, () => ({
      from: this.#sent,
      text: this.#unsaved?.text ?? this.#sent.at(-1)!,
    }));
  }

  #letGo(): void {
    // The stored text may come back later than the answer.
    this.#sent = this.#sent.slice(-1);
    this.#release?.();
    this.#release = undefined;
  }

  #schedule(): void {
    clearTimeout(this.#timer);
    if (this.savesInPauses && !this.#isComposing) this.#timer = setTimeout(this.flush, pause);
  }

  #settle(): void {
    if (!this.#isClosed && !this.#isFocused && !this.#unsaved && this.#running === 0) this.show(undefined);
  }
}
