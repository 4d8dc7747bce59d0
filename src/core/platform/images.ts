const SMALL_ENOUGH = 150 * 1024;

interface CompressOptions {
  maxWidth?: number;
  maxHeight?: number;
  /** From 0 to 1. */
  quality?: number;
  outputFormat?: string;
}

interface Size {
  width: number;
  height: number;
}

/** Fits a picture by its longer side; a picture within both limits keeps its size. */
export function fitInto({ width, height }: Size, maxWidth: number, maxHeight: number): Size {
  if (width <= maxWidth && height <= maxHeight) return { width, height };
  return width > height
    ? { width: maxWidth, height: Math.round((height * maxWidth) / width) }
    : { width: Math.round((width * maxHeight) / height), height: maxHeight };
}

export function compressedName(name: string, format: string): string {
  const dot = name.lastIndexOf('.');
  const base = (dot < 0 ? '' : name.slice(0, dot)) || 'upload';
  return `${base}_compressed.${format === 'image/webp' ? 'webp' : 'jpg'}`;
}

async function decode(file: File): Promise<HTMLImageElement> {
  const address = URL.createObjectURL(file);
  try {
    const picture = new Image();
    picture.src = address;
    await picture.decode();
    return picture;
  } finally {
    URL.revokeObjectURL(address);
  }
}

/** Shrinks a picture before its upload. Returns the file itself if that isn't possible or needed. */
export async function compressImage(file: File, options: CompressOptions = {}): Promise<File> {
  const { maxWidth = 1200, maxHeight = 1200, quality = 0.8 } = options;
  const { outputFormat = 'image/webp' } = options;
  if (!file.type.startsWith('image/') || file.size < SMALL_ENOUGH) return file;

  try {
    const picture = await decode(file);
    const size = { width: picture.naturalWidth, height: picture.naturalHeight };
    const canvas = Object.assign(
      document.createElement('canvas'),
      fitInto(size, maxWidth, maxHeight),
    );
    const surface = canvas.getContext('2d');
    if (!surface) return file;
    surface.imageSmoothingQuality = 'high';
    surface.drawImage(picture, 0, 0, canvas.width, canvas.height);
    const encode = (format: string) =>
      new Promise<Blob | null>((done) => canvas.toBlob(done, format, quality));

    let blob = await encode(outputFormat);
    if (blob && blob.type !== outputFormat) {
      // Safari can't write WebP and gives a PNG, which for a photo is larger than the photo itself.
      surface.globalCompositeOperation = 'destination-over';
      surface.fillStyle = 'white';
      surface.fillRect(0, 0, canvas.width, canvas.height);
      blob = await encode('image/jpeg');
    }
    return blob
      ? new File([blob], compressedName(file.name, blob.type), { type: blob.type })
      : file;
  } catch {
    return file;
  }
}
