/**
 * Sizes and positions, as far as the native app and its document know them. There is no layout, so
 * a size of 0 means unknown: callers change nothing, loop over nothing and divide by nothing then.
 */

export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface Size {
  width: number;
  height: number;
}

/** CSS values; sizes carry their unit ("14px"). */
export interface TextFont {
  size: string;
  family: string;
  weight?: string;
}

let canvas: CanvasRenderingContext2D | null | undefined;

const Geometry = {
  windowSize(): Size {
    return { width: window.innerWidth, height: window.innerHeight };
  },

  /** Where an element is in the window, transforms included. */
  boxOf(element: Element): Box {
    const { x, y, width, height } = element.getBoundingClientRect();
    return { x, y, width, height };
  },

  /** The box of an SVG element in its own coordinates. */
  svgBoxOf(element: SVGGraphicsElement): Box {
    const { x, y, width, height } = element.getBBox();
    return { x, y, width, height };
  },

  /** The width of a text in pixels, as the native app measures it, or else the browser. */
  textWidth(text: string, { size, family, weight = 'normal' }: TextFont): number {
    if (typeof Integration === 'undefined') {
      return widthOnCanvas(text, `${weight} ${size} ${family}`);
    }
    const { width } = Integration.getTextSize(text, 'normal', weight, size, family);
    if (typeof width !== 'number') {
      throw new TypeError('Integration.getTextSize has to answer a record with the width.');
    }
    return width;
  },
};

function widthOnCanvas(text: string, font: string): number {
  canvas ??= document.createElement('canvas').getContext('2d');
  if (!canvas) {
    return 0;
  }
  canvas.font = font;
  return canvas.measureText(text).width;
}

export default Geometry;
