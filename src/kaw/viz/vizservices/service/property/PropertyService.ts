import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import type { PropertiesDef } from '../../common/metadata/MetadataBase.ts';
import MetadataFactory from '../../common/metadata/MetadataFactory.ts';
import mergeAlong from './mergeAlong.ts';

type Source = PropertyTree | null | undefined;

/** Cleans and merges property trees by what a chart type defines. */
const PropertyService = {
  getPropertiesDef(chartType: string | null | undefined): PropertiesDef | undefined {
    return chartType ? MetadataFactory.get(chartType)?.getPropertiesDef() : undefined;
  },

  /** A copy without what the type does not define. Throws for an unknown type. */
  removeInvalid(chartType: string, properties: PropertyTree): PropertyTree {
    const copy = ObjectUtils.clone(properties);
    MetadataFactory.require(chartType).removeInvalidProperty(copy);
    return copy;
  },

  /** Answers the target. Without a known type, every record is merged. */
  mergeProperties(
    chartType: string | null | undefined,
    target: Source,
    ...sources: Source[]
  ): PropertyTree {
    return mergeAlong(PropertyService.getPropertiesDef(chartType), target ?? {}, ...sources);
  },
};

export default PropertyService;
