import type { DataPoint } from '../chartContents.ts';
import type AnalysisObject from '../feeds/AnalysisObject.ts';
import Utils from '../utils/Utils.ts';

/**
 * Whether the selection is of some measures as a whole and of no others, as by an entry of the legend.
 * Filters know no measures, so its members say nothing of what the user means.
 */
function selectsMeasures(
  measures: readonly AnalysisObject[],
  selection: readonly DataPoint[],
  drawn: readonly DataPoint[],
): boolean {
  const selected = measures.filter((measure) => selection.some((point) => shows(point, measure)));
  const countOf = (points: readonly DataPoint[]) =>
    selected.reduce(
      (count, measure) => count + points.filter((point) => shows(point, measure)).length,
      0,
    );

  return (
    selected.length > 0 && selected.length < measures.length && countOf(selection) >= countOf(drawn)
  );
}

/** Classic charts know a measure by its name, others by its id. */
function shows({ data = {} }: DataPoint, measure: AnalysisObject): boolean {
  return [measure.id(), measure.name()].some((key) => Utils.isExist(data[key]));
}

export default selectsMeasures;
