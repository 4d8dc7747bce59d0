import { type ReactNode, useId, useRef } from 'react';
import { useTranslation } from '@/core/texts';
import { DialogFrame } from './dialog/DialogFrame';
import { useSwipeDown } from './dialog/useSwipeDown';
import { IconButton } from './IconButton';
import type { CloseSheet } from './useSheet';

/** What a sheet that edits a row takes: the row, or nothing for a new one. */
export type SheetProps<Row = never, Name extends string = never> = { onClose: CloseSheet } & {
  [K in Name]?: Row;
};

interface Props {
  title: ReactNode;
  subtitle?: ReactNode;
  onClose: () => void;
  /** For a sheet whose input outlasts it, or is stored at once. */
  closesUnasked?: boolean;
  /** Buttons between the title and the close button. */
  actions?: ReactNode;
  /** More room on wide screens, for details and lists. */
  wide?: boolean;
  /** Always most of the screen's height on phones, for content that changes its size. */
  tall?: boolean;
  children: ReactNode;
}

/**
 * A bottom sheet on phones and a centred dialog from 768 px, open as long as it is mounted. A `SaveButton` or
 * `SheetFooter` at the end stays in sight while the rest scrolls; Enter in a field presses the save button.
 */
export function Sheet({ title, subtitle, onClose, actions, children, ...frame }: Props) {
  const { t } = useTranslation();
  const id = useId();
  const header = useRef<HTMLDivElement>(null);
  const swipe = useSwipeDown(header);

  return (
    <DialogFrame {...frame} placement="sheet" onClose={onClose} labelledBy={id}>
      <div
        ref={header}
        {...swipe}
        className="flex shrink-0 touch-none flex-wrap-reverse items-center gap-x-2 px-5 pt-5 pb-3 md:touch-auto"
      >
        <span className="absolute top-2 left-1/2 h-1 w-10 -translate-x-1/2 rounded-full bg-outline-variant md:hidden" />
        <div className="max-w-full flex-1 basis-24">
          <h2 id={id} className="text-xl font-bold">
            {title}
          </h2>
          {subtitle && <p className="text-sm text-on-surface-variant">{subtitle}</p>}
        </div>
        <div className="ml-auto flex items-center gap-2">
          {actions}
          <IconButton icon="close" label={t('common.close')} onPress={onClose} className="-mr-2" />
        </div>
      </div>
      <form
        noValidate
        data-scrolls
        onSubmit={(event) => event.preventDefault()}
        className="sheet-body"
      >
        {children}
      </form>
    </DialogFrame>
  );
}

/** A row of buttons at the end of a sheet, always in sight. */
export function SheetFooter({ children }: { children: ReactNode }) {
  return (
    <div data-footer className="flex flex-wrap gap-3 *:flex-1">
      {children}
    </div>
  );
}
