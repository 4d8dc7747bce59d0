/*
 * Lays out a legal document's page with a header, a title card, a table of contents, the text
 * itself and ways back to the top. The Markdown is parsed once per `content` into text, link
 * tables and contents, which the contents panel and the text share. Links in the text, choices in
 * the panel and the address on arrival all end in `show`, which scrolls within the article and
 * records the section it found. The identity of `links` decides when `show` changes, and with it
 * when the address is followed again.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { config } from '@/core/config';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { ThemeToggleFloat } from '@/ui/ThemeToggleFloat';
import { LegalContents } from './LegalContents';
import { DocumentLinks, LegalHeader } from './LegalHeader';
import { LegalText } from './LegalText';
import { normaliseLegalMarkdown, readContents, readLegalLinks } from './sections';
import { scrollToLegalSection } from './showSection';
import { FloatingBackToTop, scrollToTop } from './toTop';
import './legal.css';

/** The address is followed once the text has its place on the page. */
const ARRIVAL_MS = 400;
/** The panel has begun to close, so the section's place is nearly the final one. */
const PANEL_MS = 120;

interface LegalPageLayoutProps {
  title: string;
  /**
   * Omitted or empty, it leaves no paragraph behind.
   */
  subtitle?: string;
  icon?: string;
  /** Markdown. */
  content: string;
  loading?: boolean;
  badgeText?: string;
}

/**
 * The order matters. '**## 1. Datos**' has to become '## 1. Datos' first, or the contents would
 * miss it. The links come next because they give headings their aliases: '[1. Datos](#datos)'
 * makes 'datos' the alias of heading 1. The page must render this same text, so that the ids in
 * the contents match those of its headings.
 */
function readDocument(content: string) {
  const text = normaliseLegalMarkdown(content);
  const links = readLegalLinks(text);
  return { text, links, contents: readContents(text, links) };
}

/**
 * An empty owner or city is filtered out before the join, so no stray dot remains.
 */
function Attribution() {
  const { t } = useTranslation();
  return (
    <footer className="mt-6 flex flex-wrap items-center justify-between gap-3 text-sm text-on-surface-variant">
      <p className="flex items-center gap-2">
        <Icon name="verified" size={20} className="text-primary" />
        {['Corvelle', config.legal.owner, config.legal.city].filter(Boolean).join(' • ')}
      </p>
      <button
        type="button"
        onClick={scrollToTop}
        className="-mr-3 flex min-h-11 items-center gap-1.5 rounded-full px-3 font-semibold text-primary transition-colors hover:bg-primary/10"
      >
        <Icon name="arrow_upward" size={18} />
        {t('common.backToTop')}
      </button>
    </footer>
  );
}

export function LegalPageLayout(props: LegalPageLayoutProps) {
  // The defaults replace omitted props but not empty strings.
  const { title, subtitle, icon = 'gavel', content, loading, badgeText = 'LEGAL' } = props;
  const { t } = useTranslation();
  // Without the memo, `links` would be new on every render, and opening the panel would be enough
  // to scroll back to the section in the address.
  const { text, links, contents } = useMemo(() => readDocument(content), [content]);
  const [isOpen, setOpen] = useState(false);
  const [activeId, setActiveId] = useState('');
  // Sections are looked up inside this element, so the page's own title above it is never taken
  // for one.
  const article = useRef<HTMLElement>(null);

  const show = useCallback(
    (target: string, isChosen?: boolean) => {
      // An undefined `isChosen` falls back to the default there, which moves the focus to the
      // section.
      const id = scrollToLegalSection(article.current, target, links, isChosen);
      // A target without a section leaves the earlier one active.
      if (id) setActiveId(id);
    },
    [links],
  );

  // Each text is another document: `show` changes with it.
  useEffect(() => {
    const fragment = location.hash.slice(1);
    if (!fragment) return;
    // Nobody chose a section here, so the page scrolls but the focus stays where it is.
    const timer = setTimeout(() => show(fragment, false), ARRIVAL_MS);
    // When the service's text replaces the built-in one within the delay, the old lookup is
    // dropped and starts anew with the new links.
    return () => clearTimeout(timer);
  }, [show]);

  const choose = (id: string) => {
    // The panel has to be marked closed before the scroll is measured: the height it still takes
    // up is then subtracted from the target.
    setOpen(false);
    setTimeout(() => show(id), PANEL_MS);
  };

  // While `loading` is set, the spinner hides even a text that is already there. The contents
  // button needs at least one heading.
  return (
    <div className="min-h-dvh bg-background text-on-surface">
      <LegalHeader badgeText={badgeText} />
      <main className="page-column max-w-4xl pt-5 pb-28 sm:pt-8">
        <div className="control-card p-5 sm:p-8">
          <div className="flex flex-wrap items-center gap-3">
            <span className="flex size-12 items-center justify-center rounded-2xl bg-primary/10 text-primary">
              <Icon name={icon} />
            </span>
            <span className="flex items-center gap-1.5 rounded-full bg-success/15 px-2.5 py-1 text-xs font-semibold text-success">
              {t('legal.verified')}
            </span>
          </div>
          <h1 className="mt-4 text-3xl font-extrabold tracking-tight sm:text-4xl">{title}</h1>
          {subtitle && (
            <p className="mt-2 text-[min(1rem,7.5vw)] text-on-surface-variant sm:text-lg">
              {subtitle}
            </p>
          )}
          {contents.length > 0 && (
            <button
              type="button"
              title={t('legal.contentsTitle')}
              aria-expanded={isOpen}
              onClick={() => setOpen(!isOpen)}
              className="mt-5 flex min-h-11 items-center gap-2 rounded-full border border-outline-variant px-4 text-sm font-semibold transition-colors hover:bg-surface-container aria-expanded:border-primary aria-expanded:bg-primary/10 aria-expanded:text-primary"
            >
              <Icon name="list" size={20} />
              {t('legal.contents')} ({contents.length})
            </button>
          )}
        </div>
        <DocumentLinks className="scroll-row -mx-4 mt-3 gap-1 px-4 lg:hidden" />
        <LegalContents entries={contents} isOpen={isOpen} activeId={activeId} onChoose={choose} />
        <article ref={article} className="control-card mt-3 p-5 sm:p-8">
          {loading ? (
            <p className="flex flex-col items-center gap-3 py-16 text-on-surface-variant">
              <Spinner size="lg" />
              {t('common.loading')}
            </p>
          ) : text ? (
            <LegalText text={text} links={links} onFollow={show} />
          ) : (
            <p className="flex flex-col items-center gap-3 py-16 text-on-surface-variant">
              <Icon name="info" size={32} />
              {t('legal.noContent')}
            </p>
          )}
        </article>
        <Attribution />
      </main>
      <FloatingBackToTop />
      <ThemeToggleFloat />
    </div>
  );
}
