import type { Size } from '../../../ui/dom/Geometry.ts';
import Selection, { type DrawnElement } from '../common/svg/Selection.ts';
import type { ExportOptions } from '../core/options.ts';

/** A copy of a chart's drawing as one picture, scaled to the size that the options ask for. */
function copyDrawing(
  root: Selection<DrawnElement>,
  { width, height }: Size,
  options?: ExportOptions,
): Selection {
  const isPicture = root.node.localName === 'svg';
  const svg = isPicture
    ? new Selection(root.node.cloneNode(true) as SVGElement)
    : Selection.create('svg');

  // a chart in a div has its parts in several pictures
  for (const { node } of isPicture ? [] : root.selectAll('svg')) {
    if (!node.parentElement?.closest('svg')) {
      const { x, y } = placeIn(root.node, node);
      svg.append('g').translate(x, y).node.append(node.cloneNode(true));
    }
  }
  // the style sheet of the page says it there
  if (root.node.getAttribute('direction') === 'rtl') {
    for (const text of svg.selectAll('text')) {
      text.attr('unicode-bidi', 'plaintext');
    }
  }
  return svg.attrs({
    width: options?.width || width,
    height: options?.height || height,
    viewBox: `0 0 ${width} ${height}`,
  });
}

/** By the styles of the picture and of all that hold it. */
function placeIn(root: Element, picture: DrawnElement): { x: number; y: number } {
  const place = { x: 0, y: 0 };

  for (let node: DrawnElement = picture; node !== root; node = node.parentElement!) {
    place.x += Number.parseFloat(node.style.left) || 0;
    place.y += Number.parseFloat(node.style.top) || 0;
  }
  return place;
}

export default copyDrawing;
