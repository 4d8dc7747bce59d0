import { QRCodeSVG } from 'qrcode.react';
import { useTranslation } from '@/core/texts';

const MARGIN = 2;

interface TotpQrImageProps {
  text: string;
  /** Width and height in px, with the margin. */
  size?: number;
}

/** Rendered on the device: the text holds the secret, which no other party may see. */
export function TotpQrImage({ text, size = 180 }: TotpQrImageProps) {
  const { t } = useTranslation();
  if (!text) return null;
  return (
    <div className="rounded-2xl bg-white p-3 shadow-sm">
      <div
        role="img"
        aria-label={t('settings.twoFactor.qrCode')}
        style={{ width: size, height: size, padding: MARGIN }}
      >
        <QRCodeSVG value={text} size={size - 2 * MARGIN} marginSize={0} aria-hidden />
      </div>
    </div>
  );
}
