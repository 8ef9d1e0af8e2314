import { logError } from '~/bridge/log.ts';
import { isPackaged } from './packaged.ts';

/**
 * Gives a file to the person: the browser downloads it, the phone asks where it should go. False when
 * it couldn't be written. Who closes the phone's question knows that it went nowhere.
 */
export async function saveFile(name: string, content: Blob): Promise<boolean> {
  if (isPackaged()) return shareFile(name, content);
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), timeToRead);
  return true;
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
