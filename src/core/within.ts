/** The answer, or null when it fails or takes longer than somebody should wait for it. */
export const within = <Answer>(ms: number, request: PromiseLike<Answer>): Promise<Answer | null> =>
  Promise.race([
    request,
    new Promise<null>((resolve) => {
      setTimeout(resolve, ms, null);
    }),
  ]).catch(() => null);

export const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
