// @vitest-environment jsdom
import { expect, onTestFinished, test, vi } from 'vitest';
import { notifyMissingReceipts, notifyRecurringCreated, notifyRecurringSkipped } from './notices';

test.each(['es', 'en'])(
  'the notices in "%s" have their words before any catalogue is fetched',
  (language) => {
    localStorage.setItem('app_language', language);
    const told = vi.fn();
    // Notices reach the page as events on window; their content is in detail.
    const listen = (event: Event) => told((event as CustomEvent).detail);
    window.addEventListener('in-app-notification', listen);
    // Runs after a failed expectation too, so the listener of one language doesn't outlive its
    // test.
    onTestFinished(() => window.removeEventListener('in-app-notification', listen));

    notifyMissingReceipts('Pan', ['ticket.pdf']);
    notifyRecurringSkipped('Pan');
    notifyRecurringCreated(2);
    // Comparing the whole list of calls also proves that each notice sends exactly one event, in
    // this order. The wording stays free, but the title, file name and count passed in must appear
    // in it.
    expect(told.mock.calls).toEqual([
      [
        expect.objectContaining({
          title: expect.stringContaining('Pan'),
          body: expect.stringContaining('ticket.pdf'),
        }),
      ],
      [
        expect.objectContaining({
          title: expect.stringMatching(/\w/),
          body: expect.stringContaining('Pan'),
        }),
      ],
      [
        expect.objectContaining({
          title: expect.stringMatching(/\w/),
          body: expect.stringContaining('2'),
        }),
      ],
    ]);
  },
);
