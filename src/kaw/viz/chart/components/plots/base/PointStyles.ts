/*
 * Settles the fill, stroke, pattern and node data colours of a plot's points. refresh caches the
 * background, the stroke and whether rules exist, so it has to run before complete and the rule
 * methods, and again when settings change. complete applies the plot and series styles first, then
 * passes the configuration to the plot's _getFillColorConfig and ties the result to its item.
 */
import ContextBuilder from '../../../../framework/chartmodel/ContextBuilder.ts';
import type { DataContext, SeriesItem } from '../../../../framework/chartmodel/types.ts';
import NameColorUtils from '../../../../framework/common/util/NameColorUtils.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import QuantizeScale from '../../../scales/QuantizeScale.ts';
import type BasePlot from '../BasePlot.ts';
import measureValueOf from '../measureValueOf.ts';
import type {
  ConfigOptions,
  NodeData,
  PointContext,
  SeriesPointStyle,
  WrapperConfig,
} from '../types.ts';

type Context = PointContext | null | undefined;

const BACKGROUNDS = ['plotArea.background', 'general.background'];
const LINE_SERIES_PATTERNS: readonly unknown[] = ['noFill', 'solid'];

/**
 * Decides how the data points of one plot look. The colour of the scale gives way to the style of the
 * series, and that to a rule which selects the point.
 */
export class PointStyles {
  /** The colour behind the data points. */
  background = 'transparent';
  stroke: { visible?: boolean; color?: string } = {};
  private readonly _plot: BasePlot;
  private _hasColorRules = false;

  constructor(plot: BasePlot) {
    this._plot = plot;
  }

  /** Reads the settings for one pass over the points. */
  refresh(): void {
    const { _properties, _semanticMgr } = this._plot;
    const chart = _properties.origin;
    // The plot area is asked before the chart as a whole, and a missing visible setting counts as
    // visible. If the plot area is 'transparent' and the general background is white, the result
    // is white.
    const painted = BACKGROUNDS.filter((path) => chart.get(`${path}.visible`) !== false)
      .map((path) => chart.get<string | undefined>(`${path}.color`))
      .find((color) => color && color !== 'transparent' && color !== 'none');

    this.background = painted ? NameColorUtils.convertColor(painted) : 'transparent';
    this.stroke = chart.get('plotArea.dataPoint.stroke') ?? {};
    this._hasColorRules =
      _semanticMgr.hasDataPointColorStyle() || _semanticMgr.hasDataPointLineStyle();
  }

  colorOf(raw: SeriesItem): string | null {
    const { color, color2 } = this._plot._data ?? {};

    // The second scale serves items that carry color2. Others use the first scale; if that gives
    // nothing, the second is called without a value, and null is the last resort.
    if (color2?.scale && raw.color2) {
      return color2.scale.scale(raw.color2);
    }
    return color?.scale?.scale(raw.color) ?? color2?.scale?.scale() ?? null;
  }

  /** What the rules for series say of the data points of this one. */
  ofSeries(
    seriesIndex: number,
    given?: DataContext | null,
    forLineSeries = false,
  ): SeriesPointStyle {
    const plot = this._plot;
    const context =
      given ?? (plot._data && ContextBuilder.buildSeriesLineContext(plot._data, seriesIndex));
    const { pattern, color } =
      plot._semanticMgr.analyzeSeriesStyle(context, 'dataPoint')?.dataPoint ?? {};
    // A line series accepts only the listed patterns, so even an absent pattern becomes null
    // there. The colour is passed on either way.
    const isRefused =
      (forLineSeries && !LINE_SERIES_PATTERNS.includes(pattern)) ||
      (pattern === 'noFill' && !plot._isSupportNoFill());

    return { dpPattern: isRefused ? null : pattern, color };
  }

  /** Takes the first form of a configuration through all styles, and ties it to its item. */
  complete(first: WrapperConfig, raw: SeriesItem, context: Context, options: ConfigOptions) {
    const { dp, trellisRow, trellisColumn } = raw;

    first.additionCtx = dp?.additionCtx();
    this._applyPlotStyle(first, options);

    // A null value without a given context is styled with no context at all. The options are
    // copied before disableSemantic is added, so the caller's object stays unchanged.
    const config = this._plot._getFillColorConfig(
      first,
      context ?? (raw.isNullValue ? undefined : dp?.context()),
      first.isMatchedHighlightContext === false ? { ...options, disableSemantic: true } : options,
      raw,
    );
    if (dp) {
      config.dataId = dp.id;
      // The strict comparison records false, not undefined, where no rule set the flag.
      dp._isSemantic = config.matchSemantic === true;
    }
    config.rawData = raw;
    if (trellisRow || trellisColumn) {
      config.trellisInfo = { trellisRow, trellisColumn };
    }
    return config;
  }

