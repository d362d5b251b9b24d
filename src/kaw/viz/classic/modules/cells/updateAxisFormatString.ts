import type { PropertyTree } from '../../../framework/core/options.ts';
import type { Module } from '../contract.ts';

/** A text for all measures, or lists of texts by measure, each for the measures of one group. */
type FormatString = string | readonly (string | readonly string[])[];

/**
 * Has an axis of one of many charts write its values in the format of the measure that it shows: the chart's
 * properties have one for each measure.
 */
function updateAxisFormatString(
  modules: Readonly<Record<string, Module>>,
  name: string,
  properties: PropertyTree,
  cell: Module,
): void {
  const axis = modules[name];
  const format: FormatString | undefined = properties[name]?.label?.formatString;

  if (axis && format && axis.properties().type !== 'category') {
    const valueAxes = Object.keys(modules).filter(
      (one) => /^[xy]Axis2?$/.test(one) && modules[one].properties().type !== 'category',
    );
    const group = valueAxes.indexOf(name);
    const { mi } = measureOf(cell, group);
    const formatString = typeof format === 'string' ? format : [format[0]].flat()[mi ?? 0];
    if (formatString) {
      axis.properties({ label: { formatString } });
    }
  }
}

/** Where the first value of a group comes from. */
function measureOf(cell: Module, group: number) {
  const [measure] = cell.data()?.getMeasureValuesGroupDataByIdx(group)?.values ?? [];
  return measure?.rows[0]?.[0]?.ctx.path ?? {};
}

export default updateAxisFormatString;
