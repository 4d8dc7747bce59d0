import { type ComponentType, useState } from 'react';
import { openLazily } from './openLazily';

type Dialog = ComponentType<{ isOpen: boolean; onClose: () => void }>;

/** Like `lazySheet`, for a dialog that stays mounted, and so keeps its state, once it has been opened. */
export function useLazyDialog(load: () => Promise<Dialog>) {
  const [{ Content, isOpen }, setState] = useState<{ Content?: Dialog; isOpen: boolean }>({
    isOpen: false,
  });
  return {
    open: () => void openLazily(load, (loaded) => setState({ Content: loaded, isOpen: true })),
    dialog: Content && (
      <Content isOpen={isOpen} onClose={() => setState({ Content, isOpen: false })} />
    ),
  };
}
