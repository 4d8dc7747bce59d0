declare module 'virtual:icon-catalogue' {
  const drawings: Record<string, string>;
  export default drawings;
}
