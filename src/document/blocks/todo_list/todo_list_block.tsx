/*
 * Draws a to-do as an editable text with a checkbox button for its marker. The tick is read from
 * the node at each render and kept nowhere else; a click changes it through a transaction on the
 * editor state. With Shift held, the to-dos beneath are set along with it.
 */
import { type CSSProperties, useId } from 'react';
import { attributeOf } from '~/editor/core/attributes.ts';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { TextBlock } from '~/editor/services/blocks/text_block.tsx';
import { useEditorState } from '~/editor/services/editor_context.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { byDayOrNight } from '~/ui_kit/theme/by_day_or_night.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { blockLook } from '../block_look.ts';
import marker from '../marker.module.css';
import css from './todo_list_block.module.css';
import { toggleTodoChecked } from './toggle_todo_checked.ts';

export default {
  todo_list: ({ node }) => <Todo node={node} />,
} satisfies BlockComponentBuilders;

/**
 * The placeholder is a function, so its translation is looked up when it is asked for and not when
 * the module loads.
 */
const look = blockLook({ placeholderText: () => t('blockPlaceholders.todoList') });

/** Done things recede as a whole, their bold words too. */
const doneStyle = {
  color: byDayOrNight('#bdbdbd', 'rgb(189 189 189 / 55%)'),
  textDecorationLine: 'line-through',
  '--bold-ink': 'currentColor',
} as CSSProperties;

function Todo({ node }: { node: Node }) {
  const state = useEditorState();
  // The button holds nothing but an icon, so screen readers take its name from the to-do's own
  // text, which this id points to.
  const textId = useId();
  // A missing `checked` counts as not ticked, which is also how the toggle reads it.
  const checked = attributeOf(node.attributes, 'checked') === true;
  return (
    <TextBlock
      node={node}
      configuration={look}
      textStyle={checked ? doneStyle : undefined}
      textId={textId}
      marker={
        // biome-ignore lint/a11y/useSemanticElements: a checkbox would take the focus from the text
        <button
          type="button"
          role="checkbox"
          aria-checked={checked}
          aria-labelledby={textId}
          className={`${marker.marker} ${css.check}`}
          onClick={({ shiftKey }) => toggleTodoChecked(state, node, { withChildren: shiftKey })}
        >
          <SvgIcon icon={checked ? '16x/check_filled' : '16x/uncheck'} size={22} />
        </button>
      }
    />
  );
}
