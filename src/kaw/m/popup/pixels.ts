/** Reads and writes the lengths with which popups lay themselves out. */
import PageGeometry from '../../ui/dom/PageGeometry.ts';

/** A number is pixels, an empty text removes the style, and undefined leaves it as it is. */
export type Lengths = Record<string, number | string | undefined>;

const pixels = {
  /** The computed value of a style; 0 where it is no length, or there is no element. */
  read(element: Element | null | undefined, name: string): number {
    return (element && Number.parseFloat(getComputedStyle(element).getPropertyValue(name))) || 0;
  },

  write(element: HTMLElement | null | undefined, lengths: Lengths): void {
    for (const [name, value] of Object.entries(lengths)) {
      if (value !== undefined) {
        element?.style.setProperty(name, typeof value === 'number' ? `${value}px` : value);
      }
    }
  },

  heightOf(element: Element | null | undefined): number {
    return element ? PageGeometry.boxOf(element).height : 0;
  },

  heightWithMargins(element: Element | null | undefined): number {
    const margins = pixels.read(element, 'margin-top') + pixels.read(element, 'margin-bottom');
    return pixels.heightOf(element) + margins;
  },

  /** A percentage becomes pixels of the reference, where that is known. Other sizes stay. */
  calcPercentageSize(size: string, reference: number): string {
    const isRelative = size.indexOf('%') > 0 && size.endsWith('%') && reference > 0;
    return isRelative ? `${Math.floor((Number.parseFloat(size) * reference) / 100)}px` : size;
  },

  /** The upper bound wins where the two contradict each other. */
  clamp(value: number, least: number, most: number): number {
    return Math.min(Math.max(value, least), most);
  },
};

export default pixels;
