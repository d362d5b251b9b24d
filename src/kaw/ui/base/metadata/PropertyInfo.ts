/*
 * Describes one property of a class: its type, its default and the names of its accessors.
 * `generate` hands over a getter and a setter that delegate to the generic property methods, plus
 * bind and unbind for a bindable property. `get` and `set` call the accessors by name, so an
 * override in the class takes part; they have no generic fallback, so the object must have both.
 */
import deepClone from '../../../base/util/deepClone.ts';
import type { ObjectClass, PropertyDeclaration } from '../classInfo.ts';
import { DataType } from '../DataType.ts';
import accessorsOf from './accessorsOf.ts';
import { type AddAccessor, SettingInfo } from './SettingInfo.ts';

export class PropertyInfo extends SettingInfo {
  /** As declared; undefined where the default of the type holds. */
  declare defaultValue: unknown;
  declare group: string;
  declare bindable: boolean;
  declare _sGetter: string;
  declare _sMutator: string;
  declare _dataType: DataType | undefined;

  constructor(
    objectClass: ObjectClass,
    name: string,
    declaration: PropertyDeclaration | string = {},
  ) {
    const info = typeof declaration === 'string' ? { type: declaration } : declaration;
    super(objectClass, name, info);
    this.type ||= 'string';
    this.defaultValue = info.defaultValue;
    this.group = info.group ?? 'Misc';
    this.bindable = !!info.bindable;
    this._sGetter = `get${this.capitalName}`;
    this._sMutator = `set${this.capitalName}`;
    this._dataType = undefined;
  }

  getType(): DataType | undefined {
    // Resolved at first use, so the type need not be known when the property is declared; a lookup
    // without result is repeated at the next call.
    return (this._dataType ??= DataType.getType(this.type));
  }

  /** Lists and records are new each time: who changes one must not change the default. */
  getDefaultValue(): unknown {
    // Only undefined leads to the default of the type: a declared null, false, 0 or '' stands.
    const value =
      this.defaultValue === undefined ? this.getType()?.getDefaultValue() : this.defaultValue;
    return typeof value === 'object' ? deepClone(value) : value;
  }

  // biome-ignore lint/suspicious/noExplicitAny: each property has a type of its own
  get(object: object): any {
    return accessorsOf(object)[this._sGetter]();
  }

  set(object: object, value: unknown): unknown {
    return accessorsOf(object)[this._sMutator](value);
  }

  generate(add: AddAccessor): void {
    const { name, capitalName } = this;
    add(this._sGetter, function () {
      return this.getProperty(name);
    });
    add(this._sMutator, function (value) {
      return this.setProperty(name, value);
    });
    if (this.bindable) {
      add(`bind${capitalName}`, function (...args) {
        return this.bindProperty(name, ...args);
      });
      add(`unbind${capitalName}`, function (keepValue) {
        return this.unbindProperty(name, keepValue);
      });
    }
  }
}
export default PropertyInfo;
