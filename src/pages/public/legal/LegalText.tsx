import { type ComponentProps, memo, type ReactNode } from 'react';
import ReactMarkdown, { type Components } from 'react-markdown';
import remarkGfm from 'remark-gfm';
import { isSafeHttpUrl } from '@/core/security';
import { useTranslation } from '@/core/texts';
import { headingNamer, type LegalLinks } from './sections';

interface TreeNode {
  type: string;
  tagName?: string;
  value?: string;
  properties?: Record<string, unknown>;
  children?: TreeNode[];
  position?: { start: { offset?: number }; end: { offset?: number } };
}

const plainText = (node: TreeNode): string =>
  node.value ?? (node.children ?? []).map(plainText).join('');

/** Names the headings in the tree, where their order is certain. */
const nameHeadings = (links: LegalLinks) => (tree: TreeNode) => {
  const nameOf = headingNamer(links);
  const visit = (node: TreeNode) => {
    if (/^h[1-3]$/.test(node.tagName ?? '')) {
      const { id, alias = '', number = '' } = nameOf(plainText(node).trim());
      node.properties = { id, dataSlug: id, dataAlias: alias, dataNumber: number };
    }
    node.children?.forEach(visit);
  };
  visit(tree);
};

/**
 * A bare address in the text, such as an e-mail address, that the extension for tables made a link of. Only a
 * link that was written as such is longer in the document than its text.
 */
const isBareAddress = ({ position, ...node }: TreeNode) =>
  !position || (position.end.offset ?? 0) - (position.start.offset ?? 0) === plainText(node).length;

function Link({ href = '', children, onFollow }: LinkProps) {
  if (!href.startsWith('#')) {
    return (
      <a href={href} target="_blank" rel="noopener noreferrer">
        {children}
      </a>
    );
  }
  return (
    <a
      href={href}
      onClick={(event) => {
        event.preventDefault();
        onFollow(href.slice(1));
      }}
    >
      {children}
    </a>
  );
}

interface LinkProps {
  href?: string;
  children?: ReactNode;
  onFollow: (target: string) => void;
}

function Section({ id = '', onFollow, ...heading }: ComponentProps<'h2'> & LinkProps) {
  const { t } = useTranslation();
  return (
    <div className="legal-section group">
      <h2 id={id} {...heading} />
      <button
        type="button"
        title={t('legal.sectionLink')}
        onClick={() => onFollow(id)}
        className="flex size-11 shrink-0 max-sm:-mr-5 max-sm:w-5 items-center justify-center rounded-full text-primary opacity-0 transition-opacity group-hover:opacity-100 hover:bg-primary/10 focus-visible:opacity-100"
      >
        #
      </button>
    </div>
  );
}

function Table({ children }: { children?: ReactNode }) {
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls sideways, also by keyboard
    <div className="overflow-x-auto" tabIndex={0}>
      <table>{children}</table>
    </div>
  );
}

interface LegalTextProps {
  text: string;
  links: LegalLinks;
  /** Shows the section that an in-page address names. */
  onFollow: (target: string) => void;
}

/** Rendered again only for another text: the documents are long. */
export const LegalText = memo(function LegalText({ text, links, onFollow }: LegalTextProps) {
  const components: Components = {
    a: ({ node, href, children }) =>
      node && isBareAddress(node as TreeNode) ? (
        children
      ) : (
        <Link href={href} onFollow={onFollow}>
          {children}
        </Link>
      ),
    h2: ({ node, ...heading }) => <Section {...heading} onFollow={onFollow} />,
    table: Table,
  };
  return (
    <div className="markdown legal-text">
      <ReactMarkdown
        skipHtml
        remarkPlugins={[remarkGfm]}
        rehypePlugins={[[nameHeadings, links]]}
        urlTransform={(url) => (isSafeHttpUrl(url) ? url : '')}
        components={components}
      >
        {text}
      </ReactMarkdown>
    </div>
  );
});
