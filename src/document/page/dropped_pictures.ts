import type { DragEvent } from 'react';
import type { EditorState } from '~/editor/core/editor_state.ts';
import { collapsedAt } from '~/editor/core/selection.ts';
import { pasteContent } from '~/editor/services/clipboard/paste_content.ts';
import { EditorServiceKeys } from '~/editor/services/editor_service_keys.ts';

/** For the element around a text: pictures that a mouse drops there are pasted where it points. */
export const takesPictures = (state: EditorState) => ({
  onDragOver(event: DragEvent) {
    if (!event.dataTransfer.types.some((type) => type === 'Files' || type === pictureOfPage)) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = 'copy';
  },
  onDrop(event: DragEvent) {
    const { files, types } = event.dataTransfer;
    const pictures = [...files];
    const html = types.includes(pictureOfPage) ? event.dataTransfer.getData('text/html') : '';
    if (pictures.length === 0 && !html) return;
    event.preventDefault();
    const { services } = state;
    const point = { x: event.clientX, y: event.clientY };
    const place = services.get(EditorServiceKeys.geometry)?.positionAt(point);
    if (!place) return;
    services.get(EditorServiceKeys.keyboardService)?.focus();
    state.selection = collapsedAt(place);
    void pasteContent(state, { text: '', html, pictures });
  },
});

/** Firefox gives this type for a picture that is dragged from a web page, and only its HTML instead of a file. */
const pictureOfPage = 'application/x-moz-file-promise';
