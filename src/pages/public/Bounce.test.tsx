// @vitest-environment jsdom
import { act, cleanup, render, screen } from '@testing-library/react';
import { MemoryRouter, Route, Routes, useLocation } from 'react-router';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import DeepLinkHandler from './Bounce';

/**
 * The addresses that the page assigns to `location.href`, in order.
 */
let handedOver: string[];

beforeEach(() => {
  vi.useFakeTimers();
  handedOver = [];
  const { origin } = window.location;
  // The stub records a navigation instead of starting it. `origin` is read beforehand, while the
  // real `location` is still in place.
  vi.stubGlobal('location', {
    origin,
    set href(address: string) {
      handedOver.push(address);
    },
  });
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/**
 * Stands in for every other route and prints where the router has ended up.
 */
function Place() {
  const { pathname, search } = useLocation();
  return <output>{pathname + search}</output>;
}

function open(path: string, userAgent: string) {
  vi.stubGlobal('navigator', { userAgent });
  render(
    <MemoryRouter initialEntries={[`/open${path}`]}>
      <Routes>
        <Route path="/open" element={<DeepLinkHandler />} />
        <Route path="*" element={<Place />} />
      </Routes>
    </MemoryRouter>,
  );
}
/**
 * Throws while no `Place` is shown, so the test below uses `queryByText` to check for its absence.
 */
const place = () => screen.getByText(/^\//).textContent;

test('on Windows the desktop app is asked first', () => {
  open('?path=/settings/info', 'Mozilla/5.0 (Windows NT 10.0)');
  expect(handedOver).toEqual(['corvelle://settings/info']);
  expect(screen.queryByText(/^\//)).toBeNull();
  // The page stays put while the desktop app may answer, and the router takes over once the fake
  // clock has moved 1500 ms.
  act(() => vi.advanceTimersByTime(1500));
  expect(place()).toBe('/settings/info');
});

// `%3F` is decoded, so the inner query survives. A missing path, another host or a script address
// leads to `/`.
test.each([
  ['?path=/calendar%3FeventId=7', '/calendar?eventId=7'],
  ['', '/'],
  ['?path=//elsewhere.example/x', '/'],
  ['?path=javascript:alert(1)', '/'],
])('elsewhere %s opens %s', (path, expected) => {
  open(path, 'Mozilla/5.0 (iPhone)');
  expect(place()).toBe(expected);
  expect(handedOver).toEqual([]);
});
