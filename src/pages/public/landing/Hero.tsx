/*
 * Opens the start page with the main promise, the link to sign up and, beneath them, the sample
 * cards of Showcase.
 */
import { Icon } from '@/ui/Icon';
import { Showcase } from './Showcase';

/**
 * The heading's size is the smaller of 2.6rem and 12vw, so long words still fit on narrow phones:
 * with a 16px root and a 320px screen, 12vw gives 38.4px instead of 41.6px. The animation delays
 * of 0, 80 and 160 ms let heading, paragraph and link start one after another.
 */
export function Hero() {
  return (
    <section className="px-4 pt-[calc(var(--gutter)*32)] pb-20 text-center sm:pt-44 sm:pb-28">
      <h1 className="landing-rise mx-auto max-w-4xl text-[length:min(2.6rem,12vw)] leading-[1.05] font-bold tracking-tight sm:text-6xl lg:text-7xl">
        Deja de saltar entre 5 aplicaciones distintas.
      </h1>
      <p className="landing-rise mx-auto mt-6 max-w-2xl text-lg leading-relaxed text-pretty text-on-surface-variant [animation-delay:80ms] sm:text-xl">
        Corvelle conecta tus cuentas bancarias, proyectos, entrenamientos y estudio en un solo
        entorno increíblemente rápido.
      </p>
      <a
        href="/signup"
        className="landing-rise group mt-9 inline-flex min-h-14 items-center gap-2 rounded-full bg-primary px-[calc(var(--gutter)*8)] text-lg font-bold text-on-primary shadow-lg shadow-primary/30 transition [animation-delay:160ms] hover:brightness-110 active:scale-[0.98]"
      >
        Empezar ahora
        <Icon name="arrow_forward" className="transition-transform group-hover:translate-x-1" />
      </a>
      <Showcase />
    </section>
  );
}
