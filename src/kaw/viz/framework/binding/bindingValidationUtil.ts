/*
 * Checks a chart's bindings before they are used and stops at the first misfit by throwing. Each
 * feed is checked by itself first: the number of its sources, then the measure names, then its
 * fields. Checks across feeds follow: unbound dimensions, limits of groups, and the place of
 * fields marked as inResult. The checks share one small record with the table, the feeds and a
 * look-up of sources, and change nothing in it.
 */
import type { ChartDataset } from '../chartmodel/datasetTypes.ts';
import type FlatTableDataset from '../chartmodel/FlatTableDataset.ts';
import FunctionUtils from '../common/util/FunctionUtils.ts';
import refuse from '../common/util/refuse.ts';
import Bindings from './Bindings.ts';
import type { ChartBinding, ChartFeedDefinition, FeedTable, SourceItem } from './types.ts';

/** Checks bindings against the feeds of a chart type and the fields of a flat table. */

export interface ValidationOptions {
  /** Accepted and without effect: no chart type refuses a field that is bound twice. */
  allowDuplicatedBindings?: unknown;
  /** Limits on the number of sources over all feeds with this `groupId`. */
  groups?: readonly { id: string; min: number; max: number }[];
}

/**
 * Made anew for each call of `acceptable` and handed to the checks, so nothing is kept between
 * charts.
 */
interface Binding {
  table: FlatTableDataset;
  feeds: FeedTable;
  sourcesOf(feed: string): SourceItem[];
}

const WITHOUT_IN_RESULT = /time|trellis|radar|mekko|area|tagcloud|treemap/;
const IN_RESULT_AS_COLOR = /scatter|bubble|pie|donut/;

const bindingValidationUtil = {
  /** Logs and throws the first thing that does not fit. */
  acceptable(
    dataset: ChartDataset,
    feeds: FeedTable,
    bindings: readonly ChartBinding[] | null | undefined,
    chartType: string,
    options: ValidationOptions = {},
  ): void {
    const list = bindings ?? [];
    const binding: Binding = {
      table: dataset._FlatTableD!,
      feeds,
      // Sources of several bindings with the same feed are joined, so the limits apply to their
      // sum. A binding without a source adds nothing.
      sourcesOf: (id) => list.flatMap(({ feed, source }) => (feed === id ? (source ?? []) : [])),
    };

    for (const feed of feeds) {
      checkCount(feed, binding.sourcesOf(feed.id).length);
      checkMeasureNames(feed, binding);
      checkFields(feed, binding);
    }
    checkDimensionsAreBound(binding);
    // A group's limits hold for the sum over its feeds: with a max of 2, two feeds with one and
    // two sources are refused, even if each keeps its own limit.
    for (const group of options.groups ?? []) {
      checkCount(
        group,
        feedsOfGroup(feeds, group.id).flatMap(({ id }) => binding.sourcesOf(id)).length,
      );
    }
    checkInResultFields(binding, list, chartType);
  },

  /** The value axes that have something bound, the first before the second. */
  getValueAxisBindings(bindings: readonly ChartBinding[] | null | undefined): string[] {
    // The order comes from this list and not from the bindings. An axis with an empty source does
    // not count as bound.
    return ['valueAxis', 'valueAxis2'].flatMap((axis) =>
      (bindings ?? [])
        .filter(({ feed, source }) => feed === axis && source?.length > 0)
        .map(() => axis),
    );
  },
};

function checkCount(
  { id, min = 0, max = Infinity }: { id: string; min?: number; max?: number },
  count: number,
): void {
  if (count < min) {
    invalid(`"${id}" needs at least ${min} and has ${count}.`);
  }
  if (count > max) {
    invalid(`"${id}" takes at most ${max} and has ${count}.`);
  }
}

