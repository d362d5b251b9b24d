import type { Series, Tuple } from '../chartmodel/types.ts';
import TypeUtils from '../common/util/TypeUtils.ts';

/**
 * The tuples, by feed, of those series of a scatter or bubble chart that have anything to draw. A mark
 * needs both its values; on a time axis the time is one of them.
 */
function markedSeries(seriesList: readonly Series[]): Record<string, Tuple | undefined>[] {
  return seriesList
    .filter((series) =>
      series.some(
        (item) =>
          TypeUtils.isExist(item?.valueAxis) &&
          TypeUtils.isExist(item?.timeAxis ?? item?.valueAxis2),
      ),
    )
    .map(({ seriesMeta = {} }) => seriesMeta);
}

export default markedSeries;
