/** The readings of the layout pass, in pixels. What is unknown reads as 0. */
import Geometry from '../../../../../ui/dom/Geometry.ts';

const measure = {
  width: (element: Element | null | undefined): number =>
    element ? Geometry.boxOf(element).width : 0,

  height: (element: Element | null | undefined): number =>
    element ? Geometry.boxOf(element).height : 0,

  style: (element: Element | null | undefined, name: string): number =>
    (element && Number.parseFloat(getComputedStyle(element).getPropertyValue(name))) || 0,

  /** Sets a size, unless it is unknown or there is no room. */
  setSize(element: HTMLElement | null | undefined, name: string, pixels: number): void {
    if (pixels > 0) {
      element?.style.setProperty(name, `${pixels}px`);
    }
  },
};

export default measure;
