import type EffectManager from '../../../../framework/common/effect/EffectManager.ts';
import type { Values } from '../../../../framework/common/svg/Selection.ts';
import NameColorUtils from '../../../../framework/common/util/NameColorUtils.ts';
import TypeUtils from '../../../../framework/common/util/TypeUtils.ts';
import type Runtime from '../../../../framework/core/Runtime.ts';
import PropertyUtils from '../../../util/PropertyUtils.ts';
import type { Edge, Size } from '../../contracts.ts';
import type { AxisSettings } from '../AxisSettings.ts';
import AxisFrame from './AxisFrame.ts';

/** The surface of one axis body during one drawing: its frame, and the paints of its parts. */
export class AxisCanvas extends AxisFrame {
  readonly settings: AxisSettings;
  /** The anchor with which a text's x is its left end. */
  readonly textAnchor: string;
  readonly reverseDots: boolean;
  private readonly _effects: EffectManager;
  private readonly _valueAxisCount: number;

  constructor(runtime: Runtime, position: Edge, size: Size, settings: AxisSettings, valueAxes = 1) {
    super(position, size);
    this.settings = settings;
    this.textAnchor = runtime.envManager().textAnchor();
    this.reverseDots = runtime.envManager().reverseDots();
    this._effects = runtime.effectManager();
    this._valueAxisCount = valueAxes;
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
