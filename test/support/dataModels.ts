import { onTestFinished, vi } from 'vitest';
import registerChains from '../../src/kaw/viz/chart/chains/registerChains.ts';
import type {
  ChartBinding,
  DataModelOptions,
  FeedTable,
  GroupOption,
} from '../../src/kaw/viz/framework/binding/types.ts';
import type DataModel from '../../src/kaw/viz/framework/chartmodel/DataModel.ts';
import DataModelManager from '../../src/kaw/viz/framework/chartmodel/DataModelManager.ts';
import type {
  Cell,
  ChartDataset,
  ContextEntry,
  FieldDefinition,
} from '../../src/kaw/viz/framework/chartmodel/datasetTypes.ts';
import FlatTableDataset from '../../src/kaw/viz/framework/chartmodel/FlatTableDataset.ts';
import Logger from '../../src/kaw/viz/framework/common/log/Logger.ts';

/** Binds small tables without drawing them. */

/** A text is the id of a dimension, or after "#" that of a measure. */
export type Field = string | FieldDefinition;

export interface ModelRequest {
  /** Without "info/". */
  type: string;
  family: string;
  feeds: FeedTable;
  data: ChartDataset;
  /** Field ids by feed; "*" stands for the names of the measures on the value axes. */
  bindings: Record<string, string[]> | ChartBinding[];
  grouping?: GroupOption;
  options?: DataModelOptions;
}

export function table(
  fields: Field[],
  data: Cell[][] = [],
  context?: ContextEntry[],
): ChartDataset {
  const definitions = fields.map((field) => {
    if (typeof field !== 'string') {
      return { name: field.id, semanticType: 'Dimension', ...field };
    }
    const id = field.replace('#', '');
    return { id, name: id.toUpperCase(), semanticType: id === field ? 'Dimension' : 'Measure' };
  });
  return {
    type: 'kaw.viz.api.data.FlatTableDataset',
    _FlatTableD: new FlatTableDataset({ metadata: { fields: definitions, context }, data }),
  };
}

export function bindingsOf(bindings: ModelRequest['bindings']): ChartBinding[] {
  const names = { measureNames: ['valueAxis', 'valueAxis2', 'size'] };
  return Array.isArray(bindings)
    ? bindings
    : Object.entries(bindings).map(([feed, ids]) => ({
        feed,
        source: ids.map((id) => (id === '*' ? names : id)),
      }));
}

export function managerOf({
  type,
  family,
  feeds,
  data,
  bindings,
  grouping = {},
  options,
}: ModelRequest): DataModelManager {
  const manager = new DataModelManager();

  registerChains();
  manager.init(`info/${type}`, type, data, bindingsOf(bindings), grouping, { family, feeds });
  manager.createDataModel(options);
  return manager;
}

/** The model with its data points. */
export function modelOf(request: ModelRequest): DataModel {
  const model = managerOf(request).getDataModel()!;
  model.buildContext();
  return model;
}

/** For each series what its items hold of a feed; "-" for a hole. */
export function valuesOf(model: DataModel, feed = 'valueAxis'): unknown[][] {
  return model.series().map((series) => Array.from(series, (item) => (item ? item[feed] : '-')));
}

export function contextsOf(model: DataModel): object[] {
  return model.getDataPoints().map((point) => point.context());
}

/** Keeps the engine's errors from the console for the rest of the test. */
export function catchErrors() {
  const spy = vi.spyOn(Logger, 'error').mockImplementation(() => {});
  onTestFinished(() => spy.mockRestore());
  return spy;
}
