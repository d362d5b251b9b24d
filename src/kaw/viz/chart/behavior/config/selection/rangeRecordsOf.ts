import type ModelDataPoint from '../../../../framework/chartmodel/ModelDataPoint.ts';
import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import BehaviorUtil from '../BehaviorUtil.ts';

/**
 * Very many points, told in few records: one for each run of neighbours in a series. It has the
 * members of that series, {min, max} for each field on an axis, and the number of its first row
 * where points carry theirs. Nothing without a plot.
 */
function rangeRecordsOf(
  ids: readonly string[],
  service: InteractionService,
): DataContext[] | undefined {
  const [plot, model] = [BehaviorUtil.mainPlot(service), service.getDataModel()];
  if (!plot || !model) {
    return undefined;
  }
  const axes = Object.values(plot.getAxisBinding()).flat();
  const fields = Object.entries(model.getBindingMetaData())
    .flatMap(([feed, list]) => list.map(({ id }) => ({ id, isOnAxis: axes.includes(feed) })))
    .filter(({ id }) => id !== Constants.BINDING.MEASURE_NAMES)
    .concat({ id: Constants.BINDING.CONTEXT_ID_NAME, isOnAxis: false });
  const points = ids.flatMap((id) => model.getDataPoint(id) ?? []).sort((a, b) => a.id - b.id);

  return runsOf(points).map((run) =>
    Object.fromEntries(
      fields
        .filter(({ id }) => Object.hasOwn(run[0], id))
        .map(({ id, isOnAxis }) => [id, isOnAxis ? extentOf(run, id) : run[0][id]]),
    ),
  );
}

function runsOf(points: readonly ModelDataPoint[]): DataContext[][] {
  const seriesOf = (point: ModelDataPoint) => point.address(point.addressType.SERIES);
  const runs: DataContext[][] = [];

  points.forEach((point, index) => {
    const before = points[index - 1];
    if (before?.id !== point.id - 1 || seriesOf(before) !== seriesOf(point)) {
      runs.push([]);
    }
    runs.at(-1)!.push(point.context());
  });
  return runs;
}

/** Times are compared as parsed, and told as they were given. */
function extentOf(run: readonly DataContext[], field: string): Record<'min' | 'max', unknown> {
  const rankOf = (context: DataContext) =>
    Number(context[field + DataUtils.DIMENSION_PARSED_VALUE_SUFFIX] ?? context[field]);
  const known = run.filter((context) => (context[field] ?? null) !== null);
  const [first = run[0]] = known;

  return {
    min: known.reduce((least, own) => (rankOf(own) < rankOf(least) ? own : least), first)[field],
    max: known.reduce((most, own) => (rankOf(own) > rankOf(most) ? own : most), first)[field],
  };
}

export default rangeRecordsOf;
