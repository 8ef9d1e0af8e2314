import { useEffect, useRef } from 'react';

interface TypesetProps {
  formula: string;
  /** What a screen reader says in place of its signs. */
  label: string;
  /** As high as the words around it. */
  isInline?: boolean;
}

/** What sets formulas is loaded with the first one. Until then, and should it not come, the source stands there. */
export function Typeset({ formula, label, isInline = false }: TypesetProps) {
  const place = useRef<HTMLSpanElement>(null);
  useEffect(() => {
    let isOver = false;
    import('./typeset_formula.ts').then(
      ({ typesetFormula }) => !isOver && typesetFormula(formula, place.current!, { isInline }),
      () => {
        if (!isOver) place.current!.textContent = formula;
      },
    );
    return () => {
      isOver = true;
    };
  }, [formula, isInline]);
  // Formulas run from left to right, whatever stands around them.
  return <span ref={place} role="img" aria-label={label} dir="ltr" />;
}
