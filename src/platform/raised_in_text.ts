import { isReadOnLine, loweredSigns, raisedSigns, rise } from '~/base/writing/raised_signs.ts';
import { withoutBlanks } from './clipboard.ts';

/**
 * A page's plain text with its raised and lowered digits as signs of their own: it says 106 for 10⁶. One that has other
 * words than the page stays as it is.
 */
export function withRaisedDigits(text: string, page: HTMLElement): string {
  const letters = withoutBlanks(text);
  if (withoutBlanks(page.textContent) !== letters) return text;
  for (const element of page.querySelectorAll<HTMLElement>('sup, sub, span')) {
    const signs = signsFor(element);
    if (signs && !isReadOnLine(element.textContent)) element.textContent = rise(element.textContent, signs);
  }
  const written = [...withoutBlanks(page.textContent)];
  if (written.length !== [...letters].length) return text;
  let at = 0;
  return text.replace(/\S/gu, () => written[at++]!);
}

function signsFor({ tagName, style }: HTMLElement): ReadonlyMap<string, string> | undefined {
  if (tagName === 'SUP' || style.verticalAlign === 'super') return raisedSigns;
  return tagName === 'SUB' || style.verticalAlign === 'sub' ? loweredSigns : undefined;
}
