/**
 * Answers which style the rules in a chart's properties give a data point or a series. In the mode
 * "override" the rules replace the palette, and what no rule selects gets the others style.
 */
import type { DataContext } from '../../chartmodel/types.ts';
import type { PropertyManager, WatchHandle } from '../../property/PropertyManager.ts';
import FunctionUtils from '../util/FunctionUtils.ts';
import NameColorUtils from '../util/NameColorUtils.ts';
import BulletStyles from './BulletStyles.ts';
import { DataPointStyle } from './DataPointStyle.ts';
import type { ParserOption } from './parseRules.ts';
import { RuleColorScale } from './RuleColorScale.ts';
import type { Test } from './RuleParser.ts';
import { type RuleDataset, RuleSource } from './RuleSource.ts';
import { type SeriesSettings, SeriesStyles } from './SeriesStyles.ts';
import type {
  Analysis,
  OthersStyle,
  PropertyNames,
  RuleStyle,
  SeriesStyle,
  StyleProperties,
} from './styles.ts';
import withSupportedPatterns from './withSupportedPatterns.ts';

type Addition = DataContext | null | undefined;

export class SemanticManager {
  private readonly _source = new RuleSource();
  private readonly _series = new SeriesStyles(this._source);
  private _dataPointPropName: string | null = null;
  private _dataPointStyleMode: string | null = null;
  private _displayStylePropName: string | null = null;
  private _handlers: (() => void)[] = [];
  private _onDataPointChangeHook: WatchHandle | undefined;
  private _useSemanticPattern = false;
  private _useSemanticDPLineStyle = false;
  /** The style of the current evaluation pass, once a data point has asked for it. */
  private _session: DataPointStyle | undefined;

  setDependency(properties: PropertyManager, statuses: PropertyManager): void {
    this._source.properties = properties;
    this._source.statuses = statuses;
  }

  /** The chart's id, such as "info/line". */
  setChartType(chartType: string): void {
    this._source.chartType = chartType;
  }

  setDataset(dataset: RuleDataset | null): void {
    this._source.setDataset(dataset);
    this._session = undefined;
  }

  /** Binding the same style path again changes nothing. */
  bindDataPointProperty(stylePath: string, modePath?: string): void {
    if (stylePath !== this._dataPointPropName) {
      this._dataPointPropName = stylePath;
      this._dataPointStyleMode = modePath ?? null;
      this._watch();
    }
  }

  bindSeriesStyleProperty(paths: string | readonly string[]): void {
    this._series.bind(paths);
  }

  bindDisplayStyleProperty(path: string): void {
    this._displayStylePropName = path;
  }

  /** Calls back when the data point style changes, until the answered function is called. */
  addDataPointChangeCallback(callback: () => void): () => void {
    this._handlers = [...this._handlers, callback];
    this._watch();
    return () => {
      this._handlers = this._handlers.filter((handler) => handler !== callback);
    };
  }

  setUseSemanticPattern(isOn: boolean): void {
    this._useSemanticPattern = isOn;
  }

  isUseSemanticPattern(): boolean {
    return this._useSemanticPattern;
  }

  setUseSemanticDPLineStyle(isOn: boolean): void {
    this._useSemanticDPLineStyle = isOn;
  }

  /** Within a pass the style is read and parsed once, however many data points ask. */
  beginSession(): void {
    this._session = undefined;
  }

  endSession(): void {
    this._session = undefined;
  }

  getParserOption(): ParserOption {
    return this._source.parserOption();
  }

  /** The test of any selector, whose times are read as those of a rule are. */
  compileSelector(selector: unknown): Test {
    return this._source.compile(selector);
  }

  /** A copy of the style, without what does not apply to this chart. */
  getDataPointStyle(): RuleStyle | null {
    const stored = this._source.read<RuleStyle>(this._dataPointPropName);
    if (!stored) {
      return null;
    }
    const style = { ...stored, rules: Array.isArray(stored.rules) ? [...stored.rules] : undefined };
    if (style.others && !this.isOverrideMode()) {
      style.others = null;
    }
    return this._useSemanticPattern ? withSupportedPatterns(style, this._source.chartType) : style;
  }

  getDisplayStyle<Style extends object>(): Style | null {
    const stored = this._source.read<Style>(this._displayStylePropName);
    return stored ? { ...stored } : null;
  }

  isOverrideMode(): boolean {
    return this._source.read(this._dataPointStyleMode) === 'override';
  }

  hasRuleForProp(name: string): boolean {
    return this._style()?.hasRuleFor(name) ?? false;
  }

  othersStyleHas(names: PropertyNames): boolean {
    return this._style()?.othersHas(names) ?? false;
  }

  hasDataPointColorStyle(): boolean {
    return this._style()?.has(this._useSemanticPattern ? 'color,pattern' : 'color') ?? false;
  }

  hasDataPointLineStyle(): boolean {
    return this._useSemanticDPLineStyle && (this._style()?.has('lineColor,lineType') ?? false);
  }

  hasDataPointDataLabelStyle(): boolean {
    return this._style()?.has('dataLabel') ?? false;
  }

