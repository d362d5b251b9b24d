import assert from '../../../../base/assert.ts';
import { BaseObject } from '../../../../ui/base/BaseObject.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';

/** The type that each value must have, and what to say if it hasn't. */
type Checks<Values> = { [Name in keyof Values]: [type: string, message: string] };

/** One edit of a picture, as the history keeps it. It never changes. */
export abstract class HistoryItem<Values extends object = object> extends BaseObject {
  static {
    declareClass(this, 'kaw.suite.ui.commons.imageeditor.HistoryItem', {
      metadata: { abstract: true },
    });
  }

  readonly _values: Values;

  /** Values of a wrong type are reported, and kept. */
  constructor(values: Values | undefined, checks: Checks<Values>) {
    super();
    this._values = { ...values } as Values;
    for (const name of Object.keys(checks) as (keyof Values)[]) {
      const [type, message] = checks[name];
      assert(typeof this._values[name] === type, message);
    }
  }

  /** Whether the other entry stands for the same edit. */
  compare(_other: HistoryItem): boolean {
    return false;
  }

  _isSameClass(other: HistoryItem): other is this {
    return this.getMetadata().getName() === other.getMetadata().getName();
  }

  /** Whether both are of one class, and the getters of these names answer the same. */
  _compare(other: HistoryItem, getters: (keyof this & `get${string}`)[]): boolean {
    const call = (item: this, name: keyof this) => (item[name] as () => unknown)();
    return (
      this._isSameClass(other) && getters.every((name) => call(this, name) === call(other, name))
    );
  }
}
export default HistoryItem;
