/*
 * Keeps one level's id, name, selection and optional analysis object, and converts them to JSON
 * and back. The analysis object is converted through JsonUtil by its type key, because its class
 * is imported here only as a type. Loading the module registers this class's own converters with
 * JsonUtil in the same way.
 */
import className from '../utils/className.ts';
import JsonUtil from '../utils/JsonUtil.ts';
import Utils from '../utils/Utils.ts';
import type AnalysisObject from './AnalysisObject.ts';

export interface HierarchyLevelJSON {
  id: string;
  name: string;
  analysis: unknown;
  selected: boolean;
}

/** A level of a hierarchy, with the dimension that stands for it. */
export class HierarchyLevelObject {
  static {
    className(this, JsonUtil.HierarchyLevelObjectType);
  }

  private readonly _id: string;
  private _name: string;
  private readonly _analysis: AnalysisObject | undefined;
  private _selected = false;

  constructor(id: string, name: string, analysis?: AnalysisObject | null) {
    this._id = id;
    this._name = name;
    this._analysis = analysis as AnalysisObject;
  }

  static toJSON(level: HierarchyLevelObject | readonly HierarchyLevelObject[] | null | undefined) {
    return Utils.toJSON(
      level,
      (one): HierarchyLevelJSON => ({
        id: one._id,
        name: one._name,
        analysis: JsonUtil.toJSON(JsonUtil.AnalysisObjectType, one._analysis),
        selected: one._selected,
      }),
    );
  }

  static fromJSON(json: HierarchyLevelJSON | readonly HierarchyLevelJSON[] | null | undefined) {
    // The selection is no constructor argument, so it is set afterwards; the setter returns the
    // level, which makes the chain yield the object itself.
    return Utils.fromJSON(json, ({ id, name, analysis, selected }) =>
      new HierarchyLevelObject(
        id,
        name,
        JsonUtil.fromJSON(JsonUtil.AnalysisObjectType, analysis) as AnalysisObject | null,
      ).selected(selected),
    );
  }

  id(): string {
    return this._id;
  }

  /** What stands for this level. */
  analysis(): AnalysisObject | undefined {
    return this._analysis;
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

  selected(): boolean;
  selected(isSelected: boolean): this;
  /**
   * The argument count tells reading from writing: selected(false) has one argument and clears the
   * flag, where a test of the value would take it for a read.
   */
  selected(...given: [] | [boolean]) {
    if (given.length === 0) {
      return this._selected;
    }
    [this._selected] = given;
    return this;
  }

  clone(): HierarchyLevelObject {
    // The analysis object is cloned too, so the copy does not share it with this level.
    const analysis = this._analysis?.clone() ?? null;
    return new HierarchyLevelObject(this._id, this._name, analysis).selected(this._selected);
  }
}

JsonUtil.register(
  JsonUtil.HierarchyLevelObjectType,
  HierarchyLevelObject.fromJSON,
  HierarchyLevelObject.toJSON,
);

export default HierarchyLevelObject;
