/**
 * Links home with logo and name; the visible name is aria-hidden because the image's alt already
 * says it.
 */
export function Brand({ size }: { size: number }) {
  return (
    <a href="/" className="flex min-h-11 items-center gap-2.5 font-bold tracking-tight">
      <img src="/icons/logo-dark.png" alt="Corvelle" width={size} height={size} />
      <span aria-hidden="true" className="@max-[19rem]:hidden">
        Corvelle
      </span>
    </a>
  );
}
