import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { type CodeLine, type CodeRun, coloredLines, editedLines } from './code_lines.ts';
import { colorCode } from './color_code.ts';

/** How long after a letter new colours are worked out, in milliseconds. To find out the language takes far more work. */
const pause = { inLanguage: 200, toFindLanguage: 600 };

/** Code as it is drawn, line by line. Its colours follow a moment after the letters. */
export function useCodeLines(text: string, language: string | null): readonly CodeLine[] {
  const [colors, setColors] = useState<{ text: string; runs: readonly CodeRun[] } | null>(null);
  const drawn = useRef<readonly CodeLine[]>([]);
  const lines = useMemo(() => {
    const edited = editedLines(drawn.current, text);
    return colors?.text === text ? coloredLines(edited, colors.runs) : edited;
  }, [text, colors]);
  useLayoutEffect(() => {
    drawn.current = lines;
  }, [lines]);

  const isColored = useRef(false);
  useEffect(() => {
    if (!text) return;
    let isOver = false;
    const color = async () => {
      const runs = await colorCode(text, language);
      if (isOver || !runs) return;
      isColored.current = true;
      setColors({ text, runs });
    };
    const wait = language === null ? pause.toFindLanguage : pause.inLanguage;
    const timer = setTimeout(() => void color(), isColored.current ? wait : 0);
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [text, language]);
  return lines;
}
