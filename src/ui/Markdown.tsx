import { type ComponentProps, Suspense } from 'react';
import { lazyPart } from './lazyPart';
import type { MarkdownText } from './MarkdownText';

const Text = lazyPart(() =>
  import('./MarkdownText').then((file) => ({ default: file.MarkdownText })),
);

/** Formatted text that came from outside: no raw HTML, and links only to the web. The renderer loads on first use. */
export function Markdown(props: ComponentProps<typeof MarkdownText>) {
  return (
    <Suspense fallback={<div className="min-h-24 animate-breathe" />}>
      <Text {...props} />
    </Suspense>
  );
}
