import type { DataContext, DimensionValue, MeasureResult, Tuple } from '../../chartmodel/types.ts';
import type { MarkManager } from '../../common/mark/MarkManager.ts';
import TypeUtils from '../../common/util/TypeUtils.ts';
import markedSeries from '../markedSeries.ts';
import type { LegendFields } from './LegendFields.ts';
import type { LegendData, LegendFeed, LegendItem } from './types.ts';

interface Settings {
  /** For items that have none of their own. */
  color: string;
  shape: string;
  contextsOf(feed: LegendFeed): (DataContext | string)[];
}

/** One entry of a scale's domain. */
interface Entry {
  label: DimensionValue[];
  value: string | undefined;
  context: DataContext;
  /** The rows of the feed that it stands for. */
  rows: (Tuple | undefined)[];
}

/** Makes the legend items of a chart's series: one for each colour, or for each colour and shape. */
export class SeriesItems {
  private readonly _marks: MarkManager;
  private readonly _fields: LegendFields;
  private readonly _data: LegendData;
  private readonly _settings: Settings;

  constructor(marks: MarkManager, fields: LegendFields, data: LegendData, settings: Settings) {
    this._marks = marks;
    this._fields = fields;
    this._data = data;
    this._settings = settings;
  }

  /** With the flag, combinations of colour and shape that draw nothing are left out. */
  list(
    colorFeeds: readonly LegendFeed[],
    shapeFeed: LegendFeed | null,
    ignoresNoValue: boolean,
  ): LegendItem[] {
    const colors = colorFeeds.map((feed) => this._entries(feed, this._fields.colorLabels(feed)));
    const shapes = shapeFeed ? this._entries(shapeFeed, this._fields.shapeLabels(shapeFeed)) : [];
    if (shapes.length === 0) {
      return colors.flatMap((entries, index) => this._colorItems(colorFeeds[index], entries));
    }
    if (colors.every((entries) => entries.length === 0)) {
      // a colour scale without members gives all marks its first colour
      const color = colorFeeds[0]?.scale.getRange()[0] ?? this._settings.color;
      return shapes.map((shape) => ({ ...this._item(undefined, shape), color }));
    }

    const marked = ignoresNoValue ? this._markedShapes() : undefined;
    const hasMark = (color: Entry, shape: Entry) =>
      color.rows.some((ofColor) => shape.rows.some((row) => marked?.get(ofColor)?.has(row)));

    return colors
      .flat()
      .flatMap((color) =>
        shapes
          .filter((shape) => !marked || hasMark(color, shape))
          .map((shape) => this._item(color, shape)),
      );
  }

  private _entries(feed: LegendFeed, labels: DimensionValue[][]): Entry[] {
    const range = feed.scale.getRange();
    const contexts = this._settings.contextsOf(feed);
    return feed.scale.getDomain().map((row: Tuple & { oriIndex?: number[] }, index) => {
      const context = contexts[index];
      return {
        label: labels[index],
        value: range[index % range.length],
        context: typeof context === 'string' ? {} : context,
        rows: (row.oriIndex ?? [index]).map((position) => feed.rowArray?.[position]),
      };
    });
  }

  /** Their markers are those that the plot has given the series. */
  private _colorItems(feed: LegendFeed, entries: Entry[]): LegendItem[] {
    const axes = [this._data.valueAxis, this._data.valueAxis2];
    const ownAxis = feed.scale.getColorId?.() === 'color2' ? 1 : 0;
    const seriesCounts = [0, 0];

    return entries
      .flatMap((entry) => this._named(entry, axes[ownAxis]))
      .map((entry) => {
        const positionOn = (axis: number) =>
          axes[axis]?.metaData.findIndex(({ id }) => id === entry.context.measureNames) ?? -1;
        const axis = positionOn(ownAxis) < 0 && positionOn(1) >= 0 ? 1 : ownAxis;
        const place = [Math.max(positionOn(axis), 0), axis, seriesCounts[axis]++] as const;

        const item = this._item(entry);
        item.shape = this._marks.getShape(...place) ?? item.shape;
        item.seriesShape = this._marks.getSeriesShape(...place);
        return item;
      });
  }

  /** The one series of a chart without a colour feed goes by its measure; without one it has no item. */
  private _named(entry: Entry, axis: MeasureResult | undefined): Entry[] {
    if (entry.label.length > 0) {
      return [entry];
    }
    const measures = axis?.metaData.length === 1 ? axis.metaData : [];
    return measures.map(({ id, name }) => ({
      ...entry,
      label: [name ?? id],
      context: { measureNames: id },
    }));
  }

  private _item(color?: Entry, shape?: Entry): LegendItem {
    return {
      data: [...(color?.label ?? []), ...(shape?.label ?? [])],
      color: color?.value ?? this._settings.color,
      shape: shape?.value ?? this._settings.shape,
      context: conjunction(color?.context ?? {}, shape?.context ?? {}),
    };
  }

  /** For each row of the colour feed, the rows of the shape feed with which it has a mark. */
  private _markedShapes(): Map<Tuple | undefined, Set<Tuple | undefined>> {
    const marked = new Map<Tuple | undefined, Set<Tuple | undefined>>();

    for (const { color, shape } of markedSeries(this._data.series ?? [])) {
      marked.set(color, (marked.get(color) ?? new Set()).add(shape));
    }
    return marked;
  }
}

/** One record where the two agree on every field that both name. */
function conjunction(a: DataContext, b: DataContext): DataContext {
  const differs = Object.keys(b).some(
    (key) => Object.hasOwn(a, key) && TypeUtils.isExist(a[key]) && a[key] !== b[key],
  );
  return differs ? { and: [a, b] } : { ...a, ...b };
}

export default SeriesItems;