  /** False where the rules only give patterns, line types or labels. */
  shouldChangeColor(): boolean {
    return this._style()?.changesColors() ?? false;
  }

  isHideSemanticLegend(): boolean {
    return this._style()?.isHiddenInLegend() ?? false;
  }

  /** The others style with those properties only; null outside override mode. */
  getOthersStyle(names: PropertyNames): OthersStyle | null {
    return this._style()?.others(names) ?? null;
  }

  /** The entries that a legend lists; none without a style. */
  getDataPointColorScale(): RuleColorScale {
    const names = this._useSemanticDPLineStyle ? 'color,lineColor,lineType' : 'color';
    return this._style()?.colorScale(names, this._useSemanticPattern) ?? new RuleColorScale();
  }

  /** The values that the rules give a data point or, with the flag, also which rule gave them. */
  analyzeDataPoint(
    names: PropertyNames,
    context: unknown,
    isFull: true,
    addition?: Addition,
  ): Analysis | null;
  analyzeDataPoint(
    names: PropertyNames,
    context: unknown,
    isFull?: false,
    addition?: Addition,
  ): StyleProperties | null;
  analyzeDataPoint(names: PropertyNames, context: unknown, isFull?: boolean, addition?: Addition) {
    const analysis = this._analyze(context, names, addition);
    return isFull ? analysis : (analysis?.properties ?? null);
  }

  analyzeDataPointForProperty(
    context: unknown,
    names: PropertyNames,
    isFull: true,
    addition?: Addition,
  ): Analysis | null;
  analyzeDataPointForProperty(
    context: unknown,
    names: PropertyNames,
    isFull?: false,
    addition?: Addition,
  ): StyleProperties | null;
  analyzeDataPointForProperty(
    context: unknown,
    names: PropertyNames,
    isFull?: boolean,
    addition?: Addition,
  ) {
    const analysis = this._analyze(context, names, addition);
    return isFull ? analysis : (analysis?.properties ?? null);
  }

  analyzeDataPointDataLabel(context: unknown, addition?: Addition): StyleProperties | null {
    return this.analyzeDataPoint('dataLabel', context, false, addition);
  }

  /** The colour of the rule that selects the data point; the others have none. */
  analyzeValueBasedColor(context: unknown, addition?: Addition): string | undefined {
    const analysis = this._analyze(context, 'color', addition);
    return (!analysis?.isOthers && analysis?.properties.color) || undefined;
  }

  /** The colour of the piece of a line between these points: the one that it leads to decides. */
  parseSemanticLineColor(
    contexts: readonly unknown[],
    fallback: string,
    additions?: readonly Addition[],
  ): string {
    const color = this._lineStyle(contexts, additions)?.lineColor;
    return color ? NameColorUtils.convertColor(color) : fallback;
  }

  parseSemanticLineType(
    contexts: readonly unknown[],
    fallback: string,
    additions?: readonly Addition[],
  ): string {
    return this._lineStyle(contexts, additions)?.lineType || fallback;
  }

  /** Null while no series style property is bound; empty where no rule applies. */
  analyzeSeriesStyle(
    context: DataContext | null | undefined,
    part: keyof SeriesStyle = 'line',
  ): SeriesStyle | null {
    return this._series.analyze(context, part);
  }

  /** The type and the stack that "plotArea.series" gives a series. */
  analyzeSeriesSettings(context: DataContext): SeriesSettings {
    return this._series.settingsOf(context);
  }

  destroy(): void {
    this._onDataPointChangeHook?.remove();
    this._onDataPointChangeHook = this._session = undefined;
    this._dataPointPropName = this._dataPointStyleMode = this._displayStylePropName = null;
    this._handlers = [];
    this._series.bind(null);
    this._source.setDataset(null);
    this._source.properties = this._source.statuses = null;
  }

  private _watch(): void {
    this._onDataPointChangeHook?.remove();
    if (this._dataPointPropName && this._handlers.length > 0) {
      this._onDataPointChangeHook = this._source.properties?.watch(this._dataPointPropName, () => {
        this._session = undefined;
        for (const handler of this._handlers) {
          handler();
        }
      });
    }
  }

  private _style(): DataPointStyle | undefined {
    const style = this.getDataPointStyle();
    if (!style) {
      return undefined;
    }
    const own = this._source.chartType.includes('bullet') ? BulletStyles.convert(style) : style;
    return new DataPointStyle(own, this.isOverrideMode(), this._source);
  }

  private _analyze(context: unknown, names: PropertyNames, addition: Addition): Analysis | null {
    if (!this._dataPointPropName) {
      FunctionUtils.error('The data point property name is required');
    }
    this._session ??= this._style();
    return this._session?.analyze(context, names, addition) ?? null;
  }

  private _lineStyle(contexts: readonly unknown[], additions: readonly Addition[] = []) {
    const last = contexts.length - 1;
    return this._useSemanticDPLineStyle
      ? this._analyze(contexts[last], 'lineColor,lineType', additions[last])?.properties
      : undefined;
  }
}

export default SemanticManager;
