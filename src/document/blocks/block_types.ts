import { bulletedList } from './bulleted_list/bulleted_list.ts';
import { callout } from './callout/callout.ts';
import { code } from './code/code.ts';
import { databaseViews } from './database_view/database_view.ts';
import { divider } from './divider/divider.ts';
import type { DocumentBlockType } from './document_block_type.ts';
import { heading } from './heading/heading.ts';
import { image } from './image/image.ts';
import { linkPreview } from './link_preview/link_preview.ts';
import { mathEquation } from './math_equation/math_equation.ts';
import { numberedList } from './numbered_list/numbered_list.ts';
import { outline } from './outline/outline.ts';
import { paragraph } from './paragraph/paragraph.ts';
import { quote } from './quote/quote.ts';
import { table, tableCell } from './table/table.ts';
import { todoList } from './todo_list/todo_list.ts';
import { toggleList } from './toggle_list/toggle_list.ts';

/** Every kind of block that a document can have, in the order in which menus offer them. */
export const blockTypes: readonly DocumentBlockType[] = [
  heading,
  paragraph,
  todoList,
  quote,
  bulletedList,
  numberedList,
  toggleList,
  image,
  divider,
  callout,
  code,
  mathEquation,
  outline,
  table,
  tableCell,
  ...databaseViews,
  linkPreview,
];
