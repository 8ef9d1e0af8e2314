import { type CSSProperties, useCallback, useSyncExternalStore } from 'react';
import type { Node } from '~/editor/core/node.ts';
import { SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import css from './markers.module.css';
import { countAncestors, numberedListLabel } from './numbered_list_label.ts';

/** Drawn, as every phone has its own idea of such signs. */
const bullets = [css.disc, css.circle, css.square];

export function BulletedListIcon({ node, textStyle }: { node: Node; textStyle: CSSProperties }) {
  const bullet = bullets[countAncestors(node, 'bulleted_list') % bullets.length];
  return (
    <div className={css.marker} style={textStyle}>
      <span className={`${css.bullet} ${bullet}`} role="img" aria-label="•" />
    </div>
  );
}

/** The number follows the siblings: it is drawn again only when it has become another one. */
export function NumberedListIcon({ node, textStyle }: { node: Node; textStyle: CSSProperties }) {
  const subscribe = useCallback(
    (changed: () => void) => node.parent?.subscribe(changed) ?? (() => {}),
    [node],
  );
  const label = useSyncExternalStore(subscribe, () => numberedListLabel(node));
  return (
    <div className={`${css.marker} ${css.number}`} style={textStyle}>
      {label}
    </div>
  );
}

interface TodoListIconProps {
  checked: boolean;
  /** The id of the element that holds the text. */
  labelledBy: string;
  onToggle: (event: { shiftKey: boolean }) => void;
}

export function TodoListIcon({ checked, labelledBy, onToggle }: TodoListIconProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a checkbox would take the focus from the text
    <button
      type="button"
      role="checkbox"
      aria-checked={checked}
      aria-labelledby={labelledBy}
      className={`${css.marker} ${css.check}`}
      onClick={onToggle}
    >
      <SvgIcon icon={checked ? '16x/check_filled' : '16x/uncheck'} size={22} />
    </button>
  );
}

export const QuoteIcon = () => <div className={`${css.marker} ${css.quote}`} />;
