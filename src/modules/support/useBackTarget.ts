import { useLocation } from 'react-router';
import { getCurrentUserId, NOBODY } from '@/core/auth/session';

/** A step back; the start page for a visitor whose visit began here, who has no dashboard. */
export const useBackTarget = () =>
  useLocation().key === 'default' && getCurrentUserId() === NOBODY ? '/' : -1;
