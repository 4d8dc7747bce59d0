/*
 * Draws the section with the three ways to get the application: two installers and the web
 * version. The markup is static and holds no click handlers or links to the installers. `life.ts`
 * finds the buttons by their data attributes, reveals those it has a usable link for and handles
 * the presses, so the attribute names are a contract between the two.
 */
import type { ReactNode } from 'react';
import { Icon } from '@/ui/Icon';

/**
 * Shape shared by the active and the disabled buttons, so that swapping one for the other doesn't
 * move the layout.
 */
const button =
  'flex min-h-12 w-full items-center justify-center gap-2 rounded-full px-3 text-[min(1rem,8vw)] font-bold transition';
const inviting = `${button} bg-primary text-on-primary hover:brightness-110 active:scale-[0.98]`;

interface PlaceProps {
  icon: string;
  name: string;
  text: string;
  children: ReactNode;
}

function Place({ icon, name, text, children }: PlaceProps) {
  return (
    <div className="flex flex-col items-center rounded-3xl border border-outline-variant/60 bg-surface p-6 text-center sm:p-8">
      <Icon name={icon} size={44} className="text-primary" />
      <h3 className="mt-4 text-lg font-bold tracking-tight">{name}</h3>
      <p className="mt-1.5 mb-6 text-on-surface-variant">{text}</p>
      <div className="mt-auto w-full">{children}</div>
    </div>
  );
}

/** Which of the two shows depends on the service's settings, which come after the page. */
function Download({ platform, label }: { platform: 'android' | 'windows'; label: string }) {
  // Both buttons are always in the markup, and the starting state is "soon". For 'android',
  // showDownloads removes `hidden` from data-download=android and sets it on data-soon=android;
  // without a valid link neither changes. The platform must equal a key of the links read there.
  return (
    <>
      <button type="button" hidden data-download={platform} className={inviting}>
        <Icon name="download" />
        {label}
      </button>
      <button
        type="button"
        disabled
        data-soon={platform}
        className={`${button} bg-surface-container text-on-surface-variant`}
      >
        Próximamente
      </button>
    </>
  );
}

export function Downloads() {
  return (
    <section
      id="downloads"
      className="landing-later mx-auto max-w-[66rem] scroll-mt-20 px-4 py-16 sm:py-24"
    >
      <h2 className="text-center text-3xl font-bold tracking-tight sm:text-5xl">
        Disponible donde estés.
      </h2>
      <div className="mt-12 grid grid-cols-1 gap-4 sm:gap-5 md:grid-cols-3">
        <Place icon="android" name="Android" text="App nativa súper rápida.">
          <Download platform="android" label="Descargar APK" />
        </Place>
        <Place icon="desktop_windows" name="Windows PC" text="Instalador de escritorio optimizado.">
          <Download platform="windows" label="Descargar .EXE" />
        </Place>
        <Place icon="language" name="Navegador Web" text="Úsala de inmediato sin instalar nada.">
          <a href="/login" className={inviting}>
            <Icon name="open_in_browser" />
            Abrir App Web
          </a>
        </Place>
      </div>
    </section>
  );
}
