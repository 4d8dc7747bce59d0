/*
 * Pictures of an exercise in two sizes, a square thumbnail and a large form. Both try the image
 * addresses of the exercise first, then a drawing of the body with the worked muscles coloured,
 * and last an icon. The drawing comes from `workedMuscles`, whose side and height steer the
 * thumbnail's close-up, while the large form shows front and back together.
 */
import { type CSSProperties, memo, useState } from 'react';
import Model from 'react-body-highlighter';
import { isSafeHttpUrl } from '@/core/security';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import type { Exercise } from '../rules/exercise';
import { exerciseName, localizedExerciseField, secondaryMusclesOf } from '../rules/naming';
import { type WorkedMuscles, workedMuscles } from './muscles';

/** A photograph where the catalogue has one, else the muscles that work. */
export const ExerciseThumbnail = memo(function ExerciseThumbnail({
  exercise,
}: {
  exercise: Exercise;
}) {
  // Still images come before the first GIF here, unlike in `ExercisePicture`. `||` also passes
  // over empty strings.
  const src =
    exercise.cloudinaryImageUrl ||
    exercise.cloudinaryGifUrl ||
    exercise.gifUrl ||
    exercise.imageUrl;
  const worked = workedMuscles(exercise);
  // The close-up for a chest, with `y` 55: the drawing is 120% of the square wide and so 240%
  // high, which makes each of its 200 units 1.2%. The chest lies at 66%, and a `top` of 50 - 66 =
  // -16% moves it to the middle.
  return (
    <span className="relative flex size-12 shrink-0 items-center justify-center overflow-hidden rounded-xl bg-surface-container text-on-surface-variant">
      {src ? (
        <LazyExerciseImage src={src} alt="" objectFit="object-cover" />
      ) : worked ? (
        <Body side={worked.side} worked={worked} style={closeUp(worked.y)} />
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
  // The large form prefers the moving picture, then the still one.
  const src =
    exercise.cloudinaryGifUrl ||
    exercise.cloudinaryImageUrl ||
    exercise.gifUrl ||
    exercise.imageUrl;
  const worked = workedMuscles(exercise);
  // Names the muscles in words, target first, as the label of the two drawings, which count as one
  // image for a screen reader.
  const muscles = [
    localizedExerciseField(exercise, 'target', language),
    ...secondaryMusclesOf(exercise, language),
  ];
  // The back is drawn at 100 / 1.1, about 90.9% of the height. The part that goes on below its
  // edge then brings it back to about 100%, so it fits the box like the front.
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
        <div
          role="img"
          aria-label={t('fitnessPage.exercise.muscles', { muscles: muscles.join(', ') })}
          className="flex size-full justify-center"
        >
          <Body side="anterior" worked={worked} style={{ height: '100%' }} />
          <Body side="posterior" worked={worked} style={{ height: `${100 / BACK_HEIGHT}%` }} />
        </div>
      ) : (
        <>
          <Icon name="fitness_center" size={32} />
          {t('fitnessPage.exercise.noImage')}
        </>
      )}
    </div>
  );
}

/** The drawing is twice as high as wide, and seen from behind it goes on below its own edge. */
const BACK_HEIGHT = 1.1;

/** Fills a square with the part of the body around this height, of 200. */
const closeUp = (y: number): CSSProperties => ({
  position: 'absolute',
  left: '-10%',
  top: `${50 - y * 1.2}%`,
  width: '120%',
});

interface BodyProps {
  side: WorkedMuscles['side'];
  worked: WorkedMuscles;
  style: CSSProperties;
}

/**
 * The frequency picks the colour by position: main muscles have 2 and get the second, full one,
 * while helping muscles count as 1 and get the first, half transparent. The given `style` is
 * spread last, so it can override the defaults.
 */
function Body({ side, worked, style }: BodyProps) {
  return (
    <Model
      type={side}
      data={[
        { name: 'main', muscles: worked.main, frequency: 2 },
        { name: 'helping', muscles: worked.helping },
      ]}
      bodyColor="color-mix(in oklab, var(--on-surface) 15%, transparent)"
      highlightedColors={['color-mix(in oklab, var(--primary) 50%, transparent)', 'var(--primary)']}
      // Its muscles would show a pointer, as if they could be pressed.
      style={{ aspectRatio: '1 / 2', pointerEvents: 'none', ...style }}
      svgStyle={{ overflow: 'visible' }}
    />
  );
}

interface LazyExerciseImageProps {
  src: string;
  alt: string;
  objectFit: 'object-cover' | 'object-contain';
}

function LazyExerciseImage({ src, alt, objectFit }: LazyExerciseImageProps) {
  // Holds the address that has loaded rather than a flag. When `src` changes the two differ at
  // once, so the icon returns until the new image is there; it also stays when loading fails or
  // the address is refused.
  const [loaded, setLoaded] = useState<string>();
  // For example `/upload/a.jpg` is requested as `/upload/w_400,f_auto,q_auto/a.jpg`, and an
  // address without that segment is left as it is. `onLoad` stores the unchanged `src`, as that is
  // what gets compared.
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
