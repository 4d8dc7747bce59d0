/** Whom a page is for besides signed-in users: visitors as well, or visitors `only`. */
export type Visitors = 'welcome' | 'only' | undefined;

interface Person {
  visitors: Visitors;
  isSignedIn: boolean;
  /** The account's own preferences say that the first run isn't finished. */
  needsOnboarding: boolean;
}

interface Place {
  pathname: string;
  search: string;
}

/** A notification for another account leads to the sign-in page although somebody is signed in. */
const isSignInOfAnother = ({ pathname, search }: Place) =>
  pathname === '/login' && new URLSearchParams(search).has('email');

/** Where to send somebody who may not open this page; undefined if they may. */
export function redirectFor(place: Place, person: Person): string | undefined {
  const { visitors, isSignedIn, needsOnboarding } = person;
  if (!isSignedIn) return visitors ? undefined : '/login';
  if (visitors === 'welcome' || isSignInOfAnother(place)) return undefined;
  if (needsOnboarding) return place.pathname === '/onboarding' ? undefined : '/onboarding';
  return visitors === 'only' ? '/dashboard' : undefined;
}
