import { makeSuccess } from '~/base/result.ts';
import { type CoreResult, send } from '~/bridge/dispatch.ts';
import { BlockTypes } from '~/editor/core/block_types.ts';
import type { Document } from '~/editor/core/document.ts';
import { documentToMarkdown } from '~/editor/formats/markdown/write_markdown.ts';
import { blockTypes } from '../blocks/block_types.ts';
import { loadMentionedPages } from '../mentions/page/mentioned_pages.ts';
import { textObjects } from '../mentions/text_objects.ts';
import { documentFromData } from '../session/document_from_data.ts';
import { openedDocument } from '../session/document_session.ts';

/** The text of a page as Markdown. Throws when the stored page is damaged. */
export async function exportViewAsMarkdown(documentId: string): Promise<CoreResult<string>> {
  const document = await readDocument(documentId);
  if (document.kind === 'failure') return document;
  await loadMentionedPages(document.value);
  return makeSuccess(documentToMarkdown(document.value, new BlockTypes(blockTypes, textObjects)));
}

/** Of an open page all counts that people see there, stored or not. A closed one stays closed. */
async function readDocument(documentId: string): Promise<CoreResult<Document>> {
  const opened = await openedDocument(documentId);
  if (opened) return makeSuccess(opened);
  const stored = await send('GetDocumentData', { documentId });
  return stored.kind === 'failure' ? stored : makeSuccess(documentFromData(stored.value));
}
