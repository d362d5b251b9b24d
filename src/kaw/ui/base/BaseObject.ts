/** The root of all framework classes. */
import adoption from './adoption.ts';
import type { ClassInfo } from './classInfo.ts';
import { declareClass } from './declareClass.ts';
import type { Metadata } from './Metadata.ts';

export class BaseObject {
  static {
    declareClass(this, 'kaw.ui.base.BaseObject', { metadata: { abstract: true } });
    Object.defineProperties(this, {
      apply: { value: adoption.apply, writable: true },
      call: { value: adoption.call, writable: true },
    });
  }

  declare _classMetadata: Metadata;

  constructor() {
    const adopted = adoption.take(new.target);
    if (adopted) {
      // biome-ignore lint/correctness/noConstructorReturn: this is how an existing object is adopted
      return adopted as this;
    }
  }

  /**
   * Makes a subclass, for authors who don't write native classes. A constructor function in the
   * class info calls its base by `Base.apply(this, arguments)`.
   */
  // biome-ignore lint/suspicious/noExplicitAny: made at run time, so its members have no types
  static extend(name: string, classInfo?: ClassInfo | null, MetadataClass?: typeof Metadata): any {
    const info = classInfo ?? {};
    // biome-ignore lint/suspicious/noExplicitAny: made at run time, so its members have no types
    const subclass: any = Object.hasOwn(info, 'constructor')
      ? deriveFunction(info.constructor as () => void, this)
      : class extends this {};
    Object.defineProperty(subclass, 'name', { value: name.slice(name.lastIndexOf('.') + 1) });
    declareClass(subclass, name, info, MetadataClass);
    return subclass;
  }

  static getMetadata(): Metadata {
    return this.prototype._classMetadata;
  }

  /** The class is or derives from a class of that name, or implements an interface of that name. */
  static isObjectA(object: unknown, names: string | string[]): object is BaseObject {
    return object instanceof BaseObject && object.isA(names);
  }

  getMetadata(): Metadata {
    return this._classMetadata;
  }

  isA(names: string | string[]): boolean {
    return this.getMetadata().isA(names);
  }

  /** A view of the object that has its public methods only. */
  getInterface(): object {
    const view = this._createFacade(this.getMetadata().getAllPublicMethods());
    this.getInterface = () => view;
    return view;
  }

  /** Has just these methods. Those that answer the object answer the view instead. */
  _createFacade(names: readonly string[]): object {
    const view: Record<string, unknown> = {};
    for (const name of names) {
      const method = (this as object as Record<string, unknown>)[name];
      if (typeof method === 'function') {
        view[name] = (...args: unknown[]) => {
          const result = method.apply(this, args);
          return result === this ? view : result;
        };
      }
    }
    return view;
  }

  /** How messages name the object. */
  toString(): string {
    return this.getMetadata().getName();
  }

  destroy(): void {}
}
export default BaseObject;

function deriveFunction(construct: () => void, baseClass: typeof BaseObject): object {
  const subclass = adoption.fromFunction(construct);
  subclass.prototype = Object.create(baseClass.prototype, {
    constructor: { value: subclass, configurable: true, writable: true },
  });
  return Object.setPrototypeOf(subclass, baseClass);
}
