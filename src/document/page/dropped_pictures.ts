import type { DragEvent } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { collapsedAt } from '~/editor/core/selection.ts';
import { pasteContent } from '~/editor/services/clipboard/paste_content.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';

/** For the element around a text: pictures that a mouse drops there are pasted where it points. */
export const takesPictures = (state: EditorState) => ({
  onDragOver(event: DragEvent) {
    if (!event.dataTransfer.types.includes('Files')) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = 'copy';
  },
  onDrop(event: DragEvent) {
    const pictures = [...event.dataTransfer.files];
    if (pictures.length === 0) return;
    event.preventDefault();
    const { services } = state;
    const point = { x: event.clientX, y: event.clientY };
    const place = services.get(EditorServiceKeys.geometry)?.positionAt(point);
    if (!place) return;
    services.get(EditorServiceKeys.keyboardService)?.focus();
    state.selection = collapsedAt(place);
    void pasteContent(state, { text: '', pictures });
  },
});
