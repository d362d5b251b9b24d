import type { AnalysisAxisData } from './types.ts';

/** The position of the dataset's axis that a feed shows; undefined for one without any members. */
function datasetAxisOf(axis: AnalysisAxisData | null): number | undefined {
  return axis?.values.find(({ type }) => type !== 'MND')?.rows[0]?.ctx?.path.aa;
}

export default datasetAxisOf;
