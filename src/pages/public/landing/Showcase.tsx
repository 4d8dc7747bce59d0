/*
 * Draws five small cards that imitate parts of the application, each with fixed sample content.
 * Every card's content is a component of its own without props, and Sample puts the common frame
 * around it. Showcase alone decides where a card stands and at which point its movement begins, so
 * contents can be changed without touching the layout.
 */
import type { ReactNode } from 'react';
import { Icon } from '@/ui/Icon';

interface SampleProps {
  /** Place in the grid, and where in its endless movement the card starts. */
  className: string;
  children: ReactNode;
}

/**
 * The caller's classes come last in the string, but CSS order decides conflicts, so pass only
 * classes the frame doesn't set itself.
 */
function Sample({ className, children }: SampleProps) {
  return (
    <div
      className={`landing-float flex flex-col justify-center rounded-3xl border border-outline-variant/60 bg-surface p-4 shadow-black/10 shadow-xl sm:p-5 ${className}`}
    >
      {children}
    </div>
  );
}

/**
 * Small, muted type shared by the captions of the cards.
 */
const quiet = 'text-sm text-on-surface-variant';

/**
 * The bar is a fixed 3/4 and isn't derived from the amount above it.
 */
function Balance() {
  return (
    <>
      <p className={quiet}>Balance Total</p>
      <p className="mt-1 text-2xl font-bold tracking-tight sm:text-3xl">$4,850.00</p>
      <div className="mt-4 h-2 rounded-full bg-surface-container-high">
        <div className="h-full w-3/4 rounded-full bg-success" />
      </div>
    </>
  );
}

function Timer() {
  return (
    <>
      <p className={quiet}>Enfoque Profundo</p>
      <p className="mt-1 text-3xl min-[23rem]:text-4xl font-bold tracking-tight text-primary sm:text-5xl">
        24:59
      </p>
      <p className="mt-3 flex items-center gap-1.5 text-sm">
        <span className="size-2 shrink-0 rounded-full bg-primary" />
        Terminar diseño final
      </p>
    </>
  );
}

/**
 * Three finished sets and one still to do, drawn as an empty dashed box. The words in the array
 * serve only as React keys; each box shows the same 8 repetitions. All four use `box`, whose
 * flex-1 gives them equal widths.
 */
function Lift() {
  const box = 'flex h-9 flex-1 items-center justify-center rounded-lg text-sm font-bold';
  return (
    <>
      <div className="flex flex-wrap items-baseline justify-between gap-x-2">
        <p className={quiet}>Press Banca</p>
        <p className="text-lg font-bold">80kg</p>
      </div>
      <div className="mt-3 flex gap-1.5">
        {['first', 'second', 'third'].map((set) => (
          <span key={set} className={`${box} bg-primary/15 text-primary`}>
            8
          </span>
        ))}
        <span className={`${box} border border-outline border-dashed`} />
      </div>
    </>
  );
}

/**
 * The last child takes the rest of the row, and flex-wrap moves it below the icon when even its
 * narrowest form doesn't fit beside it.
 */
function Meeting() {
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1 *:last:flex-1">
      <span className="flex size-11 shrink-0 items-center justify-center rounded-2xl bg-tertiary/15 text-tertiary">
        <Icon name="calendar_month" />
      </span>
      <div>
        <p className="text-sm leading-tight font-bold">Reunión de Diseño</p>
        <p className={`mt-1 ${quiet}`}>10:00 AM</p>
      </div>
    </div>
  );
}

/**
 * Same arrangement as Meeting, so the two cards wrap alike on narrow screens.
 */
function Streak() {
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1 *:last:flex-1">
      <span className="landing-flame text-3xl sm:text-4xl">🔥</span>
      <div>
        <p className="text-lg leading-tight font-bold">5 Días</p>
        <p className={quiet}>Racha actual</p>
      </div>
    </div>
  );
}

/** A look at what a day in the application is made of; nothing here can be pressed. */
export function Showcase() {
  // From the md breakpoint on, Balance stands above Streak on the left, Timer fills both rows in
  // the middle, and Meeting stands above Lift on the right. Streak needs its explicit column and
  // row for this, because it follows Meeting in the markup. A negative delay starts an animation
  // partway through: -2.5s begins as if it had been running for 2.5 seconds, which keeps the cards
  // from moving in step.
  return (
    <div className="mx-auto mt-16 grid max-w-5xl grid-pairs gap-3 text-left sm:mt-20 sm:gap-5 md:grid-cols-3">
      <Sample className="col-span-full md:col-span-1">
        <Balance />
      </Sample>
      <Sample className="row-span-2 [animation-delay:-2.5s]">
        <Timer />
      </Sample>
      <Sample className="[animation-delay:-4s]">
        <Meeting />
      </Sample>
      <Sample className="[animation-delay:-1s] md:col-start-1 md:row-start-2">
        <Streak />
      </Sample>
      <Sample className="col-span-full [animation-delay:-5.5s] md:col-span-1">
        <Lift />
      </Sample>
    </div>
  );
}
