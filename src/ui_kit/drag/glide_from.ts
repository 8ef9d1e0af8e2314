import { animate } from '~/platform/animate.ts';

/** Lets an element take its way from where it was to where it stands now. */
export function glideFrom({ left, top }: { left: number; top: number }, element: HTMLElement): void {
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
  const to = element.getBoundingClientRect();
  const translate = `${left - to.left}px ${top - to.top}px`;
  animate(
    element,
    [
      { translate, zIndex: 1 },
      { translate: '0px 0px', zIndex: 1 },
    ],
    { duration: 200, easing: 'cubic-bezier(0.2, 0, 0, 1)' },
  );
}
