import { logError, logWarning } from '~/bridge/log.ts';
import { isPackaged } from './packaged.ts';
import { pictureInAddress } from './pictures/picture_in_address.ts';
import { devicePreferences } from './preferences.ts';

export interface ClipboardContent {
  readonly text: string;
  /** The same with its formatting, for programs that take it. */
  readonly html?: string;
  readonly pictures?: readonly Blob[];
  /** A random word in the formatted text, by which the device knows again what it has written. */
  readonly mark?: string;
}

/** What the app has written last. */
let own: ClipboardContent = { text: '' };

const lastMark = 'lastCopy';

function remember(content: ClipboardContent): void {
  own = content;
  // The app may be opened anew before the paste.
  if (content.mark) devicePreferences().set(lastMark, content.mark).catch(logError);
}

/** Whether it is the mark of what this device has copied last: nobody else could have written it. */
export async function isLastMark(mark: unknown): Promise<boolean> {
  if (typeof mark !== 'string' || !mark) return false;
  // A browser may refuse to keep anything.
  return (
    mark ===
    (own.mark ??
      (await devicePreferences()
        .get(lastMark)
        .catch(() => undefined)))
  );
}

/** Whether a text has the words that the app has copied last. Some programs change the blanks and line breaks. */
export const isLastText = (text: string): boolean => withoutBlanks(text) === withoutBlanks(own.text);
export const withoutBlanks = (text: string): string => text.replace(/\s+/g, '');

/** False when the browser doesn't let the app write. Call it from a tap or key, which browsers ask for. */
export async function writeClipboard(content: ClipboardContent): Promise<boolean> {
  if (writeByEvent(content)) return true;
  const { text, html } = content;
  try {
    if (html === undefined) {
      await navigator.clipboard.writeText(text);
    } else {
      const part = (type: string, value: string) => ({ [type]: new Blob([value], { type }) });
      await navigator.clipboard.write([
        new ClipboardItem({ ...part('text/plain', text), ...part('text/html', html) }),
      ]);
    }
    remember(content);
    return true;
  } catch (error) {
    logError(error);
    return false;
  }
}

/** The copy for which `writeWhenWhole` still waits. */
let coming: ClipboardContent | undefined;

/**
 * Copies content that isn't complete yet: other programs get it once `whole` is there, and a paste within the app gets
 * `begun` until then. Stops when something else is copied meanwhile. False when the browser doesn't let the app write.
 */
export async function writeWhenWhole(
  begun: ClipboardContent,
  whole: Promise<ClipboardContent>,
): Promise<boolean> {
  remember(begun);
  coming = begun;
  const part = async (type: string, pick: (content: ClipboardContent) => string | undefined) => {
    const content = await whole;
    if (own !== begun) throw new Error('Something else has been copied.');
    return new Blob([pick(content) ?? ''], { type });
  };
  const parts = {
    'text/plain': part('text/plain', ({ text }) => text),
    'text/html': part('text/html', ({ html }) => html),
  };
  // A browser that refuses at once never looks at them.
  for (const each of Object.values(parts)) each.catch(() => {});
  try {
    await navigator.clipboard.write([new ClipboardItem(parts)]);
    remember(await whole);
    return true;
  } catch (error) {
    if (own !== begun) return true;
    logWarning(error);
    return false;
  } finally {
    if (coming === begun) coming = undefined;
  }
}

/** Lets the browser copy and answers what it asks for. That needs nobody's leave, but not every browser asks. */
export function writeByEvent(content: ClipboardContent): boolean {
  let isWritten = false;
  const answer = (event: ClipboardEvent) => {
    event.stopImmediatePropagation();
    isWritten = fillClipboard(event, content);
  };
  document.addEventListener('copy', answer, { capture: true });
  const isCopied = document.execCommand('copy');
  document.removeEventListener('copy', answer, { capture: true });
  return isCopied && isWritten;
}

/** Answers a copy or cut event. False when it has no clipboard to give. */
export function fillClipboard(event: ClipboardEvent, content: ClipboardContent): boolean {
  if (!event.clipboardData) return false;
  event.preventDefault();
  event.clipboardData.setData('text/plain', content.text);
  if (content.html !== undefined) event.clipboardData.setData('text/html', content.html);
  remember(content);
  return true;
}

const isPicture = (type: string) => type.startsWith('image/');

/** What a paste event brings. */
export function contentOfEvent({ clipboardData }: ClipboardEvent): ClipboardContent {
  if (coming) return coming;
  const files = [...(clipboardData?.files ?? [])];
  const pictures = files.filter(({ type }) => isPicture(type));
  const text = clipboardData?.getData('text/plain') ?? '';
  return {
    text: pictures.length > 0 && pictures.length === files.length && areNames(text, files) ? '' : text,
    html: clipboardData?.getData('text/html') ?? '',
    pictures,
  };
}

/** Whether a text says only what files are called, or where they are. Some computers copy that along with the files. */
const areNames = (text: string, files: readonly File[]): boolean => {
  const names = text.split(/[\r\n]+/).map((line) => line.replace(/^.*[/\\]/, ''));
  return names.filter(Boolean).join('\n') === files.map(({ name }) => name).join('\n');
};

/**
 * Reads HTML without the browser's clean-up where it can be turned off. That would remove the styles by which word
 * processors mark the items of lists.
 */
const readAsWritten = (clipboard: {
  read: (formats: { unsanitized: string[] }) => Promise<ClipboardItems>;
}): Promise<ClipboardItems> => clipboard.read({ unsanitized: ['text/html'] });

/** Undefined when the person or the browser refuses. Where a paste event brings the content, take it from there. */
export async function readClipboard(): Promise<ClipboardContent | undefined> {
  if (coming) return coming;
  try {
    const items = await readAsWritten(navigator.clipboard);
    const part = async (type: string) => {
      const item = items.find(({ types }) => types.includes(type));
      return item ? await (await item.getType(type)).text() : '';
    };
    const withPicture = items.filter(({ types }) => types.some(isPicture));
    const pictures = withPicture.map((item) => item.getType(item.types.find(isPicture)!));
    return {
      text: await part('text/plain'),
      html: await part('text/html'),
      pictures: await Promise.all(pictures),
    };
  } catch (error) {
    // The web view of some phones never lets a page read; the phone itself does.
    if (isPackaged()) return readPhoneClipboard();
    logError(error);
    return undefined;
  }
}

/** The phone gives one thing: a text alone, or a picture. A text's formatting is known when the app has copied it. */
async function readPhoneClipboard(): Promise<ClipboardContent | undefined> {
  try {
    const { Clipboard } = await import('@capacitor/clipboard');
    const { type, value } = await Clipboard.read();
    if (isPicture(type)) return { text: '', pictures: [pictureInAddress(value)] };
    const text = type.startsWith('text/') ? value : '';
    return text && text === own.text ? own : { text };
  } catch (error) {
    logError(error);
    return undefined;
  }
}
