/*
 * Puts a copy of one block into a page of its own and shows that page in an editor that can't be
 * edited.
 */
import { useEffect, useState } from 'react';
import { blockTypes } from '~/document/blocks/block_types.ts';
import { textObjects } from '~/document/mentions/text_objects.ts';
import { DocumentEditor } from '~/document/page/document_editor.tsx';
import { Document } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import { Node } from '~/editor/core/node.ts';
import css from './notifications.module.css';

/** A block as it looks in its document, for reading. */
export function BlockPreview({ block }: { block: Node }) {
  // Built in the initializer, so that drawing again keeps the same editor state.
  const [state] = useState(() => {
    // The new page takes a copy as its child, not the caller's node.
    const page = new Node({ type: 'page', children: [block.copyWith()] });
    return new EditorState(new Document(page), { blockTypes, textObjects });
  });
  // This component made the state, so it also disposes of it on unmount.
  useEffect(() => () => state.dispose(), [state]);
  return (
    <div className={css.block}>
      <DocumentEditor editorState={state} name="" editable={false} shrinkWrap padding="0" />
    </div>
  );
}
