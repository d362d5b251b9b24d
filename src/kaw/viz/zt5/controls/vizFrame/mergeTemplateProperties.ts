import type { PropertyTree } from '../../../framework/core/options.ts';
import type { PropertiesDef } from '../../../vizservices/common/metadata/MetadataBase.ts';
import type mergeAlong from '../../../vizservices/service/property/mergeAlong.ts';

export type ByChartType<Value = PropertyTree> = Record<string, Value | undefined>;

/** Plain data, which a worker can be sent. */
export interface MergeRequest {
  applicationSet: string;
  allChartNames: readonly string[];
  allPropDefs: ByChartType<PropertiesDef>;
  /** The properties of the base template. */
  zarnTemplate: ByChartType;
  defaultNorvaProps: PropertyTree;
  generalProps: PropertyTree;
  /** By the chart id without "info/". */
  specificProps: ByChartType;
  dualNorvaProps: PropertyTree;
  defaultFormatString: ByChartType;
  allZt5Theme: ByChartType;
  extraProp: PropertyTree;
}

/**
 * The properties of a theme's template for each of the chart types; the request stays as it is.
 * The text of this function also runs in a worker, so it names nothing outside itself.
 */
function mergeTemplateProperties(request: MergeRequest, merge: typeof mergeAlong): ByChartType {
  const entries = request.allChartNames.map((id) => {
    const own = [request.generalProps, request.specificProps[id.replace('info/', '')]];
    const defaults =
      request.applicationSet === 'norva'
        ? [request.defaultNorvaProps, ...own, id.includes('dual') ? request.dualNorvaProps : null]
        : [...own, request.defaultFormatString[id]];
    const layers = [
      request.zarnTemplate[id],
      ...defaults,
      request.allZt5Theme[id],
      request.extraProp,
    ];

    return [id, merge(request.allPropDefs[id], {}, ...layers)];
  });
  return Object.fromEntries(entries);
}

export default mergeTemplateProperties;
