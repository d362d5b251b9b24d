import type { SeriesItem } from '../../../../framework/chartmodel/types.ts';
import type BaseScale from '../../../scales/BaseScale.ts';
import type { StackHandler } from '../DataHandler.ts';
import type { Stretch } from '../types.ts';

export interface ScaleRequest {
  /** Of the category or item. */
  index: number;
  seriesIndex: number;
  /** How the point is drawn, where a plot has several ways: "bar" or "line". */
  shape?: string;
  /** The stacks of the handler's axis. */
  dataHandler?: StackHandler;
  rawData?: SeriesItem;
}

/** Places data points along one direction of a plot, by the scale of one axis. */
export abstract class AxisHandler<Scale extends BaseScale = BaseScale, Options = unknown> {
  /** The feed of its axis, and the member of an item that it places. */
  readonly id: string;
  readonly options: Options;
  protected _scale: Scale | null = null;
  /** The length of the direction in pixels. */
  protected _range = 0;

  constructor(id: string, options: Options) {
    this.id = id;
    this.options = options;
  }

  /** The count is that of the columns of a category. */
  init(scale: Scale | null, _count: number, range: number): void {
    this._scale = scale;
    this._range = range;
  }

  abstract scale(value: unknown, request: ScaleRequest): Stretch;

  getScale(): Scale | null {
    return this._scale;
  }

  /** The number of categories. */
  categorySum(): number {
    return this._scale?.getDomain().length ?? 0;
  }

  destroy(): void {
    this._scale = null;
  }
}

export default AxisHandler;
