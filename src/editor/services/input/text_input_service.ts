import type { SettableState } from '~/base/store.ts';
import { EditorLog } from '~/editor/core/editor_log.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { KeyEventResult } from '~/editor/core/key_command.ts';
import type { Node } from '~/editor/core/node.ts';
import { type Path, pathEquals } from '~/editor/core/path.ts';
import { caretAt, type Selection, selectionIn } from '~/editor/core/selection.ts';
import { normalized } from '~/editor/core/selection_order.ts';
import { redoCommand, undoCommand } from '~/editor/core/undo_commands.ts';
import { belongsToWord } from '~/platform/belongs_to_word.ts';
import { isApple } from '~/platform/is_apple.ts';
import { shortcutLetter } from '~/platform/shortcut_letter.ts';
import { wayInHistory } from '~/platform/way_in_history.ts';
import { firstSelectable, isFoldedAway, isMultiline } from '../blocks/block_rules.ts';
import { answerClipboardEvent } from '../clipboard/clipboard_events.ts';
import { EditorServiceKeys } from '../editor_service_keys.ts';
import { endOf } from '../geometry/block_edges.ts';
import { meaningsOnApple } from '../keyboard/apple_keys.ts';
import type { CommandDispatcher } from '../keyboard/command_dispatcher.ts';
import { keyPressOf } from '../keyboard/key_press.ts';
import { selectionExtraInfo } from '../selection/selection_extra_info.ts';
import { FieldFocus, isTextTool } from './field_focus.ts';
import { FieldText } from './field_text.ts';
import {
  composedStretch,
  type FieldValue,
  fieldTextOf,
  fieldValueOf,
  movedEdit,
  selectionOf,
  type TextEdit,
  textEditBetween,
} from './field_value.ts';
import { foundWords } from './found_words.ts';
import { applyTyping, applyTypingElsewhere } from './typing.ts';
import { passOnWayBack } from './way_back.ts';

/**
 * Keeps the hidden text field and the document alike. What the input method does to the field is done to
 * the document at once; what else changes the document is written to the field, but never while a word is
 * being composed: the browser would enter it twice.
 */
export class TextInputService {
  readonly focus: FieldFocus;
  readonly #state: EditorState;
  readonly #field: HTMLTextAreaElement;
  readonly #text: FieldText;
  readonly #dispatcher: CommandDispatcher;
  /** What the input method may still change: the screen marks it. */
  readonly #composedWord: SettableState<Selection | null>;
  /** What the field held when both sides last met. */
  #known: FieldValue;
  /** The block that the field stands for. */
  #block: Node | null = null;
  /** Where it stood when its text was written there. */
  #path: Path | undefined;
  /** Where the caret is, or was when the text was left: behind what was selected. */
  #lastPlace: { readonly block: Node; readonly offset: number } | null = null;
  /** A key has ended the writing, and nobody has gone elsewhere since. */
  #isPaused = false;
  /** Whether the text has changed without a caret, as by a tick or a block's menu, and nobody has pressed anything since. */
  #isChangedBeside = false;
  #isTyping = false;
  #isComposing = false;
  /** When the input method last took a letter away. */
  #erasedAt = Number.NEGATIVE_INFINITY;
  /** Where a word is still being composed although the selection has gone elsewhere. */
  #leftBlock: Node | null = null;
  /** Until the browser has ended the word whose field was left. */
  #wordWait: ReturnType<typeof setTimeout> | undefined;

  constructor(
    state: EditorState,
    field: HTMLTextAreaElement,
    dispatcher: CommandDispatcher,
    composedWord: SettableState<Selection | null>,
  ) {
    this.#state = state;
    this.#field = field;
    this.#text = new FieldText(field);
    this.#dispatcher = dispatcher;
    this.#composedWord = composedWord;
    this.#known = this.#text.read();
    this.focus = new FieldFocus(field);
  }

