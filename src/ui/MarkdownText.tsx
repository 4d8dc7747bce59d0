/*
 * Turns Markdown into React elements, with its own link, picture and table in place of the plain
 * ones. Raw HTML is dropped. An address that is neither a fragment, an in-app path nor accepted by
 * `isSafeHttpUrl` leaves only the text of its link.
 */
import type { ReactNode } from 'react';
import ReactMarkdown, { type Components } from 'react-markdown';
import { Link as RouterLink } from 'react-router';
import remarkGfm from 'remark-gfm';
import { inAppPath, isSafeHttpUrl } from '@/core/security';

interface MarkdownTextProps {
  children: string;
  /** Renders some elements differently, such as headings that can be linked to. */
  components?: Components;
  className?: string;
}

/** Bare addresses in the text become links too; one that leads nowhere safe stays text. */
function Link({ href, children }: { href?: string; children?: ReactNode }) {
  // The order matters: a fragment stays on the page, an in-app path goes through the router
  // without a reload, and only what is left is tested as a web address, which opens in a new tab.
  if (href?.startsWith('#')) return <a href={href}>{children}</a>;
  const path = inAppPath(href);
  if (path) return <RouterLink to={path}>{children}</RouterLink>;
  if (!isSafeHttpUrl(href)) return <>{children}</>;
  return (
    <a href={href} target="_blank" rel="noopener noreferrer">
      {children}
    </a>
  );
}

function Picture({ src, alt }: { src?: string | Blob; alt?: string }) {
  // The type also allows a Blob, which is not loaded; the alt text stands in for it, as for a
  // refused address.
  return typeof src === 'string' && isSafeHttpUrl(src) ? (
    <img src={src} alt={alt ?? ''} loading="lazy" referrerPolicy="no-referrer" />
  ) : (
    (alt ?? null)
  );
}

/**
 * A wide table scrolls in its own box instead of widening the page.
 */
function Table({ children }: { children?: ReactNode }) {
  return (
    <div className="overflow-x-auto">
      <table>{children}</table>
    </div>
  );
}

/**
 * The caller's `components` are spread after these, so one given for `a` or `img` also takes over
 * the address checks.
 */
const ours: Components = { a: Link, img: Picture, table: Table };

export function MarkdownText({ children, components, className = '' }: MarkdownTextProps) {
  return (
    <div className={`markdown ${className}`}>
      <ReactMarkdown
        skipHtml
        remarkPlugins={[[remarkGfm, { singleTilde: false }]]}
        components={{ ...ours, ...components }}
      >
        {children}
      </ReactMarkdown>
    </div>
  );
}
