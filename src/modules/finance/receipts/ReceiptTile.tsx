/*
 * Draws a square tile for a receipt, saved or just chosen, with a remove button on its corner. The
 * media type and address together decide the content: a thumbnail, or an icon while there is no
 * picture to show. The tile becomes a link only if `opens` is set and the address is known.
 */
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';

interface ReceiptTileProps {
  name: string;
  /** The file's media type. */
  type: string | null;
  /** Undefined while loading, or when there is none. */
  address: string | undefined;
  /** A press opens the file in a tab of its own. */
  opens?: boolean;
  /**
   * Called without asking for confirmation. `ignoreSecondPress` is attached to the capture phase,
   * so it sees the click before this does.
   */
  onRemove: () => void;
}

export function ReceiptTile({ name, type, address, opens, onRemove }: ReceiptTileProps) {
  const { t } = useTranslation();
  // An unknown or empty type counts as a picture. Everything else, such as `application/pdf`, gets
  // the PDF icon.
  const isPicture = !type || type.startsWith('image/');
  const classes = 'flex size-20 flex-col items-center justify-center overflow-hidden rounded-xl';
  // Without an address a picture's name is kept for screen readers only, whereas other files show
  // it, as their icon alone would not tell them apart.
  const content =
    isPicture && address ? (
      <img src={address} alt={name} className="size-full object-cover" />
    ) : (
      <>
        <Icon name={isPicture ? 'image' : 'picture_as_pdf'} size={28} />
        <span className={isPicture ? 'sr-only' : 'w-full truncate px-1 text-center text-xs'}>
          {name}
        </span>
      </>
    );

  return (
    <div className="relative w-max rounded-xl bg-surface-container-high text-on-surface-variant">
      {opens && address ? (
        <a href={address} target="_blank" rel="noopener noreferrer" className={classes}>
          {content}
        </a>
      ) : (
        <span className={classes}>{content}</span>
      )}
      <button
        type="button"
        title={t('common.delete')}
        aria-label={t('financePage.removeReceipt', { name })}
        onClick={onRemove}
        onClickCapture={ignoreSecondPress}
        className="absolute -top-3 -right-3 flex size-11 items-center justify-center"
      >
        <span className="flex size-6 items-center justify-center rounded-full bg-inverse-surface text-inverse-on-surface">
          <Icon name="close" size={16} />
        </span>
      </button>
    </div>
  );
}
