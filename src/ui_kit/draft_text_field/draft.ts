import { Broadcast } from '~/base/broadcast.ts';
import { equals } from '~/base/equals.ts';
import type { TextPlace } from '~/bridge/unsaved/stored_texts.ts';
import { holdText, textToStore } from '~/bridge/unsaved/unsaved_text.ts';

/** What a save comes to. A failure keeps the words in the field, to be saved again. */
// biome-ignore lint/suspicious/noConfusingVoidType: most saves return nothing
type Saved = void | { readonly kind: 'success' | 'failure' };
export type SaveDraft = (text: string, saving?: Saving) => Saved | Promise<Saved>;

interface Saving {
  /**
   * Whether the person knows already that these words were refused: a field that nobody writes in tries to save them
   * again when it goes, and when the app goes into the background.
   */
  readonly wasTold: boolean;
  /** Whether the same words were refused before, and are only tried again. */
  readonly isAgain: boolean;
  /** Refused words in whose place these were typed. */
  readonly replaced: string | undefined;
  /** The same for all that is saved until somebody leaves the field. */
  readonly step: symbol;
}

const pause = 300;
/** The stored text may come back later than the answer to its save. The field waits this long for it. */
const longestWait = 1000;

/** What is known of a field's words by their place, until the store has them. */
export interface KeptWords {
  /** Undefined while somebody writes. */
  readonly left: string | undefined;
  /** Whether the store has refused them. They then stay in their field, to be corrected. */
  readonly isRefused: boolean;
}

/** The drafts that aren't stored yet, by their places. The next field there takes over refused words. */
const drafts = new Map<string, Draft>();
const changes = new Broadcast<void>();
const keyOf = (place: TextPlace) => JSON.stringify(place);
const draftAt = (place: TextPlace | null) =>
  place && drafts.size > 0 ? drafts.get(keyOf(place)) : undefined;

export const keptWords = (place: TextPlace | null): KeptWords | undefined => draftAt(place)?.kept;
export const followKeptWords = changes.subscribe;

/**
 * Stores words whose field is gone. Until that is done, and if they are refused, `keptWords` has them. `stored` is what is
 * there now: once it is something else, they don't count any more.
 */
export function leaveWords(place: TextPlace, words: string, stored: string, save: SaveDraft): void {
  const draft = new Draft(() => {}, false, place);
  draft.takeOver(stored);
  draft.change(words, save);
  draft.leaveBehind();
}

/** The same for words that were refused before a reload. They are only saved again when somebody has changed them. */
export function keepRefused(place: TextPlace, from: readonly string[], words: string): void {
  new Draft(() => {}, false, place).keepRefused(from, words);
}

/** Tells what is stored at a place without a field. */
export const tellStored = (place: TextPlace, stored: string): void => draftAt(place)?.arrive(stored);

/** Takes back what was refused there: what is stored counts. Says whether there was anything. */
export function takeBackRefused(place: TextPlace): boolean {
  const draft = draftAt(place);
  if (!draft?.kept?.isRefused) return false;
  draft.takeBack();
  return true;
}

/** What somebody has typed, until the store has it. */
interface Words {
  readonly text: string;
  /** The save that belonged to it when it was typed. */
  readonly save: SaveDraft;
  readonly isSent: boolean;
  /** What the store has refused, whatever was typed since. */
  readonly refused: string | undefined;
}

/** What a person types into a field whose text is stored elsewhere, until the store has it. */
export class Draft {
  kept: KeptWords | undefined;
  /** The newest alone: it holds all that the ones before it held. */
  #words: Words | undefined;
  /** blank: in the field, where nothing stands yet. composing: in the midst of a word of the input method. */
  #writer: 'away' | 'blank' | 'writing' | 'composing' = 'away';
  #step = Symbol();
  /** The field is there. */
  #isOpen = true;

