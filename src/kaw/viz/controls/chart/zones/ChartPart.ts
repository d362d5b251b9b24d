import type { PropertyTree } from '../../../framework/core/options.ts';

interface Known {
  context?: PropertyTree;
  /** The dimensions of the context with their members. */
  dimensions?: PropertyTree;
  stack?: PropertyTree;
  extra?: PropertyTree;
}

/** A part of a chart whose properties can be edited, with the data that it stands for. */
export class ChartPart {
  static readonly DATA_LABEL = 'dataLabel';
  static readonly DATA_POINT = 'dataPoint';
  static readonly X_AXIS = 'xAxis';
  static readonly Y_AXIS = 'yAxis';
  static readonly CHART_TITLE = 'chartTitle';
  static readonly CHART_AREA = 'chartArea';
  static readonly PLOT_AREA = 'plotArea';
  static readonly X_AXIS_TITLE = 'xAxisTitle';
  static readonly Y_AXIS_TITLE = 'yAxisTitle';
  static readonly LEGEND = 'legend';
  static readonly LINE = 'line';

  private readonly _kind: string;
  private _context: PropertyTree | undefined;
  private _dimensions: PropertyTree | undefined;
  private readonly _stack: PropertyTree | undefined;
  private _extra: PropertyTree;

  constructor(kind: string, { context, dimensions, stack, extra = {} }: Known = {}) {
    this._kind = kind;
    this._context = context;
    this._dimensions = dimensions;
    this._stack = stack;
    this._extra = extra;
  }

  type(): string {
    return this._kind;
  }

  /** The selected data point, series or slice. What is set consists of dimensions with their members. */
  context(): PropertyTree | undefined;
  context(context: PropertyTree): this;
  context(...given: [] | [PropertyTree]) {
    if (given.length === 0) {
      return this._context;
    }
    [this._context] = given;
    [this._dimensions] = given;
    this._extra = {};
    return this;
  }

  /** Its dimensions with their members, under which settings for just this part are kept. */
  getDimensionContext(): PropertyTree | undefined {
    return this._dimensions;
  }

  /** The same for the whole stack that it belongs to. */
  stackContext(): PropertyTree | undefined {
    return this._stack;
  }

  /** What else is known of it, such as the colour that the chart shows. */
  extraContext(): PropertyTree {
    return this._extra;
  }

  addExtraContext(extra: PropertyTree): void {
    this._extra = { ...this._extra, ...extra };
  }
}
export default ChartPart;
