/*
 * Describes one event of a class and gives the class its attach, detach and fire accessors, which
 * delegate to the generic event methods of the object under the event's name; `press` leads to
 * attachPress, detachPress and firePress.
 */
import type { EventDeclaration, ObjectClass } from '../classInfo.ts';
import { type AddAccessor, SettingInfo } from './SettingInfo.ts';

export class EventInfo extends SettingInfo {
  declare allowPreventDefault: boolean;
  declare enableEventBubbling: boolean;
  declare parameters: NonNullable<EventDeclaration['parameters']>;
  /** attach<Name> */
  declare _sMutator: string;
  declare _sDetachMutator: string;
  declare _sTrigger: string;

  constructor(objectClass: ObjectClass, name: string, info: EventDeclaration = {}) {
    super(objectClass, name, info);
    this.allowPreventDefault = !!info.allowPreventDefault;
    this.enableEventBubbling = !!info.enableEventBubbling;
    this.parameters = info.parameters ?? {};
    this._sMutator = `attach${this.capitalName}`;
    this._sDetachMutator = `detach${this.capitalName}`;
    this._sTrigger = `fire${this.capitalName}`;
  }

  generate(add: AddAccessor): void {
    const { name, allowPreventDefault, enableEventBubbling } = this;
    add(this._sMutator, function (...args) {
      return this.attachEvent(name, ...args);
    });
    add(this._sDetachMutator, function (handler, listener) {
      return this.detachEvent(name, handler, listener);
    });
    // The declared flags are mere defaults: a caller of fire<Name> who leaves one out or passes
    // undefined gets the declared value, while an explicit false overrides a declared true.
    add(
      this._sTrigger,
      function (parameters, allow = allowPreventDefault, bubbling = enableEventBubbling) {
        return this.fireEvent(name, parameters, allow, bubbling);
      },
    );
  }
}
export default EventInfo;
