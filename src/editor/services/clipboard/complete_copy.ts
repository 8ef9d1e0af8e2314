import { attributeOf } from '~/editor/core/attributes.ts';
import type { BlockTypes } from '~/editor/core/block_types.ts';
import type { EditorState } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import { attributesOf } from '~/editor/core/text_operation.ts';
import type { CopiedBlocks } from '~/editor/formats/copied_blocks.ts';
import { blocksToClipboardHtml } from '~/editor/formats/html/in_app_json.ts';
import { listedTextOf, plainTextOf } from '~/editor/formats/plain_text.ts';
import { formsOf, readForms } from '~/editor/formats/written_forms.ts';
import { type ClipboardContent, writeWhenWhole } from '~/platform/clipboard.ts';
import { showMessage } from '~/ui_kit/message_bar/messages.ts';
import { sayLoading } from '~/ui_kit/message_bar/say_loading.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { ownPictureOf, putPicturesInto } from './written_pictures.ts';

type MarkedBlocks = CopiedBlocks & { readonly mark: string };
export type CopiedContent = ClipboardContent & {
  readonly copied: MarkedBlocks;
  /** The blocks as other programs get them. */
  readonly written: readonly Node[];
};

/** The blocks in all forms. `written` are the same ones for other programs, which need more in them, or less. */
export const contentOf = (
  copied: MarkedBlocks,
  types: BlockTypes,
  written: readonly Node[] = copied.blocks,
): CopiedContent => {
  const text = listedTextOf(written, types);
  const words = plainTextOf(written, types);
  const wordsFor = copied.blocks.flatMap((block) => wordsIn(block, types));
  const known = { ...copied, ...(wordsFor.length > 0 && { wordsFor }), ...(words !== text && { words }) };
  return { text, html: blocksToClipboardHtml(known, types, written), mark: copied.mark, copied, written };
};

/** The words of mentions and the like that show something from elsewhere, by its id. */
function wordsIn({ delta, children }: Node, types: BlockTypes): [shown: string, words: string][] {
  const own = delta?.operations.flatMap((run) =>
    types.textObjects.flatMap(({ attribute, shows, toPlainText }): [string, string][] => {
      const value = attributeOf(attributesOf(run), attribute);
      const shown = value === null ? undefined : shows?.(value);
      const words = shown === undefined ? '' : toPlainText(value);
      return words ? [[shown!, words]] : [];
    }),
  );
  return [...(own ?? []), ...children.flatMap((child) => wordsIn(child, types))];
}

/** In milliseconds. The rows of a long table keep the core from all else. */
const timeForRows = 1000;
/** Browsers would wait for longer, but hardly anybody does. */
const timeForPictures = 20_000;

/**
 * What other programs get, with all that has to be read for them first: the rows of tables, and the device's own pictures.
 * Undefined where there is nothing of the kind. The person is told what wasn't there in time.
 */
export function wholeCopy(
  { blockTypes }: EditorState,
  content: CopiedContent,
): Promise<CopiedContent> | undefined {
  const isIncomplete = (block: Node): boolean =>
    ownPictureOf(block) !== null ||
    formsOf(blockTypes, block).readForms !== undefined ||
    block.children.some(isIncomplete);
  if (!content.written.some(isIncomplete)) return undefined;
  const read = async () => {
    const written = content.written.map((block) => block.copyWith());
    const [told, hasPictures] = await Promise.all([
      readForms(written, blockTypes, AbortSignal.timeout(timeForRows)),
      putPicturesInto(written, AbortSignal.timeout(timeForPictures)),
    ]);
    if (!hasPictures) told.add(t('editor.picturesNotCopied'));
    for (const sentence of told) showMessage(sentence);
    return contentOf(content.copied, blockTypes, written);
  };
  return sayLoading(read());
}

/** Writes the whole copy to the clipboard after a copy event, which could only bring what was there at once. */
export async function completeCopy(state: EditorState, content: CopiedContent): Promise<void> {
  const whole = wholeCopy(state, content);
  if (!whole) return;
  // The event's own content has to come first. Right after it, browsers still allow the app to write.
  await new Promise((resolve) => setTimeout(resolve));
  if (await writeWhenWhole(content, whole)) return;
  if ((await whole).text !== content.text) showMessage(t('grid.row.notAllRead'));
  if (content.written.some(holdsOwnPicture)) showMessage(t('editor.picturesNotCopied'));
}

const holdsOwnPicture = (block: Node): boolean =>
  ownPictureOf(block) !== null || block.children.some(holdsOwnPicture);
