import { type ComponentProps, lazy, Suspense } from 'react';
import type { MarkdownText } from './MarkdownText';

const Text = lazy(() => import('./MarkdownText').then((file) => ({ default: file.MarkdownText })));

/** Formatted text that came from outside: no raw HTML, and links only to the web. The renderer loads on first use. */
export function Markdown(props: ComponentProps<typeof MarkdownText>) {
  return (
    <Suspense fallback={<div className="min-h-24 animate-breathe" />}>
      <Text {...props} />
    </Suspense>
  );
}
