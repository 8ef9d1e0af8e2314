import { ServiceKey } from '~/base/services.ts';
import { SettableState } from '~/base/store.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { isCollapsed, type Selection, selectionEquals } from '~/editor/core/selection.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';
import { selectionExtraInfo } from '~/editor/services/selection/selection_extra_info.ts';
import { type SoftKeyboard, softKeyboard, watchSoftKeyboard } from '~/platform/soft_keyboard.ts';
import type { MobileToolbarItem } from './mobile_toolbar_item.ts';

interface ToolbarPlace {
  /** The item whose menu stands in the keyboard's place. */
  readonly openItem: MobileToolbarItem | null;
  /** How high the keyboard's place below the toolbar is; null where a menu decides that for itself. */
  readonly height: number | null;
}

/** By then the keyboard is up again, or it isn't coming. */
const keyboardReturn = 500;

/** Keeps the toolbar on the soft keyboard, and lets the two make room for each other. */
export class MobileToolbarService {
  readonly place = new SettableState<ToolbarPlace>({ openItem: null, height: softKeyboard().covered });
  readonly #state: EditorState;
  #selection: Selection | null;
  #isMovingBlocks = false;
  /** As it was when it last stood there alone; 0 for people who write on real keys. */
  #keyboardHeight = softKeyboard().height;
  #lastKeyboard = softKeyboard();
  /** Runs while the keyboard comes back. Its place is kept until then. */
  #returning: ReturnType<typeof setTimeout> | undefined;
  /** Whether it has been up since it was called back. */
  #hasReturned = false;

  constructor(state: EditorState) {
    this.#state = state;
    this.#selection = state.selection;
  }

  /** Returns what ends it. */
  attach(): () => void {
    const stops = [
      this.#state.services.put(mobileToolbarKey, this),
      watchSoftKeyboard((keyboard) => this.#followKeyboard(keyboard)),
      this.#state.selectionNotifier.subscribe((selection) => this.#followSelection(selection)),
    ];
    return () => {
      clearTimeout(this.#returning);
      for (const stop of stops) stop();
    };
  }

  /** The menu takes the keyboard's place; a second tap gives it back. */
  toggleMenu(item: MobileToolbarItem): void {
    if (this.place.state.openItem === item) {
      this.closeItemMenu();
      return;
    }
    this.#makeRoom(item);
    this.#hideKeyboard();
    this.#hideFloatingToolbar();
  }

  /** Brings the keyboard back in place of the open menu. */
  closeItemMenu(): void {
    if (!this.place.state.openItem) return;
    if (this.#keyboardHeight > 0) {
      clearTimeout(this.#returning);
      this.#hasReturned = false;
      this.#returning = setTimeout(() => this.#endReturn(), keyboardReturn);
    }
    this.#makeRoom(null);
    this.#keyboard?.focus();
  }

  /** Runs a command that moves the selected blocks, such as an indent, and keeps the open menu meanwhile. */
  moveBlocks(move: () => void): void {
    this.#isMovingBlocks = true;
    move();
    this.#isMovingBlocks = false;
  }

  /** Ends the writing: caret, keyboard and toolbar go. */
  leave(): void {
    this.#state.selection = null;
  }

  /** Only one that shows or is on its way up: real keys go on to write, whatever is open. */
  #hideKeyboard(): void {
    if (softKeyboard().height > 0 || this.#returning) this.#keyboard?.closeKeyboard();
  }

  /** What one does in the menu is seen better without it. */
  #hideFloatingToolbar(): void {
    const { selection } = this.#state;
    if (!selection || isCollapsed(selection)) return;
    const extraInfo = { [selectionExtraInfo.disableFloatingToolbar]: true };
    void this.#state.updateSelectionWithReason(selection, { extraInfo });
  }

  get #keyboard() {
    return this.#state.services.get(EditorServiceKeys.keyboardService);
  }

  #makeRoom(openItem = this.place.state.openItem): void {
    this.#takePlace(openItem);
    // What has come up must not cover the line that is being written.
    this.#state.services.get(EditorServiceKeys.scrollService)?.revealSelection();
  }

  #takePlace(openItem = this.place.state.openItem): void {
    const { height, covered } = softKeyboard();
    // Some systems shorten the page by the keyboard: that much of its place is no longer ours.
    const kept = this.#keyboardHeight > 0 ? this.#keyboardHeight - (height - covered) : null;
    this.place.state = { openItem, height: openItem || this.#returning ? kept : covered };
  }

  /** While the keyboard came back, it may have been told to have gone: that was its hiding for the menu, late. */
  #endReturn(): void {
    this.#returning = undefined;
    const isGone = this.#hasReturned && softKeyboard().height === 0;
    if (isGone && !this.place.state.openItem) this.leave();
    else this.#makeRoom();
  }

  #followKeyboard(keyboard: SoftKeyboard): void {
    const { height, movedUp } = keyboard;
    const isPageMoved = height === this.#lastKeyboard.height && movedUp !== this.#lastKeyboard.movedUp;
    this.#lastKeyboard = keyboard;
    const isMenuOpen = this.place.state.openItem !== null;
    if (isPageMoved) {
      // The text stays where it is: somebody may be reading elsewhere in it.
      this.#takePlace();
    } else if (height > 0) {
      this.#keyboardHeight = height;
      this.#hasReturned = true;
      // It was still on its way up when the menu took its place.
      if (isMenuOpen) this.#hideKeyboard();
      this.#makeRoom();
    } else if (isMenuOpen || this.#returning || this.#keyboardHeight === 0 || this.#keyboard?.isLent)
      this.#makeRoom();
    // The person has put the keyboard away.
    else this.leave();
  }

  /** A menu is for what was selected when it opened. */
  #followSelection(selection: Selection | null): void {
    const isSame = selectionEquals(selection, this.#selection);
    this.#selection = selection;
    if (this.#isMovingBlocks) return;
    const { selectionUpdateReason, selectionExtraInfo: extraInfo } = this.#state;
    const isTapped =
      selectionUpdateReason === 'uiEvent' && !extraInfo?.[selectionExtraInfo.doNotAttachTextService];
    if (selection && (!isSame || isTapped)) this.closeItemMenu();
  }
}

/** The toolbar of the text, while it is there. */
export const mobileToolbarKey = new ServiceKey<MobileToolbarService>('the toolbar of the text');