  /** Returns what ends it. */
  listen(): () => void {
    const field = this.#field;
    const listening = new AbortController();
    const { signal } = listening;
    field.addEventListener('keydown', this.#pressed, { signal });
    field.addEventListener('beforeinput', this.#intended, { signal });
    field.addEventListener('input', this.#typed, { signal });
    for (const type of ['copy', 'cut', 'paste'] as const) {
      field.addEventListener(type, (event) => answerClipboardEvent(this.#state, event), { signal });
    }
    field.addEventListener('compositionstart', this.#wordBegun, { signal });
    field.addEventListener('compositionend', this.#wordDone, { signal });
    field.addEventListener('focus', this.#entered, { signal });
    field.addEventListener('blur', this.#left, { signal });
    document.addEventListener('selectionchange', this.#caretMoved, { signal });
    document.addEventListener('keydown', this.#pressedBeside, { signal, capture: true });
    document.addEventListener('keydown', this.#pressedAround, { signal, capture: true });
    for (const step of ['pointerdown', 'focusin'] as const) {
      document.addEventListener(step, this.#wentElsewhere, { signal, capture: true });
    }
    document.addEventListener('pointerdown', this.#pressBegun, { signal, capture: true });
    const stops = [
      this.focus.listen(),
      this.#state.selectionNotifier.subscribe(this.#selected),
      this.#state.transactionStream.subscribe(({ applied }) => {
        if (applied.length > 0 && !this.#state.selection) this.#isChangedBeside = true;
      }),
    ];
    this.#write();
    return () => {
      listening.abort();
      clearTimeout(this.#wordWait);
      for (const stop of stops) stop();
    };
  }

  #write(): void {
    const { selection } = this.#state;
    this.#block = selection && this.#state.getNodeAtPath(selection.start.path);
    if (selection) {
      const { path, offset } = normalized(this.#state, selection).end;
      const block = this.#state.getNodeAtPath(path);
      this.#lastPlace = block && { block, offset };
    }
    if (this.#isComposing) return;
    const last = this.#path;
    this.#path = selection?.start.path;
    const isOtherBlock = Boolean(last && this.#path && !pathEquals(last, this.#path));
    const isCode = this.#block !== null && isMultiline(this.#state, this.#block);
    this.#allowCorrections(!isCode);
    const value = fieldValueOf(this.#state);
    const known = this.#known;
    if (isOtherBlock || value.text !== known.text || !this.#text.suits(value, isCode)) {
      this.#text.put(value, isCode, isOtherBlock);
    } else if (isSameCaret(value, known)) return;
    EditorLog.debug('input', () => `attach text editing value: ${JSON.stringify(value)}`);
    // Some browsers would move the focus here.
    if (this.focus.isHere) this.#text.select(value);
    this.#known = this.#text.read();
  }

  /** In code the phone corrects nothing. It looks at that only when the field is entered. */
  #allowCorrections(areAllowed: boolean): void {
    const field = this.#field;
    if (field.spellcheck === areAllowed) return;
    field.spellcheck = areAllowed;
    field.autocapitalize = areAllowed ? 'sentences' : 'none';
    field.setAttribute('autocorrect', areAllowed ? 'on' : 'off');
    if (this.focus.isHere) this.focus.enterAnew();
  }

  readonly #typed = (event: Event) => {
    // Some browsers take the composed word away before they put the final one there.
    const { inputType, isComposing, data, timeStamp } = event as InputEvent;
    if (inputType === 'deleteCompositionText') return;
    if (inputType === 'deleteContentBackward') {
      // A phone's keyboard doesn't say that a key is held, but no thumb is as fast.
      if (timeStamp - this.#erasedAt < fastestTaps) this.#dispatcher.isKeyHeld = true;
      this.#erasedAt = timeStamp;
    }
    // Phones also take up words that were there before, and announce only what they then do to them.
    if (isComposing && !this.#isComposing) this.#beginWord();
    this.#receive();
    if (this.#isComposing) this.#markWord(data ?? '');
  };

  #markWord(word: string): void {
    const block = this.#leftBlock ?? this.#block;
    const stretch = composedStretch(this.#known, word);
    this.#composedWord.state = block && stretch && selectionIn(block.path, stretch.start, stretch.end);
  }

  #receive(): void {
    const before = this.#known.text;
    const value = this.#text.read();
    if (value.text === before) {
      this.#followCaret(value);
      return;
    }
    this.#known = value;
    const edit = textEditBetween(before, value);
    EditorLog.debug('input', () => `${kindOf(edit)}: ${JSON.stringify(edit)}`);
    this.#isTyping = true;
    try {
      if (this.#leftBlock) {
        const now = fieldTextOf(this.#leftBlock);
        applyTypingElsewhere(this.#state, this.#leftBlock, movedEdit(edit, before, now));
        return;
      }
      const now = fieldValueOf(this.#state).text;
      if (now === before) applyTyping(this.#state, this.#dispatcher, edit, selectionOf(value));
      else applyTyping(this.#state, this.#dispatcher, movedEdit(edit, before, now));
    } finally {
      this.#isTyping = false;
      this.#write();
    }
    // The blank is gone, and the next Backspace needs it.
    if (this.#isComposing && edit.text === '' && edit.start === edit.end) this.focus.enterAnew();
  }

  #beginWord(): void {
    this.#isComposing = true;
    this.#state.undoManager.compose(true);
  }

  readonly #wordBegun = () => {
    this.#beginWord();
    // Where no blank parts the words, the history can't tell by the text that a new one begins.
    const { text, start } = this.#known;
    if (wordsWithoutBlanks.test(text.slice(0, start))) this.#state.undoManager.seal();
  };

  readonly #wordDone = () => {
    this.#receive();
    this.#endWord();
  };

  #endWord(): void {
    clearTimeout(this.#wordWait);
    this.#isComposing = false;
    this.#state.undoManager.compose(false);
    if (this.#composedWord.state) this.#composedWord.state = null;
    this.#leftBlock = null;
    this.#write();
  }

  readonly #selected = () => {
    if (this.#isTyping) return;
    const { selection, selectionUpdateReason, selectionExtraInfo: extraInfo } = this.#state;
    const isByUser = selectionUpdateReason === 'uiEvent';
    if (this.#isComposing) this.#leaveWord(isByUser);
    this.#write();
    if (!selection) this.focus.closeKeyboard();
    else if (isByUser && !extraInfo?.[doNotAttachTextService]) this.focus.take();
  };

  /**
   * The selection changes in the middle of a word. When the user has put it elsewhere, the word is done: the
   * next letter belongs to the new place. So it is when an undo has changed the word itself, of which the
   * phone knows nothing. Otherwise the word goes on where it was begun.
   */
  #leaveWord(isByUser: boolean): void {
    const block = this.#leftBlock ?? this.#block;
    const { selection, document } = this.#state;
    const isHere = selection && this.#state.getNodeAtPath(selection.start.path) === block;
    const isChanged = block !== null && fieldTextOf(block) !== this.#known.text;
    if (isHere && !isChanged && isSameCaret(fieldValueOf(this.#state), this.#known)) return;
    // A block that has been exchanged for one of another type has taken the word along.
    this.#leftBlock = block?.root === document.root ? block : null;
    if (isByUser || isChanged) this.focus.enterAnew();
  }

  readonly #caretMoved = () => {
    const value = this.#text.read();
    if (this.focus.isHere && value.text === this.#known.text) this.#followCaret(value);
  };

  /**
   * The caret has been moved in the field itself: on the space bar, within a word that is being composed, or
   * behind one in whose place the same has been put.
   */
  #followCaret(value: FieldValue): void {
    if (isSameCaret(value, this.#known)) return;
    this.#known = value;
    const { selection } = this.#state;
    if (!selection || !pathEquals(selection.start.path, selection.end.path)) {
      this.#write();
      return;
    }
    // The word is being composed in a text that has changed, or in another block.
    if (this.#leftBlock || fieldValueOf(this.#state).text !== value.text) return;
    const { start, end } = selectionOf(value);
    const moved = selectionIn(selection.start.path, start, end);
    // A finger needs handles for what the keyboard has selected, but none beside a caret that it moves.
    const reason = start === end ? 'transaction' : 'uiEvent';
    void this.#state.updateSelectionWithReason(moved, { reason });
  }

  readonly #pressed = (event: KeyboardEvent) => {
    this.#dispatcher.isKeyHeld = event.repeat;
    // The input method takes the key.
    if (belongsToWord(event)) return;
    if (this.#isComposing) this.#endWord();
    if (event.repeat && !repeatingKeys.test(event.key) && !wayInHistory(event)) return;
    const press = keyPressOf(event);
    const wasWriting = this.#state.selection !== null;
    let result: KeyEventResult = 'ignored';
    for (const meaning of isApple() ? meaningsOnApple(press) : [press]) {
      if (result === 'ignored') result = this.#dispatcher.press(meaning);
    }
    // Tab never leaves the text while somebody writes there. Escape does.
    if (result === 'handled' || event.key === 'Tab') event.preventDefault();
    if (wasWriting && !this.#state.selection) this.#pause();
  };

  /** Focuses the caret's block for a moment: Tab then leads on from there, and all other keys back into the text. */
  #pause(): void {
    const id = this.#lastPlace && CSS.escape(this.#lastPlace.block.id);
    const block = this.#field.parentElement?.querySelector<HTMLElement>(`[data-id="${id}"]`);
    if (block) {
      block.tabIndex = -1;
      block.focus({ preventScroll: true });
      block.blur();
      block.removeAttribute('tabindex');
    }
    passOnWayBack(this.#field);
    this.#isPaused = true;
  }

  readonly #wentElsewhere = () => {
    this.#isPaused = false;
  };

  /**
   * Keys that are pressed while nothing has the focus, as after the browser's own search or after Escape, go to the
   * text: at the words that the search has found, or else at the caret.
   */
  readonly #pressedBeside = (event: KeyboardEvent) => {
    const isForText = event.target === document.body && !keysBesideText.test(event.key);
    const isHere = this.#state.selection || this.#isPaused;
    if (!isForText || !isHere || this.focus.isKept || this.focus.isLent) return;
    const geometry = this.#state.services.get(EditorServiceKeys.geometry);
    const text = this.#field.parentElement!.querySelector('article')!;
    const found = geometry && foundWords(text, geometry);
    if (found) void this.#state.updateSelectionWithReason(found, { reason: 'uiEvent' });
    else if (!this.#state.selection) this.#comeBack();
    this.focus.take();
    this.#pressed(event);
  };

  readonly #pressBegun = () => {
    this.#isChangedBeside = false;
  };

  /**
   * On a page that is only read, an element around the text has the focus. From there Ctrl+A selects the text, and Ctrl+Z
   * takes back what was just done to it.
   */
  readonly #pressedAround = (event: KeyboardEvent) => {
    const isAround = event.target instanceof Element && event.target.contains(this.#field);
    if (!isAround || this.#state.selection || this.focus.isLent) return;
    const way = this.#isChangedBeside && wayInHistory(event);
    if (way) {
      event.preventDefault();
      if (way === 'historyUndo') this.#state.undoManager.undo();
      else this.#state.undoManager.redo();
    } else if (isSelectAll(event)) {
      this.#comeBack();
      this.#pressed(event);
    }
  };

  /**
   * The field's own history knows nothing of the document. Chrome also comes here from a dialog or sheet over the text,
   * where nothing is left to undo: people wouldn't see what they lose.
   */
  readonly #intended = (event: InputEvent) => {
    const command = { historyUndo: undoCommand, historyRedo: redoCommand }[event.inputType];
    if (!command) return;
    event.preventDefault();
    if (!this.focus.isLent) command.handler(this.#state);
  };

  readonly #entered = () => {
    this.#field.parentElement!.removeAttribute(withoutFocus);
    if (!this.focus.isMoving && !this.#state.selection) this.#comeBack();
    this.#known = this.#text.read();
    if (this.#isComposing && this.focus.isMoving) this.#awaitEndOfWord();
    else this.#endWord();
  };

  /**
   * Safari ends a word only a moment after its field was left, and looks for it where it stood. Had another text been
   * written there meanwhile, what is typed next would be lost or go to the text's start.
   */
  #awaitEndOfWord(): void {
    clearTimeout(this.#wordWait);
    this.#wordWait = setTimeout(() => this.#endWord(), longestEnd);
  }

  /** Puts the caret where it was last, or at the start, when the focus came by Tab or a screen reader. */
  #comeBack(): void {
    const last = this.#lastPlace;
    const isThere = last?.block.root === this.#state.document.root && !isFoldedAway(this.#state, last.block);
    const block = isThere ? last.block : firstSelectable(this.#state);
    if (!block) return;
    const offset = isThere ? Math.min(last.offset, endOf(block).offset) : 0;
    void this.#state.updateSelectionWithReason(caretAt(block.path, offset), { reason: 'uiEvent' });
  }

  readonly #left = ({ relatedTarget }: FocusEvent) => {
    if (this.focus.isMoving || this.focus.isKept || this.focus.isLentTo(relatedTarget)) return;
    // A screen reader gives the focus to each button that it presses.
    if (isTextTool(relatedTarget)) return this.focus.enterAnew();
    // Blocks may have fields of their own.
    const isOutside = relatedTarget instanceof Element && !this.#field.parentElement?.contains(relatedTarget);
    if (isOutside) this.#state.selection = null;
    else this.#field.parentElement?.setAttribute(withoutFocus, '');
  };
}

const { doNotAttachTextService } = selectionExtraInfo;

/** Held down, these go on, as do undo and redo. A key that switches something does so once. */
const repeatingKeys = /^(Arrow.+|Page.+|Backspace|Delete|Enter)$/;

/** Marks a text that is being written while the focus is nowhere. */
const withoutFocus = 'data-without-focus';

/** They write nothing, and lead through the page or out of it. */
const keysBesideText = /^(Control|Shift|Alt|AltGraph|Meta|Tab|Escape|F\d+)$/;

/** In milliseconds. Phones repeat a key every 50 or so. */
const fastestTaps = 80;

/** In milliseconds. So long a browser may take to end a word whose field was left. */
const longestEnd = 500;

const isSelectAll = (event: KeyboardEvent): boolean =>
  (isApple() ? event.metaKey : event.ctrlKey) &&
  !event.shiftKey &&
  !event.altKey &&
  shortcutLetter(event) === 'a';

const wordsWithoutBlanks = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}]$/u;

const isSameCaret = (a: FieldValue, b: FieldValue): boolean => a.start === b.start && a.end === b.end;

function kindOf({ start, end, text }: TextEdit): string {
  if (text === '') return 'onDelete';
  return start === end ? 'onInsert' : 'onReplace';
}
