import { createRoot } from 'react-dom/client';
import { documentFromJson } from '~/editor/core/document.ts';
import { createTransaction, EditorState } from '~/editor/core/editor_state.ts';
import { caretAt } from '~/editor/core/selection.ts';
import { standardBlockComponentBuilders } from '~/editor/services/blocks/standard_block_component_builders.ts';
import { EditorWidget } from '~/editor/services/view/editor_widget.tsx';
import { applyTheme } from '~/ui_kit/theme/apply_theme.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';

applyTheme(defaultTheme, 'light');

const count = Number(new URLSearchParams(location.search).get('blocks'));
const json = {
  document: {
    type: 'page',
    children: Array.from({ length: count }, (_, index) => ({
      type: 'paragraph',
      data: { delta: [{ insert: `Paragraph ${index} with a few words in it, and some more of them.` }] },
    })),
  },
};

const start = performance.now();
const state = new EditorState(documentFromJson(json));
createRoot(document.getElementById('root')!).render(
  <EditorWidget editorState={state} name="Typing" blockComponentBuilders={standardBlockComponentBuilders} />,
);
requestAnimationFrame(() =>
  setTimeout(() => {
    Object.assign(window, { opened: performance.now() - start });
  }),
);
Object.assign(window, {
  state,
  type: () => {
    const t = createTransaction(state);
    const at = state.selection ?? caretAt([2], 5);
    t.insertText(state.getNodeAtPath(at.start.path)!, at.start.offset, 'x');
    state.apply(t);
  },
});
