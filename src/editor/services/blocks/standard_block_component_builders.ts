import type { BlockComponentBuilders } from './block_component_renderer.tsx';
import { dividerBlockComponentBuilder } from './divider_block.tsx';
import { pageBlockComponentBuilder } from './page_block.tsx';
import {
  bulletedListBlockComponentBuilder,
  headingBlockComponentBuilder,
  numberedListBlockComponentBuilder,
  paragraphBlockComponentBuilder,
  quoteBlockComponentBuilder,
  todoListBlockComponentBuilder,
} from './text_block_builders.tsx';

/** The blocks that come with the editor, each under its type. An app lays its own over them. */
export const standardBlockComponentBuilders: BlockComponentBuilders = {
  page: pageBlockComponentBuilder(),
  paragraph: paragraphBlockComponentBuilder(),
  todo_list: todoListBlockComponentBuilder(),
  bulleted_list: bulletedListBlockComponentBuilder(),
  numbered_list: numberedListBlockComponentBuilder(),
  quote: quoteBlockComponentBuilder(),
  heading: headingBlockComponentBuilder(),
  divider: dividerBlockComponentBuilder(),
};
