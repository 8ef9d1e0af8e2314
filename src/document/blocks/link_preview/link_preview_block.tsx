/*
 * Draws the card of a link block, and opens the link at a tap. Nothing is loaded or drawn inside
 * the card until it is near the screen; then useLinkPreview asks for the preview and
 * LinkPreviewCard shows a ring, a note or the preview itself. The three states travel as
 * undefined, null and data, so these two values must not be mixed up.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { openUrl } from '~/editor/commands/link_commands.ts';
import type { Node } from '~/editor/core/node.ts';
import type { BlockComponentBuilders } from '~/editor/services/blocks/block_component_builder.ts';
import { useBlockBox } from '~/editor/services/blocks/use_drawn_block.ts';
import { ProgressRing } from '~/ui_kit/elements/progress_ring.tsx';
import { StyledText } from '~/ui_kit/elements/styled_text.tsx';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { useIsNear } from '~/ui_kit/elements/use_is_near.ts';
import { useWhenOnlineAgain } from '~/ui_kit/elements/use_when_online_again.ts';
import { Picture } from '~/ui_kit/pictures/picture.tsx';
import { t } from '~/ui_kit/translations/index.ts';
import { MobileBlockActionButtons } from '../../block_actions/mobile_block_action_buttons.tsx';
import { linkOf } from './link_preview.ts';
import css from './link_preview_block.module.css';
import type { LinkPreviewData } from './link_preview_data.ts';
import { loadLinkPreview } from './load_link_preview.ts';

export default {
  link_preview: ({ node }) => <LinkPreview node={node} />,
} satisfies BlockComponentBuilders;

function LinkPreview({ node }: { node: Node }) {
  const url = linkOf(node);
  const place = useRef<HTMLDivElement>(null);
  const isNear = useIsNear(place);
  // Called even while the card is far away, as hooks must be; isNear then holds back the request
  // inside.
  const data = useLinkPreview(url, isNear);
  return (
    <div ref={place} className={css.place}>
      <MobileBlockActionButtons node={node}>
        <div ref={useBlockBox(node)}>
          <TapArea
            className={css.card}
            role="link"
            label={data === undefined ? url : undefined}
            onTap={() => openUrl(url)}
          >
            {/* A ring that turns costs something at each key, also where nobody sees it. */}
            {isNear && <LinkPreviewCard url={url} data={data} />}
          </TapArea>
        </div>
      </MobileBlockActionButtons>
    </div>
  );
}

/** Undefined while it is on its way, null where there is nothing to show. */
function useLinkPreview(url: string, isNear: boolean): LinkPreviewData | null | undefined {
  // The answer is kept with the address and attempt it belongs to, so that an old one can be told
  // from a current one.
  const [found, setFound] = useState<{ url: string; attempt: number; data: LinkPreviewData | null }>();
  const [attempt, setAttempt] = useState(1);
  // Only a card that found nothing tries again. With attempt 1 answered by null, coming online
  // makes it 2: the effect runs anew, and the ring shows until the second answer, since the one
  // found still says 1.
  useWhenOnlineAgain(found?.data === null, () => setAttempt(attempt + 1));
  useEffect(() => {
    if (!isNear) return;
    // Set by the cleanup when the address, the nearness or the attempt changes, or the card goes
    // away. An answer that arrives after that is dropped, so a slow one can't replace a newer one.
    let isOver = false;
    void loadLinkPreview(url).then((data) => !isOver && setFound({ url, attempt, data }));
    return () => {
      isOver = true;
    };
  }, [url, isNear, attempt]);
  // A new address gives undefined in the very same render, before the effect has run, so the old
  // page's preview never stands under the new link.
  return found?.url === url && found.attempt === attempt ? found.data : undefined;
}

function LinkPreviewCard({
  url,
  data,
}: {
  url: string;
  data: LinkPreviewData | null | undefined;
}): ReactNode {
  // As people say it.
  const address = url.replace(/^https?:\/\/(www\.)?|\/$/gi, '');
  if (data === undefined) {
    return (
      <span className={css.alone}>
        <ProgressRing size={18} stroke={2} />
      </span>
    );
  }
  if (data === null) {
    return (
      <span className={css.alone}>
        <StyledText className={css.address} overflow="ellipsis">
          {address}
        </StyledText>
        <StyledText color="var(--text-2)" textAlign="center" maxLines={2}>
          {t('document.plugins.urlPreview.noPreview')}
        </StyledText>
      </span>
    );
  }
  // Each part may be missing and is then left out, while the address always stands at the end.
  const { title, description, imageUrl } = data;
  return (
    <>
      {imageUrl && <Picture source={imageUrl} className={css.image} />}
      <span className={css.words}>
        {title && (
          <StyledText className={css.title} fontSize={16} lineHeight={20} fontWeight={500} maxLines={2}>
            {title}
          </StyledText>
        )}
        {description && (
          <StyledText fontSize={12} lineHeight={16} maxLines={2}>
            {description}
          </StyledText>
        )}
        <StyledText fontSize={12} lineHeight={16} color="var(--text-2)" overflow="ellipsis">
          {address}
        </StyledText>
      </span>
    </>
  );
}
