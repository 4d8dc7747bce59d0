import { type ReactNode, useEffect, useId, useState } from 'react';
import { Icon } from './Icon';

/** As long as the transition of `.collapse-area`. */
const CLOSING_MS = 250;

interface CollapseProps {
  isOpen: boolean;
  id?: string;
  children: ReactNode;
}

/** Grows to the height of its content, which is mounted only while it shows. */
export function Collapse({ isOpen, id, children }: CollapseProps) {
  const [wasOpen, setWasOpen] = useState(isOpen);
  useEffect(() => {
    const timer = setTimeout(() => setWasOpen(isOpen), CLOSING_MS);
    return () => clearTimeout(timer);
  }, [isOpen]);

  return (
    <div id={id} inert={!isOpen} className="collapse-area">
      {/* Clipped only while it moves, so that focus rings and shadows show. */}
      <div className={isOpen && wasOpen ? 'min-h-0' : 'overflow-hidden'}>
        {(isOpen || wasOpen) && children}
      </div>
    </div>
  );
}

interface DisclosureProps {
  title: ReactNode;
  defaultOpen?: boolean;
  className?: string;
  children: ReactNode;
}

/** A heading that shows and hides what stands under it. */
export function Disclosure({ title, defaultOpen = false, className, children }: DisclosureProps) {
  const id = useId();
  const [isOpen, setOpen] = useState(defaultOpen);
  return (
    <div className={className}>
      <button
        type="button"
        aria-expanded={isOpen}
        aria-controls={id}
        onClick={() => setOpen(!isOpen)}
        className="flex min-h-11 w-full items-center justify-between gap-3 rounded-xl text-left font-semibold"
      >
        {title}
        <Icon
          name="expand_more"
          className={`text-on-surface-variant transition-transform ${isOpen ? 'rotate-180' : ''}`}
        />
      </button>
      <Collapse id={id} isOpen={isOpen}>
        {children}
      </Collapse>
    </div>
  );
}
