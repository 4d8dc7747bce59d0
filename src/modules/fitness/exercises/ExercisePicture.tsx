import { memo, useState } from 'react';
import { isSafeHttpUrl } from '@/core/security';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import type { Exercise } from '../rules/exercise';
import { exerciseName, localizedExerciseField, secondaryMusclesOf } from '../rules/naming';
import { BACK, FRONT, type Region } from './bodyShapes';
import { type WorkedRegions, workedRegions } from './muscles';

/** A photograph where the catalogue has one, else the muscles that work. */
export const ExerciseThumbnail = memo(function ExerciseThumbnail({
  exercise,
}: {
  exercise: Exercise;
}) {
  const src =
    exercise.cloudinaryImageUrl ||
    exercise.cloudinaryGifUrl ||
    exercise.gifUrl ||
    exercise.imageUrl;
  const worked = workedRegions(exercise);
  return (
    <span className="flex size-12 shrink-0 items-center justify-center overflow-hidden rounded-xl bg-surface-container text-on-surface-variant">
      {src ? (
        <LazyExerciseImage src={src} alt="" objectFit="object-cover" />
      ) : worked ? (
        <svg viewBox={`8 ${worked.y - 42} 84 84`} aria-hidden className="size-full">
          <Body side={worked.side} worked={worked} />
        </svg>
      ) : (
        <Icon name="fitness_center" />
      )}
    </span>
  );
});

/** The large form; `className` gives its size. */
export function ExercisePicture({
  exercise,
  className,
}: {
  exercise: Exercise;
  className: string;
}) {
  const { t, language } = useTranslation();
  const src =
    exercise.cloudinaryGifUrl ||
    exercise.cloudinaryImageUrl ||
    exercise.gifUrl ||
    exercise.imageUrl;
  const worked = workedRegions(exercise);
  const muscles = [
    localizedExerciseField(exercise, 'target', language),
    ...secondaryMusclesOf(exercise, language),
  ];
  return (
    <div
      className={`flex shrink-0 flex-col items-center justify-center gap-1 overflow-hidden rounded-2xl bg-surface-container p-2 text-center text-xs text-on-surface-variant ${className}`}
    >
      {src ? (
        <LazyExerciseImage
          src={src}
          alt={exerciseName(exercise, language)}
          objectFit="object-contain"
        />
      ) : worked ? (
        <svg
          viewBox="0 0 215 220"
          role="img"
          aria-label={t('fitnessPage.exercise.muscles', { muscles: muscles.join(', ') })}
          className="size-full"
        >
          <Body side="front" worked={worked} transform="translate(-4 0) scale(1.09)" />
          <Body side="back" worked={worked} transform="translate(113 0)" />
        </svg>
      ) : (
        <>
          <Icon name="fitness_center" size={32} />
          {t('fitnessPage.exercise.noImage')}
        </>
      )}
    </div>
  );
}

interface BodyProps {
  side: 'front' | 'back';
  worked: WorkedRegions;
  transform?: string;
}

function Body({ side, worked, transform }: BodyProps) {
  const fillOf = (region: Region) => {
    if (worked.main.includes(region)) return 'fill-primary';
    return worked.helping.includes(region) ? 'fill-primary/50' : 'fill-on-surface/15';
  };
  return (
    <g transform={transform}>
      {Object.entries(side === 'front' ? FRONT : BACK).map(([region, path]) => (
        <path key={region} d={path} className={fillOf(region as Region)} />
      ))}
    </g>
  );
}

interface LazyExerciseImageProps {
  src: string;
  alt: string;
  objectFit: 'object-cover' | 'object-contain';
}

function LazyExerciseImage({ src, alt, objectFit }: LazyExerciseImageProps) {
  const [loaded, setLoaded] = useState<string>();
  return (
    <span className="relative flex size-full items-center justify-center">
      {loaded !== src && <Icon name="fitness_center" />}
      {isSafeHttpUrl(src) && (
        <img
          // The image CDN resizes by this segment of the path.
          src={src.replace('/upload/', '/upload/w_400,f_auto,q_auto/')}
          alt={alt}
          loading="lazy"
          onLoad={() => setLoaded(src)}
          className={`absolute inset-0 size-full transition-opacity duration-300 ${objectFit} ${loaded === src ? '' : 'opacity-0'}`}
        />
      )}
    </span>
  );
}
