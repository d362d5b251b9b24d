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

  // a chart in a div has its parts in several pictures, each placed by its holder
  for (const { node } of isPicture ? [] : root.selectAll('svg')) {
    if (!node.parentElement?.closest('svg')) {
      const { left, top } = node.parentElement!.style;
      svg
        .append('g')
        .translate(Number.parseFloat(left) || 0, Number.parseFloat(top) || 0)
        .node.append(node.cloneNode(true));
    }
  }
  return svg.attrs({
    width: options?.width || width,
    height: options?.height || height,
    viewBox: `0 0 ${width} ${height}`,
  });
}

export default copyDrawing;
