import Log from '../../base/Log.ts';
import ObjectPath from '../../base/util/ObjectPath.ts';
import { Lib } from '../../ui/core/Lib.ts';

const TYPES = 'kaw.viz.zt5.types.';

/** From the name under `kaw.viz` to that under `kaw.viz.zt5`. */
const RENAMED = {
  'core.BaseChart': 'core.BaseChart',
  'core.BaseStructuredType': 'core.BaseStructuredType',
  'core.Dataset': 'data.Dataset',
  'core.DimensionDefinition': 'data.DimensionDefinition',
  'core.FlattenedDataset': 'data.FlattenedDataset',
  'core.MeasureDefinition': 'data.MeasureDefinition',
  Bar: 'Bar',
  Bubble: 'Bubble',
  VerticalBar: 'Column',
  Combination: 'Combination',
  Donut: 'Donut',
  Line: 'Line',
  Pie: 'Pie',
  Scatter: 'Scatter',
  StackedVerticalBar: 'StackedColumn',
  PercentageStackedVerticalBar: 'StackedColumn100',
};

interface ChartClass {
  new (...given: unknown[]): object;
  extend(...given: unknown[]): unknown;
  getMetadata(): unknown;
}

/** Keeps the former global names of classes and types working. A class loads when it is first used. */
function publishOldNames(): void {
  for (const [old, current] of Object.entries(RENAMED)) {
    ObjectPath.set(`kaw.viz.${old}`, standInFor(`kaw.viz.${old}`, `kaw.viz.zt5.${current}`));
  }
  for (const name of Lib.get('kaw.viz')?.types ?? []) {
    if (name.startsWith(TYPES)) {
      // 'kaw.viz.zt5.types.Pie_valign' becomes 'kaw.viz.types.Pie_valign'. The value is read right
      // here, so the types must be in place before this runs.
      ObjectPath.set(`kaw.viz.types.${name.slice(TYPES.length)}`, ObjectPath.get(name));
    }
  }
}

export default publishOldNames;

function standInFor(old: string, current: string): object {
  const use = () => {
    Log.warning(
      `[Deprecated] chart '${old}' has been deprecated for several releases and will be removed soon. Use '${current}' instead.`,
    );
    // 'kaw.viz.zt5.Column' is loaded as 'kaw/viz/zt5/Column', synchronously, because `new` has to
    // hand back a finished object.
    return kaw.ui.requireSync<ChartClass>(current.replaceAll('.', '/'));
  };

  // An arrow function couldn't be called with `new`. The object returned here takes the place of
  // the one that `new` made.
  function create(...given: unknown[]): object {
    return new (use())(...given);
  }
  return Object.assign(create, {
    extend: (...given: unknown[]) => use().extend(...given),
    getMetadata: () => use().getMetadata(),
  });
}
