/*
 * Presents what the application offers: one wide card about money, with a drawn sample beside its
 * text, and below it a grid of cards built from a list. Both kinds put their words through the
 * same Feature component, so headings and icons look alike. All of it is fixed markup without
 * state or handlers, which lets it be rendered to HTML beforehand.
 */
import { Icon } from '@/ui/Icon';

/**
 * The icon doubles as the React key, so no two entries may share one. Each tint is written out as
 * whole class names because Tailwind finds classes by scanning the source; names pieced together
 * at run time would get no styles.
 */
const features = [
  {
    icon: 'task_alt',
    tint: 'bg-primary/15 text-primary',
    title: 'Trabaja sin distracciones',
    text: 'Organiza tus tareas diarias y activa el reloj de concentración integrado para destruir la procrastinación.',
  },
  {
    icon: 'fitness_center',
    tint: 'bg-error/15 text-error',
    title: 'Registra cada levantamiento',
    text: 'Anota tus pesos y repeticiones, y usa el cronómetro de descanso automático para no enfriarte entre series.',
  },
  {
    icon: 'school',
    tint: 'bg-tertiary/15 text-tertiary',
    title: 'Controla tus calificaciones',
    text: 'Guarda tu horario y calcula instantáneamente qué nota necesitas en el examen final para pasar la materia.',
  },
  {
    icon: 'restaurant',
    tint: 'bg-warning/15 text-warning',
    title: 'Cocina sin estrés',
    text: 'Guarda tus recetas y la app recalculará automáticamente los ingredientes según las porciones que necesites cocinar.',
  },
];

/**
 * Frame common to the wide card and the listed ones; the wide card adds its own grid classes to
 * it.
 */
const card = 'rounded-3xl border border-outline-variant/60 bg-surface p-6 max-[14em]:px-3 sm:p-8';

interface FeatureProps {
  icon: string;
  tint: string;
  title: string;
  text: string;
}

function Feature({ icon, tint, title, text }: FeatureProps) {
  return (
    <div>
      <span className={`flex size-12 items-center justify-center rounded-2xl ${tint}`}>
        <Icon name={icon} />
      </span>
      <h3 className="mt-5 text-lg font-bold tracking-tight">{title}</h3>
      <p className="mt-2 text-[min(1rem,8vw)] leading-relaxed text-pretty text-on-surface-variant">
        {text}
      </p>
    </div>
  );
}

/**
 * An illustration with invented figures. The bar has a fixed width of 3/5 and isn't computed from
 * the amounts, so whoever changes $3,850 or the goal of $6,000 has to adjust the width by hand.
 */
function MoneySample() {
  return (
    <div className="rounded-2xl bg-surface-container p-5">
      <div className="flex flex-wrap items-center justify-between text-sm">
        <span className="text-on-surface-variant">Disponible Total</span>
        <span className="rounded-full bg-success/15 px-2.5 py-0.5 font-bold text-success">
          +12%
        </span>
      </div>
      <p className="mt-2 text-3xl font-bold tracking-tight">$3,850.00</p>
      <div className="mt-5 h-2.5 rounded-full bg-surface-container-highest">
        <div className="h-full w-3/5 rounded-full bg-success" />
      </div>
      <p className="mt-2.5 text-sm text-on-surface-variant">Meta mensual: $6,000</p>
    </div>
  );
}

/**
 * The id is what the header's '#features' link jumps to, and scroll-mt-20 leaves room above the
 * heading for the fixed header. From the md breakpoint on there are two columns: the wide card
 * spans both, and the four listed cards fill two rows below it. An odd number of entries would
 * leave a gap in the last row.
 */
export function Features() {
  return (
    <section id="features" className="mx-auto max-w-[66rem] scroll-mt-20 px-4 py-16 sm:py-24">
      <p className="text-center text-sm font-bold text-primary">Diseño Impecable</p>
      <h2 className="mx-auto mt-3 max-w-3xl text-center text-3xl font-bold tracking-tight sm:text-5xl">
        Cada herramienta que necesitas, sin la basura que no usas.
      </h2>
      <div className="mt-12 grid grid-cols-1 gap-4 sm:mt-16 sm:gap-5 md:grid-cols-2">
        <div className={`${card} grid grid-cols-1 items-center gap-8 md:col-span-2 md:grid-cols-2`}>
          <Feature
            icon="account_balance_wallet"
            tint="bg-success/15 text-success"
            title="Claridad Financiera Absoluta"
            text="Sabe exactamente cuánto dinero tienes sumando todas tus cuentas bancarias y efectivo. Categoriza gastos, define metas de ahorro y descubre a dónde se va tu dinero cada mes sin necesidad de usar Excel."
          />
          <MoneySample />
        </div>
        {features.map((feature) => (
          <div key={feature.icon} className={card}>
            <Feature {...feature} />
          </div>
        ))}
      </div>
    </section>
  );
}
