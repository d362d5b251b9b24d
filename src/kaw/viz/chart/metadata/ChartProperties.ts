import isPlainObject from '../../../base/util/isPlainObject.ts';
import PropertyManager, {
  type PropertyDefinition,
} from '../../framework/property/PropertyManager.ts';
import ChartTypeOptions from './ChartTypeOptions.ts';
import type { ChartType } from './chartTypes.ts';
import type { Defaults } from './properties/types.ts';

/** By the properties' full paths. */
export type PropertyDefinitions = Readonly<Record<string, PropertyDefinition>>;

/** Any built-in type would do. */
const FRAME_MODEL = 'info/pie';
const FRAME_PROPERTY = /^(general|title|legend|legendGroup|interaction|tooltip)\./;

const composed = new Map<ChartType, PropertyDefinitions>();
const models = new Map<PropertyDefinitions | undefined, PropertyManager>();

const ChartProperties = {
  /** The properties that a built-in chart type declares. All its charts share the answer. */
  getProperties(chartId: string): PropertyDefinitions | undefined {
    const type = ChartTypeOptions.getOptions(chartId);

    if (type && !composed.has(type)) {
      composed.set(
        type,
        Object.fromEntries(type.properties.flatMap((defaults) => flatten(defaults, ''))),
      );
    }
    return type && composed.get(type);
  },

  /** The same as a tree, for its charts to inherit from. */
  getModel(chartId: string): PropertyManager {
    const definitions = ChartProperties.getProperties(chartId);
    let model = models.get(definitions);

    if (!model) {
      models.set(definitions, (model = new PropertyManager()));
      model.add(definitions);
    }
    return model;
  },

  /** Those of what lies around a plot, for the charts that extensions draw. */
  getFrameProperties(): PropertyDefinitions {
    const all = Object.entries(ChartProperties.getProperties(FRAME_MODEL) ?? {});
    return Object.fromEntries(all.filter(([path]) => FRAME_PROPERTY.test(path)));
  },
};

function flatten(defaults: Defaults, prefix: string): [string, PropertyDefinition][] {
  return Object.entries(defaults).flatMap(([name, value]): [string, PropertyDefinition][] => {
    if (!isPlainObject(value)) {
      return [[prefix + name, { defaultValue: value }]];
    }
    return 'defaultValue' in value ? [[prefix + name, value]] : flatten(value, `${prefix}${name}.`);
  });
}

export default ChartProperties;
