/*
 * Describes one association of a class, whose targets are kept as ids, and gives the class its
 * accessors. The constructor derives the accessor names from the cardinality; `generate` hands
 * over functions under these names that pass the association's name to the generic methods of the
 * object. `get` goes through the getter by name, so an override in the class counts, and falls
 * back to the generic method if the object has none.
 */
import capitalize from '../../../base/strings/capitalize.ts';
import type { AssociationDeclaration, ObjectClass } from '../classInfo.ts';
import type { ManagedObject } from '../ManagedObject.ts';
import accessorsOf from './accessorsOf.ts';
import { type AddAccessor, SettingInfo } from './SettingInfo.ts';
import singular from './singular.ts';

export class AssociationInfo extends SettingInfo {
  declare multiple: boolean;
  declare singularName: string;
  declare _sGetter: string;
  /** set<Name> of a 0..1 association, add<Singular> of a 0..n one. */
  declare _sMutator: string;
  declare _sRemoveMutator: string;
  declare _sRemoveAllMutator: string;

  constructor(
    objectClass: ObjectClass,
    name: string,
    declaration: AssociationDeclaration | string = {},
  ) {
    const info = typeof declaration === 'string' ? { type: declaration } : declaration;
    super(objectClass, name, info);
    this.type ||= 'kaw.ui.core.Control';
    this.multiple = !!info.multiple;
    this.singularName = this.multiple ? (info.singularName ?? singular(name)) : name;

    // A 0..n `labels` with the singular `label` gives getLabels, addLabel, removeLabel and
    // removeAllLabels; a 0..1 `label` gives getLabel and setLabel.
    const capitalSingular = capitalize(this.singularName);
    this._sGetter = `get${this.capitalName}`;
    this._sMutator = this.multiple ? `add${capitalSingular}` : `set${this.capitalName}`;
    this._sRemoveMutator = `remove${capitalSingular}`;
    this._sRemoveAllMutator = `removeAll${this.capitalName}`;
  }

  /** The id, or the list of ids. */
  // biome-ignore lint/suspicious/noExplicitAny: an id or a list, as declared
  get(object: ManagedObject): any {
    return accessorsOf(object)[this._sGetter]
      ? accessorsOf(object)[this._sGetter]()
      : object.getAssociation(this.name, this.multiple ? [] : null);
  }

  generate(add: AddAccessor): void {
    const { name, multiple } = this;
    add(this._sGetter, function () {
      return this.getAssociation(name, multiple ? [] : null);
    });

    // The remove names are set for 0..1 too, but only a 0..n association gets the accessors.
    if (!multiple) {
      add(this._sMutator, function (target) {
        return this.setAssociation(name, target);
      });
      return;
    }
    add(this._sMutator, function (target) {
      return this.addAssociation(name, target);
    });
    add(this._sRemoveMutator, function (target) {
      return this.removeAssociation(name, target);
    });
    add(this._sRemoveAllMutator, function () {
      return this.removeAllAssociation(name);
    });
  }
}
export default AssociationInfo;
