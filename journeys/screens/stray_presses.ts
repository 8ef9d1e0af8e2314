import type { Page } from 'playwright-core';

/**
 * Finds places where a press wouldn't reach the button that is drawn there: names the button, the place in the window
 * and what lies on top. Tries each icon, word and switch of all buttons and links, in its middle and near its edges,
 * and the space around a button at a row's end.
 */
export const strayPresses = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    type Box = Readonly<Record<'left' | 'top' | 'right' | 'bottom', number>>;
    const told = new Map<Element, string>();
    const nameOf = (element: Element | null) => {
      if (!element) return 'nothing';
      const words = (element.ariaLabel || element.textContent!.trim()).slice(0, 60);
      return words ? `“${words}” (${element.localName})` : element.outerHTML.slice(0, 200);
    };
    const isDrawn = (element: Element) =>
      !element.closest('[inert]') &&
      element.checkVisibility({ opacityProperty: true, visibilityProperty: true });

    /** The part of a box that is visible in the window and in the ancestors of `within` that clip it. */
    const inSight = (box: Box, within: Element): Box | undefined => {
      const seen = { left: 0, top: 0, right: innerWidth, bottom: innerHeight };
      const cut = ({ left, top, right, bottom }: Box) => {
        seen.left = Math.max(seen.left, left);
        seen.top = Math.max(seen.top, top);
        seen.right = Math.min(seen.right, right);
        seen.bottom = Math.min(seen.bottom, bottom);
      };
      cut(box);
      for (let at: Element | null = within; at; at = at.parentElement) {
        const { overflow, position } = getComputedStyle(at);
        if (overflow !== 'visible') cut(at.getBoundingClientRect());
        if (position === 'fixed') break;
      }
      return seen.right - seen.left > 8 && seen.bottom - seen.top > 8 ? seen : undefined;
    };

    /** The boxes of icons, lines of text and other leaves in an element. */
    const drawingsIn = (element: Element): Box[] => {
      const found: Box[] = [];
      const { SHOW_ELEMENT, SHOW_TEXT, FILTER_REJECT, FILTER_ACCEPT } = NodeFilter;
      const walker = document.createTreeWalker(element, SHOW_ELEMENT | SHOW_TEXT, ({ parentElement }) =>
        parentElement!.closest('svg') ? FILTER_REJECT : FILTER_ACCEPT,
      );
      for (let node = walker.nextNode(); node; node = walker.nextNode()) {
        const part = node instanceof Element ? node : undefined;
        const isLeaf = part ? part.matches('svg') || !part.hasChildNodes() : node.nodeValue!.trim() !== '';
        const drawn = part ?? node.parentElement!;
        if (!isLeaf || !isDrawn(drawn)) continue;
        const range = document.createRange();
        range.selectNode(node);
        for (const box of part ? [part.getBoundingClientRect()] : range.getClientRects()) {
          const seen = inSight(box, drawn);
          if (seen) found.push(seen);
        }
      }
      return found;
    };

    /** Whether something painted lies over the thing, which then isn't to be seen. */
    const isHidden = (thing: Element, top: Element) => {
      for (let at: Element | null = top; at && !at.contains(thing); at = at.parentElement) {
        const { backgroundColor, backgroundImage } = getComputedStyle(at);
        const isClear = /^transparent$|[,/] 0\)$/.test(backgroundColor) && backgroundImage === 'none';
        if (!isClear || at.matches('img')) return true;
      }
      return false;
    };

    /** The row or card that a button covers with its `::after`, as all of that answers to a press; else the button. */
    const groundOf = (button: HTMLElement) => {
      const isSpread =
        getComputedStyle(button).position === 'static' &&
        getComputedStyle(button, '::after').position === 'absolute';
      return (isSpread && button.offsetParent) || button;
    };

    const buttons = [...document.querySelectorAll<HTMLElement>('button:enabled, a[href]')].filter(
      (button) => {
        const { left, top, right, bottom } = button.getBoundingClientRect();
        return right > 0 && bottom > 0 && left < innerWidth && top < innerHeight && isDrawn(button);
      },
    );
    for (const button of buttons) {
      const ground = groundOf(button);
      const press = (x: number, y: number, wanted = button) => {
        const top = document.elementFromPoint(x, y);
        if (top && (wanted.contains(top) || isHidden(ground, top))) return;
        const other = top?.closest('button, a, input, textarea, [role], [tabindex]');
        // A smaller button inside the row is checked by itself.
        if (wanted === button && other && other !== ground && ground.contains(other)) return;
        const place = `${Math.round(x)}, ${Math.round(y)}`;
        if (!told.has(wanted))
          told.set(wanted, `${nameOf(wanted)}, pressed at ${place}: on top is ${nameOf(top)}`);
      };
      for (const { left, top, right, bottom } of drawingsIn(ground)) {
        const [x, y] = [(left + right) / 2, (top + bottom) / 2];
        for (const at of [x, left + 2, right - 2]) press(at, y);
        for (const at of [top + 2, bottom - 2]) press(x, at);
      }
      if (ground === button) continue;
      const row = ground.getBoundingClientRect();
      const isReversed = getComputedStyle(ground).direction === 'rtl';
      const atEnd = buttons.find((other) => {
        const { left, right, top, bottom } = other.getBoundingClientRect();
        const isBeside = isReversed ? left - row.left < 24 : row.right - right < 24;
        return (
          other !== button &&
          ground.contains(other) &&
          isBeside &&
          top < row.bottom - 8 &&
          bottom > row.top + 8
        );
      });
      const seen = atEnd && inSight(atEnd.getBoundingClientRect(), atEnd);
      if (!seen) continue;
      const y = (seen.top + seen.bottom) / 2;
      for (const x of isReversed ? [row.left + 2, seen.right + 4] : [row.right - 2, seen.left - 4])
        press(x, y, atEnd);
    }
    return [...told.values()];
  });
