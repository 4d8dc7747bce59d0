/** One at sign, and a dot inside what follows it. Blanks around the text count as a mistake. */
export const isEmail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text);