function checkMeasureNames(feed: ChartFeedDefinition, { feeds, sourcesOf }: Binding): void {
  const sources = sourcesOf(feed.id);

  // `every` is true for an empty list, so a feed that is left unbound passes here; whether it may
  // be empty is up to its `min`.
  if (feed.MNDOnly && !sources.every(Bindings.isMeasureNames)) {
    invalid(`"${feed.id}" takes nothing but the measure names.`);
  }
  if (!sources.some(Bindings.isMeasureNames)) {
    return;
  }
  if (!feed.acceptMND) {
    invalid(`"${feed.id}" does not take the measure names.`);
  }
  // Feeds of the group that the measure names depend on, as far as they have sources. Two of them
  // are too many for "exclusive"; any other accepting value allows both.
  const rivals = feedsOfGroup(feeds, feed.MNDDependency).filter(
    ({ id }) => sourcesOf(id).length > 0,
  );
  if (feed.acceptMND === 'exclusive' && rivals.length > 1) {
    invalid(`"${feed.id}" takes the measure names of one feed only.`);
  }
}

function checkFields(feed: ChartFeedDefinition, { table, sourcesOf }: Binding): void {
  for (const source of sourcesOf(feed.id).filter((item) => !Bindings.isMeasureNames(item))) {
    const field = table.fields.find(({ id }) => id === source);

    // An unknown id finds no field and fails here too, so the date check below can rely on a
    // field.
    if (field?.semanticType !== feed.type) {
      invalid(`"${source}" in "${feed.id}" is no ${feed.type.toLowerCase()} of the dataset.`);
    }
    if (feed.id === 'timeAxis' && field.dataType?.toLowerCase() !== 'date') {
      invalid(`"${source}" in "${feed.id}" is no date.`);
    }
  }
}

function checkDimensionsAreBound({ table, feeds, sourcesOf }: Binding): void {
  const bound = feeds.flatMap(({ id }) => sourcesOf(id));
  // Only sources in feeds of this chart type count, so a dimension bound to a feed that the type
  // lacks is reported as unbound. Measures may stay unbound.
  const unbound = table.getDimensions().find((id) => !bound.includes(id));

  if (unbound !== undefined) {
    invalid(`the dimension "${unbound}" is not bound.`);
  }
}

/** Fields that are not shown may only end the one feed that tells the data points apart. */
function checkInResultFields(
  { table, feeds }: Binding,
  bindings: readonly ChartBinding[],
  chartType: string,
): void {
  const hidden: SourceItem[] = table
    .getDimensions()
    .filter((id) => table.fields[table.columnOf(id)].inResult);
  if (hidden.length === 0) {
    return;
  }
  const holder = IN_RESULT_AS_COLOR.test(chartType)
    ? 'color'
    : feeds.find(({ id }) => id === 'categoryAxis')?.id;
  // This pattern wins over the one for "color": a type whose name contains both "trellis" and
  // "scatter" is refused.
  if (WITHOUT_IN_RESULT.test(chartType) || !holder) {
    FunctionUtils.error('inResult fields is not supported for this chart.');
  }

  const marks = bindings.map(({ feed, source }) => ({
    feed,
    isHidden: (source ?? []).map((item) => hidden.includes(item)),
  }));
  const misplaced = marks.find(({ feed, isHidden }) => feed !== holder && isHidden.includes(true));
  if (misplaced) {
    FunctionUtils.error('"inResult" field cannot be bound to feeding "{0}".', misplaced.feed);
  }
  // Looks for a shown item right after a hidden one. Hidden marks of [false, true, true] pass,
  // while [true, false] fails at index 1. Comparing neighbours is enough, since any wrong order
  // has such a pair. Measure names count as shown.
  if (marks.some(({ isHidden }) => isHidden.some((is, index) => !is && isHidden[index - 1]))) {
    FunctionUtils.error('inResult fields must appear after all regular dimensions.');
  }
}

function feedsOfGroup(feeds: FeedTable, group: string | undefined): FeedTable {
  // Without the test for undefined, feeds that have no group would all match a missing group name.
  return feeds.filter(({ groupId }) => groupId !== undefined && groupId === group);
}

function invalid(reason: string): never {
  return refuse('IDS_ERROR_INVALID_BINDING', reason);
}

export default bindingValidationUtil;
