/*
 * Describes one object that can lie on a feed, and turns it into plain JSON and back. Type, data
 * type and the list of levels are fixed at construction, while the other properties have accessors
 * that read without an argument and write with one. Which level of a hierarchy is selected is kept
 * in the level objects, and `shownLevels()` and `equal()` derive their answers from there. Loading
 * the module also registers the class's reader and writer with JsonUtil.
 */
import LangManager from '../managers/LangManager.ts';
import className from '../utils/className.ts';
import JsonUtil from '../utils/JsonUtil.ts';
import Utils from '../utils/Utils.ts';
import MenuGroup, { type MenuGroupJSON } from '../views/menu/MenuGroup.ts';
import AnalyticalType from './AnalyticalType.ts';
import HierarchyLevelObject, { type HierarchyLevelJSON } from './HierarchyLevelObject.ts';

/**
 * Absent values are written as null, so that each key is there in the JSON; reading turns null
 * into undefined for the data type and the aggregation.
 */
export interface AnalysisObjectJSON {
  id: string;
  name: string;
  type: string;
  dataType: string | null;
  hierarchyLevels: HierarchyLevelJSON[] | null;
  aggregationType: string | null;
  aggregationTarget: string | null;
  actions: MenuGroupJSON[] | null;
}

type Absent = null | undefined;

/** A measure, a dimension, a hierarchy or the names of the measures, as it is put onto a feed. */
export class AnalysisObject {
  static {
    className(this, JsonUtil.AnalysisObjectType);
  }

  private _id: string;
  private _name: string;
  private readonly _type: string;
  private readonly _dataType: string | Absent;
  private readonly _hierarchyLevels: HierarchyLevelObject[] | Absent;
  /** How it sums up, where the object is a subtotal, and which dimension that totals. */
  private _aggregationType: string | Absent;
  private _aggregationTarget: string | Absent;
  private _actions: MenuGroup[] | Absent;

  constructor(
    id: string,
    name: string,
    type: string,
    dataType?: string | null,
    hierarchyLevels?: HierarchyLevelObject[] | null,
  ) {
    this._id = id;
    this._name = name;
    this._type = type;
    this._dataType = dataType;
    this._hierarchyLevels = hierarchyLevels;
  }

  /** A new object for the names of the measures. */
  static genMND(): AnalysisObject {
    // Id and type are the same constant. The name is the text that LangManager gives at this
    // moment, and stays so in the object.
    const { MND } = AnalyticalType;
    return new AnalysisObject(MND, LangManager.get('VIZ_COMMON_MEASURE_NAMES'), MND);
  }

  static toJSON(object: AnalysisObject | readonly AnalysisObject[] | Absent) {
    return Utils.toJSON(
      object,
      (one): AnalysisObjectJSON => ({
        id: one._id,
        name: one._name,
        type: one._type,
        dataType: one._dataType ?? null,
        hierarchyLevels: HierarchyLevelObject.toJSON(one._hierarchyLevels),
        aggregationType: one._aggregationType ?? null,
        aggregationTarget: one._aggregationTarget ?? null,
        actions: MenuGroup.toJSON(one._actions),
      }),
    );
  }

  /**
   * The aggregation is set even where it is undefined, which works because the accessors count
   * their arguments instead of testing the value.
   */
  static fromJSON(json: AnalysisObjectJSON | readonly AnalysisObjectJSON[] | Absent) {
    return Utils.fromJSON(json, (one) => {
      const levels = HierarchyLevelObject.fromJSON(one.hierarchyLevels);
      return new AnalysisObject(one.id, one.name, one.type, one.dataType ?? undefined, levels)
        .aggregationType(one.aggregationType ?? undefined)
        .aggregationTarget(one.aggregationTarget ?? undefined)
        .actions(MenuGroup.fromJSON(one.actions));
    });
  }

  id(): string;
  id(id: string): this;
  id(...given: [] | [string]) {
    if (given.length === 0) {
      return this._id;
    }
    [this._id] = given;
    return this;
  }

  name(): string;
  name(name: string): this;
  name(...given: [] | [string]) {
    if (given.length === 0) {
      return this._name;
    }
    [this._name] = given;
    return this;
  }

  /** One of the analytical types. */
  type(): string {
    return this._type;
  }

  dataType(): string | Absent {
    return this._dataType;
  }

  hierarchyLevels(): HierarchyLevelObject[] | Absent {
    return this._hierarchyLevels;
  }

  selectedHierarchyLevel(): HierarchyLevelObject | undefined {
    return this._hierarchyLevels?.find((level) => level.selected());
  }

  /** The levels of a hierarchy, down to the selected one. */
  shownLevels(): HierarchyLevelObject[] {
    // For Country, Region and City with Region selected the index is 1 and the result is Country
    // and Region. With no selection all levels are returned, as the object's own array and not a
    // copy.
    const levels = this._hierarchyLevels ?? [];
    const selected = levels.findIndex((level) => level.selected());
    return selected < 0 ? levels : levels.slice(0, selected + 1);
  }

  /** Selects the level, and no other. */
  selectedHierarchyLevelID(): string | undefined;
  selectedHierarchyLevelID(id: string): this;
  selectedHierarchyLevelID(...given: [] | [string]) {
    if (given.length === 0) {
      return this.selectedHierarchyLevel()?.id();
    }
    // An id that no level has deselects them all, after which `shownLevels()` gives the whole
    // hierarchy.
    for (const level of this._hierarchyLevels ?? []) {
      level.selected(level.id() === given[0]);
    }
    return this;
  }

  aggregationType(): string | Absent;
  aggregationType(type: string | Absent): this;
  /**
   * The length tells reading from writing: `aggregationType(undefined)` clears the value and
   * returns the object, whereas `aggregationType()` just reads it.
   */
  aggregationType(...given: [] | [string | Absent]) {
    if (given.length === 0) {
      return this._aggregationType;
    }
    [this._aggregationType] = given;
    return this;
  }

  aggregationTarget(): string | Absent;
  aggregationTarget(id: string | Absent): this;
  aggregationTarget(...given: [] | [string | Absent]) {
    if (given.length === 0) {
      return this._aggregationTarget;
    }
    [this._aggregationTarget] = given;
    return this;
  }

  actions(): MenuGroup[] | Absent;
  actions(groups: MenuGroup[] | Absent): this;
  actions(...given: [] | [MenuGroup[] | Absent]) {
    if (given.length === 0) {
      return this._actions;
    }
    [this._actions] = given;
    return this;
  }

  /**
   * Copies by way of the JSON form, so a new field is lost here unless both `toJSON` and
   * `fromJSON` handle it.
   */
  clone(): AnalysisObject {
    return AnalysisObject.fromJSON(AnalysisObject.toJSON(this));
  }

  /** Whether both stand for the same thing, at the same level. */
  equal(other: AnalysisObject | Absent): boolean {
    // Name, data type, aggregation target and actions do not count, so a renamed object still
    // equals its former self. Null and undefined are the same aggregation. Without a selected
    // level on either side, the last comparison is of undefined with undefined.
    return (
      !!other &&
      this._id === other._id &&
      this._type === other._type &&
      (this._aggregationType ?? null) === (other._aggregationType ?? null) &&
      this.selectedHierarchyLevelID() === other.selectedHierarchyLevelID()
    );
  }
}

// The functions are handed over without their class, so they must go on naming `AnalysisObject`
// rather than using `this`.
JsonUtil.register(JsonUtil.AnalysisObjectType, AnalysisObject.fromJSON, AnalysisObject.toJSON);

export default AnalysisObject;
