/*
 * Answers each request with the runs of its text, under its id.
 */
import type { HighlightRequest } from './color_code.ts';
import { highlightCode } from './highlight_code.ts';

addEventListener('message', ({ data: { id, text, language } }: MessageEvent<HighlightRequest>) =>
  postMessage({ id, runs: highlightCode(text, language) }),
);
