/*
 * Draws a card's header from plain strings, with the heading level and the icon's colours left
 * open.
 */
import { Icon } from '@/ui/Icon';

interface HeadingProps {
  icon: string;
  title: string;
  text: string;
  /**
   * Changes the element, not its look, so it can follow the page's outline.
   */
  as?: 'h1' | 'h2';
  /**
   * Replaces both default classes, so give background and text colour together.
   */
  tint?: string;
}

/** The centred icon, title and sentence that head a guest's cards. */
export function Heading(props: HeadingProps) {
  const { icon, title, text, as: Title = 'h2', tint = 'bg-primary/10 text-primary' } = props;
  return (
    <div className="flex flex-col items-center text-center">
      <span className={`mb-4 flex size-16 items-center justify-center rounded-2xl ${tint}`}>
        <Icon name={icon} size={32} />
      </span>
      <Title className="text-xl font-bold">{title}</Title>
      <p className="mt-1.5 text-sm text-on-surface-variant">{text}</p>
    </div>
  );
}
