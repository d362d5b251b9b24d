/*
 * Draws a chart with one of two engines and gives callers the same interface for both. The type
 * decides: for info charts an adapter is wrapped round the engine's instance, while others come
 * back from core.createViz as they are. The adapter translates feeds into bindings and renames
 * properties on their way in, and renames properties again on their way out. Feeding and css are
 * held in the adapter itself and read from there, so its update has to refresh those two fields
 * along with the engine.
 */
import type InfoVizInstance from '../../../../api/core/VizInstance.ts';
import core from '../../../../api/core.ts';
import serialization from '../../../../api/serialization.ts';
import type { ChartBinding } from '../../../../framework/binding/types.ts';
import type { PropertyTree } from '../../../../framework/core/options.ts';
import type {
  ChartData,
  ChartFeeding,
  DataPoint,
  SelectionArguments,
  SelectionOptions,
} from '../../../common/chartContents.ts';
import FeedItemType from '../../../common/feeds/FeedItemType.ts';
import feedDefinitions from '../../../common/feeds/feedDefinitions.ts';
import type { Saved } from '../../../common/records.ts';
import type { InfoFeeding } from '../../../common/utils/InfoChartUtil.ts';
import InfoChartUtil from '../../../common/utils/InfoChartUtil.ts';
import type { Zone } from '../PropertyZone.ts';
import type { EngineListener } from '../types.ts';
import renamed from './renamedProperties.ts';

/** What a view draws. */
export interface ChartOptions {
  type: string;
  data?: ChartData | null;
  feeding?: ChartFeeding | null;
  properties?: PropertyTree;
  css?: string | null;
  events?: Record<string, EngineListener>;
}

/**
 * The type is left out because the engine was picked by it when the chart was made; listeners go
 * through on and off instead.
 */
export type ChartChanges = Partial<Omit<ChartOptions, 'type' | 'events'>>;

/** A chart as the views drive it, whichever engine has drawn it. */
export interface EngineChart {
  on(name: string, handler: EngineListener): unknown;
  off(name: string): unknown;
  update(changes: ChartChanges): unknown;
  data(): ChartData | null | undefined;
  data(data: ChartData): unknown;
  feeding(): ChartFeeding | null | undefined;
  feeding(feeding: ChartFeeding): unknown;
  /** Of a map none can be read. */
  properties(): PropertyTree | undefined;
  properties(properties: PropertyTree): unknown;
  css(): string | null | undefined;
  css(text: string): unknown;
  /** Reads without a value. */
  cssProperty(selector: string, style: string, value?: unknown): unknown;
  selection(options?: SelectionOptions): DataPoint[];
  selection(points: readonly DataPoint[], options?: object): unknown;
  selection(...given: SelectionArguments): unknown;
  description(): { type: string; classId?: string } | null;
  action(name: string, argument?: unknown): unknown;
  size(size: { width: number; height: number }): unknown;
  feedingZone(): Zone[];
  propertyZone(): Zone[];
  toJSON(options?: object): Saved;
  destroy(): void;
}

type CoreOptions = Parameters<typeof core.createViz>[0];

/** Draws the chart into the element. What goes wrong is thrown. */
function createEngineChart(options: ChartOptions, container: HTMLElement): EngineChart {
  // The classic chart gets feeding, css and events straight in its options, so only the info
  // branch has anything to translate.
  return InfoChartUtil.isInfoChart(options.type)
    ? new InfoEngineChart(options, container)
    : (core.createViz({ ...options, container } as CoreOptions) as unknown as EngineChart);
}

/**
 * A chart of the info engine with the interface of the classic one. That engine binds by feeds of its own
 * and knows no style sheets, so those are only kept.
 */
class InfoEngineChart implements EngineChart {
  private readonly _chart: InfoVizInstance;
  /**
   * Held under the chart's own feed ids, as the engine is given only bindings; feeding() answers
   * this very object, not a copy.
   */
  private _feeding: InfoFeeding;
  private _css: string;

  /**
   * Feeding, css and events are split off first, so the engine receives bindings in place of the
   * feeding and never sees the other two. A missing feeding becomes an empty object, which yields
   * no bindings.
   */
  constructor(given: ChartOptions, container: HTMLElement) {
    const { feeding, css, events, ...options } = given;
    this._feeding = (feeding ?? {}) as InfoFeeding;
    this._css = css ?? '';
    this._chart = core.createViz({
      ...options,
      // A saved chart names a version, but its look may be one that a classic chart has been given. The
      // engine reads that, too, where it is told of none.
      version: undefined,
      properties: renamed.toEngine(options.type, options.properties),
      container,
      bindings: bindingsOf(options.type, this._feeding),
    });
    // On needs the finished instance, so the handlers can be attached only once createViz has
    // returned.
    for (const [name, handler] of Object.entries(events ?? {})) {
      this._chart.on(name, handler);
    }
  }

