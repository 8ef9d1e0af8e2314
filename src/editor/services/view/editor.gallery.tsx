/*
 * Draws the editor in a box of fixed height, with a sample document of headings, lists, to-dos, a
 * divider, a quote, right-to-left text and coloured blocks. The document is opened as one editor
 * state that stays while the component is mounted. The layout direction follows the `dir`
 * attribute of the page, so a change there turns the editor round and leaves the document as it
 * is.
 */
import { useState, useSyncExternalStore } from 'react';
import { blockComponentBuilderMap } from '~/document/blocks/block_component_builder_map.ts';
import { blockTypes } from '~/document/blocks/block_types.ts';
import { standardCharacterShortcuts } from '~/editor/commands/standard_character_shortcuts.ts';
import { standardCommandShortcuts } from '~/editor/commands/standard_command_shortcuts.ts';
import { documentFromJson } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import type { NodeJson } from '~/editor/core/node.ts';
import { block, blockWith, bullet, divider, heading } from '../testing/stored_blocks.ts';
import { EditorWidget } from './editor_widget.tsx';

const todo = (text: string, checked: boolean, ...children: NodeJson[]) =>
  blockWith('todo_list', text, { checked }, ...children);
const numbered = (text: string, ...children: NodeJson[]) => block('numbered_list', text, ...children);

/**
 * The bullets are nested three deep, one to-do has no text, and the Hebrew and Arabic blocks leave
 * their direction to `auto`. The numbered items store no number.
 */
const everyBlock: readonly NodeJson[] = [
  heading('Moving day'),
  {
    type: 'paragraph',
    data: {
      delta: [
        { insert: 'The van comes on ' },
        { insert: 'Friday at eight', attributes: { bold: true } },
        { insert: '. Mira has the new keys, Jonas the ladder. Sizes are in the ' },
        { insert: 'floor plan', attributes: { href: 'https://example.com' } },
        { insert: ', as ' },
        { insert: 'width × height', attributes: { code: true } },
        { insert: '.' },
      ],
    },
  },
  heading('Before Friday', 2),
  todo('Order twenty boxes', true),
  todo('Label the lamp crates', false, todo('Glass on top, always', false)),
  todo('', false),
  divider,
  heading('What goes where', 3),
  bullet('North room', bullet('Long table under the window', bullet('Leave a hand’s width for the blind'))),
  block('quote', 'Pack the kettle last and unpack it first. Everything else can wait.'),
  numbered('Print on the yellow sheets', numbered('Two per box, short side and lid')),
  numbered('Tape over them, the yard is wet'),
  blockWith('paragraph', 'שלום, זה טקסט בעברית עם hello באמצע', { textDirection: 'auto' }),
  blockWith(
    'bulleted_list',
    'قائمة',
    { textDirection: 'auto', bgColor: '#3000bcf0' },
    blockWith('paragraph', 'تحتها سطر', { textDirection: 'auto' }),
  ),
  blockWith('paragraph', 'In the middle, on yellow', { align: 'center', bgColor: '#30ffbb00' }),
];

/** The gallery's switch turns the whole page round. */
function watchDirection(changed: () => void) {
  const page = new MutationObserver(changed);
  // Naming the attribute is enough to switch on the watching of attributes. Other changes to the
  // root element, such as a new class, don't call `changed`.
  page.observe(document.documentElement, { attributeFilter: ['dir'] });
  return () => page.disconnect();
}

export default function Editor() {
  // `watchDirection` stands outside the component, so it is the same function at each render and
  // React doesn't subscribe anew. A page without `dir` gives an empty string, which counts as left
  // to right below.
  const direction = useSyncExternalStore(watchDirection, () => document.documentElement.dir);
  // Kept in state because `EditorWidget` mounts a new editor for each new state: one built during
  // every render would throw away the text field and the selection each time.
  const [state] = useState(
    () =>
      new EditorState(documentFromJson({ document: { type: 'page', children: everyBlock } }), { blockTypes }),
  );
  return (
    <div style={{ blockSize: 812 }}>
      <EditorWidget
        editorState={state}
        name="Studio move"
        blockComponentBuilders={blockComponentBuilderMap}
        commandShortcuts={standardCommandShortcuts}
        characterShortcuts={standardCharacterShortcuts}
        layoutDirection={direction === 'rtl' ? 'rtl' : 'ltr'}
      />
    </div>
  );
}
