import type { TextPlace } from '~/bridge/unsaved/stored_texts.ts';
import { holdText, textToStore, type UnsavedText } from '~/bridge/unsaved/unsaved_text.ts';

/** What a save comes to. A failure keeps the words in the field, to be saved again. */
// biome-ignore lint/suspicious/noConfusingVoidType: most saves return nothing
type Saved = void | { readonly kind: 'success' | 'failure' };
/** `wasTold`: a field that has gone tries again what was refused there. Nobody has to hear of it once more. */
export type SaveDraft = (text: string, wasTold?: boolean) => Saved | Promise<Saved>;

const pause = 300;
/** The stored text may come back later than the answer to its save. The field waits this long for it. */
const longestWait = 1000;

/** What the store has refused from fields that are gone, by its place. The next field there takes it and goes on. */
const leftBehind = new Map<string, Pick<UnsavedText, 'from' | 'text'>>();
const keyOf = (place: TextPlace) => JSON.stringify(place);

/** What a field that opens there goes on with, if anything. `isWords` is false for what makes no sense half typed. */
export function refusedText(place: TextPlace, stored: string, isWords = true): string | undefined {
  const left = leftBehind.size > 0 ? leftBehind.get(keyOf(place)) : undefined;
  const text = left && textToStore(left.text, left.from, stored, isWords);
  return text === stored ? undefined : text;
}

/** Those whose words the store has refused, by their places. Closed ones are among them. */
const refused = new Map<string, Draft>();

export const hasRefused = (place: TextPlace): boolean => refused.has(keyOf(place));

/** Takes back what was refused there, as if somebody had written what is stored. Says whether there was anything. */
export function takeBackRefused(place: TextPlace): boolean {
  const draft = refused.get(keyOf(place));
  draft?.takeBack();
  return draft !== undefined;
}

/** What somebody has typed, until the store has it. */
interface Words {
  readonly text: string;
  /** The save that belonged to it when it was typed. */
  readonly save: SaveDraft;
  /** refused: by the store, whatever was typed since. */
  readonly state: 'typed' | 'sent' | 'refused';
}

/** What a person types into a field whose text is stored elsewhere, until the store has it. */
export class Draft {
  /** The newest alone: it holds all that the ones before it held. */
  #words: Words | undefined;
  /** blank: in the field, where nothing stands yet. composing: in the midst of a word of the input method. */
  #writer: 'away' | 'blank' | 'writing' | 'composing' = 'away';
  /** taken over: closed, and its refused words are left to the next field. */
  #field: 'open' | 'closed' | 'taken over' = 'open';

  #stored = '';
  /** What the store may have at this moment: what was there before the first letter, and what was sent since. */
  #sent: string[] = [];
  #release: (() => void) | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;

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
    if (this.#writer === 'blank') this.#writer = 'writing';
    this.#take({ text, save, state: this.#words?.state === 'refused' ? 'refused' : 'typed' });
    this.#schedule();
  };

  /** Goes on with what was refused from an earlier field. It is saved again when this one is left. */
  readonly resume = (stored: string, save: SaveDraft): void => {
    const text = this.place ? refusedText(this.place, stored, this.savesInPauses) : undefined;
    if (text === undefined) return;
    leftBehind.delete(keyOf(this.place!));
    this.#stored = stored;
    this.#take({ text, save, state: 'refused' });
  };

  /** From here on the stored text is held back: one that arrives would move the caret. A blank field shows it. */
  readonly enter = (text: string): void => {
    this.#writer = text === '' ? 'blank' : 'writing';
    this.show(text);
  };

  readonly leave = (): void => {
    this.#writer = 'away';
    void this.flush();
    this.#settle();
  };

  /** A word in the making isn't saved before it is done. */
  readonly compose = (isComposing: boolean): void => {
    if (this.#writer !== 'away') this.#writer = isComposing ? 'composing' : 'writing';
    this.#schedule();
  };

  /** The stored text has changed. */
  readonly arrive = (stored: string): void => {
    const hasChanged = stored !== this.#stored;
    this.#stored = stored;
    if (hasChanged && this.#writer === 'away') this.#rethink();
    // Else whoever writes now would write over a text that they can't see.
    if (this.#writer === 'blank') this.enter(stored);
    this.#settle();
  };

  /** Saves at once what is unsaved. */
  readonly flush = async (): Promise<void> => {
    clearTimeout(this.#timer);
    if (!this.#words || this.#words.state === 'sent') return;
    const wasTold = this.#words.state === 'refused' && this.#field !== 'open';
    const sent: Words = { ...this.#words, state: 'sent' };
    this.#words = sent;
    this.#sent.push(sent.text);
    let isSaved = false;
    try {
      isSaved = (await sent.save(sent.text, wasTold))?.kind !== 'failure';
    } finally {
      if (isSaved && this.place) leftBehind.delete(keyOf(this.place));
      if (this.#words === sent) {
        if (isSaved) this.#letGo();
        else this.#take({ ...sent, state: 'refused' });
        if (this.#field === 'closed') this.#leaveBehind();
      }
      setTimeout(() => this.#settle(), longestWait);
    }
  };

  readonly takeBack = (): void => {
    if (!this.#words) return;
    this.change(this.#stored, this.#words.save);
    void this.flush();
  };

  /** Follows the field's life; a field that is taken away saves first. */
  readonly attend = (): (() => void) => {
    this.#field = 'open';
    const onHidden = () => {
      if (document.visibilityState === 'hidden') void this.flush();
    };
    window.addEventListener('pagehide', this.flush);
    document.addEventListener('visibilitychange', onHidden);
    return () => {
      this.#field = 'closed';
      window.removeEventListener('pagehide', this.flush);
      document.removeEventListener('visibilitychange', onHidden);
      // At once, as the next field may be there before the answer.
      this.#leaveBehind();
      void this.flush();
    };
  };

  /** What was refused here may have been written anew elsewhere. */
  #rethink(): void {
    const words = this.#words;
    if (words?.state !== 'refused') return;
    const text = textToStore(words.text, this.#sent, this.#stored, this.savesInPauses);
    if (text === words.text) return;
    if (text === this.#stored) {
      this.#letGo();
    } else {
      this.#take({ ...words, text });
      void this.flush();
    }
  }

  /** Once: the next field may have taken it by the time that it is refused again. */
  #leaveBehind(): void {
    if (!this.place || this.#words?.state !== 'refused') return;
    this.#field = 'taken over';
    leftBehind.set(keyOf(this.place), { from: this.#sent, text: this.#words.text });
  }

  #take(words: Words): void {
    this.#words = words;
    this.show(words.text);
    if (!this.place) return;
    if (words.state === 'refused') refused.set(keyOf(this.place), this);
    if (this.#release) return;
    this.#sent.push(this.#stored);
    this.#release = holdText(this.place, () => ({ from: this.#sent, text: this.#words!.text }));
  }

  #letGo(): void {
    this.#words = undefined;
    if (this.place && refused.get(keyOf(this.place)) === this) refused.delete(keyOf(this.place));
    // The stored text may come back later than the answer.
    this.#sent = this.#sent.slice(-1);
    this.#release?.();
    this.#release = undefined;
  }

  #schedule(): void {
    clearTimeout(this.#timer);
    if (this.savesInPauses && this.#writer !== 'composing') this.#timer = setTimeout(this.flush, pause);
  }

  #settle(): void {
    if (this.#field === 'open' && this.#writer === 'away' && !this.#words) this.show(undefined);
  }
}
