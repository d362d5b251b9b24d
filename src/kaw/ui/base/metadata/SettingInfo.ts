/** What the metadata of a class says about one property, aggregation, association or event. */
import capitalize from '../../../base/strings/capitalize.ts';
import type { ObjectClass, SettingDeclaration } from '../classInfo.ts';

/** Takes one accessor; an accessor that the class has already stays in place. */
export type AddAccessor = (
  name: string,
  // biome-ignore lint/suspicious/noExplicitAny: they run on objects of the declaring class
  accessor: (this: any, ...args: unknown[]) => unknown,
) => void;

export abstract class SettingInfo {
  declare name: string;
  declare type: string;
  declare visibility: 'public' | 'hidden';
  declare deprecated: boolean;
  /** The class that declares the setting. */
  declare objectClass: ObjectClass;
  /** The name as it stands in the names of the accessors. */
  declare capitalName: string;

  constructor(objectClass: ObjectClass, name: string, info: SettingDeclaration) {
    this.name = name;
    this.type = info.type ?? '';
    this.visibility = info.visibility === 'hidden' ? 'hidden' : 'public';
    this.deprecated = !!info.deprecated;
    this.objectClass = objectClass;
    this.capitalName = capitalize(name);
  }

  isHidden(): boolean {
    return this.visibility === 'hidden';
  }

  /** Hands over the accessors that the class gets from this setting. */
  abstract generate(add: AddAccessor): void;
}
export default SettingInfo;
