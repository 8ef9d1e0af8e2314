/*
 * Draws a formula of a text as a button, typeset in the line. A click hands its node and offset to
 * editInlineFormula, which asks for the new formula and changes the document itself, so nothing is
 * kept here.
 */
import type { CSSProperties } from 'react';
import type { Node } from '~/editor/core/node.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { t } from '~/ui_kit/translations/index.ts';
import { Typeset } from '../../blocks/math_equation/typeset.tsx';
import { editInlineFormula } from './inline_formula.ts';
import css from './inline_math_equation.module.css';

interface InlineMathEquationProps {
  formula: string;
  node: Node;
  /** Where it stands in the node's text. */
  offset: number;
  style: CSSProperties | undefined;
}

/** A formula in a line. */
export function InlineMathEquation({ formula, node, offset, style }: InlineMathEquationProps) {
  // Where the view can't be edited the button is disabled, so the formula is shown but opens no
  // dialog.
  const { state, editable } = useEditorView();
  return (
    <button
      type="button"
      className={css.formula}
      dir="ltr"
      style={style}
      disabled={!editable}
      aria-haspopup="dialog"
      onClick={() => void editInlineFormula(state, node, offset)}
    >
      <Typeset formula={formula} label={`${t('document.plugins.mathEquation.name')}: ${formula}`} isInline />
    </button>
  );
}
