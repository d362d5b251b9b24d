/*
 * Works out how the markers of one drawing look. The constructor resolves size, opacity, border
 * and plain shape, and which members of an item count for colour and shape; colorOf and shapeOf
 * then cut an item's members down to these and ask the plot's scales. A changed setting therefore
 * needs a new instance, while the scales are looked up at each call.
 */
import type { SeriesItem, Tuple } from '../../../../framework/chartmodel/types.ts';
import metrics from '../../../layout/metrics.ts';
import PropertyUtils from '../../../util/PropertyUtils.ts';
import type BasePlot from '../BasePlot.ts';

const { MARKER_SIZE } = metrics.SCATTER;

/** What the settings say of the markers of one drawing, read once for all of them. */
export class MarkerLooks {
  readonly size: number;
  readonly opacity: number | undefined;
  readonly borderColor: string;
  private readonly _plot: BasePlot;
  private readonly _plainShape: string;
  /** The positions of the members that tell colours and shapes apart. */
  private readonly _levels: Record<'color' | 'shape', number[]>;

  constructor(plot: BasePlot) {
    const properties = plot._properties;
    const size = Number(properties.get('markerSize'));
    const levelsOf = (feed: 'color' | 'shape') => {
      const fields = plot._data?.[feed]?.metaData ?? [];
      const depth = PropertyUtils.getBubbleDepth(properties, `${feed}Depth`, fields);
      // Hidden fields go before the depth is applied: of four fields with the second hidden, a
      // depth of 2 leaves the positions 0 and 2.
      return [...fields.keys()].filter((level) => !fields[level].hidden).slice(0, depth);
    };

    this._plot = plot;
    // A size out of range is replaced by the default, not clamped. One that is no number becomes
    // NaN, fails both comparisons and ends there too.
    this.size = size >= MARKER_SIZE.min && size <= MARKER_SIZE.max ? size : MARKER_SIZE.default;
    this.opacity = properties.get('dataPoint.opacity');
    this.borderColor =
      properties.get('dataPoint.stroke.visible') === true
        ? properties.get('dataPoint.stroke.color')
        : 'none';
    this._plainShape = properties.get<string[] | undefined>('shapePalette')?.[0] ?? 'circle';
    this._levels = { color: levelsOf('color'), shape: levelsOf('shape') };
  }

  colorOf({ color = [] }: SeriesItem): string | null {
    return this._plot._data?.color?.scale?.scale(this._cut(color, 'color')) ?? null;
  }

  shapeOf({ shape }: SeriesItem): string {
    const scale = this._plot._data?.shape?.scale;
    // The plain shape serves items without shape members as well as plots without a shape scale.
    return shape && scale ? scale.scale(this._cut(shape, 'shape')) : this._plainShape;
  }

  private _cut(members: Tuple, feed: 'color' | 'shape'): Tuple {
    return this._levels[feed].map((level) => members[level]);
  }
}

export default MarkerLooks;
