/*
 * Renders the parts of a slide show: a slide as a large icon above its title and description, and
 * a row of dots to move by. Neither keeps the position; a pressed dot only reports its index, and
 * the parent passes the new `current` and slide.
 */
import { Icon } from './Icon';

export interface Slide {
  icon: string;
  title: string;
  description: string;
}

export function SlideCard({ slide, titleId }: { slide: Slide; titleId?: string }) {
  return (
    <div className="flex flex-col items-center text-center">
      <span className="fixed-scale mb-8 flex size-28 items-center justify-center rounded-4xl bg-primary/10 text-primary">
        <Icon name={slide.icon} size={56} />
      </span>
      <h2 id={titleId} className="max-w-full text-2xl font-bold">
        {slide.title}
      </h2>
      <p className="mt-3 max-w-[min(24rem,100%)] text-[min(1rem,8.5vw)] text-on-surface-variant">
        {slide.description}
      </p>
    </div>
  );
}

interface DotsProps {
  count: number;
  current: number;
  onSelect: (index: number) => void;
}

/**
 * Indexes count from 0, labels from 1: with a `count` of 3, the second dot reads "2 / 3" and calls
 * `onSelect(1)`. A `current` out of range marks no dot.
 */
export function Dots({ count, current, onSelect }: DotsProps) {
  return (
    <div className="mb-5 flex justify-center">
      {Array.from({ length: count }, (_, at) => (
        <button
          // biome-ignore lint/suspicious/noArrayIndexKey: the dots never change places
          key={at}
          type="button"
          onClick={() => onSelect(at)}
          aria-label={`${at + 1} / ${count}`}
          aria-current={at === current ? 'step' : undefined}
          className="flex h-11 min-w-8 items-center justify-center rounded-full"
        >
          <span
            className={`h-2 rounded-full transition-all duration-300 ${at === current ? 'w-7 bg-primary' : 'w-2 bg-outline-variant'}`}
          />
        </button>
      ))}
    </div>
  );
}
