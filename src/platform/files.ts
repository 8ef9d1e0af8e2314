import { logError } from '~/bridge/log.ts';
import { isPackaged } from './packaged.ts';

/**
 * Gives a file to the person: the browser downloads it, the phone asks where it should go. False when
 * it couldn't be written. Who closes the phone's question knows that it went nowhere.
 */
export async function saveFile(name: string, content: Blob): Promise<boolean | 'downloaded'> {
  if (isPackaged()) return shareFile(name, content);
  const file = new File([content], name, { type: content.type });
  // In an app on an iPhone's home screen, a download would open over the app without a way back.
  if (isOnHomeScreen() && navigator.canShare?.({ files: [file] })) return handOver(file);
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), timeToRead);
  return 'downloaded';
}

/** Whether the app was opened from an iPhone's home screen. */
const isOnHomeScreen = () => (navigator as { standalone?: boolean }).standalone === true;

let offer = async (_name: string): Promise<boolean> => false;

/** Sets how a file is offered to the person, with a button. The function answers whether that was tapped. */
export const offerFilesBy = (offerer: typeof offer): void => {
  offer = offerer;
};

async function handOver(file: File): Promise<boolean> {
  try {
    await navigator.share({ files: [file] });
    return true;
  } catch (error) {
    const { name } = error as Error;
    // The question was closed.
    if (name === 'AbortError') return true;
    // Safari asks only right after a tap, and the file took longer.
    if (name === 'NotAllowedError') return (await offer(file.name)) ? handOver(file) : true;
    logError(error);
    return false;
  }
}

/** A download, or the program that was given the file, reads it after that has been answered. */
const timeToRead = 60_000;

async function shareFile(name: string, content: Blob): Promise<boolean> {
  let remove = async () => {};
  try {
    const [{ Directory, Filesystem }, { Share }] = await Promise.all([
      import('@capacitor/filesystem'),
      import('@capacitor/share'),
    ]);
    const place = { path: name, directory: Directory.Cache };
    remove = () => Filesystem.deleteFile(place).catch(logError);
    const { uri } = await Filesystem.writeFile({ ...place, data: await base64Of(content) });
    await Share.share({ files: [uri] });
    setTimeout(remove, timeToRead);
    return true;
  } catch (error) {
    void remove();
    if (error instanceof Error && /cancell?ed/i.test(error.message)) return true;
    logError(error);
    return false;
  }
}

const base64Of = (content: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '');
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });
