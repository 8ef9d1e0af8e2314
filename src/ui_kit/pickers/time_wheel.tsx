import { type KeyboardEvent, type MouseEvent, useLayoutEffect, useRef, useState } from 'react';
import { wordsForHalves } from '~/base/writing/time_of_day.ts';
import { useClosingWork } from '../stack/use_page.ts';
import { currentLocale, currentWriting } from '../translations/index.ts';
import css from './time_wheel.module.css';

export interface TimeOfDay {
  readonly hours: number;
  readonly minutes: number;
}

interface TimeWheelProps {
  /** Where the wheels stand at first. */
  time: TimeOfDay;
  /** Otherwise a third wheel has the halves of the day. */
  uses24Hours: boolean;
  /** Called each time a wheel has come to rest at another time. */
  onPicked: (time: TimeOfDay) => void;
}

const count = (length: number, textOf: (number: number) => number = (number) => number) =>
  Array.from({ length }, (_, number) => String(textOf(number)).padStart(2, '0'));
const hoursOfDay = count(24);
const hoursOfHalf = count(12, (hour) => hour || 12);
const allMinutes = count(60);

/** A time of day, chosen by turning a wheel for each of its parts. */
export function TimeWheel({ time, uses24Hours, onPicked }: TimeWheelProps) {
  const [{ hours, minutes }, setTime] = useState(time);
  /** Several wheels may come to rest before any of it is drawn. */
  const latest = useRef(time);
  const pick = (change: (former: TimeOfDay) => Partial<TimeOfDay>) => {
    latest.current = { ...latest.current, ...change(latest.current) };
    setTime(latest.current);
    onPicked(latest.current);
  };
  const half = Math.floor(hours / 12);
  const partNames = new Intl.DisplayNames(currentLocale(), { type: 'dateTimeField' });
  return (
    <div className={css.time}>
      <div className={css.digits} dir="ltr">
        <Wheel
          label={partNames.of('hour')}
          values={uses24Hours ? hoursOfDay : hoursOfHalf}
          chosen={uses24Hours ? hours : hours % 12}
          onChosen={(hour) =>
            pick(({ hours }) => ({ hours: uses24Hours ? hour : hours - (hours % 12) + hour }))
          }
        />
        <Wheel
          label={partNames.of('minute')}
          values={allMinutes}
          chosen={minutes}
          onChosen={(minutes) => pick(() => ({ minutes }))}
        />
      </div>
      {!uses24Hours && (
        <Wheel
          label={partNames.of('dayPeriod')}
          values={wordsForHalves(currentWriting())}
          chosen={half}
          onChosen={(half) => pick(({ hours }) => ({ hours: half * 12 + (hours % 12) }))}
        />
      )}
    </div>
  );
}

interface WheelProps {
  label: string | undefined;
  values: readonly string[];
  /** The index of the value in the middle. */
  chosen: number;
  onChosen: (index: number) => void;
}

const valueHeight = 40;
/** A wheel rests when it hasn't turned for so long, in milliseconds. */
const rest = 100;

/**
 * A list that comes to rest at one of its values. A long one goes round: it is drawn three times and brought
 * back to the middle when it rests.
 */
function Wheel({ label, values, chosen, onChosen }: WheelProps) {
  const wheel = useRef<HTMLDivElement>(null);
  const resting = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isHeld = useRef(false);
  const isLeft = useRef(false);
  const typed = useRef('');
  const turns = values.length > 2 ? 3 : 1;
  const firstDrawn = turns > 1 ? values.length : 0;

  const turnTo = (index: number) => {
    if (wheel.current) wheel.current.scrollTop = (firstDrawn + index) * valueHeight;
  };
  const choose = (index: number) => {
    turnTo(index);
    if (index !== chosen) onChosen(index);
  };
  const comeToRest = () => {
    const drawn = Math.round((wheel.current?.scrollTop ?? 0) / valueHeight);
    choose(drawn % values.length);
  };
  const latest = useRef(comeToRest);
  latest.current = comeToRest;
  const restSoon = () => {
    clearTimeout(resting.current);
    if (isLeft.current) return;
    resting.current = setTimeout(() => {
      resting.current = undefined;
      if (!isHeld.current) latest.current();
    }, rest);
  };
  // When the picker is closed while a wheel still turns, the time in its middle counts.
  useClosingWork(async () => {
    isLeft.current = true;
    clearTimeout(resting.current);
    comeToRest();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: from then on it turns by itself
  useLayoutEffect(() => {
    turnTo(chosen);
    return () => clearTimeout(resting.current);
  }, []);

  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowUp: 1, ArrowDown: -1 }[event.key];
    if (step) {
      event.preventDefault();
      choose((chosen + step + values.length) % values.length);
    } else if (/^\d$/.test(event.key)) {
      // "1", then "7": the hour is 17.
      const both = values.indexOf((typed.current + event.key).padStart(2, '0'));
      typed.current = both < 0 ? event.key : typed.current + event.key;
      const index = both < 0 ? values.indexOf(event.key.padStart(2, '0')) : both;
      if (index >= 0) choose(index);
    }
  };
  const onClick = ({ currentTarget, clientY }: MouseEvent) => {
    const { top, height } = currentTarget.getBoundingClientRect();
    const away = Math.round((clientY - top - height / 2) / valueHeight);
    currentTarget.scrollBy({ top: away * valueHeight, behavior: 'smooth' });
  };
  const letGo = () => {
    isHeld.current = false;
    restSoon();
  };

  return (
    <div
      ref={wheel}
      className={css.wheel}
      role="spinbutton"
      tabIndex={0}
      aria-label={label}
      aria-valuenow={chosen}
      aria-valuemin={0}
      aria-valuemax={values.length - 1}
      aria-valuetext={values[chosen]}
      onScroll={restSoon}
      onKeyDown={onKeyDown}
      onBlur={() => {
        typed.current = '';
      }}
      onClick={onClick}
      onTouchStart={() => {
        isHeld.current = true;
      }}
      onTouchEnd={letGo}
      onTouchCancel={letGo}
    >
      {Array.from({ length: turns }, () => values)
        .flat()
        .map((value, drawn) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: they never change places
          <span key={drawn} aria-hidden data-chosen={drawn % values.length === chosen || undefined}>
            {value}
          </span>
        ))}
    </div>
  );
}
