import { type ComponentType, lazy } from 'react';
import { loadPart } from '@/core/platform/loadPart';

/**
 * In place of React's `lazy`, whose failure takes the whole application away: a part that the line loses is fetched
 * until it comes.
 */
// biome-ignore lint/suspicious/noExplicitAny: as React's own type has it, for components with any props
export const lazyPart = <Part extends ComponentType<any>>(load: () => Promise<{ default: Part }>) =>
  lazy(() => loadPart(load));
