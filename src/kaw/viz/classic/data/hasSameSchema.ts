import type MultiAxesDataAdapter from './MultiAxesDataAdapter.ts';

/** Whether both have the same axes, dimensions and measures, whatever the members and values. */
function hasSameSchema(
  previous: MultiAxesDataAdapter | null | undefined,
  next: MultiAxesDataAdapter | null | undefined,
): boolean {
  return schemaOf(previous) === schemaOf(next);
}

function schemaOf(adapter: MultiAxesDataAdapter | null | undefined): string {
  const { _aa: axes = [], _mg: groups = [] } = adapter ?? {};
  return JSON.stringify([
    Boolean(adapter),
    axes.map(({ index, values }) => [index, values.map(({ col, type }) => [col.val, type])]),
    groups.map(({ index, values }) => [index, values.map(({ col }) => col)]),
  ]);
}

export default hasSameSchema;
