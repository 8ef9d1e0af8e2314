import { useState, useSyncExternalStore } from 'react';
import { blockComponentBuilderMap } from '~/document/blocks/block_component_builder_map.ts';
import { blockTypes } from '~/document/blocks/block_types.ts';
import { standardCharacterShortcuts } from '~/editor/commands/standard_character_shortcuts.ts';
import { standardCommandShortcuts } from '~/editor/commands/standard_command_shortcuts.ts';
import { Delta } from '~/editor/core/delta.ts';
import { Document } from '~/editor/core/document.ts';
import { EditorState } from '~/editor/core/editor_state.ts';
import { Node } from '~/editor/core/node.ts';
import {
  bulletedListNode,
  dividerNode,
  headingNode,
  numberedListNode,
  paragraphNode,
  quoteNode,
  todoListNode,
} from '~/editor/core/node_builders.ts';
import { EditorWidget } from './editor_widget.tsx';

const text = (words: string) => ({ attributes: { delta: new Delta().insert(words).toJson() } });

function everyBlock(): Document {
  return new Document(
    new Node({
      type: 'page',
      children: [
        headingNode(1, { delta: new Delta().insert('Moving day') }),
        paragraphNode({
          delta: new Delta()
            .insert('The van comes on ')
            .insert('Friday at eight', { bold: true })
            .insert('. Mira has the new keys, Jonas the ladder. Sizes are in the ')
            .insert('floor plan', { href: 'https://example.com' })
            .insert(', as ')
            .insert('width × height', { code: true })
            .insert('.'),
        }),
        headingNode(2, { delta: new Delta().insert('Before Friday') }),
        todoListNode(true, text('Order twenty boxes')),
        todoListNode(false, {
          ...text('Label the lamp crates'),
          children: [todoListNode(false, text('Glass on top, always'))],
        }),
        todoListNode(false),
        dividerNode(),
        headingNode(3, { delta: new Delta().insert('What goes where') }),
        bulletedListNode({
          ...text('North room'),
          children: [
            bulletedListNode({
              ...text('Long table under the window'),
              children: [bulletedListNode(text('Leave a hand’s width for the blind'))],
            }),
          ],
        }),
        quoteNode({
          delta: new Delta().insert('Pack the kettle last and unpack it first. Everything else can wait.'),
        }),
        numberedListNode({
          ...text('Print on the yellow sheets'),
          children: [numberedListNode(text('Two per box, short side and lid'))],
        }),
        numberedListNode(text('Tape over them, the yard is wet')),
        paragraphNode({ text: 'שלום, זה טקסט בעברית עם hello באמצע', textDirection: 'auto' }),
        bulletedListNode({
          attributes: { ...text('قائمة').attributes, textDirection: 'auto', bgColor: '#3000bcf0' },
          children: [paragraphNode({ text: 'تحتها سطر', textDirection: 'auto' })],
        }),
        paragraphNode({
          attributes: { align: 'center', bgColor: '#30ffbb00' },
          text: 'In the middle, on yellow',
        }),
      ],
    }),
  );
}

/** The gallery's switch turns the whole page round. */
function watchDirection(changed: () => void) {
  const page = new MutationObserver(changed);
  page.observe(document.documentElement, { attributeFilter: ['dir'] });
  return () => page.disconnect();
}

export default function Editor() {
  const direction = useSyncExternalStore(watchDirection, () => document.documentElement.dir);
  const [state] = useState(() => new EditorState(everyBlock(), { blockTypes }));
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
