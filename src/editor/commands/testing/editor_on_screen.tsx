import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { expect } from 'vitest';
import { cdp } from 'vitest/browser';
import { blockComponentBuilderMap } from '~/document/blocks/block_component_builder_map.ts';
import { blockTypes } from '~/document/blocks/block_types.ts';
import { documentFromJson } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { nodesBetween } from '~/editor/core/node_iterator.ts';
import { isCollapsed, type Selection } from '~/editor/core/selection.ts';
import { applyTheme } from '~/ui_kit/theme/apply_theme.ts';
import { defaultTheme } from '~/ui_kit/theme/built_in_themes.ts';
import { hasFurtherBlank } from '../../services/input/field_text.ts';
import { EditorWidget } from '../../services/view/editor_widget.tsx';
import { standardCharacterShortcuts } from '../standard_character_shortcuts.ts';
import { standardCommandShortcuts } from '../standard_command_shortcuts.ts';

type Options = ConstructorParameters<typeof EditorState>[1];

/** An editor on the page, with the keyboard in it. */
export class EditorOnScreen {
  readonly state: EditorState;
  readonly close: () => void;

  constructor(blocks: readonly NodeJson[], options?: Options) {
    applyTheme(defaultTheme, 'light');
    this.state = new EditorState(documentFromJson({ document: { type: 'page', children: blocks } }), {
      blockTypes,
      ...options,
    });
    const host = document.body.appendChild(document.createElement('div'));
    host.style.cssText = 'position: fixed; inset: 0; background: var(--page)';
    const root = createRoot(host);
    flushSync(() =>
      root.render(
        <EditorWidget
          editorState={this.state}
          name="Page"
          blockComponentBuilders={blockComponentBuilderMap}
          commandShortcuts={standardCommandShortcuts}
          characterShortcuts={standardCharacterShortcuts}
        />,
      ),
    );
    this.close = () => {
      root.unmount();
      host.remove();
      this.state.dispose();
    };
  }

  get field(): HTMLTextAreaElement {
    return document.querySelector('textarea')!;
  }

  get blocks(): readonly NodeJson[] {
    return this.state.document.root.toJson().children ?? [];
  }

  /** The texts of the document in reading order. */
  get texts(): string[] {
    return [...nodesBetween(this.state.document.root)].flatMap(({ delta }) => delta?.toPlainText() ?? []);
  }

  /** Puts the caret or a selection somewhere as a tap does. */
  async select(selection: Selection): Promise<void> {
    await this.state.updateSelectionWithReason(selection, { reason: 'uiEvent' });
  }

  /** What the screen shows must be what the document says: every text, and the caret's place. */
  async checkScreen(): Promise<void> {
    // A font that has just come moves the letters, and then the caret.
    await document.fonts.ready;
    await nextFrame();
    const lines = [...document.querySelectorAll<HTMLElement>('article [class*="_text_"][dir]')];
    expect(lines.map(textShownIn)).toEqual(this.texts);
    const { selection } = this.state;
    if (!selection || !isCollapsed(selection)) return;
    const node = this.state.getNodeAtPath(selection.start.path)!;
    const blanks = this.field.hasAttribute(hasFurtherBlank) ? '  ' : ' ';
    expect(this.field.value).toBe(`${blanks}${node.delta?.toPlainText() ?? ''}`);
    if (!node.delta) return;
    expect(this.field.selectionStart).toBe(selection.start.offset + blanks.length);
    const textNodes = [...nodesBetween(this.state.document.root)].filter(({ delta }) => delta);
    const line = lines[textNodes.indexOf(node)]!;
    const caret = document.querySelector('[class*="_caret_"]')!.getBoundingClientRect();
    const place = boxAt(line, selection.start.offset);
    expect(Math.abs(caret.left + 1 - place.left), 'the caret beside its letter').toBeLessThan(2);
    expect(caret.top < place.bottom && caret.bottom > place.top, 'the caret on its line').toBe(true);
  }
}

export const nextFrame = () => new Promise<void>((shown) => requestAnimationFrame(() => setTimeout(shown)));

const textShownIn = (line: HTMLElement): string =>
  [...line.childNodes]
    .filter((part) => !(part instanceof Element && part.hasAttribute('data-outside-text')))
    .map((part) => part.textContent)
    .join('');

/** Where the browser itself puts a caret before the letter at the offset. */
function boxAt(line: HTMLElement, offset: number): DOMRect {
  const range = document.createRange();
  const walker = document.createTreeWalker(line, NodeFilter.SHOW_TEXT);
  let left = offset;
  for (let text = walker.nextNode() as Text | null; text; text = walker.nextNode() as Text | null) {
    if (text.parentElement!.closest('[data-outside-text]')) break;
    if (left <= text.length) {
      range.setStart(text, left);
      const boxes = range.getClientRects();
      return boxes[boxes.length - 1]!;
    }
    left -= text.length;
  }
  return line.getBoundingClientRect();
}

/** Plays the phone's input method: shows a word that is still being composed, or a part of one. */
export const compose = (
  text: string,
  replacement?: { readonly replacementStart: number; readonly replacementEnd: number },
  caret = text.length,
) =>
  cdp().send('Input.imeSetComposition', { text, selectionStart: caret, selectionEnd: caret, ...replacement });

/** Ends the composed word with this text, or types one as a whole. */
export const commit = (text: string) => cdp().send('Input.insertText', { text });

/** Backspace on the phone's keyboard, which names no key and only changes the field. */
export async function deleteBySoftKeyboard(): Promise<void> {
  const key = { key: 'Unidentified', windowsVirtualKeyCode: 229 };
  await cdp().send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...key, commands: ['deleteBackward'] });
  await cdp().send('Input.dispatchKeyEvent', { type: 'keyUp', ...key });
}
