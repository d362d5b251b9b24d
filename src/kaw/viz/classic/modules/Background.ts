/*
 * Draws a rectangle for the ground and a single path for all the border lines, both sized to the
 * module and joined anew at each rendering. Colours go through the effect manager, which may
 * answer another fill to use in their place.
 */
import type { Edge } from '../../chart/components/contracts.ts';
import Edges from '../../chart/layout/Edges.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import Supplement from './Supplement.ts';

interface Properties {
  /**
   * Only an explicit false hides, and it hides the border lines too.
   */
  visible?: boolean;
  color?: string;
  drawingEffect?: string;
  direction?: string;
  border?: Partial<Record<Edge, { visible?: boolean }>> & { stroke?: string; strokeWidth?: number };
}

const BODY = 'v-background-body';
const BORDER = 'v-background-border';

/** The ground of a chart or of a plot, with lines at the edges that ask for one. */
export class Background extends Supplement<Properties> {
  override render(selection: NodeSelection): void {
    const { visible, color = 'transparent', drawingEffect, direction, border } = this._properties;
    // SVG allows no negative lengths, so a module squeezed below nothing is drawn with size 0.
    const [width, height] = [Math.max(this._width, 0), Math.max(this._height, 0)];
    const edges = Edges.ALL.filter((edge) => border?.[edge]?.visible);
    // One datum asks for one element, an empty list for none.
    const shown = visible === false ? [] : [null];

    // A fill from the style manager goes before the user's colour.
    selection
      .selectAll(`.${BODY}`)
      .join('rect', shown, { class: BODY })
      .attr('width', width)
      .attr('height', height)
      .attr(
        'fill',
        this._paint(this._styleManager?.query(BODY)?.fill || color, drawingEffect, direction),
      );

    selection
      .selectAll(`.${BORDER}`)
      .join('path', edges.length > 0 ? shown : [], { class: BORDER, fill: 'none' })
      .attr('d', edges.map((edge) => lineAt(edge, width, height)).join(''))
      .attr('stroke', this._paint(border?.stroke ?? 'none'))
      .attr('stroke-width', border?.strokeWidth ?? 1)
      .attr('shape-rendering', 'crispEdges');
  }

  private _paint(fillColor: string, drawingEffect = 'normal', direction?: string): string {
    const request = { fillColor, drawingEffect, direction, graphType: 'rectangle' };
    return this._context.effectManager?.register(request) ?? fillColor;
  }
}

/**
 * Each piece starts with its own move, so joined pieces stay separate lines: at 200 by 100, left
 * and bottom give M0,0V100 and M0,100H200.
 */
function lineAt(edge: Edge, width: number, height: number): string {
  return {
    left: `M0,0V${height}`,
    right: `M${width},0V${height}`,
    top: `M0,0H${width}`,
    bottom: `M0,${height}H${width}`,
  }[edge];
}

export default Background;
