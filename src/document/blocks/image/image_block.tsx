/*
 * Draws a picture block in one of two forms: a placeholder that asks for a picture while the node
 * names none, and the picture with its width handles once it does. Choosing a picture sets the
 * node's `url`, and that makes the builder change from the first form to the second. A width being
 * dragged lives in the component alone, and reaches the document through `saveWidth` when the drag
 * ends.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { attributeOf } from '~/editor/core/attributes.ts';
import { createTransaction } from '~/editor/core/editor_state.ts';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { useBlockBox } from '~/editor/services/blocks/use_drawn_block.ts';
import { useEditorView } from '~/editor/services/editor_context.ts';
import { classes } from '~/ui_kit/elements/classes.ts';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { Picture } from '~/ui_kit/pictures/picture.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { blockAlignment } from '../../block_actions/alignment_choice.tsx';
import { MobileBlockActionButtons } from '../../block_actions/mobile_block_action_buttons.tsx';
import { useIsPictureComing } from '../../image_picker/coming_pictures.ts';
import { useIsStored } from '../../session/use_is_stored.ts';
import { askForPicture } from './ask_for_picture.ts';
import { justAdded, pictureOf } from './image.ts';
import css from './image_block.module.css';
import { WidthHandles } from './width_handles.tsx';

export default {
  // With the picture as its key, a changed `url` mounts the block afresh, so `isShown` and a
  // half-dragged width don't carry over to another picture.
  image: ({ node }) =>
    pictureOf(node) ? <ImageBlock key={pictureOf(node)} node={node} /> : <ImagePlaceholder node={node} />,
} satisfies BlockComponentBuilders;

function ImagePlaceholder({ node }: { node: Node }) {
  const { state, editable } = useEditorView();
  const [isAsking, setAsking] = useState(false);
  // The well stays marked until `askForPicture` is done, also when the person chose nothing.
  const ask = useCallback(async () => {
    setAsking(true);
    await askForPicture(state, node);
    setAsking(false);
  }, [state, node]);
  useEffect(() => {
    // `delete` is true only the first time, so it checks and removes the mark in one step. Later
    // runs of the effect, such as after a change of `state`, don't open the picker again.
    if (justAdded.delete(node)) void ask();
  }, [node, ask]);
  // While a picture is on its way the well can't be tapped, so a second one isn't asked for from
  // here.
  const isComing = useIsPictureComing(node);
  return (
    <div className={css.place}>
      <MobileBlockActionButtons node={node}>
        <div ref={useBlockBox(node)}>
          <TapArea
            className={classes(css.well, isAsking && css.marked)}
            data-surface
            disabled={!editable || isComing}
            onTap={() => void ask()}
          >
            {isComing ? (
              <ProgressRing size={18} stroke={2} />
            ) : (
              <SvgIcon icon="16x/image_placeholder" size={24} />
            )}
            <StyledText fontSize={16} maxLines={2}>
              {t(isComing ? 'editor.loading' : 'document.plugins.image.addAnImage')}
            </StyledText>
          </TapArea>
        </div>
      </MobileBlockActionButtons>
    </div>
  );
}

function ImageBlock({ node }: { node: Node }) {
  const { state, editable } = useEditorView();
  // Until this is true, `Picture` is given no source.
  const isStored = useIsStored(state);
  const [isShown, setShown] = useState(false);
  const frame = useRef<HTMLDivElement>(null);
  const { width, height, ratio } = sizeOf(node);
  /** While a finger changes it. */
  const [newWidth, setNewWidth] = useState<number>();
  const saveWidth = (wanted: number) => {
    // From here the frame follows the stored width again, also when the drag ended where it began
    // and nothing is written.
    setNewWidth(undefined);
    if (wanted === width) return;
    const transaction = createTransaction(state);
    // The height is scaled only when both sizes are known: 400 by 300 brought to a width of 200
    // gets a height of 150. Otherwise just the width is written, and a stored `ratio` goes on
    // giving the shape.
    const isHigh = height !== undefined && width !== undefined;
    transaction.updateNode(node, {
      width: wanted,
      ...(isHigh && { height: Math.round((height * wanted) / width) }),
    });
    state.apply(transaction, { updateSelection: false });
  };
  return (
    <div className={css.place} data-align={blockAlignment(node)}>
      <div ref={frame} className={css.frame} style={{ inlineSize: newWidth ?? width ?? '100%' }}>
        <MobileBlockActionButtons node={node} withThreeDots={false}>
          <div ref={useBlockBox(node)}>
            <Picture
              source={isStored ? pictureOf(node) : undefined}
              label={t('editor.image')}
              className={classes(css.picture, !ratio && css.unmeasured)}
              ratio={ratio}
              waiting={<OnItsWay />}
              missing={<CantBeShown />}
              isPrinted
              onShown={() => setShown(true)}
            />
          </div>
        </MobileBlockActionButtons>
        {editable && isShown && (
          <WidthHandles
            block={node}
            frame={frame}
            width={newWidth ?? width}
            isCentered={blockAlignment(node) === 'center'}
            onChanging={setNewWidth}
            onChanged={saveWidth}
          />
        )}
      </div>
    </div>
  );
}

/** What the document says of it. Without a width it is as wide as the text. */
function sizeOf({ attributes }: Node) {
  // Zero, negative numbers and values that aren't numbers count as unknown, which also keeps the
  // division below from meeting a zero.
  const [width, height, stored] = ['width', 'height', 'ratio'].map((key) => {
    const value = attributeOf(attributes, key);
    return typeof value === 'number' && value > 0 ? value : undefined;
  });
  // Width and height together outweigh the stored ratio: 400 by 300 gives about 1.33 whatever
  // `ratio` says. With only one of them the stored ratio is used, and that may be undefined, in
  // which case the picture gets the `unmeasured` style.
  return { width, height, ratio: width && height ? width / height : stored };
}

const OnItsWay = () => (
  <span className={css.waiting}>
    <ProgressRing size={18} stroke={2} />
    {t('editor.loading')}
  </span>
);

/**
 * Looks like the placeholder's well but has no tap handler of its own, so it doesn't ask for
 * another picture.
 */
const CantBeShown = () => (
  <span className={css.well} data-missing data-surface>
    <SvgIcon icon="16x/image_placeholder" size={24} />
    <StyledText fontSize={16} maxLines={4}>
      {t('document.imageBlock.unableToLoadImage')}
    </StyledText>
  </span>
);
