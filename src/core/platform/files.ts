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

/** The value in a JSON file that somebody chose; raises when it isn't one. */
export async function readJsonFile(file: Blob): Promise<unknown> {
  return JSON.parse(await file.text());
}

/** Lower-case letters and digits after the last dot, so that it is safe in a storage path. */
export function extensionOf(name: string, fallback = ''): string {
  return /\.([a-z0-9]{1,10})$/.exec(name.toLowerCase())?.[1] ?? fallback;
}
