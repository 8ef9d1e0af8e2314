import type { ClipboardEvent } from 'react';
import { addressFromOutside } from '~/editor/formats/address.ts';

/** Of a link that is pasted, its address counts here. The browser would bring its words, which lead nowhere. */
export function pasteAddress(event: ClipboardEvent<HTMLElement>): void {
  const html = event.clipboardData.getData('text/html');
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  const link = body.querySelector('a');
  if (!link || link.textContent.trim() !== body.textContent.trim()) return;
  const address = addressFromOutside(link.getAttribute('href') ?? '');
  if (address === null) return;
  event.preventDefault();
  document.execCommand('insertText', false, address);
}
