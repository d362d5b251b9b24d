/** Checks what an application has set as `$$aggregation`, and completes it. */
import isPlainObject from '../../../../../../base/util/isPlainObject.ts';
import _Helper from '../_Helper.ts';
import type { FetchMetadata } from '../queryOptions.ts';
import type { Aggregation } from './Aggregation.ts';

/** Lists and records describe what is in them, "*" for all members; true stands for the value itself. */
type Shape = string | true | RegExp | Shape[] | { [member: string]: Shape };

const DATA: Shape = {
  aggregate: {
    '*': {
      grandTotal: 'boolean',
      max: 'boolean',
      min: 'boolean',
      name: 'string',
      subtotals: 'boolean',
      unit: 'string',
      with: 'string',
    },
  },
  'grandTotal like 1.84': true,
  grandTotalAtBottomOnly: 'boolean',
  group: { '*': { additionally: ['string'] } },
  groupLevels: ['string'],
  search: 'string',
  subtotalsAtBottomOnly: 'boolean',
};

/**
 * `search` is the only member shared with DATA, so `groupLevels` next to a `hierarchyQualifier`
 * fails as '$$aggregation/groupLevels'.
 */
const HIERARCHY: Shape = {
  createInPlace: true,
  expandTo: 'number',
  hierarchyQualifier: /^[A-Za-z_]\w*$/,
  search: 'string',
};

const validation = {
  // biome-ignore lint/suspicious/noExplicitAny: what an application gives is checked here
  checkTypeof(value: any, shape: Shape, path: string): void {
    // Arrays and regular expressions have the type 'object' too, so both must be handled before
    // the branch for records.
    if (Array.isArray(shape)) {
      if (!Array.isArray(value)) {
        throw new Error(`Not an array value for '${path}'`);
      }
      for (const [index, element] of value.entries()) {
        validation.checkTypeof(element, shape[0]!, `${path}/${index}`);
      }
    } else if (shape instanceof RegExp) {
      if (!shape.test(value)) {
        throw new Error(`Not a matching value for '${path}'`);
      }
    } else if (typeof shape === 'object') {
      if (!isPlainObject(value)) {
        throw new Error(`Not an object value for '${path}'`);
      }
      for (const [name, member] of Object.entries(value)) {
        // "*" admits free names, but what stands below is checked again: `{ aggregate: { Amount: {
        // sum: true } } }` passes `Amount` and fails at '$$aggregation/aggregate/Amount/sum'.
        // Inherited names such as "toString" do not count as known.
        const isKnown = '*' in shape || Object.hasOwn(shape, name);
        if (!isKnown) {
          throw new Error(`Unsupported property: '${path}/${name}'`);
        }
        validation.checkTypeof(member, shape['*'] ?? shape[name]!, `${path}/${name}`);
      }
    } else if (shape === true) {
      // An explicit false is refused as well; to switch such a member off, it has to be left out.
      if (value !== true) {
        throw new Error(`Not a true value for '${path}'`);
      }
    } else if (typeof value !== shape) {
      throw new Error(`Not a ${shape} value for '${path}'`);
    }
  },

  validateAggregationAndSetPath(
    aggregation: Aggregation,
    isAutoExpandSelect: boolean,
    fetchMetadata: FetchMetadata,
    path: string | undefined,
  ): void {
    // Members with "$" are written here and by `setPath`, so an object that has been through this
    // before can be validated again. Undefined counts as absent on this top level only; further
    // down it fails the check of its type.
    const given = Object.entries(aggregation).filter(
      ([name, value]) => !name.startsWith('$') && value !== undefined,
    );
    const isHierarchy = aggregation.hierarchyQualifier !== undefined;
    // Both checks come before the first write, so an aggregation that is refused remains as it was
    // given.
    validation.checkTypeof(
      Object.fromEntries(given),
      isHierarchy ? HIERARCHY : DATA,
      '$$aggregation',
    );
    if (isHierarchy && !isAutoExpandSelect) {
      throw new Error('A recursive hierarchy needs a model with autoExpandSelect');
    }

    // members of that name belong to whoever reads them
    Object.defineProperty(aggregation, '$fetchMetadata', {
      value: fetchMetadata,
      configurable: true,
    });
    // `setPath` calls `$fetchMetadata`, which therefore has to be defined by now.
    validation.setPath(aggregation, path);
    if (!isHierarchy) {
      complete(aggregation);
    }
  },

  /** Functions on a hierarchy name the list by its path from the root of the service. */
  setPath(aggregation: Aggregation | undefined, path: string | undefined): void {
    if (!aggregation) {
      return;
    }
    aggregation.$path = path;
    aggregation.$metaPath = path && _Helper.getMetaPath(path);
    if (path && aggregation.hierarchyQualifier === undefined) {
      // Rows count as aggregated until the type is there and its keys prove otherwise; if the type
      // cannot be had, this value stays.
      aggregation.$leafLevelAggregated = true;
      aggregation
        .$fetchMetadata?.(`${aggregation.$metaPath}/`)
        .then((type) => {
          aggregation.$leafLevelAggregated = !isByEntity(aggregation, _Helper.getKeyPaths(type));
        })
        .caught();
    }
  },
};
export default validation;

/**
 * Fills the application's own object and keeps what it has: `groupLevels: ['Region']` alone leads
 * to `group: { Region: {} }`, while an existing entry keeps its `additionally`.
 */
function complete(aggregation: Aggregation): void {
  aggregation.aggregate ??= {};
  aggregation.group ??= {};
  aggregation.groupLevels ??= [];
  for (const name of aggregation.groupLevels) {
    aggregation.group[name] ??= {};
  }
}

/** Each row stands for one entity, whose values have their own names. */
function isByEntity({ aggregate = {}, group = {} }: Aggregation, keys: string[]): boolean {
  // With the key `ID`, grouping by `ID` and aggregating `Amount` under its own name gives true; an
  // alias `Total` with the name `Amount` gives false. Without the test of the length, a type
  // without keys would pass, as `every` holds for an empty list.
  return (
    keys.length > 0 &&
    keys.every((key) => Object.hasOwn(group, key)) &&
    Object.entries(aggregate).every(([alias, { name = alias }]) => name === alias)
  );
}
