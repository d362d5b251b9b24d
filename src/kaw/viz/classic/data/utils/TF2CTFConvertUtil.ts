/*
 * Checks the fields of each feed and works out where they go in a cross table. For a feed that is
 * not empty, commonType finds whether it has dimensions or measures, and checkDefinition holds
 * that and their number against the feed's definition. The fields then join the axes or the
 * measure groups, and a binding records their place.
 */
import type { CrosstableItem } from '../../../framework/binding/types.ts';
import type { FieldDefinition } from '../../../framework/chartmodel/datasetTypes.ts';
import type { CrosstableFeedDefinition } from '../../../framework/chartmodel/feed/Feed.ts';
import FunctionUtils from '../../../framework/common/util/FunctionUtils.ts';

/** From each feed to the fields that it shows; "measureNamesDimension" among them is none. */
export type FlatFeeding = Record<string, readonly string[]>;

export interface CrosstableFeeding {
  ctBinding: { feedId: string; binding: CrosstableItem[] }[];
  /** The fields of each axis and of each group, to which the bindings point. */
  analysisAxis: string[][];
  measureValuesGroup: string[][];
}

const MEASURE_NAMES = 'measureNamesDimension';

/** Turns the feeding of a flat table into that of a cross table. What the feeds do not take is refused. */
function checkFeeding(
  fields: readonly FieldDefinition[],
  definitions: readonly CrosstableFeedDefinition[],
  feeding: FlatFeeding,
): CrosstableFeeding {
  const result: CrosstableFeeding = { ctBinding: [], analysisAxis: [], measureValuesGroup: [] };

  for (const [feedId, entries] of Object.entries(feeding)) {
    if (entries.length === 0) {
      continue;
    }
    // The marker for measure names is no field of the table, so it counts neither for the type nor
    // for the limits on stacking.
    const ids = entries.filter((id) => id !== MEASURE_NAMES);
    const semanticType = commonType(ids, fields);
    checkDefinition(feedId, semanticType, ids.length, definitions);

    const type = semanticType === 'Dimension' ? 'analysisAxis' : 'measureValuesGroup';
    // The new length that push returns is the place of this list counted from 1: two dimension
    // feeds and a measure feed get the indexes 1, 2 and 1.
    const binding: CrosstableItem[] = [{ type, index: result[type].push(ids) }];
    // A shorter list means that the marker was there; it becomes a binding item of its own,
    // without an index.
    if (ids.length < entries.length) {
      binding.push({ type: MEASURE_NAMES });
    }
    result.ctBinding.push({ feedId, binding });
  }
  return result;
}

/** Undefined without any fields. */
function commonType(ids: readonly string[], fields: readonly FieldDefinition[]) {
  const types = ids.map((id) => {
    const field = fields.find((candidate) => candidate.id === id);
    const { semanticType } = field ?? FunctionUtils.error('no such field');

    return semanticType === 'Dimension' || semanticType === 'Measure'
      ? semanticType
      : FunctionUtils.error('no such semantic type');
  });

  if (types.some((type) => type !== types[0])) {
    FunctionUtils.error('dimensions and measures should not be built in one group');
  }
  return types[0];
}

function checkDefinition(
  feedId: string,
  semanticType: string | undefined,
  count: number,
  definitions: readonly CrosstableFeedDefinition[],
): void {
  // A definition without limits takes any number of fields, as 0 and Infinity let every count
  // through.
  const {
    type,
    minStackedDims = 0,
    maxStackedDims = Infinity,
  } = definitions.find(({ id }) => id === feedId) ?? FunctionUtils.error('not matching any def');

  if (type !== semanticType) {
    FunctionUtils.error('semantic type not matching feedDef id');
  }
  if (count < minStackedDims || count > maxStackedDims) {
    FunctionUtils.error('not matching binding dims quantity');
  }
}

export default checkFeeding;