  /** Answers whether a rule applies. */
  applyColorRule(
    config: WrapperConfig,
    context: Context,
    addition?: DataContext,
    raw?: SeriesItem,
  ): boolean {
    const plot = this._plot;
    const rule =
      this._hasColorRules && plot._semanticMgr.analyzeDataPoint('color', context, true, addition);
    if (!rule || (rule.isOthers && this._lacksColorValue(raw))) {
      return false;
    }
    const { graphic } = config;
    const { color, stroke, strokeWidth } = rule.properties;

    // The test is for the key, not its value: a rule with an empty color still paints, using the
    // default colour for others. A rule without the key changes only the stroke and leaves
    // matchSemantic alone, yet the method answers true.
    if ('color' in rule.properties) {
      const paint = NameColorUtils.convertColor(
        color || plot._properties.origin.get<string>('plotArea.defaultOthersStyle.color'),
      );
      // Only members that the graphic already has are painted, so a shape without a fill does not
      // gain one.
      for (const member of ['fill', 'color'] as const) {
        if (member in graphic) {
          graphic[member] = paint;
        }
      }
      config.data.color &&= paint;
      config.isOthers = rule.isOthers;
      config.useDefaultOtherName = rule.useDefaultOtherName;
      config.displayName = rule.displayName;
      config.matchSemantic = true;
    }
    // An empty stroke or a strokeWidth of 0 in the rule counts as not given and keeps the present
    // value.
    graphic.stroke = stroke || graphic.stroke;
    graphic.strokeWidth = strokeWidth || graphic.strokeWidth;
    return true;
  }

  applyPatternRule(config: WrapperConfig, context: Context, addition?: DataContext): void {
    const plot = this._plot;
    const pattern = this._hasColorRules
      ? plot._semanticMgr.analyzeDataPoint('pattern', context, false, addition)?.pattern
      : undefined;

    if (pattern && (pattern !== 'noFill' || plot._isSupportNoFill())) {
      config.graphic.pattern = pattern;
    }
    // The sign is noted whether or not a pattern was found, but only where there is a context to
    // measure.
    if (config.ctx) {
      config.graphic.isNegative = measureValueOf(config.ctx) < 0;
    }
  }

  /** Puts colours in the place of their registered names. */
  mapColors({ graphic, data }: WrapperConfig): void {
    // Empty colours are skipped and stay as they are, instead of being converted.
    graphic.fill &&= NameColorUtils.convertColor(graphic.fill);
    graphic.color &&= NameColorUtils.convertColor(graphic.color);
    graphic.borderColor &&= NameColorUtils.convertColor(graphic.borderColor);
    data.color &&= NameColorUtils.convertColor(data.color);
  }

  /**
   * The colour is copied from the fill at this moment, so call this once the fill is final.
   */
  nodeDataOf({ graphic, trellisInfo, ctx }: WrapperConfig): NodeData {
    const data: NodeData = { color: graphic.fill, trellisInfo };

    if (this._plot._semanticMgr.isUseSemanticPattern()) {
      data.pattern = graphic.pattern;
      // Without a context the sign stays undefined, which differs from a measured value that is
      // not negative.
      data.isNegative = ctx ? measureValueOf(ctx) < 0 : undefined;
    }
    return data;
  }

  /** A cell that nothing was measured for isn't one of the others: these are often those that are fine. */
  private _lacksColorValue(raw?: SeriesItem): boolean {
    const scale: unknown = this._plot._data?.color?.scale;
    // This holds for quantized scales only; with another scale, a rule for the others also takes
    // cells without a value.
    return scale instanceof QuantizeScale && NumberUtils.isNoValue(raw?.color);
  }

  private _applyPlotStyle({ graphic }: WrapperConfig, { seriesStyle }: ConfigOptions): void {
    if (this.stroke.visible) {
      // A stroke colour the graphic already has wins over the setting, while a missing or zero
      // width becomes 1.
      graphic.stroke ||= this.stroke.color;
      graphic.strokeWidth ||= 1;
    }
    // A refused pattern arrives as null and leaves the graphic's own pattern in place.
    if (seriesStyle?.dpPattern) {
      graphic.pattern = seriesStyle.dpPattern;
    }
    if (seriesStyle?.color) {
      graphic.fill = seriesStyle.color;
    }
    graphic.bgColor = this.background;
  }
}

export default PointStyles;
