/*
 * Answers questions about chart data and reads, converts and prunes the property trees of charts.
 * Questions about data settle its kind through `getDatasetType` first, since that decides which
 * methods the data can be asked for. Property paths are resolved by `find`, which hands back the
 * object holding the last name, so that looking up, reading and deleting share one walk. When a
 * chart changes its type, settings move by position between the axis names that `axesOfType` gives
 * for the two types. Trees of defaults are built anew from the manifest for each call that needs
 * them.
 */
import isForbiddenName from '../../../../base/util/isForbiddenName.ts';
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type CrosstableDataset from '../../../api/data/CrosstableDataset.ts';
import type FlatTableDataset from '../../../api/data/FlatTableDataset.ts';
import definitions from '../../../classic/manifests/definitions.ts';
import type { PropertyDefinitions } from '../../../classic/manifests/types.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import DatasetType from '../constants/DatasetType.ts';
import axesOfType from './axesOfType.ts';
import chartManifest from './chartManifest.ts';
import type { RawTable } from './IncompleteGhost.ts';
import Utils from './Utils.ts';

type Type = string | null | undefined;

/** Works on the properties of charts: trees in which dotted paths name values. */
const VizUtils = {
  ...axesOfType,

  isValueAxis: (type: Type, axis: string): boolean =>
    !!axesOfType.getValueAxis(type)?.includes(axis),

  /** Each engine has datasets of its own, so their `type` counts and not their class. */
  getDatasetType(data: unknown): string {
    const { type } = (data ?? {}) as { type?: string };
    // Missing data counts as a crosstable. Callers that go on to use methods of the table must
    // therefore check for the data itself as well.
    if (!data || type === 'kaw.viz.api.data.CrosstableDataset') {
      return DatasetType.CrosstableDataset;
    }
    return type === 'kaw.viz.api.data.FlatTableDataset'
      ? DatasetType.FlatTableDataset
      : DatasetType.RawDataset;
  },

  /** Whether the data holds placeholders. */
  hasFakeData(data: unknown): boolean {
    // Tables tell it by a method and raw data by the flag `isFake`. The optional calls give false
    // for missing data, which lands in this branch.
    if (VizUtils.getDatasetType(data) !== DatasetType.RawDataset) {
      return !!(data as Partial<CrosstableDataset> | null | undefined)?.hasFakeData?.();
    }
    return !!(data as Partial<RawTable> | null | undefined)?.isFake;
  },

  /** Whether an axis has dimensions, and filters have left no member of them. */
  hasNoMembers(data: unknown): boolean {
    const isTable = data && VizUtils.getDatasetType(data) === DatasetType.CrosstableDataset;
    const table = isTable ? (data as CrosstableDataset).data() : undefined;
    const columns = table?.analysisAxis?.flatMap((axis) => axis.data) ?? [];
    // One empty column is enough: `[{ values: ['a'] }, { values: [] }]` gives true. A column
    // without `values` does not count as empty, and no columns at all give false.
    return columns.some(({ values }) => values?.length === 0);
  },

  /** Whether it is a flat table that filters have left empty. */
  hasNoRows(data: unknown): boolean {
    const isTable = data && VizUtils.getDatasetType(data) === DatasetType.FlatTableDataset;
    // A table that has no list of rows gives undefined here and not 0, so the answer is false.
    return !!isTable && (data as FlatTableDataset).data()?.data?.length === 0;
  },

  /** Whether the chart would show a value below zero. */
  hasNegativeMeasureValue(data: unknown, _type: string): boolean {
    const isTable = data && VizUtils.getDatasetType(data) === DatasetType.CrosstableDataset;
    const table = isTable ? (data as CrosstableDataset).data() : undefined;
    const { measureValuesGroup = [] } = table ?? {};
    // A measure's `values` is a list of rows, so flattening the groups and their measures leaves
    // rows of single values.
    const rows = measureValuesGroup.flatMap((group) => group.data.flatMap(({ values }) => values));
    // Values are compared as numbers: '-2' counts as negative, while null becomes 0 and other text
    // NaN, neither of which is below zero.
    return rows.some((row) => row?.some((value) => Number(value) < 0));
  },

  /** For each entry whether the type has the property; of a list, whether it has one of them. */
  hasProperties(type: Type, paths: readonly (string | readonly string[])[] | null | undefined) {
    // Built once for the whole list, and not at all for an empty one. For an unknown type it is
    // null and each entry gives false.
    const defaults = paths?.length ? VizUtils._getDefaultProperties(type) : null;
    return (paths ?? []).map((entry) =>
      [entry].flat().some((path) => !!defaults && VizUtils._propertyExist(defaults, path)),
    );
  },

  /** Moves the scales of the value axes to those of the new type, in place. */
  convertValueAxisScale(
    properties: PropertyTree | null | undefined,
    oldType: Type,
    newType: Type,
  ): void {
    const oldAxes = properties && oldType && newType && axesOfType.getValueAxis(oldType);
    if (!oldAxes) {
      return;
    }
    // All scales are taken out before one is put back, because both types may use the same axis
    // names. Moving them one by one could remove a scale that had just been placed. A scale whose
    // position the new type lacks is dropped.
    const scales = oldAxes.map((axis) => VizUtils._removeProperty(properties, `${axis}.scale`));
    for (const [position, axis] of (axesOfType.getValueAxis(newType) ?? []).entries()) {
      if (scales[position]) {
        // The axis gets a new record with its other settings kept, or one with just the scale if
        // it had none.
        properties[axis] = { ...properties[axis], scale: scales[position] };
      }
    }
  },

  /** A tree with the settings of each axis under the axis that takes its place. */
  convertProperties(properties: PropertyTree, oldType: Type, newType: Type): PropertyTree {
    // Here the given tree itself comes back, whereas a real conversion answers another one.
    if (!properties || !oldType || !newType || oldType === newType) {
      return properties;
    }
    const result = Utils.clone(properties);

    // Value and category axes are paired separately, so the first value axis passes its settings
    // to the first value axis of the new type. Reading from `properties` and not from `result`
    // keeps axes written earlier from disturbing later ones.
    for (const getAxes of [axesOfType.getValueAxis, axesOfType.getCategoryAxis]) {
      const settings = (getAxes(oldType) ?? []).map((axis) =>
        VizUtils._getProperty(properties, axis),
      );
      for (const [position, axis] of (getAxes(newType) ?? []).entries()) {
        if (settings[position]) {
          // This is the very object that `properties` holds, not a copy. The old axis name keeps
          // its settings in the result too.
          result[axis] = settings[position];
        }
      }
    }
    return result;
  },

  removeProperties(properties: PropertyTree | null | undefined, paths: readonly string[]): void {
    for (const path of paths) {
      VizUtils._removeProperty(properties, path);
    }
  },

  _getDefaultProperties(type: Type): PropertyTree | null {
    const all = chartManifest(type)?.allProperties();
    return all ? VizUtils._convertProperties(all) : null;
  },

  _convertProperties: (all: Record<string, PropertyDefinitions>): PropertyTree =>
    Object.fromEntries(
      Object.entries(all).map(([category, own]) => [category, VizUtils._parseProperties(own)]),
    ),

  // Turns definitions into a tree of default values, going down wherever a definition has members.
  _parseProperties(all: PropertyDefinitions): PropertyTree {
    const tree: PropertyTree = {};
    for (const [key, definition] of definitions.entries(all)) {
      if (Object.keys(definition).length > 0) {
        const members = definitions.membersOf(definition);
        // An 'Object' without members is left out, so `hasProperties` answers false for it.
        if (members || definition.supportedValueType !== 'Object') {
          tree[definition.name ?? key] = members
            ? VizUtils._parseProperties(members)
            : definition.defaultValue;
        }
      }
    }
    return tree;
  },

  // Asks for the name and not the value, so a property whose default is false or undefined exists
  // all the same.
  _propertyExist: (tree: PropertyTree, path: string): boolean => !!path && !!find(tree, path),

  _getProperty(tree: PropertyTree | null | undefined, path: string): unknown {
    const found = find(tree, path);
    return found ? found.holder[found.name] : null;
  },

  /** Answers the value that is no longer there. */
  _removeProperty(tree: PropertyTree | null | undefined, path: string): unknown {
    // Null also stands for a path that leads nowhere. The holder stays in the tree even when this
    // was its last member.
    const found = find(tree, path);
    if (!found) {
      return null;
    }
    const value = found.holder[found.name];
    delete found.holder[found.name];
    return value;
  },

  /** Deletes what the other tree has no place for. */
  _deleteInvalidProperty(properties: PropertyTree, valid: PropertyTree | null | undefined): void {
    // Without a tree to compare with, nothing is deleted. This holds further down too, below a
    // name whose valid value is null or undefined.
    for (const name of valid ? Object.keys(properties) : []) {
      if (!Object.hasOwn(valid!, name)) {
        delete properties[name];
      } else if (isPlainObject(properties[name])) {
        VizUtils._deleteInvalidProperty(properties[name], valid![name]);
      }
    }
  },
};

/**
 * For 'a.b.c' the holder is what 'a.b' leads to and the name is 'c'. An empty path finds nothing.
 */
function find(
  tree: PropertyTree | null | undefined,
  path: string,
): { holder: PropertyTree; name: string } | undefined {
  const names = path ? path.split('.') : [];
  const name = names.pop();
  let holder: unknown = tree;

  for (const each of names) {
    // A missing step makes the holder undefined, and `has` then refuses all later names without
    // throwing.
    holder = has(holder, each) ? holder[each] : undefined;
  }
  // A name that `isForbiddenName` refuses counts as not found, so it is neither read nor deleted.
  return name && !isForbiddenName(name) && has(holder, name) ? { holder, name } : undefined;
}

function has(holder: unknown, name: string): holder is PropertyTree {
  // The comparison holds for objects and functions alone. It keeps null and undefined away from
  // `Object.hasOwn`, which would throw on them.
  return Object(holder) === holder && Object.hasOwn(holder as object, name);
}

export default VizUtils;