  /** Undefined until it is read. */
  #stored: string | undefined;
  /** What the store may have at this moment: what was there before the first letter, and what was sent since. */
  #sent: string[] = [];
  /** What was refused in an earlier field, and has gone with it. */
  #formerlyRefused: string | undefined;
  #release: (() => void) | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  /** The last save. */
  #saving: Promise<void> = Promise.resolve();
  #endAttending: (() => void) | undefined;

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
    this.#take({ text, save, isSent: false, refused: this.#words?.refused });
    this.#schedule();
  };

  /** Goes on with what was refused from an earlier field. It is saved again when this one is left. */
  readonly resume = (stored: string, save: SaveDraft): void => {
    const text = draftAt(this.place)?.handOver(stored, this.savesInPauses);
    if (text === undefined) return;
    this.#stored = stored;
    this.#take({ text, save, isSent: false, refused: text });
  };

  /** Drops the words that an earlier field has left at this place: what is typed now replaces them. */
  takeOver(stored: string | undefined): void {
    this.#stored = stored;
    const former = draftAt(this.place);
    if (!former) return;
    this.#sent = [...former.#sent];
    this.#formerlyRefused = former.#words?.refused;
    former.#letGo();
  }

  /** Leaves its refused words to the next field. Undefined when there is nothing to go on with. */
  handOver(stored: string, isWords: boolean): string | undefined {
    if (this.#isOpen || this.#words?.refused === undefined) return undefined;
    const text = textToStore(this.#words.text, this.#sent, stored, isWords);
    this.#letGo();
    return text === stored ? undefined : text;
  }

  /** From here on the stored text is held back: one that arrives would move the caret. A blank field shows it. */
  readonly enter = (text: string): void => {
    if (this.#writer === 'away') this.#step = Symbol();
    this.#writer = text === '' ? 'blank' : 'writing';
    this.#tell();
    this.show(text);
  };

  readonly leave = (): void => {
    void this.flush();
    this.#writer = 'away';
    this.#tell();
    this.#settle();
  };

  /** A word in the making isn't saved before it is done. */
  readonly compose = (isComposing: boolean): void => {
    if (this.#writer !== 'away') this.#writer = isComposing ? 'composing' : 'writing';
    this.#schedule();
  };

  /** Called when the stored text has changed. A field that is empty and has the focus then shows `plainText`. */
  readonly arrive = (stored: string, plainText = stored): void => {
    const before = this.#stored;
    this.#stored = stored;
    // It was replaced by what was typed before it was read.
    if (before === undefined && this.#words) this.#sent.push(stored);
    else if (stored !== before && this.#writer === 'away') this.#rethink(stored);
    // Otherwise what is typed now would replace a text that nobody has seen.
    if (this.#writer === 'blank') this.enter(plainText);
    this.#settle();
  };

  /** Saves at once what is unsaved. */
  readonly flush = async (): Promise<void> => {
    clearTimeout(this.#timer);
    if (!this.#words || this.#words.isSent) return;
    this.#saving = this.#send(this.#words);
    await this.#saving;
  };

  async #send(words: Words): Promise<void> {
    const { text, refused } = words;
    const wasTold = refused !== undefined && (!this.#isOpen || this.#writer === 'away');
    const replaced = refused ?? this.#formerlyRefused;
    const sent: Words = { ...words, isSent: true, refused: refused === text ? text : undefined };
    this.#words = sent;
    this.#sent.push(text);
    let isSaved = false;
    try {
      const saving = { wasTold, isAgain: text === replaced, replaced, step: this.#step };
      isSaved = (await sent.save(text, saving))?.kind !== 'failure';
    } finally {
      if (this.#words === sent) {
        if (isSaved) this.#letGo();
        else this.#take({ ...sent, isSent: false, refused: text });
      }
      setTimeout(() => this.#settle(), longestWait);
    }
  }

  /** Ends a draft whose field goes now. `keptWords` returns its words until they are stored. */
  readonly leaveBehind = (): void => {
    const endAttending = this.#endAttending ?? this.attend();
    this.leave();
    void this.#saving.finally(endAttending);
  };

  keepRefused(from: readonly string[], words: string): void {
    this.#isOpen = false;
    this.#stored = from[0] ?? '';
    this.#sent = [...from];
    this.#take({ text: words, save: () => {}, isSent: false, refused: words });
  }

  /** Drops what was typed. */
  readonly takeBack = (): void => {
    clearTimeout(this.#timer);
    this.#letGo();
    this.#settle();
  };

  /** Follows the field's life; a field that is taken away saves first. */
  readonly attend = (): (() => void) => {
    this.#isOpen = true;
    this.#tell();
    const onHidden = () => {
      if (document.visibilityState === 'hidden') void this.flush();
    };
    window.addEventListener('pagehide', this.flush);
    document.addEventListener('visibilitychange', onHidden);
    this.#endAttending = () => {
      this.#isOpen = false;
      window.removeEventListener('pagehide', this.flush);
      document.removeEventListener('visibilitychange', onHidden);
      void this.flush();
      this.#tell();
    };
    return this.#endAttending;
  };

  /** What was refused here may have been written anew elsewhere. */
  #rethink(stored: string): void {
    const words = this.#words;
    if (words?.refused === undefined) return;
    const text = textToStore(words.text, this.#sent, stored, this.savesInPauses);
    if (text === words.text) return;
    if (text === stored) {
      this.#letGo();
    } else {
      this.#take({ ...words, text });
      void this.flush();
    }
  }

  #take(words: Words): void {
    this.#words = words;
    this.#tell();
    this.show(words.text);
    if (!this.place || this.#release) return;
    if (this.#stored !== undefined) this.#sent.push(this.#stored);
    this.#release = holdText(this.place, () => ({ from: this.#sent, text: this.#words!.text }));
  }

  #letGo(): void {
    this.#words = undefined;
    this.#tell();
    // The stored text may come back later than the answer.
    this.#sent = this.#sent.slice(-1);
    this.#release?.();
    this.#release = undefined;
  }

  #tell(): void {
    const { text, refused } = this.#words ?? {};
    const left = this.#writer === 'away' ? text : undefined;
    const isRefused = refused !== undefined;
    const isKept = isRefused || (this.#isOpen && left !== undefined);
    const kept = isKept ? { left, isRefused } : undefined;
    if (!this.place || equals(kept, this.kept)) return;
    this.kept = kept;
    const key = keyOf(this.place);
    if (kept) drafts.set(key, this);
    else if (drafts.get(key) === this) drafts.delete(key);
    changes.emit();
  }

  #schedule(): void {
    clearTimeout(this.#timer);
    if (this.savesInPauses && this.#writer !== 'composing') this.#timer = setTimeout(this.flush, pause);
  }

  #settle(): void {
    if (this.#isOpen && this.#writer === 'away' && !this.#words) this.show(undefined);
  }
}
