/*
 * Answers what a chart type offers by taking its record from ChartViewRegistry and filling in the
 * translated name, the property tree and the scales. Both lookups pass through `complete`, so a
 * single type and the full list have the same shape.
 */
import type { FeedTable } from '../../framework/binding/types.ts';
import LangManager from '../../framework/common/lang/LangManager.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import ChartViewRegistry, {
  type ChartTypeMetadata,
} from '../../framework/core/ChartViewRegistry.ts';
import type { ScaleDefinition } from '../../framework/core/options.ts';
import ChartTypeOptions from './ChartTypeOptions.ts';
import propertyTrees, { type PropertyTree } from './properties/metadata.ts';
import ScaleLoader from './properties/ScaleLoader.ts';

/** What a chart type is, for callers outside the engine. */
export interface ChartMetadata extends Omit<ChartTypeMetadata, 'bindings'> {
  /** The feeds; only those of an extension chart have names. */
  bindings?: readonly (Omit<FeedTable[number], 'name'> & { name?: string })[];
  /**
   * Undefined when ChartProperties knows no definitions for the type.
   */
  properties?: PropertyTree;
  scales: Partial<ScaleDefinition>[];
}

const metadata = {
  get(chartId: string): ChartMetadata | null {
    const record = ChartViewRegistry.getMetadata(chartId);
    // An unknown id gives null, not an error.
    return record ? complete(record) : null;
  },

  getAll(): ChartMetadata[] {
    return ChartViewRegistry.getAllMetadata().map(complete);
  },
};

function complete(record: ChartTypeMetadata): ChartMetadata {
  const { type, name, bindings, isBuiltIn } = record;

  // Built-in feeds are cloned without their names, so callers cannot alter the shared tables;
  // extension feeds are passed on as they are. Property trees are cached per type and shared
  // between callers, so treat them as read-only.
  return {
    ...record,
    name: name && LangManager.get(name),
    bindings: isBuiltIn
      ? bindings?.map(({ name: _, ...feed }) => ObjectUtils.clone(feed))
      : bindings,
    properties: propertyTrees.get(type),
    scales: ScaleLoader.getScale(ChartTypeOptions.renderTypeOf(type)),
  };
}

export default metadata;
