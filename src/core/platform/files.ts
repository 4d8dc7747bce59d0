/** Hands a file to the browser's downloads. */
export function downloadFile(name: string, content: BlobPart, type: string) {
  const address = URL.createObjectURL(new Blob([content], { type }));
  const link = document.createElement('a');
  link.href = address;
  link.download = name;
  link.click();
  // Some browsers read the content only after the click has been handled.
  setTimeout(() => URL.revokeObjectURL(address), 10_000);
}

export function downloadJson(name: string, value: unknown) {
  downloadFile(name, JSON.stringify(value, null, 2), 'application/json');
}

/** The value in a file that the user has chosen. Throws if the file isn't JSON. */
export async function readJsonFile(file: Blob): Promise<unknown> {
  return JSON.parse(await file.text());
}

/** Safe in a storage path: up to five lower-case letters or digits, from the name or else the media type. */
export function extensionOf(
  { name = '', type = '' }: { name?: string; type?: string },
  fallback = 'bin',
): string {
  const fromName = /\.([a-z0-9]{1,5})$/.exec(name.toLowerCase())?.[1];
  const fromType = /^\w+\/([a-z0-9]{1,5})(?:$|[+;])/.exec(type.toLowerCase())?.[1];
  return fromName ?? fromType?.replace('jpeg', 'jpg').replace('plain', 'txt') ?? fallback;
}
