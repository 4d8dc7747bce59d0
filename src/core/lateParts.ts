// Stands in the built page for those parts of the database client that it loads later, or never.

/** The live channel is in `./realtime`. */
export class RealtimeClient {
  setAuth() {}
  channel(): never {
    throw new Error('Live changes come through openFeed and acquirePresenceChannel');
  }
}

export class FunctionsClient {}
export class FunctionsError extends Error {}
export class FunctionsHttpError extends Error {}
export class FunctionsFetchError extends Error {}
export class FunctionsRelayError extends Error {}
export const FunctionRegion = {};
