/*
 * Describes one aggregation of a class and gives the class its accessors. The constructor settles
 * the cardinality first, because the accessor names depend on it; `generate` then hands over
 * functions under these names, which delegate to the generic aggregation methods of the object. In
 * the other direction, `get`, `update` and `refresh` look for a named accessor on the object, so
 * that a class can put its own in place, and fall back to the generic method. A forwarder, where
 * one is declared, reaches the children through the same names on its target.
 */
import capitalize from '../../../base/strings/capitalize.ts';
import type { AggregationDeclaration, ObjectClass } from '../classInfo.ts';
import type { ManagedObject } from '../ManagedObject.ts';
import type { Child } from '../managed/ObjectWithChildren.ts';
import { AggregationForwarder } from './AggregationForwarder.ts';
import accessorsOf from './accessorsOf.ts';
import { type AddAccessor, SettingInfo } from './SettingInfo.ts';
import singular from './singular.ts';

export class AggregationInfo extends SettingInfo {
  declare multiple: boolean;
  declare singularName: string;
  declare altTypes: string[] | undefined;
  /**
   * `createChild` uses it for settings without a `Type`, ahead of the class that `type` names.
   */
  declare defaultClass: ObjectClass | undefined;
  declare bindable: boolean;
  declare dnd: AggregationDeclaration['dnd'];
  /** The binding may do without template and factory. */
  declare _doesNotRequireFactory: boolean;
  /**
   * Set if the children live in another object; `cloneObject` then reads them through it and not
   * from `mAggregations`.
   */
  declare _forwarder: AggregationForwarder | undefined;
  /** The getter of a 0..1 aggregation makes the child that is missing. */
  declare isMadeOnDemand: boolean;

  declare _sGetter: string;
  /** set<Name> of a 0..1 aggregation, add<Singular> of a 0..n one. */
  declare _sMutator: string;
  declare _sInsertMutator: string;
  declare _sRemoveMutator: string;
  declare _sRemoveAllMutator: string;
  declare _sIndexGetter: string;
  declare _sDestructor: string;
  declare _sUpdater: string;
  declare _sRefresher: string;

  constructor(
    objectClass: ObjectClass,
    name: string,
    declaration: AggregationDeclaration | string = {},
  ) {
    const info = typeof declaration === 'string' ? { type: declaration } : declaration;
    super(objectClass, name, info);
    // The base class stores '' for a missing type, so `??=` would not put in the default.
    this.type ||= 'kaw.ui.core.Control';
    // Left out, it means 0..n, whereas an association is 0..1 by default.
    this.multiple = info.multiple ?? true;
    this.singularName = this.multiple ? (info.singularName ?? singular(name)) : name;
    this.altTypes = info.altTypes;
    this.defaultClass = info.defaultClass;
    this.bindable = !!info.bindable;
    this.dnd = info.dnd;
    this._doesNotRequireFactory = !!info._doesNotRequireFactory;
    this.isMadeOnDemand = false;
    // The forwarder only stores `this` here, so it does not matter that the accessor names below
    // are not set yet.
    this._forwarder = info.forwarding && new AggregationForwarder(this, info.forwarding);

    const { capitalName } = this;
    const capitalSingular = capitalize(this.singularName);
    // For `items` with the singular `item`: getItems, addItem, insertItem, removeItem,
    // removeAllItems, indexOfItem, destroyItems. A 0..1 `content` gives getContent, setContent,
    // destroyContent; its insert and remove names are set too, but `generate` adds no accessor for
    // them.
    this._sGetter = `get${capitalName}`;
    this._sMutator = this.multiple ? `add${capitalSingular}` : `set${capitalName}`;
    this._sInsertMutator = `insert${capitalSingular}`;
    this._sRemoveMutator = `remove${capitalSingular}`;
    this._sRemoveAllMutator = `removeAll${capitalName}`;
    this._sIndexGetter = `indexOf${capitalSingular}`;
    this._sDestructor = `destroy${capitalName}`;
    this._sUpdater = `update${capitalName}`;
    this._sRefresher = `refresh${capitalName}`;
  }

  /** The content: a list for 0..n, the child or nothing for 0..1. */
  get(object: ManagedObject): Child {
    return accessorsOf(object)[this._sGetter]
      ? accessorsOf(object)[this._sGetter]()
      : object.getAggregation(this.name, this.multiple ? [] : null);
  }

  /** Brings the children in line with the binding; a class may do it in its update<Name>. */
  update(object: ManagedObject, reason: string, details?: object): void {
    const accessors = accessorsOf(object);
    // `generate` adds no accessor of this name, so one is found only where a class brings its own,
    // which then runs instead of the generic update.
    if (accessors[this._sUpdater]) {
      accessors[this._sUpdater](reason, details);
    } else {
      object.updateAggregation(this.name, reason, details);
    }
  }

  /** The data of the binding is about to be read anew. */
  refresh(object: ManagedObject, reason: string): void {
    const accessors = accessorsOf(object);
    if (accessors[this._sRefresher]) {
      accessors[this._sRefresher](reason);
    } else {
      object.refreshAggregation(this.name, reason);
    }
  }

  generate(add: AddAccessor): void {
    if (this.multiple) {
      this.generateMultiple(add);
    } else {
      this.generateSingle(add);
    }

    const { name, capitalName } = this;
    // The accessors are plain functions since `this` must be the object they are called on; what
    // they need of the info is captured in constants beforehand.
    add(this._sDestructor, function () {
      return this.destroyAggregation(name);
    });
    if (this.bindable) {
      add(`bind${capitalName}`, function (...args) {
        return this.bindAggregation(name, ...args);
      });
      add(`unbind${capitalName}`, function (keepChildren) {
        return this.unbindAggregation(name, keepChildren);
      });
    }
  }

  generateSingle(add: AddAccessor): void {
    const { name } = this;
    add(this._sGetter, function () {
      return this.getAggregation(name);
    });
    add(this._sMutator, function (child) {
      return this.setAggregation(name, child);
    });
  }

  generateMultiple(add: AddAccessor): void {
    const { name } = this;
    add(this._sGetter, function () {
      return this.getAggregation(name, []);
    });
    add(this._sMutator, function (child) {
      return this.addAggregation(name, child);
    });
    add(this._sInsertMutator, function (child, index) {
      return this.insertAggregation(name, child, index);
    });
    add(this._sRemoveMutator, function (child, suppressInvalidate) {
      // as a callback of a list's own loops it gets an index here
      return this.removeAggregation(name, child, suppressInvalidate === true);
    });
    add(this._sRemoveAllMutator, function () {
      return this.removeAllAggregation(name);
    });
    add(this._sIndexGetter, function (child) {
      return this.indexOfAggregation(name, child);
    });
  }
}
export default AggregationInfo;
