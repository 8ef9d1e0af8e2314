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
  // The download reads the address after the click has ended.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  return true;
}

async function shareFile(name: string, content: Blob): Promise<boolean> {
  try {
    const [{ Directory, Filesystem }, { Share }] = await Promise.all([
      import('@capacitor/filesystem'),
      import('@capacitor/share'),
    ]);
    const data = await base64Of(content);
    const { uri } = await Filesystem.writeFile({ path: name, data, directory: Directory.Cache });
    await Share.share({ files: [uri] });
    return true;
  } catch (error) {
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
