import { softKeyboard } from '~/platform/soft_keyboard.ts';
import type { KeyboardService } from './keyboard_service.ts';

/**
 * Whether it belongs to the buttons that serve the text. They leave the focus there, or the selection would
 * go with it.
 */
export const isTextTool = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest('[data-text-tools]') !== null;

/** Whether the hidden text field has the focus, and with it the phone its keyboard. */
export class FieldFocus implements KeyboardService {
  /** The focus goes and comes back at once: nobody has left the text. */
  isMoving = false;
  readonly #field: HTMLTextAreaElement;
  readonly #keepers = new Set<object>();

  constructor(field: HTMLTextAreaElement) {
    this.#field = field;
  }

  /** Returns what ends it. */
  listen(): () => void {
    const pressed = (event: MouseEvent) => isTextTool(event.target) && event.preventDefault();
    document.addEventListener('mousedown', pressed, { capture: true });
    return () => document.removeEventListener('mousedown', pressed, { capture: true });
  }

  get isHere(): boolean {
    return document.activeElement === this.#field;
  }

  /** Whether a menu has it for a while. */
  get isKept(): boolean {
    return this.#keepers.size > 0;
  }

  /** Whether it is in what has opened over the text: when that closes, the writing goes on. */
  get isLent(): boolean {
    return this.isLentTo(document.activeElement);
  }

  isLentTo(target: EventTarget | null): boolean {
    if (this.#field.closest('[inert]')) return true;
    const dialog = target instanceof Element && target.closest('[role="dialog"]');
    return dialog !== false && dialog !== null && !dialog.contains(this.#field);
  }

  /** Takes it back, unless a menu has it. */
  take(): void {
    if (!this.isHere && !this.isKept) this.enterAnew();
  }

  /** Leaves the field if need be, and enters it. A word that was being composed in it is then done. */
  enterAnew(): void {
    this.isMoving = true;
    this.#field.blur();
    this.#field.focus({ preventScroll: true });
    this.isMoving = false;
  }

  /** The soft keyboard comes up only for a field that is entered anew, on an iPhone even within the very tap. */
  focus(): void {
    if (!this.isHere || softKeyboard().height === 0) this.enterAnew();
  }

  closeKeyboard(): void {
    this.#field.blur();
  }

  keepFocus(): () => void {
    const keeper = {};
    this.#keepers.add(keeper);
    return () => {
      if (this.#keepers.delete(keeper)) this.take();
    };
  }
}
