/*
 * Draws a formula block and leads into editing it. The formula is read from the node at each
 * render and decides between two faces: the typeset formula, or an icon with an invitation to add
 * one. Both lie in the same tap area, which hands the editor state and the node to editFormula and
 * is disabled while the view isn't editable.
 */
import { useEffect } from 'react';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { useBlockBox } from '~/editor/services/blocks/use_drawn_block.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MobileBlockActionButtons } from '../../block_actions/mobile_block_action_buttons.tsx';
import { editFormula } from './edit_formula.ts';
import { formulaOf, justAdded } from './math_equation.ts';
import css from './math_equation_block.module.css';
import { Typeset } from './typeset.tsx';

export default {
  math_equation: ({ node }) => <MathEquation node={node} />,
} satisfies BlockComponentBuilders;

function MathEquation({ node }: { node: Node }) {
  const { state, editable } = useEditorView();
  const formula = formulaOf(node);
  useEffect(() => {
    // Taking the node out while asking for it makes the mark good for one opening. A later run of
    // this effect, with another state for example, finds nothing and leaves the dialog closed.
    if (justAdded.delete(node)) void editFormula(state, node);
  }, [state, node]);
  // The label carries the source of the formula, since a screen reader gets nothing useful from
  // typeset signs.
  return (
    <div className={css.place}>
      <MobileBlockActionButtons node={node}>
        <div ref={useBlockBox(node)} className={css.block} dir={formula && 'ltr'}>
          <TapArea
            className={formula ? css.formula : css.empty}
            data-surface={!formula || undefined}
            disabled={!editable}
            onTap={() => void editFormula(state, node)}
          >
            {formula ? (
              <Typeset
                formula={formula}
                label={`${t('document.plugins.mathEquation.editMathEquation')}: ${formula}`}
              />
            ) : (
              <>
                <SvgIcon icon="16x/m_add_block_formula" size={20} />
                <StyledText fontSize={16} maxLines={2}>
                  {t('document.plugins.mathEquation.addMathEquation')}
                </StyledText>
              </>
            )}
          </TapArea>
        </div>
      </MobileBlockActionButtons>
    </div>
  );
}
