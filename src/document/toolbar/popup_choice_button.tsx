import { type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { TapArea } from '~/ui_kit/elements/tap_area.tsx';
import { longPress } from '~/ui_kit/elements/use_hold.ts';
import { type IconName, SvgIcon } from '~/ui_kit/icons/svg_icon.tsx';
import css from './popup_choice_button.module.css';

interface PopupChoice {
  readonly icon: IconName;
  readonly label: string;
}

interface PopupChoiceButtonProps {
  /** The button, which a tap runs as ever. */
  children: ReactNode;
  /** A screen reader finds them beside the button, without holding anything. */
  choices: readonly PopupChoice[];
  onSelected: (index: number) => void;
}

/** A button that holds more: while a finger rests on it, choices rise above it, and it slides to one and lets go. */
export function PopupChoiceButton({ children, choices, onSelected }: PopupChoiceButtonProps) {
  const popup = useRef<HTMLDivElement>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [highlighted, setHighlighted] = useState<number | null>(null);
  /** The latest one, also when the finger lets go before it is drawn. */
  const chosen = useRef(-1);
  const isOpen = useRef(false);
  const highlight = (index: number) => {
    chosen.current = index;
    setHighlighted(index);
  };

  const begin = (event: PointerEvent<HTMLElement>) => {
    if (event.button !== 0 || popup.current!.contains(event.target as Element)) return;
    const { currentTarget, pointerId } = event;
    isOpen.current = false;
    timer.current = setTimeout(() => {
      currentTarget.setPointerCapture(pointerId);
      isOpen.current = true;
      highlight(choices.length - 1);
    }, longPress);
  };
  const move = ({ clientX }: PointerEvent) => {
    if (highlighted === null) return;
    const boxes = [...popup.current!.children].map((choice) => choice.getBoundingClientRect());
    const isBeside = boxes.every(({ left }) => clientX < left) || boxes.every(({ right }) => clientX > right);
    const touched = boxes.findIndex(({ left, right }) => left <= clientX && clientX <= right);
    if (isBeside) highlight(-1);
    // Between two of them it stays with the last one.
    else if (touched >= 0) highlight(touched);
  };
  const end = () => {
    clearTimeout(timer.current);
    setHighlighted(null);
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the choices are buttons of their own
    <div
      className={css.place}
      onPointerDown={begin}
      onPointerMove={move}
      onPointerUp={() => {
        if (highlighted !== null && chosen.current >= 0) onSelected(chosen.current);
        end();
      }}
      onPointerCancel={end}
      onContextMenu={(event) => event.preventDefault()}
      // What ends a hold is no tap on the button.
      onClickCapture={(event) => {
        if (isOpen.current && event.detail > 0) event.stopPropagation();
        isOpen.current = false;
      }}
    >
      {children}
      <div ref={popup} className={css.popup} data-open={highlighted !== null}>
        {choices.map((choice, index) => (
          <TapArea
            key={choice.icon}
            className={css.choice}
            label={choice.label}
            tabIndex={-1}
            data-highlighted={index === highlighted}
            onTap={() => onSelected(index)}
          >
            <SvgIcon icon={choice.icon} size={20} />
          </TapArea>
        ))}
      </div>
    </div>
  );
}
