import { EditorView, minimalSetup } from 'codemirror';
import { applyTheme } from '~/ui_kit/theme/apply_theme.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';

applyTheme(defaultTheme, 'light');
const count = Number(new URLSearchParams(location.search).get('blocks'));
const lines = Array.from(
  { length: count },
  (_, index) => `Paragraph ${index} with a few words in it, and some more of them.`,
);
const start = performance.now();
const view = new EditorView({
  doc: lines.join('\n'),
  parent: document.getElementById('root')!,
  extensions: [
    minimalSetup,
    EditorView.lineWrapping,
    EditorView.theme({
      '&': { height: '100vh', fontSize: '16px' },
      '.cm-content': { fontFamily: 'var(--font)' },
    }),
  ],
});
requestAnimationFrame(() =>
  setTimeout(() => {
    Object.assign(window, { opened: performance.now() - start });
  }),
);
Object.assign(window, {
  view,
  type: () => {
    const at = view.state.selection.main.head || 5;
    view.dispatch({
      changes: { from: at, insert: 'x' },
      selection: { anchor: at + 1 },
      userEvent: 'input.type',
    });
  },
});
