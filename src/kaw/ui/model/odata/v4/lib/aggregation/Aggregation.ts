/** What a list shows instead of plain entities, as its parameter `$$aggregation` says: sums by group, or a tree. */
import type { FetchMetadata } from '../queryOptions.ts';

export interface Aggregate {
  /** The property that is aggregated, where the value has another name. */
  name?: string;
  /** The method; without one the service knows how. */
  with?: string;
  /** The property with the unit or currency of the value. */
  unit?: string;
  grandTotal?: boolean;
  subtotals?: boolean;
  min?: boolean;
  max?: boolean;
}

export interface Group {
  /** Paths of properties that come with it, such as its text. */
  additionally?: string[];
}

export interface Aggregation {
  /** By the names that the values have in the rows. */
  aggregate?: Record<string, Aggregate>;
  group?: Record<string, Group>;
  /** The groups that can be expanded, the outermost first. */
  groupLevels?: string[];
  /** Names the annotation that makes a tree of the entities. */
  hierarchyQualifier?: string;
  /** How many levels of the tree are expanded at first. */
  expandTo?: number;
  search?: string;
  /** Where totals stand: above (absent), above and below (false), or below (true). */
  subtotalsAtBottomOnly?: boolean;
  grandTotalAtBottomOnly?: boolean;
  /** New nodes go where the service has them. */
  createInPlace?: boolean;
  /** Totals add up the rows that are shown, instead of all data. */
  'grandTotal like 1.84'?: boolean;

  // what has been found out, from here on

  /** The resolved path of the list's binding. */
  $path?: string;
  $metaPath?: string;
  $fetchMetadata?: FetchMetadata;
  /** False when each row of the last level stands for one entity. */
  $leafLevelAggregated?: boolean;
  /** Paths of properties of a node. */
  $NodeProperty?: string;
  $ParentNavigationProperty?: string;
  $DistanceFromRoot?: string;
  $DrillState?: string;
  $LimitedDescendantCount?: string;
  $LimitedRank?: string;
  /** How nodes are moved on the service. */
  $Actions?: { ChangeNextSiblingAction?: string } | null;
  /** The nodes that the user has expanded or collapsed, as the service reads them. */
  $ExpandLevels?: string;
}
