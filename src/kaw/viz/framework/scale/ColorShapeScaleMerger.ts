import Color, { type ColorSource } from '../../../base/color/Color.ts';
import ContextBuilder from '../chartmodel/ContextBuilder.ts';
import type { Selector } from '../chartmodel/DataSelector.ts';
import type { DataContext, FieldMetadata } from '../chartmodel/types.ts';
import type { MarkManager } from '../common/mark/MarkManager.ts';
import type { RuleColorScale } from '../common/semantic/RuleColorScale.ts';
import { LegendFields } from './legend/LegendFields.ts';
import { SeriesItems } from './legend/SeriesItems.ts';
import type { LegendData, LegendFeed, LegendItem } from './legend/types.ts';

export type { LegendData, LegendFeed, LegendItem };

const defaultShape = 'squareWithRadius';
const defaultColor = '#748cb2';
const bulletFeeds = ['actualValues', 'forecastValues', 'additionalValues'];

/** Joins a chart's colour scales, its shape scale and its style rules into the items of a legend. */
export class ColorShapeScaleMerger {
  readonly _colorScales: LegendFeed[] = [];
  /** Of a bullet chart: its value feeds, by which the names of measures are traced to their ids. */
  _bindingInfo: Record<string, { metaData?: readonly FieldMetadata[] } | undefined> | undefined;
  private readonly _markMgr: MarkManager;
  private _shapeScale: LegendFeed | null = null;
  private _semanticColorScale: RuleColorScale | null = null;
  private _bindingFields: FieldMetadata[] = [];
  private _items: LegendItem[] = [];

  constructor(markManager: MarkManager) {
    this._markMgr = markManager;
  }

  addColorScale(feed: LegendFeed): void {
    this._colorScales.push(feed);
  }

  setShapeScale(feed: LegendFeed | null): void {
    this._shapeScale = feed;
  }

  setSemanticColorScale(scale: RuleColorScale | null): void {
    this._semanticColorScale = scale;
  }

  /** Builds the items: those of the rules, then one for each colour and shape. */
  merge(markerShape?: string | null, ignoresNoValue = false, data: LegendData = {}): LegendItem[] {
    const fields = new LegendFields(this._colorScales, this._shapeScale);
    const series = new SeriesItems(this._markMgr, fields, data, {
      color: defaultColor,
      shape: markerShape || defaultShape,
      contextsOf: (feed) => this.getBindingContextFromColorScale(feed),
    }).list(this._colorScales, this._shapeScale, ignoresNoValue);

    const common = series.every(({ shape }) => shape === series[0].shape) && series[0]?.shape;
    const shape = common || markerShape || this._shapeScale?.scale.getRange()[0] || defaultShape;
    this._bindingFields = fields.all();
    this._items = [...this._semanticItems(shape), ...series];
    return this._items;
  }

  /** The fields that the items' `data` are members of, position by position. */
  getBindingFields(): FieldMetadata[] {
    return this._bindingFields;
  }

  /** The list itself: a legend may reorder and extend it. */
  items(): LegendItem[] {
    return this._items;
  }

  getLength(): number {
    return this._items.length;
  }

  getItem(index: number): LegendItem {
    return this._items[index];
  }

  setContext(index: number, context: Selector): void {
    this._items[index].context = context;
  }

  /** What each entry of the scale's domain selects. */
  getBindingContextFromColorScale(feed: LegendFeed): (DataContext | string)[] {
    const measures = bulletFeeds.flatMap((id) => this._bindingInfo?.[id]?.metaData ?? []);
    const ids = Object.fromEntries(measures.map(({ id, name }) => [name ?? id, id]));
    return ContextBuilder.getBindingContext(feed, ids);
  }

  private _semanticItems(shape: LegendItem['shape']): LegendItem[] {
    const scale = this._semanticColorScale;
    const entries = scale && !scale._hideSemanticLegend ? scale.entries() : [];
    return entries.map(
      ({ name, context, properties: { color, pattern, lineColor, lineType } }) => ({
        data: name,
        context,
        shape,
        color: asText(color ?? lineColor ?? defaultColor),
        pattern,
        lineColor: lineColor && asText(lineColor),
        lineType,
        isSemanticItem: true,
      }),
    );
  }
}

/** Rules come from manifests; a colour that is no text is read as the plots read it. */
function asText(color: ColorSource): string {
  return typeof color === 'string' ? color : String(Color.parse(color));
}

export default ColorShapeScaleMerger;
