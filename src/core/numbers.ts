/** A whole percentage; 0 of nothing. */
export const percentOf = (part: number, whole: number) =>
  whole > 0 ? Math.round((part * 100) / whole) : 0;

export const clamp = (value: number, min: number, max: number) =>
  Math.min(max, Math.max(min, value));
