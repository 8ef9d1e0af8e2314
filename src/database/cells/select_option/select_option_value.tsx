/*
 * Shows a cell's chosen options as tags, in the desktop grid through TagsInLines, which also
 * reports the height they need, and elsewhere in a plain container that is left out when nothing
 * is chosen.
 */
import { useRef } from 'react';
import { classes } from '~/ui_kit/elements/classes.ts';
import { FieldType } from '~proto/field_pb.ts';
import type { SelectOptionPB } from '~proto/type_option_pb.ts';
import { useShownCell } from '../../core/use_database.ts';
import type { CellValueProps } from '../cell_kind.ts';
import css from './select_option.module.css';
import { SelectOptionTag } from './select_option_tag.tsx';
import { TagsInLines } from './tags_in_lines.tsx';

/**
 * One shared array, because TagsInLines compares its list by identity. A new empty array at each
 * render would run its layout effect every time.
 */
const none: readonly SelectOptionPB[] = [];

export function SelectOptionValue(props: CellValueProps) {
  const chosen = useShownCell(props, FieldType.SingleSelect, FieldType.MultiSelect)?.selectOptions;
  // Whose last tag is taken away tells its row so. Most empty cells never had any.
  const hadTags = useRef(false);
  hadTags.current ||= chosen !== undefined;
  if (hadTags.current && props.style === 'desktopGrid') {
    return <TagsInLines fieldId={props.field.field.id} chosen={chosen ?? none} />;
  }
  return (
    !!chosen?.length && (
      <div className={classes(css.tags, css[props.style])}>
        {chosen.map((option) => (
          <SelectOptionTag key={option.id} option={option} />
        ))}
      </div>
    )
  );
}
