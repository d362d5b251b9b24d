import Geometry from '../../../ui/dom/Geometry.ts';
import Selection from '../common/svg/Selection.ts';
import type EnvManager from '../env/EnvManager.ts';

const PADDING = 8;
const LINE_HEIGHT = 1.5;
const PLAIN = { size: 12, family: 'sans-serif', color: '#000', ground: '#fff', border: '#999' };

/**
 * Draws the container's tooltip into an SVG group: a box at the tooltip's place with one line for each
 * of its rows. The document has no layout, so the box is measured from its texts.
 */
function ExportTooltips(container: Element, group: SVGElement, env?: EnvManager): void {
  const tooltip = container.querySelector<HTMLElement>('.v-m-tooltip');
  if (!tooltip) {
    return;
  }
  const { style } = tooltip.querySelector<HTMLElement>('.v-background') ?? tooltip;
  const size = Number.parseFloat(tooltip.style.fontSize) || PLAIN.size;
  const family = tooltip.style.fontFamily || PLAIN.family;
  const lines = linesOf(tooltip);
  const widths = lines.map((line) => Geometry.textWidth(line, { size: `${size}px`, family }));
  const width = Math.max(0, ...widths) + 2 * PADDING;

  const box = new Selection(group)
    .append('g', { class: 'v-m-tooltip', 'font-size': size, 'font-family': family })
    .translate(
      Number.parseFloat(tooltip.style.left) || 0,
      Number.parseFloat(tooltip.style.top) || 0,
    );
  box.append('rect', {
    width,
    height: lines.length * size * LINE_HEIGHT + 2 * PADDING,
    fill: style.backgroundColor || PLAIN.ground,
    stroke: style.borderColor || PLAIN.border,
  });
  lines.forEach((line, index) => {
    box
      .append('text', {
        x: env?.isRTL() ? width - PADDING : PADDING,
        y: PADDING + size * (index * LINE_HEIGHT + 1.1),
        fill: tooltip.style.color || PLAIN.color,
      })
      .text(line);
  });
}

/** A table's row is one line, and so is any other text. */
function linesOf(node: Node): string[] {
  const { style } = node as Partial<HTMLElement>;

  if (style?.display === 'none' || style?.visibility === 'hidden') {
    return [];
  }
  if (node.nodeType === node.TEXT_NODE) {
    return [node.textContent!.trim()].filter(Boolean);
  }
  const lines = Array.from(node.childNodes).flatMap(linesOf);
  return node.nodeName === 'TR' && lines.length > 0 ? [lines.join(' ')] : lines;
}

export default ExportTooltips;
