import { type Ref, type TextareaHTMLAttributes, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import { classes } from './classes.ts';
import css from './growing_text_area.module.css';

interface GrowingTextAreaProps extends TextareaHTMLAttributes<HTMLTextAreaElement> {
  value: string;
  ref?: Ref<HTMLTextAreaElement> | undefined;
}

/** A text field that is always as high as its text. */
export function GrowingTextArea({ ref, className, ...rest }: GrowingTextAreaProps) {
  const field = useRef<HTMLTextAreaElement>(null);
  useImperativeHandle(ref, () => field.current!);
  const growsByItself = CSS.supports('field-sizing', 'content');
  useLayoutEffect(() => {
    if (!growsByItself) fitToText(field.current!);
  });
  useLayoutEffect(() => {
    if (growsByItself) return;
    // A phone that is turned has other lines.
    const fit = () => fitToText(field.current!);
    window.addEventListener('resize', fit);
    return () => window.removeEventListener('resize', fit);
  }, [growsByItself]);
  return <textarea rows={1} {...rest} ref={field} className={classes(css.field, className)} />;
}

/** Measured on a twin: shrunk to be measured, the field itself would let the page around it scroll. */
function fitToText(field: HTMLTextAreaElement): void {
  const twin = field.cloneNode() as HTMLTextAreaElement;
  twin.value = field.value || field.placeholder;
  const inlineSize = `${field.offsetWidth}px`;
  Object.assign(twin.style, { position: 'absolute', visibility: 'hidden', inlineSize, blockSize: 'auto' });
  field.after(twin);
  const height = twin.scrollHeight + twin.offsetHeight - twin.clientHeight;
  twin.remove();
  field.style.blockSize = `${height}px`;
}
