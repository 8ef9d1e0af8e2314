import { makeSuccess } from '~/base/result.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { BlockTypes } from '~/editor/core/block_types.ts';
import type { Document } from '~/editor/core/document.ts';
import type { Node } from '~/editor/core/node.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import { documentToMarkdown } from '~/editor/formats/markdown/write_markdown.ts';
import { readForms } from '~/editor/formats/written_forms.ts';
import { isStoredPicture } from '~/platform/pictures/picture_store.ts';
import { blockTypes } from '../blocks/block_types.ts';
import { image, pictureOf } from '../blocks/image/image.ts';
import { loadMentionedPages } from '../mentions/page/mentioned_pages.ts';
import { textObjects } from '../mentions/text_objects.ts';
import { documentFromData } from '../session/document_from_data.ts';
import { openedDocument } from '../session/document_session.ts';

type MarkdownFile = {
  readonly text: string;
  /** Messages for the person about tables that aren't whole. */
  readonly told: ReadonlySet<string>;
  /** Whether the text only names some pictures, which are on this device alone. */
  readonly lacksPictures: boolean;
};

/** The text of a page as Markdown. Throws when the stored page is damaged. */
export async function exportViewAsMarkdown(documentId: string): Promise<CoreResult<MarkdownFile>> {
  const document = await readDocument(documentId);
  if (document.kind === 'failure') return document;
  const types = new BlockTypes(blockTypes, textObjects);
  await loadMentionedPages(document.value);
  const told = await readForms([document.value.root], types);
  return makeSuccess({
    text: documentToMarkdown(document.value, types),
    told,
    lacksPictures: [...nodesBetween(document.value.root)].some(isOnDeviceAlone),
  });
}

const isOnDeviceAlone = (node: Node): boolean => node.type === image.type && isStoredPicture(pictureOf(node));

/** Of an open page all counts that people see there, stored or not. A closed one stays closed. */
async function readDocument(documentId: string): Promise<CoreResult<Document>> {
  const opened = await openedDocument(documentId);
  if (opened) return makeSuccess(opened);
  const stored = await send('GetDocumentData', { documentId });
  return stored.kind === 'failure' ? stored : makeSuccess(documentFromData(stored.value));
}
