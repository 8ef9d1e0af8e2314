import { type CSSProperties, Fragment, type ReactNode } from 'react';
import type { Delta } from '~/editor/core/delta.ts';
import { isNumber } from '~/editor/core/letter_direction.ts';
import type { Node } from '~/editor/core/node.ts';
import { isInsert } from '~/editor/core/text_operation.ts';
import { useEditorView } from '../editor_context.ts';
import css from './editor_rich_text.module.css';
import type { EditorStyle } from './editor_style.ts';
import type { TextDirection } from './text_direction.ts';
import { textRunStyle } from './text_run_style.ts';
import { useBlockText } from './use_drawn_block.ts';

interface EditorRichTextProps {
  node: Node;
  direction: TextDirection;
  /** The node's text as its block draws it, such as in the colours of a programming language: letter for letter. */
  drawnText?: readonly ReactNode[];
  style?: CSSProperties;
  /** Shown while the text is empty. */
  placeholder?: ReactNode;
  id?: string;
}

/**
 * The text of a block, and the place where the caret stands in it. A line that holds nothing is as high
 * as one with a letter: the break at the end sees to that.
 */
export function EditorRichText({ node, direction, drawnText, style, placeholder, id }: EditorRichTextProps) {
  const { style: editorStyle } = useEditorView();
  const text = node.delta;
  const runs = drawnText ?? (text ? runsOf(node, text, editorStyle) : []);
  const last = text?.operations.at(-1);
  const isTurned = direction === 'rtl' && isNumber(text?.toPlainText() ?? '');
  const ownDirection = isTurned ? 'ltr' : direction;
  const endsOpen = !isInsert(last) || last.insert.endsWith('\n');
  return (
    <div
      ref={useBlockText(node, ownDirection, direction)}
      id={id}
      className={css.text}
      dir={ownDirection}
      style={isTurned ? { textAlign: 'right', ...style } : style}
    >
      {runs.length === 0 && placeholder && (
        <span className={css.placeholder} aria-hidden="true" data-outside-text>
          {placeholder}
        </span>
      )}
      {runs}
      {endsOpen && <br />}
    </div>
  );
}

function runsOf(node: Node, text: Delta, editorStyle: EditorStyle): ReactNode[] {
  const runs: ReactNode[] = [];
  let offset = 0;
  for (const insert of text) {
    if (!isInsert(insert)) continue;
    const style = textRunStyle(insert.attributes, editorStyle.attributes);
    const own = insert.attributes && editorStyle.textSpanDecorator?.({ node, offset, insert, style });
    if (own !== undefined) {
      runs.push(<Fragment key={runs.length}>{own}</Fragment>);
    } else if (style) {
      runs.push(
        <span key={runs.length} style={style}>
          {insert.insert}
        </span>,
      );
    } else {
      runs.push(insert.insert);
    }
    offset += insert.insert.length;
  }
  return runs;
}

/** Shows something else in place of a stretch of text, as one piece that the caret passes in one step. */
export function TextAtom({ length, children }: { length: number; children: ReactNode }) {
  return <span data-text-length={length}>{children}</span>;
}
