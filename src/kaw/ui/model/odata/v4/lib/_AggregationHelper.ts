/** What the lists of aggregated data and hierarchies share: functions on the parameter `$$aggregation`. */

export interface Aggregation {
  hierarchyQualifier?: string;
  /** The resolved path of the list's binding. */
  $path?: string;
  [member: string]: unknown;
}

const _AggregationHelper = {
  /** Functions on a hierarchy name the list by its path from the root of the service. */
  setPath(aggregation: Aggregation | undefined, path: string): void {
    if (aggregation) {
      aggregation.$path = path;
    }
  },
};
export default _AggregationHelper;
