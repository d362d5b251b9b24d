/** What the definition of a chart and its handlers agree on. */

import type { PropertyTree } from '../../framework/core/options.ts';
import type AnalysisObject from '../common/feeds/AnalysisObject.ts';
import type FeedItem from '../common/feeds/FeedItem.ts';
import type AbstractFilter from '../common/filter/AbstractFilter.ts';

/** A map has a list of feeds for each of its layers; those of other charts are feed items. */
// biome-ignore lint/suspicious/noExplicitAny: feed items, or a list of them for each layer of a map
export type Feeding = any[];

export interface ModelChange {
  type?: string | null;
  feedingItems?: FeedItem[] | null;
  filterItems?: AbstractFilter[] | null;
}

/** What the announcement of a change tells. */
export interface ChangeFlags {
  vizTypeChanged?: boolean;
  feedingItemsChanged?: boolean;
  isMNDVisibleChanged?: boolean;
  filterChanged?: boolean;
  sliceDimensionChanged?: boolean;
  extensionValuesChanged?: boolean;
}

export interface ExplicitOptions {
  /** Whether the measure names are among the feeds; without it as the definition says. */
  withMND?: boolean | null;
}

export interface ExtensionValues {
  feedingPanel?: { enableTrellis?: boolean };
  mapBuilder?: PropertyTree;
  map?: PropertyTree;
}

export type SliceDimension = AnalysisObject | null;