  on(name: string, handler: EngineListener): void {
    this._chart.on(name, handler);
  }

  off(name: string): void {
    this._chart.off(name);
  }

  update({ data, feeding, properties, css }: ChartChanges): void {
    // Null and undefined both keep the text there is, whereas an empty string replaces it and so
    // clears the styles.
    this._css = css ?? this._css;
    this._feeding = (feeding ?? this._feeding) as InfoFeeding;
    // Only what was given is passed on, since spreading null or undefined adds no key. An empty
    // feeding object still counts as given and sends an empty list of bindings. A change of css
    // alone reaches the engine as an empty update.
    this._chart.update({
      ...(data && { data }),
      ...(properties && { properties: renamed.toEngine(this._chart.type(), properties) }),
      ...(feeding && { bindings: bindingsOf(this._chart.type(), this._feeding) }),
    });
  }

  data(): ChartData;
  data(data: ChartData): void;
  data(data?: ChartData) {
    // Null reads as well, because the test is for a truthy value.
    return data ? this.update({ data }) : this._chart.data();
  }

  feeding(): InfoFeeding;
  feeding(feeding: InfoFeeding): void;
  feeding(feeding?: InfoFeeding) {
    return feeding ? this.update({ feeding }) : this._feeding;
  }

  properties(): PropertyTree;
  properties(properties: PropertyTree): unknown;
  properties(properties?: PropertyTree) {
    const type = this._chart.type();
    // Setting goes to the engine's own properties call and not through update, and hands back
    // whatever that answers. Both directions need the type, as the names of some properties depend
    // on it.
    return properties
      ? this._chart.properties(renamed.toEngine(type, properties))
      : renamed.fromEngine(type, this._chart.properties());
  }

  css(): string;
  css(text: string): void;
  css(text?: string) {
    // Compares with undefined and not for truth, so that an empty string sets the text instead of
    // reading it.
    if (text === undefined) {
      return this._css;
    }
    this._css = text;
    return undefined;
  }

  cssProperty(): undefined {
    return undefined;
  }

  selection(options?: SelectionOptions): DataPoint[];
  selection(points: readonly DataPoint[], options?: object): boolean;
  selection(...given: SelectionArguments): DataPoint[] | boolean {
    // Passes on exactly as many arguments as came in, so a call without any stays one. The cast
    // exists for the compiler alone; the call still has the chart as its this.
    return (this._chart.selection as (...all: SelectionArguments) => DataPoint[] | boolean)(
      ...given,
    );
  }

  description(): { type: string } {
    return { type: this._chart.type() };
  }

  action(): undefined {
    return undefined;
  }

  size(size: { width: number; height: number }): void {
    this._chart.size(size);
  }

  feedingZone(): Zone[] {
    return this._chart.feedingZone() as Zone[];
  }

  propertyZone(): Zone[] {
    return this._chart.propertyZone() as Zone[];
  }

  toJSON(options?: object): Saved {
    // The kept css comes last, so it wins over a css entry that the engine's own result might
    // hold.
    return { ...this._chart.toJSON(options), css: this._css };
  }

  destroy(): void {
    this._chart.destroy();
  }
}

/** The engine has names of its own for the feeds, and for the names of the measures. */
function bindingsOf(type: string, feeding: InfoFeeding): ChartBinding[] {
  // An id without a counterpart in the engine is used unchanged.
  const toEngine = (id: string) => serialization.feedsIdToBindingId(type, id) ?? id;
  // Feeds without ids are dropped here, so they make no binding and are not listed among the
  // measure names either.
  const fed = Object.entries(feeding).filter(([, ids]) => ids.length > 0);
  const definitions = feedDefinitions.getManifestFeedsMap(type);
  const measureNames = fed
    .filter(([id]) => definitions[id]?.type === FeedItemType.MEASURE)
    .map(([id]) => toEngine(id));

  // The placeholder for measure names becomes an object that lists the engine's names of the
  // filled measure feeds. If measure feed m holds Revenue and dimension feed d holds the
  // placeholder and Country, the source of d is { measureNames: [m] } followed by Country, with m
  // under its engine name.
  return fed.map(([feedId, ids]) => ({
    feed: toEngine(feedId),
    source: ids.map((id) => (id === InfoChartUtil.MEASURE_NAMES ? { measureNames } : id)),
  }));
}

export default createEngineChart;
