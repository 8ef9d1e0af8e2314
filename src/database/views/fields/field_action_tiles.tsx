/*
 * Draws the tiles for what is done to a whole field: hide or show, the caller's children, copy,
 * the caller's beforeEnd, then delete. What each tile does comes from fieldActions; the code here
 * settles the order, the look and whether the caller hears of a tap.
 */
import type { ReactNode } from 'react';
import { type IconName, SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import { NuvexOptionTile } from '~/ui_kit/option_tile/nuvex_option_tile.tsx';
import type { FieldInfo } from '../../core/fields/field_info.ts';
import { type FieldAction, fieldActions } from './field_actions.ts';

interface FieldActionTileProps {
  readonly icon: IconName;
  readonly title: string;
  readonly isFirst?: boolean;
  readonly isDangerous?: boolean | undefined;
  readonly onTap: () => void;
}

export const FieldActionTile = ({
  icon,
  title,
  isFirst = false,
  isDangerous,
  onTap,
}: FieldActionTileProps) => (
  <NuvexOptionTile.Text
    title={title}
    textColor={isDangerous ? 'var(--danger)' : undefined}
    leading={<SvgIcon icon={icon} size={20} color={isDangerous ? 'var(--danger)' : undefined} />}
    showTopBorder={isFirst}
    onTap={onTap}
  />
);

interface FieldActionTilesProps {
  readonly viewId: string;
  readonly field: FieldInfo;
  /** Called before anything is done but asked. */
  readonly onChosen: () => void;
  /**
   * Gives the hide tile its top border. False suits a caller that has a tile of its own right
   * above.
   */
  readonly isFirst?: boolean;
  /** Stand between hiding and copying. */
  readonly children?: ReactNode;
  /** Stands before what ends the field. */
  readonly beforeEnd?: ReactNode;
}

/** What can be done to a field as a whole. */
export function FieldActionTiles({
  viewId,
  field,
  onChosen,
  isFirst = true,
  children,
  beforeEnd,
}: FieldActionTilesProps) {
  // A primary field gets none of the three actions, and beforeEnd is dropped with them.
  if (field.field.isPrimary) return children;
  const [hide, copy, end] = fieldActions(viewId, field);
  const draw = ({ run, asksFirst, ...tile }: FieldAction, isFirst = false) => (
    <FieldActionTile
      key={tile.icon}
      {...tile}
      isFirst={isFirst}
      isDangerous={asksFirst}
      onTap={() => {
        // The caller may close its page here, so this comes before the action runs. Deleting skips
        // it, because its dialog can still be declined and the page should then be there as
        // before.
        if (!asksFirst) onChosen();
        run();
      }}
    />
  );
  return (
    <div>
      {draw(hide, isFirst)}
      {children}
      {draw(copy)}
      {beforeEnd}
      {draw(end)}
    </div>
  );
}
