/*
 * Turns the engine's feed definitions for a chart type into groups for measures, dimensions and
 * subtotals, each keyed by feed id and completed with stacking limits. Callers can then mark the
 * feeds outside a scope and ask for the ids of a group in data order. The marks are written into
 * the definitions of the group, so they have to be set before a sorted list that skips them is
 * requested.
 */
import Utils from '../utils/Utils.ts';
import FeedItemType from './FeedItemType.ts';
import type { ChartFeedDefinition } from './feedDefinitions.ts';
import feedDefinitions from './feedDefinitions.ts';
import trellisFeeds from './trellisFeeds.ts';

/** A feed's definition with how many values it needs and takes. */
export interface DecoratedDefinition extends ChartFeedDefinition {
  minStacked: number;
  maxStacked: number;
  /** New values may not go there. */
  outOfFeedingScope?: boolean;
}

export type DefinitionGroup = Record<string, DecoratedDefinition>;

export interface DefinitionGroups {
  measure: DefinitionGroup;
  dimension: DefinitionGroup;
  subtotal: DefinitionGroup;
}

const { MultiplierFeedingName, RowsFeedingName, ColumnsFeedingName, trillisFeeds } = trellisFeeds;

const GROUPS: Readonly<Record<string, keyof DefinitionGroups>> = {
  [FeedItemType.MEASURE]: 'measure',
  [FeedItemType.DIMENSION]: 'dimension',
  [FeedItemType.SUBTOTAL]: 'subtotal',
};

/** The engine's definitions, as automatic feeding and the shelves need them. */
const decorateDefinitions = {
  /** By kind. Rows and columns each have a copy of the definition for both. */
  getFeedDefsMap(type: string | null | undefined): DefinitionGroups | undefined {
    const definitions = feedDefinitions.getVizFeeds(type);
    if (!definitions) {
      return undefined;
    }
    const groups: DefinitionGroups = { measure: {}, dimension: {}, subtotal: {} };

    for (const definition of definitions) {
      const group = GROUPS[String(definition.type)];
      const isTrellis = group === 'dimension' && definition.id === MultiplierFeedingName;
      const ids = isTrellis ? [RowsFeedingName, ColumnsFeedingName] : [definition.id];

      // Definitions of a kind that GROUPS does not list are left out. The new id is put on a copy
      // before the limits are worked out, since the id decides whether the row or the column
      // limits apply.
      for (const id of group ? ids : []) {
        const isDimension = group === 'dimension';
        groups[group][id] = decorateDefinitions._addMinAndMaxStackedToFeedDef(
          { ...definition, id },
          isDimension,
        );
      }
    }
    return groups;
  },

  _addMinAndMaxStackedToFeedDef(
    definition: ChartFeedDefinition,
    isDimension: boolean,
  ): DecoratedDefinition {
    const copy = Utils.clone(definition);
    const { id, min = 0, max, minStackedDims, maxStackedDims } = copy;

    if (!isDimension) {
      // Feeds that are not dimensions do not stack separately, so their limits are simply min and
      // max.
      return { ...copy, minStacked: min, maxStacked: feedDefinitions.limitOf(max) };
    }
    if (trellisFeeds.isRowOrColumn(id)) {
      const { minStacked, maxStacked } =
        id === RowsFeedingName ? trillisFeeds.row : trillisFeeds.column;
      return { ...copy, minStacked, maxStacked };
    }
    // An optional feed needs nothing, whatever minStackedDims says: min 0 with minStackedDims 2
    // gives 0, while min 1 gives 2, or 1 if minStackedDims is missing. A maxStackedDims of 0
    // counts as no limit, like a missing one.
    return {
      ...copy,
      minStacked: min > 0 ? (minStackedDims ?? min) : 0,
      maxStacked: maxStackedDims || trellisFeeds.UNLIMITED,
    };
  },

  _addFeedingScope(group: DefinitionGroup, scope: readonly string[]): void {
    for (const definition of Object.values(group)) {
      if (!scope.includes(definition.id)) {
        definition.outOfFeedingScope = true;
      }
    }
  },

  /** By the place that the feeds have in the data, rows and columns last. */
  _getSortedIds(group: DefinitionGroup, isDimension: boolean, skipsOutOfScope = false): string[] {
    const place = isDimension ? 'aaIndex' : 'mgIndex';
    // The 1000 moves rows and columns behind the other feeds: rows at index 0 get 1000 and follow
    // a feed at index 1.
    const placeOf = ({ id, [place]: index }: DecoratedDefinition) =>
      index === undefined ? undefined : index + (trellisFeeds.isRowOrColumn(id) ? 1000 : 0);

    // If one of two feeds has no index, it borrows the other's place, so the difference is 0 and
    // the pair counts as equal.
    return Object.values(group)
      .filter(({ outOfFeedingScope }) => !(skipsOutOfScope && outOfFeedingScope))
      .sort((a, b) => (placeOf(a) ?? placeOf(b) ?? 0) - (placeOf(b) ?? placeOf(a) ?? 0))
      .map(({ id }) => id);
  },
};

export default decorateDefinitions;
