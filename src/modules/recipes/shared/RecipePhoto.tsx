import { useState } from 'react';
import { Icon } from '@/ui/Icon';

interface RecipePhotoProps {
  url: string | null | undefined;
  /** Leave it out where the title stands beside the photo. */
  alt?: string;
  iconSize?: number;
  className?: string;
}

/** An icon stands in for a photo that is missing, has expired or is in a format the browser can't show. */
export function RecipePhoto({ url, alt = '', iconSize = 40, className = '' }: RecipePhotoProps) {
  const [failed, setFailed] = useState<string>();
  return (
    <span
      className={`relative flex shrink-0 items-center justify-center overflow-hidden bg-primary/10 text-primary ${className}`}
    >
      {url && url !== failed ? (
        <img
          src={url}
          alt={alt}
          loading="lazy"
          decoding="async"
          onError={() => setFailed(url)}
          className="absolute inset-0 size-full object-cover"
        />
      ) : (
        <Icon name="restaurant_menu" size={iconSize} className="opacity-60" />
      )}
    </span>
  );
}
