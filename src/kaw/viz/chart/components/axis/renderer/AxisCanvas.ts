import type EffectManager from '../../../../framework/common/effect/EffectManager.ts';
import type { Values } from '../../../../framework/common/svg/Selection.ts';
import NameColorUtils from '../../../../framework/common/util/NameColorUtils.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import TypeUtils from '../../../../framework/common/util/TypeUtils.ts';
import type Runtime from '../../../../framework/core/Runtime.ts';
import Edges from '../../../layout/Edges.ts';
import PropertyUtils from '../../../util/PropertyUtils.ts';
import type { Edge, Size } from '../../contracts.ts';
import type { AxisSettings } from '../AxisSettings.ts';

/**
 * The surface of one axis body during one drawing. Places on it are given along the axis and as the
 * depth from the edge that faces the plot, so that the drawing is the same at all four edges.
 */
export class AxisCanvas {
  readonly position: Edge;
  readonly size: Size;
  readonly settings: AxisSettings;
  readonly isVertical: boolean;
  readonly length: number;
  readonly thickness: number;
  /** The anchor with which a text's x is its left end. */
  readonly textAnchor: string;
  readonly reverseDots: boolean;
  private readonly _effects: EffectManager;
  private readonly _valueAxisCount: number;

  constructor(runtime: Runtime, position: Edge, size: Size, settings: AxisSettings, valueAxes = 1) {
    const { length, thickness } = Edges.orientation(position);

    this.position = position;
    this.size = size;
    this.settings = settings;
    this.isVertical = length === 'height';
    this.length = size[length];
    this.thickness = size[thickness];
    this.textAnchor = runtime.envManager().textAnchor();
    this.reverseDots = runtime.envManager().reverseDots();
    this._effects = runtime.effectManager();
    this._valueAxisCount = valueAxes;
  }

  point(along: number, depth: number): { x: number; y: number } {
    const across = NumberUtils.round(
      Edges.isLeading(this.position) ? this.thickness - depth : depth,
    );
    const rounded = NumberUtils.round(along);
    return this.isVertical ? { x: across, y: rounded } : { x: rounded, y: across };
  }

  /** The ends of a "line" element. */
  line(along1: number, depth1: number, along2: number, depth2: number): Values {
    const from = this.point(along1, depth1);
    const to = this.point(along2, depth2);
    return { x1: from.x, y1: from.y, x2: to.x, y2: to.y };
  }

  paint(color: string | null | undefined): string {
    return this._effects.register({ fillColor: NameColorUtils.convertColor(color) });
  }

  lineWidth(): number {
    const size = this.settings.axisLine?.size;
    return TypeUtils.isNumeric(size) ? Number(size) : 1;
  }

  /** The attributes that the axis line and the ticks share. */
  stroke(): Values {
    const { color } = this.settings;
    const own = PropertyUtils.getComplexProperty(color, this._valueAxisCount > 1 ? 1 : 0);
    return {
      stroke: this.paint(own),
      'stroke-width': this.lineWidth(),
      'shape-rendering': 'crispEdges',
    };
  }
}

export default AxisCanvas;
