import type { Session } from '@supabase/supabase-js';
import type { ComponentType } from 'react';
import { ToastHost } from '@/shell/ToastHost';

export type Overlay = ComponentType<{ session: Session | null }>;

/** Mounted on every screen, also while a gate is shut or the platform rests. */
export const alwaysThere: Overlay[] = [];

/** Above the pages, such as announcements. */
export const abovePages: Overlay[] = [];

/** Beside the pages: prompts, toasts, the island, the global search. */
export const besidePages: Overlay[] = [ToastHost];
