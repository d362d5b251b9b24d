import type { ChartFeedDefinition } from '../../manifests/types.ts';
import type { PropertyZone } from '../../modules/util/propertyZone.ts';
import type NodeSelection from '../../svg/NodeSelection.ts';

/** An area of a drawn chart onto which a field can be dropped, and the feeds that take it there. */
export interface FeedingZone extends PropertyZone {
  feedDef: ChartFeedDefinition[];
}

/** Finds the zones among the modules' elements in the selected one. */
export type ZoneFunction = (chartType: string, root: NodeSelection) => FeedingZone[];
