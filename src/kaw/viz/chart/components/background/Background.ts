import type Selection from '../../../framework/common/svg/Selection.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import Edges from '../../layout/Edges.ts';
import BaseComponent from '../BaseComponent.ts';
import type { Edge, Size } from '../contracts.ts';

interface BackgroundSettings {
  visible?: boolean;
  color?: string | null;
  drawingEffect?: string;
  border?: Partial<Record<Edge, { visible?: boolean }>> & { stroke?: string; strokeWidth?: number };
}

const BODY = 'v-background-body';
const BORDER = 'v-background-border';

/**
 * The ground of a chart or of a plot, with a border at the edges that ask for one. It is made with the
 * name "background" and its owner's properties, and must be given its owner's size.
 */
export class Background extends BaseComponent {
  private _color: string | undefined;

  /** A colour that goes before that of the settings. */
  setColor(color: string | undefined): void {
    this._color = color;
  }

  override render(selection: Selection): void {
    const { visible, color, drawingEffect, border = {} } = this.properties<BackgroundSettings>();
    const edges = Edges.ALL.filter((edge) => border[edge]?.visible);
    const paint = (given: string | null | undefined, effect?: string) =>
      this._runtime.effectManager().register({
        fillColor: NameColorUtils.convertColor(given || 'transparent'),
        drawingEffect: effect,
      });

    this.clear();
    super.render(selection);
    if (visible === false) {
      return;
    }
    selection.append('rect', {
      class: BODY,
      ...this._size,
      fill: paint(this._color ?? color, drawingEffect),
    });
    if (edges.length > 0) {
      selection.append('path', {
        class: BORDER,
        d: edges.map((edge) => sideOf(this._size, edge)).join(''),
        fill: 'none',
        stroke: paint(border.stroke),
        'stroke-width': border.strokeWidth,
        'shape-rendering': 'crispEdges',
      });
    }
  }

  clear(): void {
    this._parent?.child(BODY)?.remove();
    this._parent?.child(BORDER)?.remove();
  }
}

function sideOf({ width, height }: Size, edge: Edge): string {
  return {
    left: `M0,0V${height}`,
    right: `M${width},0V${height}`,
    top: `M0,0H${width}`,
    bottom: `M0,${height}H${width}`,
  }[edge];
}

export default Background;
