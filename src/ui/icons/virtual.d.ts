declare module 'virtual:icon-catalogue' {
  const drawings: Record<string, string>;
  export default drawings;
}

/** Registers the icons that the `routes.ts` files name. */
declare module 'virtual:route-icons' {}
