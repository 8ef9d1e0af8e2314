import { logError } from '~/bridge/log.ts';
import { isPackaged } from './packaged.ts';

export interface ClipboardContent {
  readonly text: string;
  /** The same with its formatting, for programs that take it. */
  readonly html?: string;
}

/** False when the browser doesn't let the app write. Call it from a tap or key, which browsers ask for. */
export async function writeClipboard({ text, html }: ClipboardContent): Promise<boolean> {
  try {
    if (html === undefined) {
      await navigator.clipboard.writeText(text);
    } else {
      const part = (type: string, content: string) => ({ [type]: new Blob([content], { type }) });
      await navigator.clipboard.write([
        new ClipboardItem({ ...part('text/plain', text), ...part('text/html', html) }),
      ]);
    }
    return true;
  } catch (error) {
    logError(error);
    return false;
  }
}

/** Undefined when the person or the browser refuses. Where a paste event brings the content, take it from there. */
export async function readClipboard(): Promise<ClipboardContent | undefined> {
  try {
    const [item] = await navigator.clipboard.read();
    const part = async (type: string) =>
      item?.types.includes(type) ? await (await item.getType(type)).text() : undefined;
    return { text: (await part('text/plain')) ?? '', html: await part('text/html') };
  } catch (error) {
    // The web view of some phones never lets a page read; the phone itself does.
    if (isPackaged()) return readPhoneClipboard();
    logError(error);
    return undefined;
  }
}

async function readPhoneClipboard(): Promise<ClipboardContent | undefined> {
  try {
    const { Clipboard } = await import('@capacitor/clipboard');
    const { type, value } = await Clipboard.read();
    return { text: type.startsWith('text/') ? value : '' };
  } catch (error) {
    logError(error);
    return undefined;
  }
}
