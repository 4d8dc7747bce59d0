import { type ComponentType, useEffect, useEffectEvent, useState } from 'react';
import { loadAhead } from '@/core/platform/idle';
import { openLazily } from './openLazily';

/**
 * A sheet whose code is fetched when it first opens, also if it stays mounted with `isOpen`. Unlike `lazy`, it needs no `Suspense`, which holds
 * a sheet back for 300 ms, and a failed fetch closes it with a toast instead of reloading the page.
 */
export function lazySheet<Props extends { onClose: () => void; isOpen?: boolean }>(
  load: () => Promise<ComponentType<Props>>,
) {
  let loaded: ComponentType<Props> | undefined;
  loadAhead(load);
  // biome-ignore lint/correctness/noComponentHookFactories: called once, at the top of a file, like `lazy`
  return function LazySheet(props: Props) {
    const [Content, setContent] = useState(() => loaded);
    const close = useEffectEvent(() => props.onClose());
    const isOpen = props.isOpen !== false;
    useEffect(() => {
      if (Content || !isOpen) return;
      const show = (component: ComponentType<Props>) => {
        loaded = component;
        setContent(() => component);
      };
      void openLazily(load, show, () => close());
    }, [Content, isOpen]);
    return Content ? <Content {...props} /> : null;
  };
}
