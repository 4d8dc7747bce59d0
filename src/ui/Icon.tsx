import { useIconPath } from './icons/registry';

interface IconProps {
  /** A Material Symbols name, such as "check_circle". */
  name: string;
  /** Size in px at the usual text size; grows with the reader's own where there is room. A class such as "size-5" wins. */
  size?: number;
  filled?: boolean;
  className?: string;
  /** Only where the icon stands alone and means something; otherwise it is decoration. */
  label?: string;
}

const NEUTRAL = 'M480-340q58 0 99-41t41-99q0-58-41-99t-99-41q-58 0-99 41t-41 99q0 58 41 99t99 41Z';

export function Icon({ name, size = 24, filled = false, className = '', label }: IconProps) {
  const path = useIconPath(name, filled);
  const side = `${size / 16}em`;
  return (
    <svg
      viewBox="0 -960 960 960"
      width={side}
      height={side}
      fill="currentColor"
      className={`inline-block shrink-0 ${className}`}
      data-icon={name}
      role={label ? 'img' : undefined}
      aria-label={label}
      aria-hidden={!label}
    >
      {path !== undefined && <path d={path ?? NEUTRAL} />}
    </svg>
  );
}
