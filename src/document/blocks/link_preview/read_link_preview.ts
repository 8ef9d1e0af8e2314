/*
 * Turns a page's HTML into the title, description and picture for its card. The meta tags are
 * gathered into a map first; each field then takes the first name that has a value, and is tidied
 * or becomes null.
 */
import { shorten } from '~/base/short_text.ts';
import { type Element, isElement, nodesWithin, parseHtml } from '~/editor/formats/html/parse_html.ts';
import { isLinkAddress } from '~/platform/links.ts';
import type { LinkPreviewData } from './link_preview_data.ts';

/**
 * What a page tells about itself, to whoever links to it. Nothing in the page runs, is loaded or is shown as
 * markup, and nothing else in it is read.
 */
export function readLinkPreview(html: string, address: string): LinkPreviewData {
  // Cut before parsing, so a title within an svg in the body isn't taken for the page's. Without a
  // body tag the whole text is parsed.
  const body = html.search(/<body[\s>]/i);
  const head = [...nodesWithin(parseHtml(body < 0 ? html : html.slice(0, body)).root)].filter(isElement);
  const told = new Map<string, string>();
  for (const { tagName, attrs } of head) {
    if (tagName !== 'meta') continue;
    const attribute = (name: string) => attrs.find((attr) => attr.name === name)?.value;
    const name = (attribute('property') ?? attribute('name'))?.toLowerCase();
    const content = attribute('content')?.trim();
    // The first tag of a name wins. Blank ones are skipped, so an empty og:title still lets the
    // title element speak.
    if (name && content && !told.has(name)) told.set(name, content);
  }
  const first = (...names: string[]) => names.map((name) => told.get(name)).find(Boolean);
  const title = head.find(({ tagName }) => tagName === 'title');
  return {
    title: oneLine(first('og:title', 'twitter:title') ?? textIn(title)),
    description: oneLine(first('og:description', 'twitter:description', 'description')),
    imageUrl: webAddress(first('og:image:secure_url', 'og:image', 'og:image:url', 'twitter:image'), address),
  };
}

const textIn = (element: Element | undefined): string | undefined =>
  element?.childNodes.map((child) => ('value' in child ? child.value : '')).join('');

const oneLine = (text: string | undefined): string | null =>
  shorten(text?.replace(/\s+/g, ' ').trim() ?? '') || null;

function webAddress(text: string | undefined, page: string): string | null {
  // Relative addresses are completed from the page's; what then isn't http or https, such as
  // javascript:, gives null.
  const address = text && URL.canParse(text, page) ? new URL(text, page).href : '';
  return /^https?:/.test(address) && isLinkAddress(address) ? address : null;
}
