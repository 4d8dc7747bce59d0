/*
 * Renders a legal Markdown text as a card whose links scroll to its sections. The text is
 * normalised first, and both the links and the rendering work from that result.
 */
import { useCallback, useMemo, useRef } from 'react';
import { LegalText } from '@/pages/public/legal/LegalText';
import { normaliseLegalMarkdown, readLegalLinks } from '@/pages/public/legal/sections';
import { scrollToLegalSection } from '@/pages/public/legal/showSection';
import '@/pages/public/legal/legal.css';

/** A legal document without the frame of the public pages; its index still leads to the sections. */
export function LegalArticle({ content }: { content: string }) {
  const text = normaliseLegalMarkdown(content);
  // Strings compare by value, so an unchanged text keeps the same `links`, and with them the same
  // `follow`, across renders.
  const links = useMemo(() => readLegalLinks(text), [text]);
  const article = useRef<HTMLElement>(null);
  const follow = useCallback(
    (target: string) => void scrollToLegalSection(article.current, target, links),
    [links],
  );
  return (
    <article ref={article} className="control-card mt-3 animate-fade-in p-5 sm:p-8">
      <LegalText text={text} links={links} onFollow={follow} />
    </article>
  );
}
