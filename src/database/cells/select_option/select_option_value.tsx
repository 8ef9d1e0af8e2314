import { classes } from '~/ui_kit/elements/classes.ts';
import { FieldType } from '~proto/field_pb.ts';
import { useCellData } from '../../core/use_database.ts';
import type { CellValueProps } from '../cell_kind.ts';
import css from './select_option.module.css';
import { SelectOptionTag } from './select_option_tag.tsx';
import { TagsInLines } from './tags_in_lines.tsx';

export function SelectOptionValue(props: CellValueProps) {
  const chosen = useCellData(props, FieldType.SingleSelect, FieldType.MultiSelect)?.selectOptions;
  if (chosen && props.style === 'desktopGrid') {
    return <TagsInLines fieldId={props.field.field.id} chosen={chosen} />;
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
