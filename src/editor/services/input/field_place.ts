import css from './text_input.module.css';

/**
 * Whether the hidden field lies behind the caret's text, where the browser's marks for misspelled words show
 * through. Safari on an iPhone or iPad, which calls itself a Mac, may draw a caret and handles of its own
 * there: until somebody has seen that it doesn't, the field stays small and unseen.
 */
const liesBehindText = () =>
  !/iPhone|iPad/.test(navigator.userAgent) &&
  !(navigator.userAgent.includes('Mac') && navigator.maxTouchPoints > 1);

/**
 * Puts the field behind the text of the caret's block, its letters beneath those on the page. Of code it lies only
 * behind the caret's line. Where that can't be, it stands beside the caret, and moves with each letter. The caret is
 * given from the document's top left.
 */
export function placeField(
  field: HTMLElement,
  caret: DOMRectReadOnly | null,
  text: HTMLElement | null,
  isCode: boolean,
): void {
  const looks = caret && text && liesBehindText() ? looksOf(text, isCode) : null;
  field.classList.toggle(css.behindText!, looks !== null);
  if (looks) {
    const origin = field.parentElement!.getBoundingClientRect();
    const box = text!.getBoundingClientRect();
    Object.assign(field.style, looks, {
      translate: `${box.left - origin.left}px ${isCode ? caret!.top : box.top - origin.top}px`,
      inlineSize: `${box.width}px`,
      blockSize: `${isCode ? caret!.height : box.height}px`,
    });
  } else if (caret) {
    field.style.cssText = `translate: ${caret.left}px ${caret.top}px; block-size: ${caret.height}px`;
  }
}

/** What gives each letter its place. Null where the letters are of several kinds: a field has only one. */
function looksOf(text: HTMLElement, isCode: boolean): Partial<CSSStyleDeclaration> | null {
  const { font, letterSpacing, padding, paddingInline, textAlign, direction } = getComputedStyle(text);
  const looks = { font, letterSpacing, textAlign, direction, textIndent: `${-blankWidth(font)}px` };
  if (isCode) return { ...looks, padding: `0 ${paddingInline}` };
  const isOfOneKind = (run: HTMLElement) =>
    'outsideText' in run.dataset || (!run.dataset.textLength && getComputedStyle(run).font === font);
  if (![...text.querySelectorAll<HTMLElement>(':scope > :not(br)')].every(isOfOneKind)) return null;
  return { ...looks, padding };
}

let measuring: CanvasRenderingContext2D | undefined;

/** The field has a blank before the text, which must take no room there. */
function blankWidth(font: string): number {
  measuring ??= document.createElement('canvas').getContext('2d')!;
  measuring.font = font;
  return measuring.measureText(' ').width;
}
