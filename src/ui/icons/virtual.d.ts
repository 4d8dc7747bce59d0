declare module 'virtual:icon-catalogue' {
  const paths: Record<string, string>;
  export default paths;
}

/** Registers the icons that the `routes.ts` files name. */
declare module 'virtual:route-icons' {}
