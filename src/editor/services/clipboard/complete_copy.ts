import { attributeOf } from '~/editor/core/attributes.ts';
import type { BlockTypes } from '~/editor/core/block_types.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import type { CopiedBlocks } from '~/editor/formats/copied_blocks.ts';
import { blocksToClipboardHtml } from '~/editor/formats/html/in_app_json.ts';
import { listedTextOf, plainTextOf } from '~/editor/formats/plain_text.ts';
import { formsOf, readForms } from '~/editor/formats/written_forms.ts';
import { type ClipboardContent, writeWhenWhole } from '~/platform/clipboard.ts';
import { addressWithPicture } from '~/platform/pictures/picture_in_address.ts';
import { largestPicture } from '~/platform/pictures/picture_limits.ts';
import { isStoredPicture, readStoredPicture } from '~/platform/pictures/picture_store.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { t } from '~/ui_kit/translations/index.ts';

type MarkedBlocks = CopiedBlocks & { readonly mark: string };
export type CopiedContent = ClipboardContent & { readonly copied: MarkedBlocks };

/** The blocks in all forms. `written` are the same ones with more in them, for other programs. */
export const contentOf = (
  copied: MarkedBlocks,
  types: BlockTypes,
  written: readonly Node[] = copied.blocks,
): CopiedContent => {
  const text = listedTextOf(written, types);
  const words = plainTextOf(written, types);
  const html = blocksToClipboardHtml({ ...copied, ...(words !== text && { words }) }, types, written);
  return { text, html, mark: copied.mark, copied };
};

/** In milliseconds. Who copies something is soon in the other program. */
const patience = 1000;

/**
 * What other programs get, with all that has to be read for them first: the rows of tables, and the device's own pictures.
 * Undefined where there is nothing of the kind. The person is told what wasn't there in time.
 */
export function wholeCopy(
  { blockTypes }: EditorState,
  { copied }: CopiedContent,
): Promise<CopiedContent> | undefined {
  const isIncomplete = (block: Node): boolean =>
    ownPictureOf(block) !== null ||
    formsOf(blockTypes, block).readForms !== undefined ||
    block.children.some(isIncomplete);
  if (!copied.blocks.some(isIncomplete)) return undefined;
  const read = async () => {
    const signal = AbortSignal.timeout(patience);
    const written = copied.blocks.map((block) => block.copyWith());
    const [told] = await Promise.all([
      readForms(written, blockTypes, signal),
      putPicturesInto(written, signal),
    ]);
    for (const sentence of told) showMessage(sentence);
    return contentOf(copied, blockTypes, written);
  };
  return read();
}

/** After an event that has brought to the clipboard what was there at once. */
export async function completeCopy(state: EditorState, content: CopiedContent): Promise<void> {
  const whole = wholeCopy(state, content);
  if (!whole) return;
  // What the event brings comes first. Browsers still take the rest for the person's own doing.
  await new Promise((resolve) => setTimeout(resolve));
  const isWritten = await writeWhenWhole(content, whole);
  if (!isWritten && (await whole).text !== content.text) showMessage(t('grid.row.notAllRead'));
}

function ownPictureOf({ type, attributes }: Node): string | null {
  const url = type === 'image' ? attributeOf(attributes, 'url') : null;
  return typeof url === 'string' && isStoredPicture(url) ? url : null;
}

/** Nobody else can read what the app keeps itself. Those that would be too much for a clipboard stay out. */
async function putPicturesInto(blocks: readonly Node[], signal: AbortSignal): Promise<void> {
  let room = 2 * largestPicture;
  const putIn = async (block: Node): Promise<void> => {
    const name = ownPictureOf(block);
    const picture = name && !signal.aborted ? await readStoredPicture(name) : undefined;
    if (picture && picture.size <= room) {
      room -= picture.size;
      block.updateAttributes({ url: await addressWithPicture(picture) });
    }
    for (const child of block.children) await putIn(child);
  };
  for (const block of blocks) await putIn(block);
}
