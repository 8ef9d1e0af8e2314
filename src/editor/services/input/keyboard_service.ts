/** The hidden text field that stands for the phone's input method, and the keys. */
export interface KeyboardService {
  /**
   * Takes the focus, and shows the soft keyboard. To be called within the tap or key of a user: phones
   * show no keyboard otherwise.
   */
  focus(): void;
  /** Lets go of the focus and hides the soft keyboard. The selection stays. */
  closeKeyboard(): void;
  /** Whether a page, sheet or dialog over the text has the focus. It comes back when that closes. */
  readonly isLent: boolean;
  /**
   * Keeps the selection while the focus is elsewhere, in a menu or sheet of the editor's own. Answers
   * with its release, to be called once; the focus then comes back.
   */
  keepFocus(): () => void;
}
