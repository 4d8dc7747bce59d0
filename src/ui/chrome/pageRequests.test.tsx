// @vitest-environment jsdom
import { renderHook } from '@testing-library/react';
import { MemoryRouter, useLocation } from 'react-router';
import { expect, test, vi } from 'vitest';
import { usePageRequest } from './pageRequests';

test('flags and query parameters are handled once, when the page is ready for them', () => {
  // Two requests arrive in the state and one in the query; the tab parameter belongs to no request
  // and must survive.
  const entry = {
    pathname: '/',
    search: '?eventId=7&tab=week',
    state: { openNew: true, day: 'mon' },
  };
  const open = vi.fn();
  const { result, rerender } = renderHook(
    (ready: boolean) => {
      usePageRequest('openNew', open);
      usePageRequest('day', open);
      usePageRequest('openEventId', open, { ready, param: 'eventId' });
      return useLocation();
    },
    {
      initialProps: false,
      wrapper: ({ children }) => <MemoryRouter initialEntries={[entry]}>{children}</MemoryRouter>,
    },
  );
  // Both flags were handled in one render, and neither removal brought the other flag back.
  expect(result.current.state).toEqual({});
  expect(result.current.search).toBe(entry.search);
  rerender(true);
  // The flag arrives as the string "true", and the event comes last because it waited for the
  // second render.
  expect(open.mock.calls.map(([value]) => value)).toEqual(['true', 'mon', '7']);
  expect(result.current.search).toBe('?tab=week');
});
