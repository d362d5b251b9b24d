import ChartProperties, { type PropertyDefinitions } from '../ChartProperties.ts';
import ChartTypeOptions from '../ChartTypeOptions.ts';
import chartTypes from '../chartTypes.ts';

/** A group has `children`; anything else is a property's definition. */
export interface PropertyTree {
  [name: string]: { children?: PropertyTree; defaultValue?: unknown };
}

const trees: Record<string, PropertyTree> = Object.create(null);

/** The properties of a chart type as a tree; without an id, those of all built-in types by id. */
function get(chartId: string): PropertyTree | undefined;
function get(): Record<string, PropertyTree>;
function get(chartId?: string) {
  if (chartId === undefined) {
    for (const renderType of chartTypes.keys()) {
      get(ChartTypeOptions.idOf(renderType));
    }
    return trees;
  }
  const definitions = ChartProperties.getProperties(chartId);
  return definitions && (trees[chartId] ??= treeOf(definitions));
}

function treeOf(definitions: PropertyDefinitions): PropertyTree {
  const root: PropertyTree = {};

  for (const [path, definition] of Object.entries(definitions)) {
    const names = path.split('.');
    const last = names.pop()!;
    const group = names.reduce((level, name) => ((level[name] ??= {}).children ??= {}), root);
    group[last] = { ...definition };
  }
  return root;
}

export default { get };
