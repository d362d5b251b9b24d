import type { CrosstableValue } from '../../../framework/chartmodel/datasetTypes.ts';

interface Path {
  mg?: number;
  mi?: number;
  dii_a1?: number;
  dii_a2?: number;
}

/** What a data point is about, whatever chart draws it. */
export interface PathInfo {
  dimension: string;
  dimension2: string | null;
  series: string;
}

/** Reads the members and the measure of a data point from the data of the chart. */
function pathInfo(
  { mg = 0, mi = 0, dii_a1 = 0, dii_a2 = 0 }: Path,
  { analysisAxis = [], measureValuesGroup = [] }: Partial<CrosstableValue>,
): PathInfo {
  const measures = (group: number) =>
    (measureValuesGroup[group]?.data ?? []) as { id?: string; name: string }[];
  const idOf = (measure?: { id?: string; name: string }) => measure?.id ?? measure?.name ?? '';
  const membersOf = (axis: number, index: number) =>
    analysisAxis[axis]?.data.map(({ values }) => memberText(values[index])).join('');

  return {
    dimension: membersOf(0, dii_a1) ?? idOf(measures(0)[dii_a1]),
    dimension2: membersOf(1, dii_a2) ?? null,
    series: idOf(measures(mg)[mi]),
  };
}

function memberText(member: unknown): string {
  return String((member as { val?: unknown } | null)?.val ?? member);
}

export default pathInfo;
