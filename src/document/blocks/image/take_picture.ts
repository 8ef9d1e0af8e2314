import { logError } from '~/bridge/log.ts';
import { writeClipboard } from '~/platform/clipboard.ts';
import { saveFile } from '~/platform/files.ts';
import { openLink } from '~/platform/links.ts';
import { loadPicture } from '~/platform/pictures/load_picture.ts';
import { isStoredPicture } from '~/platform/pictures/picture_store.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';

export async function copyPictureLink(address: string): Promise<void> {
  const isCopied = await writeClipboard({ text: address });
  showMessage(t(isCopied ? 'document.plugins.image.copiedToPasteBoard' : 'message.failed'));
}

/**
 * Saves the picture as a file, with the name that an exported page has for it. One that its site shows but doesn't let
 * other pages read opens in the browser, to be saved there.
 */
export async function savePicture(source: string): Promise<void> {
  const found = await loadPicture(source).catch(logError);
  const isGiven =
    found instanceof Blob ? await saveFile(nameOf(source, found), found) : !!found && openLink(found);
  if (!isGiven) showMessage(t(found ? 'message.failed' : 'document.imageBlock.unableToLoadImage'));
}

const nameOf = (source: string, picture: Blob): string =>
  isStoredPicture(source) ? source.replace(/^.*\//, '') : `image.${endingOf(picture)}`;

const endingOf = ({ type }: Blob): string => type.replace(/^image\/|[+;].*$/g, '').replace('jpeg', 'jpg');
