/** The properties of a managed object: typed values with defaults. */
import deepEqual from '../../../base/util/deepEqual.ts';
import type { BindingRecord } from '../bindingRecords.ts';
import type { BindingSupport } from '../bindingSupport.ts';
import changeRound from '../changeRound.ts';
import type { DataType } from '../DataType.ts';
import { EventProvider } from '../EventProvider.ts';
import type { ManagedMetadata } from '../ManagedMetadata.ts';
import type { Observers } from '../ManagedObjectWatcher.ts';
import type { PropertyInfo } from '../metadata/PropertyInfo.ts';

export abstract class ObjectWithProperties extends EventProvider {
  declare sId: string;
  /** Values set so far; a property that is not here has its default value. */
  declare mProperties: Record<string, unknown>;
  /** The records of bound properties and aggregations. */
  declare mBindingInfos: Record<string, BindingRecord>;
  /** Told of every change while somebody watches. */
  declare _observer: Observers | undefined;
  /** Invalidation is suppressed while this is above zero. */
  declare iSuppressInvalidate: number;

  declare _classMetadata: ManagedMetadata;

  abstract invalidate(origin?: object): void;

  isInvalidateSuppressed(): boolean {
    return this.iSuppressInvalidate > 0;
  }

  // biome-ignore lint/suspicious/noExplicitAny: each property has a type of its own
  getProperty(name: string): any {
    const stored = this.mProperties[name];
    const value = stored === undefined ? this._findProperty(name).getDefaultValue() : stored;

    if (typeof value !== 'object' || value === null) {
      return value;
    }
    if (Array.isArray(value)) {
      // callers may change the list that they get, and set it then
      return this._findProperty(name).getType()?.isArrayType() ? value.slice() : value;
    }
    return value instanceof String ? value.valueOf() : value;
  }

  /**
   * Throws for a value that doesn't fit the type; null and undefined stand for the default value. A
   * record that is set again counts as changed, since its contents may have been; another one does
   * when it differs. With `suppressInvalidate` the object is not rendered again for this change.
   */
  setProperty(name: string, value: unknown, suppressInvalidate?: boolean): this {
    const newValue = this.validateProperty(name, value);
    const stored = this.mProperties[name];
    const oldValue = stored === undefined ? this._findProperty(name).getDefaultValue() : stored;

    this.mProperties[name] = newValue;
    if (!isChanged(oldValue, newValue)) {
      return this;
    }

    if (this.mEventRegistry._change) {
      this.fireEvent('_change', { id: this.sId, name, oldValue, newValue });
    }
    this._observer?.propertyChange(this, name, oldValue, newValue);
    this._invalidateUnlessSuppressed(suppressInvalidate);

    // Last, since the model may answer with another value; a listener may have set one already.
    if (this.mBindingInfos[name]?.binding && Object.is(this.mProperties[name], newValue)) {
      (this as unknown as BindingSupport).updateModelProperty(name, newValue, oldValue);
    }
    return this;
  }

  /** The value in the form in which the property stores it. */
  // biome-ignore lint/suspicious/noExplicitAny: each property has a type of its own
  validateProperty(name: string, value: unknown): any {
    const property = this._findProperty(name);
    if (value === null || value === undefined) {
      return property.getDefaultValue();
    }

    const type = property.getType();
    if (!type) {
      return value;
    }
    const converted = convert(value, type);
    if (!type.isValid(converted)) {
      throw new Error(
        `"${value}" (${typeof value}) is not valid for property "${name}" of ${this}, which expects ${type.getName()}`,
      );
    }
    return type.normalize(converted);
  }

  /** Sets the default value; afterwards the property counts as never set. */
  resetProperty(name: string): this {
    if (Object.hasOwn(this.mProperties, name)) {
      const property = this._findProperty(name);
      if (property.isHidden()) {
        this.setProperty(name, null);
      } else {
        property.set(this, null);
      }
      if (deepEqual(this.mProperties[name], property.getDefaultValue())) {
        delete this.mProperties[name];
      }
    }
    return this;
  }

  isPropertyInitial(name: string): boolean {
    return !Object.hasOwn(this.mProperties, name);
  }

  /** Runs a change of the children; with `suppress` nothing in it invalidates this object. */
  _change<Result>(suppress: boolean | string | undefined, change: () => Result): Result {
    if (!suppress) {
      return changeRound.run(change);
    }
    this.iSuppressInvalidate++;
    try {
      return changeRound.run(change);
    } finally {
      this.iSuppressInvalidate--;
    }
  }

  _invalidateUnlessSuppressed(suppress?: boolean): this {
    if (!suppress && !this.isInvalidateSuppressed()) {
      this.invalidate();
    }
    return this;
  }

  _findProperty(name: string): PropertyInfo {
    const property = this._classMetadata.getManagedProperty(name);
    if (!property) {
      throw new Error(`Property "${name}" does not exist in ${this}`);
    }
    return property;
  }
}
export default ObjectWithProperties;

/** Texts take values of any kind, and a list of texts takes a single one. */
function convert(value: unknown, type: DataType): unknown {
  switch (type.getName()) {
    case 'string':
      return typeof value === 'string' ? value : String(value);
    case 'string[]':
      return (Array.isArray(value) ? value : [value]).map(String);
    default:
      return type.isArrayType() && Array.isArray(value) ? value.slice() : value;
  }
}

/** The same record may have other contents than when it was set: nobody can tell any more. */
function isChanged(oldValue: unknown, newValue: unknown): boolean {
  if (typeof newValue !== 'object' || newValue === null) {
    return !Object.is(oldValue, newValue);
  }
  if (newValue === oldValue) {
    return true;
  }
  if (Array.isArray(newValue) && Array.isArray(oldValue)) {
    return (
      newValue.length !== oldValue.length ||
      newValue.some((entry, index) => isChanged(oldValue[index], entry))
    );
  }
  return !deepEqual(oldValue, newValue);
}
