import { afterEach, beforeEach, type MockInstance, vi } from 'vitest';
import { mouse, wideWindow } from '../is_wide.ts';

/** The tests of this file see in a narrow window what a phone shows, though the browser that runs them has a mouse. */
export function narrowIsPhone(): void {
  let stub: MockInstance;
  beforeEach(() => {
    const { matchMedia } = window;
    stub = vi
      .spyOn(window, 'matchMedia')
      .mockImplementation((rule) => matchMedia.call(window, rule === mouse ? wideWindow : rule));
  });
  afterEach(() => stub.mockRestore());
}
