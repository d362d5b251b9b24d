import type AnalysisObject from '../common/feeds/AnalysisObject.ts';
import FeedItemType from '../common/feeds/FeedItemType.ts';
import SubtotalItemType from '../common/feeds/SubtotalItemType.ts';
import Utils from '../common/utils/Utils.ts';
import type FeedingShelf from '../common/views/feed/FeedingShelf.ts';

const LEVELLED: readonly unknown[] = [FeedItemType.LEVEL, FeedItemType.HIERARCHY];

const isLevelled = (object: AnalysisObject) => LEVELLED.includes(object.dataType());
/** The dimension that an object is, or that it sums up. */
const dimensionOf = (object: AnalysisObject) =>
  object.aggregationTarget() ?? Utils.decode(object.id())[0];

/**
 * The subtotals of a table's rows. Each is made from a dimension of the rows, has an id of its own, and
 * goes when that dimension goes.
 */
const rowSubtotals = {
  /** A subtotal of the rows, as the menu of a row adds it. It keeps the name of the row. */
  add(
    rows: FeedingShelf | undefined,
    subtotals: FeedingShelf | undefined,
    type: string,
    id: string,
  ) {
    const row = rows?.analyses().findLast((object) => object.id() === id);
    if (row && subtotals) {
      subtotals.addAnalysis(encode(row.clone(), type));
    }
  },

  /** Makes a subtotal of the object itself, next to the others of its dimension. */
  convert(
    object: AnalysisObject,
    type: string,
    list: AnalysisObject[],
    index: number,
    shelf: FeedingShelf,
  ): void {
    const prefix = `${SubtotalItemType.getSubTotalsAggregationDisplayType(type)} `;
    if (isLevelled(object)) {
      for (const level of object.hierarchyLevels()?.filter((one) => one.selected()) ?? []) {
        level.name(prefix + level.name());
      }
    } else {
      object.name(prefix + object.name());
    }
    encode(object, type);

    const present = shelf.analyses();
    const base = Utils.decode(object.id())[0];
    const place = present.length > 1 ? present.findIndex((one) => one.id() === base) : -1;
    list[place < 0 ? index : place] = object;
    shelf.analyses(list);
  },

  /** Whether one sums up the other, or both the same dimension. */
  isRelated: (object: AnalysisObject, list: readonly AnalysisObject[]): boolean =>
    list.some((other) => {
      const [own, others] = [object, other].map((one) => Utils.decode(one.id())[0]);
      return (
        own === others || other.aggregationTarget() === own || object.aggregationTarget() === others
      );
    }),

  /** Whether a subtotal is called like one of the dimensions. */
  isNamedLike: (subtotal: AnalysisObject, list: readonly AnalysisObject[]): boolean =>
    list.some((other) => {
      if (!isLevelled(subtotal) || !isLevelled(other)) {
        return subtotal.name() === other.name();
      }
      const names = selectedNames(other);
      return (
        dimensionOf(subtotal) === other.id() &&
        selectedNames(subtotal).some((name) => names.includes(name))
      );
    }),

  /** A dimension that was put there becomes a total, and what the rows no longer have goes. */
  reconcile(rows: FeedingShelf, subtotals: FeedingShelf): void {
    const own = subtotals.analyses();
    const kept = own.filter((object) => rowSubtotals.isRelated(object, rows.analyses()));
    if (kept.length < own.length) {
      subtotals.analyses(kept);
    }
    for (const [index, object] of kept.entries()) {
      if (!object.aggregationType()) {
        rowSubtotals.convert(object, SubtotalItemType.TOTAL, [...kept], index, subtotals);
      }
    }
  },

  /** A level that was chosen for a hierarchy on one of the two shelves holds on the other, too. */
  syncLevels(rows: FeedingShelf, subtotals: FeedingShelf): void {
    const [ofRows, ofSubtotals] = [rows, subtotals].map((one) => one.lastHierarchyOjbectUpdated());
    const changed = ofRows ?? ofSubtotals;
    const levelId = changed?.selectedHierarchyLevelID();

    for (const object of changed ? (ofRows ? subtotals : rows).analyses() : []) {
      const hasLevel = object.hierarchyLevels()?.some((level) => level.id() === levelId);
      if (hasLevel && dimensionOf(object) === dimensionOf(changed!)) {
        object.selectedHierarchyLevelID(levelId!);
      }
    }
    rows.lastHierarchyOjbectUpdated(undefined);
    subtotals.lastHierarchyOjbectUpdated(undefined);
  },

  /** The dimensions that already have a total, under their own ids. */
  totalled: (objects: readonly AnalysisObject[]): AnalysisObject[] =>
    objects
      .filter((object) =>
        [SubtotalItemType.TOTAL, null, undefined].includes(object.aggregationType()),
      )
      .map((object) => object.clone().id(dimensionOf(object))),
};

function encode(object: AnalysisObject, type: string): AnalysisObject {
  const id = object.id();
  return object
    .aggregationType(type)
    .aggregationTarget(object.aggregationTarget() ?? Utils.decode(id)[0])
    .id(Utils.encode(id, type))
    .actions(null);
}

function selectedNames(object: AnalysisObject): string[] {
  return (object.hierarchyLevels() ?? [])
    .filter((level) => level.selected())
    .map((level) => level.name());
}

export default rowSubtotals;
