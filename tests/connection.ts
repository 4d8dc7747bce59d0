import type { BrowserContext, Route } from '@playwright/test';

const FAULTS = {
  /** Nothing arrives and nothing answers, until the connection is restored. */
  async hang(route: Route, restored: Promise<void>) {
    await restored;
    await route.fallback();
  },
  /** The server does the work, and the page never hears of it. */
  async 'lose-answer'(route: Route) {
    await route.fetch();
    await route.abort('connectionreset');
  },
  /** A proxy answers in the server's place. */
  gateway: (route: Route) =>
    route.fulfill({
      status: 502,
      contentType: 'text/html',
      body: '<html><body><h1>502 Bad Gateway</h1></body></html>',
    }),
};

interface Requests {
  /** A part of the address, such as a table's name. */
  url?: string;
  method?: 'GET' | 'POST' | 'PATCH' | 'DELETE';
  times?: number;
}

const SERVICES = /\/(rest|auth|storage|functions)\/v1\//;

/** A device's line to the services. To cut it altogether, there is `context.setOffline`. */
export function connectionOf(context: BrowserContext) {
  let repairs: (() => void)[] = [];
  return {
    /** Spoils the requests that match, by default all of them. `hits()` counts them. */
    async fail(fault: keyof typeof FAULTS, { url = '', method, times = Infinity }: Requests = {}) {
      let hits = 0;
      let isRestored = false;
      const restored = new Promise<void>((resolve) =>
        repairs.push(() => {
          isRestored = true;
          resolve();
        }),
      );
      await context.route(SERVICES, (route) => {
        const request = route.request();
        const matches = request.url().includes(url) && (!method || request.method() === method);
        if (isRestored || !matches || hits >= times) return route.fallback();
        hits++;
        // The page may have given the request up, or be closed, in the meantime.
        return FAULTS[fault](route, restored).catch(() => {});
      });
      return { hits: () => hits };
    },
    /** Ends every fault; requests that hang go on to the server. */
    restore() {
      for (const repair of repairs) repair();
      repairs = [];
    },
  };
}

export type Connection = ReturnType<typeof connectionOf>;
