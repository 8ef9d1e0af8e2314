import {
  type ChangeEvent,
  type Ref,
  type TextareaHTMLAttributes,
  useImperativeHandle,
  useLayoutEffect,
  useReducer,
  useRef,
  useState,
} from 'react';
import { classes } from './classes.ts';
import css from './growing_text_area.module.css';

interface GrowingTextAreaProps extends TextareaHTMLAttributes<HTMLTextAreaElement> {
  value: string;
  ref?: Ref<HTMLTextAreaElement> | undefined;
}

/**
 * A text field that is always as high as its text. It is given its value past React, which would also write each text
 * into `defaultValue`: the browser then looks at every `:has()` around the field again.
 */
export function GrowingTextArea({ ref, className, value, onChange, ...rest }: GrowingTextAreaProps) {
  const field = useRef<HTMLTextAreaElement>(null);
  useImperativeHandle(ref, () => field.current!);
  const [first] = useState(value);
  const [changes, drawAgain] = useReducer((count: number) => count + 1, 0);
  useLayoutEffect(() => {
    if (field.current!.value !== value) field.current!.value = value;
  });
  const change = (event: ChangeEvent<HTMLTextAreaElement>) => {
    onChange?.(event);
    // Restores the value when the owner doesn't take over the change.
    drawAgain();
  };
  useLayoutEffect(() => growWithText(field.current!));
  useLayoutEffect(() => {
    // A phone that is turned has other lines.
    const fit = () => growWithText(field.current!);
    window.addEventListener('resize', fit);
    return () => window.removeEventListener('resize', fit);
  }, []);
  return (
    <textarea
      rows={1}
      {...rest}
      ref={field}
      className={classes(css.field, className)}
      defaultValue={changes === 0 ? first : ''}
      onChange={change}
    />
  );
}

/**
 * For browsers whose fields don't grow by themselves. Measured on a twin: shrunk to be measured, the field itself would let
 * the page around it scroll.
 */
export function growWithText(field: HTMLTextAreaElement): void {
  if (CSS.supports('field-sizing', 'content')) return;
  const twin = field.cloneNode() as HTMLTextAreaElement;
  twin.value = field.value || field.placeholder;
  const inlineSize = `${field.offsetWidth}px`;
  Object.assign(twin.style, { position: 'absolute', visibility: 'hidden', inlineSize, blockSize: 'auto' });
  field.after(twin);
  const height = twin.scrollHeight + twin.offsetHeight - twin.clientHeight;
  twin.remove();
  field.style.blockSize = `${height}px`;
}
