import { ServiceKey, services } from '~/base/services.ts';

/**
 * The address that may be opened for a text from outside: web pages, e-mail and phone numbers only, so that no text can
 * run code or reach into the device. A text without a scheme is read as an e-mail address or a phone number where it
 * looks like one, else as a web page.
 */
export function toOpenableAddress(text: string): string | undefined {
  const address = text.trim();
  // "localhost:8000" names a port, not a scheme.
  const hasScheme = /^(https?|mailto|tel):/i.test(address) || /^[a-z][a-z\d+.-]*:(?!\d)/i.test(address);
  const complete = hasScheme ? address : (mailTo(address) ?? phoneAt(address) ?? `http://${address}`);
  if (!address || !URL.canParse(complete)) return undefined;
  const { href, protocol } = new URL(complete);
  return ['http:', 'https:', 'mailto:', 'tel:'].includes(protocol) ? href : undefined;
}

/** "ada@example.org". To a browser it would be a web page, and Ada the name to sign in with. */
const mailTo = (text: string): string | undefined =>
  /^[^\s@:/?#]+@[^\s@:/?#]+\.[^\s@:/?#.]+$/.test(text) ? `mailto:${text}` : undefined;

/** Recognizes phone numbers as "+351 912 345 678" and "(030) 123-4567", but no plain numbers, dates or IP addresses. */
function phoneAt(text: string): string | undefined {
  const isAbroad = text.startsWith('+');
  const number = (isAbroad ? text.replace('(0)', '') : text).replace(/[\s()./-]/g, '');
  const isPhone = isAbroad
    ? /^\+\d{7,15}$/.test(number)
    : /^\d{9,15}$/.test(number) && /^[(0]|^\d+[\s-]/.test(text);
  return isPhone ? `tel:${number}` : undefined;
}

/** No browser opens a longer one. */
export const longestAddress = 2083;

/**
 * Whether somebody who is asked for a link has given one. A mere word or number is none, though a browser would try it:
 * it reads "12.50" as 12.0.0.50.
 */
export function isLinkAddress(text: string): boolean {
  const address = toOpenableAddress(text);
  if (!address || address.length > longestAddress) return false;
  if (!address.startsWith('http') || /^\s*https?:/i.test(text)) return true;
  const { hostname } = new URL(address);
  const isNumber = /^[\d.]+$/.test(hostname);
  return isNumber ? text.includes(hostname) : /^\[|^localhost$|\.[a-z][\w-]*\.?$/.test(hostname);
}

/**
 * Opens an address that belongs to the app itself within the app, and returns whether it was one. Set by the launch,
 * which knows the pages.
 */
export const openInPlaceKey = new ServiceKey<(address: string) => boolean>('the way to the app’s own pages', {
  make: () => () => false,
});

/**
 * Opens a link outside the app, unless it leads to one of its own pages. The page that opens gets no access to the app,
 * and isn't told its address. False when nothing was opened: the address isn't allowed, or the browser wants a tap
 * before it opens a window.
 */
export function openLink(text: string): boolean {
  const address = toOpenableAddress(text);
  if (!address) return false;
  if (services.get(openInPlaceKey)(address)) return true;
  if (/^(mailto|tel):/.test(address)) {
    // Another program takes these: a window of their own would stay empty.
    const link = document.createElement('a');
    link.href = address;
    link.click();
    return true;
  }
  if (navigator.userActivation?.isActive === false) return false;
  window.open(address, '_blank', 'noreferrer');
  return true;
}
