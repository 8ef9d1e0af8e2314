import { placeTip } from './place_tip.ts';
import css from './tooltip.module.css';

/** How long the mouse rests on a button before it is told the name. */
const rest = 400;

/**
 * Tells a mouse that rests on a button without words what it does, and which keys do the same. A `TooltipWrapper` around
 * a button tells it in its own way. Returns what ends it.
 */
export function nameIconButtons(): () => void {
  let button: Element | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let tip: HTMLElement | undefined;
  const hide = () => {
    clearTimeout(timer);
    tip?.remove();
    tip = undefined;
  };
  const show = (target: Element, name: string) => {
    tip = document.createElement('span');
    tip.className = css.tip!;
    tip.popover = 'manual';
    tip.ariaHidden = 'true';
    tip.textContent = name;
    document.body.append(tip);
    placeTip(tip, target.getBoundingClientRect(), true);
  };
  const enter = ({ target, pointerType, buttons }: PointerEvent) => {
    const entered = target instanceof Element ? target.closest('button, a') : null;
    if (entered === button) return;
    button = entered;
    hide();
    const name = entered && pointerType === 'mouse' && buttons === 0 ? nameOf(entered) : '';
    if (entered && name) timer = setTimeout(() => entered.isConnected && show(entered, name), rest);
  };
  const ends = ['pointerdown', 'keydown', 'scroll'] as const;
  document.addEventListener('pointerover', enter);
  for (const end of ends) document.addEventListener(end, hide, true);
  return () => {
    hide();
    document.removeEventListener('pointerover', enter);
    for (const end of ends) document.removeEventListener(end, hide, true);
  };
}

/** Of a button that shows no words. */
function nameOf(button: Element): string {
  const name = button.getAttribute('aria-label') ?? '';
  if (!name || button.textContent.trim() || button.closest('[data-tooltip]')) return '';
  const keys = button.getAttribute('aria-keyshortcuts')?.replace('Control', 'Ctrl').replace('Meta+', '⌘');
  return keys ? `${name} (${keys})` : name;
}
