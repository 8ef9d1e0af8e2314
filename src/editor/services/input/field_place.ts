import type { Point } from '../geometry/editor_geometry.ts';
import { hasFurtherBlank } from './field_text.ts';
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
  const looks =
    caret && text && liesBehindText() ? looksOf(text, isCode, field.hasAttribute(hasFurtherBlank)) : null;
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
function looksOf(
  text: HTMLElement,
  isCode: boolean,
  hasTwoBlanks: boolean,
): Partial<CSSStyleDeclaration> | null {
  const { font, letterSpacing, padding, paddingInline, textAlign, direction } = getComputedStyle(text);
  // The field has a blank or two before the text, which must take no room there.
  const textIndent = `${-widthOf(hasTwoBlanks ? '  ' : ' ', font)}px`;
  const looks = { font, letterSpacing, textAlign, direction, textIndent };
  if (isCode) return { ...looks, padding: `0 ${paddingInline}` };
  const isOfOneKind = (run: HTMLElement) =>
    'outsideText' in run.dataset || (!run.dataset.textLength && getComputedStyle(run).font === font);
  if (![...text.querySelectorAll<HTMLElement>(':scope > :not(br)')].every(isOfOneKind)) return null;
  return { ...looks, padding };
}

export const isLifted = (field: HTMLElement): boolean => field.classList.contains(css.lifted!);

/** So far a hand that presses a button moves, in pixels. */
const reach = 4;

/**
 * Lays the field above the words at that point of the window, so that the browser takes a press there for one in the
 * field. Where the field doesn't lie behind the point already, it becomes as small as a fingertip, with its caret at
 * the point. Returns a function that ends this.
 */
export function liftField(field: HTMLTextAreaElement, { x, y }: Point): () => void {
  field.classList.add(css.lifted!);
  const { left, right, top, bottom } = field.getBoundingClientRect();
  if (left > x || x >= right || top > y || y >= bottom) {
    const origin = field.parentElement!.getBoundingClientRect();
    const line = field.value.slice(0, field.selectionStart).split('\n').at(-1)!;
    field.classList.remove(css.behindText!);
    Object.assign(field.style, {
      cssText: `translate: ${x - reach - origin.left}px ${y - reach - origin.top}px`,
      inlineSize: `${2 * reach}px`,
      blockSize: `${2 * reach}px`,
    });
    field.style.textIndent = `${reach - widthOf(line, getComputedStyle(field).font)}px`;
  }
  return () => field.classList.remove(css.lifted!);
}

let measuring: CanvasRenderingContext2D | undefined;

function widthOf(text: string, font: string): number {
  measuring ??= document.createElement('canvas').getContext('2d')!;
  measuring.font = font;
  return measuring.measureText(text).width;
}
