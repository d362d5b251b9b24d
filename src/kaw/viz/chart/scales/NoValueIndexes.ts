/** Finds the entries of a legend that stand for nothing but missing values. */
import type { DataModel } from '../../framework/chartmodel/DataModel.ts';
import type { Series } from '../../framework/chartmodel/types.ts';
import ArrayUtils from '../../framework/common/util/ArrayUtils.ts';
import NumberUtils from '../../framework/common/util/NumberUtils.ts';

const bulletKinds = ['actualValues', 'additionalValues', 'forecastValues', 'targetValues'];

const NoValueIndexes = {
  /** The rows of a colour feed without any number; those of "color2" count on from those of "color". */
  ofColors(model: DataModel, feed: 'color' | 'color2'): number[] {
    const offset = feed === 'color2' ? (model.color?.()?.rowArray.length ?? 0) : 0;
    const drawn = new Set<string>();
    for (const series of seriesIn(model.allSeries?.() ?? model.getInitSeries())) {
      if (hasNumber(series, 'valueAxis') || hasNumber(series, 'valueAxis2')) {
        const row = series.seriesMeta?.[feed] ?? series.find(Boolean)?.[feed];
        drawn.add(row ? ArrayUtils.valuesToString(row) : '');
      }
    }
    const rows = model[feed]?.()?.rowArray ?? [];
    return rows.flatMap((row, index) =>
      drawn.has(ArrayUtils.valuesToString(row)) ? [] : index + offset,
    );
  },

  /** The slices of a pie without a size, the last first. With data frames, another may give them one. */
  ofSlices(model: DataModel): number[] {
    const sizes = model.size?.()?.values;
    if (!sizes || model.allSeries) {
      return [];
    }
    const slices = [...(model.color?.()?.rowArray ?? sizes).keys()];
    return slices.filter((slice) => [sizes[slice]].flat().every(NumberUtils.isNoValue)).reverse();
  },

  /** Series × 4 + kind for each kind of value that a series lacks. One that lacks all is not drawn. */
  ofBullets(model: DataModel): number[] {
    return model.getInitSeries().flatMap((series, position) => {
      const lacking = [...bulletKinds.keys()].filter(
        (kind) => !hasNumber(series, bulletKinds[kind]),
      );
      series.isEmpty = lacking.length === bulletKinds.length;
      return lacking.map((kind) => position * bulletKinds.length + kind);
    });
  },
};

/** Frames and the cells of a trellis are further levels of lists. */
function seriesIn(list: readonly unknown[]): Series[] {
  return list.some(Array.isArray) ? list.filter(Array.isArray).flatMap(seriesIn) : [list as Series];
}

function hasNumber(series: Series, feed: string): boolean {
  return series.some((item) => item && !item.isNullValue && !NumberUtils.isNoValue(item[feed]));
}

export default NoValueIndexes;
