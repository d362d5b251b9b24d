/** Turns a change of an adaptation tool into changes of one or more properties. */
import Log from '../../../../../base/Log.ts';
import { BaseObject } from '../../../../../ui/base/BaseObject.ts';
import { declareClass } from '../../../../../ui/base/declareClass.ts';

/**
 * With an array, the same value goes to every property named in it.
 */
export type PropertyNames = string | readonly string[] | null;

export interface ChangeContent {
  property: PropertyNames;
  newValue: unknown;
}

export interface Change {
  getContent(): ChangeContent;
}

/**
 * Which of the ids is set depends on the kind of change; content is filled in by
 * completeChangeContent.
 */
export interface SpecificInformation {
  removedElement?: { id: string };
  revealedElementId?: string;
  content?: ChangeContent;
}

/** The tool's handler of a change that sets one property. */
export interface PropertyChangeHandler {
  completeChangeContent(change: Change, information: SpecificInformation): unknown;
  applyChange(change: Change, control: unknown, propertyBag: unknown): unknown;
  revertChange(change: Change, control: unknown, propertyBag: unknown): unknown;
}

/**
 * Stands between the adaptation tool and its handler for single properties. On completion it works
 * out the names and the value and stores them in the change; on applying or reverting it calls
 * that handler once for each name.
 */
export class PropertyChangeMapper extends BaseObject {
  static {
    declareClass(this, 'kaw.suite.ui.commons.flexibility.changeHandler.PropertyChangeMapper');
  }

  /** The adaptation tool puts its handler here. */
  static propertyChangeHandler: PropertyChangeHandler | undefined;

  readonly _fnProperty: (information: SpecificInformation) => PropertyNames;
  readonly _fnValue: (property: PropertyNames) => unknown;

  /** Each is a constant, or a function that gives it. */
  constructor(
    property: string | ((information: SpecificInformation) => PropertyNames),
    value: unknown,
  ) {
    super();
    // A wrong type is only logged. The value is then still used as a constant.
    if (typeof property !== 'function' && typeof property !== 'string') {
      Log.fatal(`Incorrect type of property: ${typeof property}`);
    }
    this._fnProperty = typeof property === 'function' ? property : () => property;
    // A function gets the names that were found, so the value can depend on them.
    this._fnValue = (names) => (typeof value === 'function' ? value(names) : value);
  }

  completeChangeContent(change: Change, information: SpecificInformation): unknown {
    const property = this._fnProperty(information);
    // Must be set before the call below, because the tool's handler gets its property and value
    // through this object.
    information.content = { property, newValue: this._fnValue(property) };
    return getHandler().completeChangeContent(change, information);
  }

  applyChange(change: Change, control: unknown, propertyBag?: unknown): void {
    forEachProperty(change, () => getHandler().applyChange(change, control, propertyBag));
  }

  revertChange(change: Change, control: unknown, propertyBag?: unknown): void {
    forEachProperty(change, () => getHandler().revertChange(change, control, propertyBag));
  }
}

export default PropertyChangeMapper;

/**
 * Asked for at each call rather than kept, so the tool can set its handler after the mappers have
 * been made.
 */
function getHandler(): PropertyChangeHandler {
  if (!PropertyChangeMapper.propertyChangeHandler) {
    throw new Error('PropertyChangeMapper: no adaptation tool has set a propertyChangeHandler.');
  }
  return PropertyChangeMapper.propertyChangeHandler;
}

/** During each call, the content names just one property. */
function forEachProperty(change: Change, handle: () => void): void {
  // The names are written into this very object, so getContent must give the same one when the
  // handler asks again.
  const content = change.getContent();
  const { property } = content;
  try {
    // A single name becomes a list of one. For ['showItemFilter', 'showTimeFilter'] the handler
    // runs twice, and must read the name before it returns.
    for (const name of [property].flat()) {
      content.property = name;
      handle();
    }
  } finally {
    // Puts the whole list back even if a call throws. Otherwise a later revert would reach just
    // the last property tried.
    content.property = property;
  }
}
