/*
 * Opens the sample lines as plain text in a CodeMirror editor and times it, with the theme applied
 * before the clock starts so that only building and showing the editor counts.
 */
import { EditorView, minimalSetup } from 'codemirror';
import { applyTheme } from '~/ui_kit/theme/apply_theme.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { lines, timeOpening } from './sample_text.ts';

applyTheme(defaultTheme, 'light');
const looks = EditorView.theme({
  '&': { height: '100%' },
  '.cm-content': { font: '16px/1.5 var(--font)', padding: '0 20px' },
  '.cm-line': { padding: '4px 0' },
});
timeOpening(
  () =>
    new EditorView({
      doc: lines.join('\n'),
      parent: document.getElementById('root')!,
      extensions: [minimalSetup, EditorView.lineWrapping, looks],
    }),
);
