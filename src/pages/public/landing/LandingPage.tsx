import { Downloads } from './Downloads';
import { Features } from './Features';
import { Footer } from './Footer';
import { Header } from './Header';
import { Hero } from './Hero';
import { Questions } from './Questions';
import './landing.css';

/**
 * Only markup: everything interactive is in `./life`, which also serves the prerendered page. Two weights and
 * few sizes of type, for each costs a phone time before the first paint.
 */
export function LandingPage() {
  return (
    <div className="landing relative isolate overflow-x-clip bg-background text-on-surface">
      <div className="landing-glows" aria-hidden="true" />
      <Header />
      <main>
        <Hero />
        <Features />
        <Downloads />
        <Questions />
      </main>
      <Footer />
    </div>
  );
}
