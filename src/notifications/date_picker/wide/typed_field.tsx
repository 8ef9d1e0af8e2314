import { type ComponentProps, useId } from 'react';
import { selectAll } from '~/platform/select_all.ts';
import css from './desktop_date_picker.module.css';

interface TypedFieldProps extends ComponentProps<'input'> {
  /** Why the text can't be read. Stands below the field. */
  readonly reason: string | undefined;
}

/** A field for a day or a time. All of its text is selected with the focus, to be typed anew. */
export function TypedField({ reason, ...field }: TypedFieldProps) {
  const hint = useId();
  return (
    <>
      <input
        {...field}
        aria-invalid={reason !== undefined || undefined}
        aria-describedby={reason && hint}
        onFocus={({ target }) => selectAll(target)}
      />
      {reason && (
        <p id={hint} role="alert" className={css.wrong}>
          {reason}
        </p>
      )}
    </>
  );
}
