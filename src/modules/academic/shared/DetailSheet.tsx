/*
 * Draws the frame for showing one item's details: a coloured band with the title, a tag and the
 * buttons, above a body that scrolls. The caller supplies the content and the handlers for
 * editing, deleting and closing; the sheet keeps no record of whether it is open. The band is also
 * the handle for swiping the sheet down.
 */
import { type ReactNode, useId, useRef } from 'react';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from '@/ui/dialog/DialogFrame';
import { useSwipeDown } from '@/ui/dialog/useSwipeDown';
import { Icon } from '@/ui/Icon';
import { getSubjectStyles } from '../rules/colors';

/**
 * Kept apart from the other props so that a component which wraps the sheet can accept these
 * handlers and pass them on.
 */
export interface DetailActions {
  onEdit: () => void;
  onDelete: () => void;
  onClose: () => void;
}

interface DetailSheetProps extends DetailActions {
  title: string;
  /** The pill above the title. */
  tag: ReactNode;
  /** A button beside the pill. */
  action?: ReactNode;
  /**
   * Goes to getSubjectStyles as it is, so a caller needn't choose a colour for a subject without
   * one.
   */
  color: string | null | undefined;
  children: ReactNode;
}

/** A sheet under a band in a subject's colour. */
export function DetailSheet(props: DetailSheetProps) {
  const { title, tag, action, color, onEdit, onDelete, onClose, children } = props;
  const { t } = useTranslation();
  // Ties the dialog to its h2, so a screen reader announces the title as the dialog's name. useId
  // keeps it unique in the page.
  const id = useId();
  const header = useRef<HTMLDivElement>(null);
  // The handlers are spread on the band alone, which leaves drags in the body free to scroll. The
  // band's touch-none class stops the browser from taking the gesture for its own scrolling; from
  // the md width on, touch is handled as usual.
  const swipe = useSwipeDown(header);

  return (
    <DialogFrame placement="sheet" wide labelledBy={id} onClose={onClose}>
      <div
        ref={header}
        {...swipe}
        className={`@container shrink-0 touch-none px-5 pt-4 pb-5 md:touch-auto ${getSubjectStyles(color).solid}`}
      >
        <span className="absolute top-2 left-1/2 h-1 w-10 -translate-x-1/2 rounded-full bg-current/40 md:hidden" />
        <div className="-mx-2.5 flex">
          <BandButton icon="arrow_back" label={t('common.back')} onPress={onClose} />
          <span className="flex-1" />
          <BandButton icon="edit" label={t('common.edit')} onPress={onEdit} />
          <BandButton icon="delete" label={t('common.delete')} onPress={onDelete} />
          <BandButton icon="close" label={t('common.close')} onPress={onClose} />
        </div>
        <div className="mt-1 flex items-center justify-between gap-x-3 gap-y-1 @max-[15rem]:flex-wrap">
          <p className="min-w-0 truncate rounded-full border border-current/40 px-3 py-1 text-xs font-semibold">
            {tag}
          </p>
          {action}
        </div>
        <h2 id={id} className="mt-2 line-clamp-3 text-2xl font-bold">
          {title}
        </h2>
      </div>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it */}
      <div data-scrolls tabIndex={0} className="sheet-body gap-5 pt-5 -outline-offset-2">
        {children}
      </div>
    </DialogFrame>
  );
}

/**
 * Shows nothing but an icon, so the label has to serve as both the accessible name and the
 * tooltip. Its focus outline uses the current text colour, which follows the band.
 */
function BandButton({
  icon,
  label,
  onPress,
}: {
  icon: string;
  label: string;
  onPress: () => void;
}) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      onClick={onPress}
      className="flex size-11 items-center justify-center rounded-full transition hover:bg-black/15 focus-visible:outline-current active:scale-95"
    >
      <Icon name={icon} />
    </button>
  );
}
