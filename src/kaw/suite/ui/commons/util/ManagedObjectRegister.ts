/** The inner controls of one owner by name: made on first use, and destroyed together. */
import assert from '../../../../base/assert.ts';
import Log from '../../../../base/Log.ts';
import { BaseObject } from '../../../../ui/base/BaseObject.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import { ManagedObject } from '../../../../ui/base/ManagedObject.ts';

interface Entry {
  fFactory?: (key: string) => ManagedObject;
  oValue?: ManagedObject;
}

/** Has a getter on the prototype already. */
const DEFAULT_KEY = 'Object';

/** `Objects` names the class under each key. Keys are stored with a capital first letter. */
export class ManagedObjectRegister<
  Objects extends Record<keyof Objects, ManagedObject> = Record<string, ManagedObject>,
> extends BaseObject {
  static {
    declareClass(this, 'kaw.suite.ui.commons.util.ManagedObjectRegister');
  }

  readonly _mRegister = new Map<string, Entry>();

  /** Takes the place of what the key had, and defines its getter: `getFoo` for "foo". */
  register<Key extends keyof Objects & string>(
    key: Key,
    source: Objects[Key] | ((key: string) => Objects[Key]),
  ): void {
    assert(typeof key === 'string', 'Key must be a string.');
    const name = String(key).replace(/^./, (first) => first.toUpperCase());
    this.destroyObject(name);

    if (source instanceof ManagedObject) {
      this._mRegister.set(name, { oValue: source });
    } else if (typeof source === 'function') {
      this._mRegister.set(name, { fFactory: source });
    } else {
      Log.error('oFactoryFunction must be either a factory function or a managed object.');
      return;
    }
    if (name !== DEFAULT_KEY) {
      Reflect.set(this, `get${name}`, () => this.getObject(name));
    }
  }

  /** Null for a key that is not registered. */
  getObject<Key extends keyof Objects & string>(key: Key): Objects[Key];
  getObject(key?: string): ManagedObject | null;
  getObject(key = DEFAULT_KEY): ManagedObject | null {
    const entry = this._mRegister.get(key);
    if (entry?.fFactory && !entry.oValue) {
      entry.oValue = entry.fFactory(key);
      assert(entry.oValue instanceof ManagedObject, 'Factory class must return a managed object.');
    }
    return entry?.oValue ?? null;
  }

  isObjectInitialized(key: string): boolean {
    return !!this._mRegister.get(key)?.oValue;
  }

  destroyObject(key: string): void {
    assert(typeof key === 'string', 'Key must be a string.');
    this._mRegister.get(key)?.oValue?.destroy();
    if (this._mRegister.delete(key)) {
      Reflect.deleteProperty(this, `get${key}`);
    }
  }

  destroyAll(): void {
    for (const key of this._mRegister.keys()) {
      this.destroyObject(key);
    }
  }
}

export default ManagedObjectRegister;
