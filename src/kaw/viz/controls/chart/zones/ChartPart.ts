type Context = Record<string, any>;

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
  private _context: Context | undefined;
  private readonly _dimensions: Context | undefined;
  private readonly _stack: Context | undefined;
  private readonly _extra: Context;

  constructor(
    kind: string,
    { context, dimensions, stack, extra = {} }: Record<string, Context | undefined> = {},
  ) {
    this._kind = kind;
    this._context = context;
    this._dimensions = dimensions;
    this._stack = stack;
    this._extra = extra;
  }

  type(): string {
    return this._kind;
  }

  /** The selected data point, series or slice. */
  context(): Context | undefined;
  context(context: Context): this;
  context(...given: [] | [Context]) {
    if (given.length === 0) {
      return this._context;
    }
    [this._context] = given;
    return this;
  }

  /** Its dimensions with their members, under which settings for just this part are kept. */
  getDimensionContext(): Context | undefined {
    return this._dimensions;
  }

  /** The same for the whole stack that it belongs to. */
  stackContext(): Context | undefined {
    return this._stack;
  }

  /** What else is known of it, such as its colour. */
  extraContext(): Context {
    return this._extra;
  }
}
export default ChartPart;
