/** Sizes in rem: multiples of the font size of the document's root element. */

const DEFAULT_FONT_SIZE = 16;

const Rem = {
  /** A size in rem, as a number or as a text like "0.5rem", in pixels. */
  toPx(size: number | string): number {
    const { fontSize } = window.getComputedStyle(document.documentElement);
    const pixels = fontSize.endsWith('px') ? Number.parseFloat(fontSize) : DEFAULT_FONT_SIZE;
    return Number.parseFloat(String(size)) * pixels;
  },
};

export default Rem;
