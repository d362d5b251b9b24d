const SVGHelper = {
  /** Draws everything below the element in one colour, lines and areas, as far as they show. */
  setColor(element: Element, color: string): void {
    for (const part of element.querySelectorAll<SVGElement>('*')) {
      const { stroke, fill } = getComputedStyle(part);
      if (stroke && stroke !== 'none') {
        part.style.stroke = color;
      }
      if (fill && fill !== 'none') {
        part.style.fill = color;
      }
    }
  },
};

export default SVGHelper;
