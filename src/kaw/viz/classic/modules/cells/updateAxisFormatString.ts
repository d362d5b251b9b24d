import type { PropertyTree } from '../../../framework/core/options.ts';
import type { AxisModule } from '../axis/contract.ts';
import type { ContainerModule } from '../contract.ts';

/** A text for all measures, or lists of texts by measure, each for the measures of one group. */
type FormatString = string | readonly (string | readonly string[])[];

/**
 * Has an axis of one of many charts write its values in the format of the measure that it shows: the chart's
 * properties have one for each measure.
 */
function updateAxisFormatString(
  cell: ContainerModule,
  name: string,
  properties: PropertyTree,
): void {
  const axes = Object.entries(cell.modules())
    .filter(([one]) => /^[xy]Axis2?$/.test(one))
    .map(([one, axis]) => ({ name: one, axis: axis as AxisModule }))
    .filter(({ axis }) => axis.properties().type !== 'category');
  const group = axes.findIndex((one) => one.name === name);
  const format: FormatString | undefined = properties[name]?.label?.formatString;

  if (group >= 0 && format) {
    const { mi } = measureOf(cell, group);
    const formatString = typeof format === 'string' ? format : [format[0]].flat()[mi ?? 0];
    if (formatString) {
      axes[group].axis.properties({ label: { formatString } });
    }
  }
}

/** Where the first value of a group comes from. */
function measureOf(cell: ContainerModule, group: number) {
  const [measure] = cell.data()?.getMeasureValuesGroupDataByIdx(group)?.values ?? [];
  return measure?.rows[0]?.[0]?.ctx.path ?? {};
}

export default updateAxisFormatString;
