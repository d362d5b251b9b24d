import type { SeriesList } from '../../../../framework/chartmodel/types.ts';
import type { SeriesMarker } from '../../../../framework/common/mark/MarkManager.ts';

export interface SeriesGroup {
  /** "bar", "line" or "area". */
  type: string;
  /** The id of its value axis. */
  mndKey: string;
  /** Ascending. */
  series: number[];
}

/** The series of a plot, grouped as their settings say. Each group is stacked on its own. */
export class SeriesGroups {
  /** In the order of their first series. */
  readonly groups: readonly SeriesGroup[];
  /** By series. */
  readonly types: readonly string[];
  /** By series: the place of its group among those of bars. */
  readonly barGroupIndices: number[] = [];
  /** The number of groups of bars. */
  readonly barCount: number;
  private readonly _all: SeriesList;

  constructor(all: SeriesList) {
    const byName = new Map<string | undefined, SeriesGroup>();

    this._all = all;
    this.types = all.map(({ settings, spec }, index) => {
      const type = settings?.type ?? 'bar';
      const group = byName.get(settings?.group) ?? {
        type,
        mndKey: spec?.mndKey ?? 'valueAxis',
        series: [],
      };
      byName.set(settings?.group, group);
      group.series.push(index);
      return type;
    });
    this.groups = [...byName.values()];

    const bars = this.groups.filter(({ type }) => type === 'bar');
    this.barCount = bars.length;
    for (const [place, { series }] of bars.entries()) {
      for (const index of series) {
        this.barGroupIndices[index] = place;
      }
    }
  }

  /**
   * The legend's markers by value axis and series. The cells of a trellis complete each other's: what
   * is known stays, and a series that is empty here is left to another cell.
   */
  markers(shapeOf: (type: string) => string, known?: SeriesMarker[][]): SeriesMarker[][] {
    const table = [0, 1].map((axis) => [...(known?.[axis] ?? [])]);
    const counts = [0, 0];

    this._all.forEach((series, index) => {
      const axis = (series.spec?.mndKey ?? 'valueAxis') === 'valueAxis' ? 0 : 1;
      const place = counts[axis]++;
      if (!known || series.some(Boolean)) {
        table[axis][place] ??= { marker: shapeOf(this.types[index]), type: this.types[index] };
      }
    });
    return table;
  }
}

export default SeriesGroups;
