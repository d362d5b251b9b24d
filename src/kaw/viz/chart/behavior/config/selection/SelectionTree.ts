import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import Constants from '../../../../framework/common/util/Constants.ts';

/** One dimension, with each of its values once. */
export interface Level {
  id: string;
  values: readonly unknown[];
}

/** By dimension a value, {in: values} or "*". A dimension that is not named has all its values. */
export type SelectionCondition = Record<string, unknown>;

export type SelectionConditions =
  SelectionCondition | readonly SelectionCondition[] | { or: readonly SelectionCondition[] };

/** The branches of the next level, by their values. */
type Branch = Map<unknown, Branch>;

const { MEASURE_NAMES } = Constants.BINDING;

/** The selected categories or series of a chart: each path from the root is one combination of values. */
export class SelectionTree {
  private readonly _levels: readonly Level[];
  private readonly _root: Branch = new Map();

  constructor(levels: readonly Level[]) {
    this._levels = levels;
  }

  add(condition: SelectionCondition): void {
    this._add(this._root, this._withMeasureNames(condition), 0);
  }

  remove(condition: SelectionCondition): void {
    this._remove(this._root, this._withMeasureNames(condition), 0);
  }

  clear(): void {
    this._root.clear();
  }

  /** One record for each path, depth first in the order of adding. */
  getSelectionResult(): { data: DataContext }[] {
    const walk = (branch: Branch, depth: number, above: DataContext): { data: DataContext }[] =>
      [...branch].flatMap(([value, below]) => {
        const data = { ...above, [this._levels[depth].id]: value };
        return below.size > 0 ? walk(below, depth + 1, data) : { data };
      });

    return walk(this._root, 0, {});
  }

  /** What a data point's context says of the levels; null where it says nothing. */
  filter(context: DataContext): SelectionCondition | null {
    const measures = this._measures();
    const entries = Object.entries(context).flatMap(([key, value]) => {
      if (this._levels.some(({ id }) => id === key)) {
        return [[key, value]];
      }
      return measures.includes(key) ? [[key, '*']] : [];
    });

    return entries.length > 0 ? Object.fromEntries(entries) : null;
  }

  /** Whether the context names nothing but values of the levels, and so whole categories or series. */
  namesWholes(context: DataContext): boolean {
    const entries = Object.entries(context);
    const isKnown = ([key, value]: [string, unknown]) =>
      this._levels.some(({ id, values }) => id === key && values.includes(value));

    return entries.length > 0 && entries.every(isKnown);
  }

  private _measures(): readonly unknown[] {
    return this._levels.find(({ id }) => id === MEASURE_NAMES)?.values ?? [];
  }

  /** A measure that is a key of the condition counts as a value of the measures' level. */
  private _withMeasureNames(condition: SelectionCondition): SelectionCondition {
    const named = Object.keys(condition).filter((key) => this._measures().includes(key));
    return named.length > 0 ? { ...condition, [MEASURE_NAMES]: { in: named } } : condition;
  }

  private _add(branch: Branch, condition: SelectionCondition, depth: number): void {
    for (const value of this._valuesAt(depth, condition)) {
      const below = branch.get(value) ?? new Map();
      branch.set(value, below);
      this._add(below, condition, depth + 1);
    }
  }

  /** A branch goes with the last path through it. */
  private _remove(branch: Branch, condition: SelectionCondition, depth: number): void {
    for (const value of this._valuesAt(depth, condition)) {
      const below = branch.get(value);
      if (below) {
        this._remove(below, condition, depth + 1);
      }
      if (below?.size === 0) {
        branch.delete(value);
      }
    }
  }

  private _valuesAt(depth: number, condition: SelectionCondition): readonly unknown[] {
    const level = this._levels.at(depth);
    if (!level || !Object.hasOwn(condition, level.id) || condition[level.id] === '*') {
      return level?.values ?? [];
    }
    const entry = condition[level.id];
    return isPlainObject(entry) && Array.isArray(entry.in) ? entry.in : [entry ?? null];
  }
}

export default SelectionTree;
