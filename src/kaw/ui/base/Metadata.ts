/** Describes one class: its name, its base class, its kind, its interfaces and public methods. */
import assert from '../../base/assert.ts';
import Log from '../../base/Log.ts';
import ObjectPath from '../../base/util/ObjectPath.ts';
import type { ClassInfo, MetadataBlock, ObjectClass } from './classInfo.ts';

const NOT_PUBLIC = /^(_|on|(init|exit|constructor)$)/;

export class Metadata {
  declare _sClassName: string;
  declare _oClass: ObjectClass;
  declare _oParent: Metadata | undefined;
  declare _bAbstract: boolean;
  declare _bFinal: boolean;
  declare _bDeprecated: boolean;
  declare _sStereotype: string;
  declare _aInterfaces: string[];
  declare _aPublicMethods: string[];
  /** False until duplicates were removed from the two lists above. */
  declare _bInterfacesUnique: boolean;
  /** Names of this class, its base classes and all their interfaces; made when first asked for. */
  declare _typeNames: Set<string> | undefined;

  /** Hooks, event handlers and underscore members are not public. */
  static isPublicName(name: string): boolean {
    return !NOT_PUBLIC.test(name);
  }

  constructor(className: string, classInfo: ClassInfo | null = {}) {
    assert(
      typeof className === 'string' && !!className,
      'Metadata: sClassName must be a non-empty string',
    );
    assert(
      !classInfo || typeof classInfo === 'object',
      'Metadata: oClassInfo must be empty or an object',
    );
    const info = normalizeClassInfo(className, classInfo);
    if (!Object.hasOwn(info, 'constructor') || typeof info.constructor !== 'function') {
      throw Error(
        `constructor for class ${className} must have been declared before creating metadata for it`,
      );
    }
    this._sClassName = className;
    this._oClass = info.constructor as unknown as ObjectClass;
    this.extend(info);
  }

  extend(classInfo: ClassInfo): void {
    this.applySettings(classInfo);
    this.afterApplySettings();
  }

  /** Reads the class info. Overrides call the inherited method first. */
  applySettings(classInfo: ClassInfo): void {
    const block = classInfo.metadata as MetadataBlock;

    this._oParent = this.findParent(block.baseType);
    this._bAbstract = !!block.abstract;
    this._bFinal = !!block.final;
    this._bDeprecated = !!block.deprecated;
    this._sStereotype = block.stereotype || this._oParent?._sStereotype || 'object';
    this._aInterfaces = block.interfaces ?? [];
    this._aPublicMethods = [...(block.publicMethods ?? [])];
    this._bInterfacesUnique = false;

    const prototype = this._oClass.prototype as object as Record<string, unknown>;
    for (const name of Object.keys(classInfo)) {
      if (name !== 'metadata' && name !== 'constructor') {
        prototype[name] = classInfo[name];
        if (Metadata.isPublicName(name)) {
          this._aPublicMethods.push(name);
        }
      }
    }
  }

  afterApplySettings(): void {}

  findParent(baseType: MetadataBlock['baseType']): Metadata | undefined {
    if (!baseType) {
      return undefined;
    }

    // biome-ignore lint/suspicious/noExplicitAny: a class, its name, or what stands under that name
    let parentClass: any = baseType;
    if (typeof baseType === 'string') {
      parentClass = ObjectPath.get(baseType);
      if (typeof parentClass !== 'function') {
        Log.fatal(`base class '${baseType}' does not exist`);
        throw Error(`Class ${this._sClassName}: base class '${baseType}' does not exist`);
      }
      if (!parentClass.getMetadata) {
        return new Metadata(baseType, { constructor: parentClass, metadata: {} });
      }
    } else if (!parentClass.getMetadata) {
      throw new TypeError('baseType must be a ZT5 class with a static getMetadata function');
    }

    const parent = parentClass.getMetadata() as Metadata;
    assert(
      parent._oClass === parentClass,
      'Metadata: oParentClass must match the class in the parent metadata',
    );
    return parent;
  }

  getName(): string {
    return this._sClassName;
  }

  getClass(): ObjectClass {
    return this._oClass;
  }

  getParent(): Metadata | undefined {
    return this._oParent;
  }

  getStereotype(): string {
    return this._sStereotype;
  }

  isAbstract(): boolean {
    return this._bAbstract;
  }

  isFinal(): boolean {
    return this._bFinal;
  }

  isDeprecated(): boolean {
    return this._bDeprecated;
  }

  getInterfaces(): string[] {
    this._dedupInterfaces();
    return this._aInterfaces;
  }

  getPublicMethods(): string[] {
    this._dedupInterfaces();
    return this._aPublicMethods;
  }

  /** The public methods of this class and of all its base classes. */
  getAllPublicMethods(): string[] {
    const inherited = this._oParent?.getAllPublicMethods() ?? [];
    return [...new Set([...inherited, ...this.getPublicMethods()])];
  }

  addPublicMethods(...names: (string | string[])[]): void {
    this._aPublicMethods.push(...names.flat());
    this._bInterfacesUnique = false;
  }

  _dedupInterfaces(): void {
    if (!this._bInterfacesUnique) {
      this._aInterfaces = [...new Set(this._aInterfaces)];
      this._aPublicMethods = [...new Set(this._aPublicMethods)];
      this._bInterfacesUnique = true;
    }
  }

  /** Whether the class, or one of its base classes, declares the interface. */
  isInstanceOf(interfaceName: string): boolean {
    return (
      this._aInterfaces.includes(interfaceName) || !!this._oParent?.isInstanceOf(interfaceName)
    );
  }

  /** Whether one of the names is that of the class, of a base class or of an interface of theirs. */
  isA(names: string | string[]): boolean {
    this._typeNames ??= this.collectTypeNames();
    if (typeof names === 'string') {
      return this._typeNames.has(names);
    }
    return Array.isArray(names) && names.some((name) => this._typeNames!.has(name));
  }

  collectTypeNames(): Set<string> {
    const names = new Set<string>();
    for (let metadata: Metadata | undefined = this; metadata; metadata = metadata._oParent) {
      names.add(metadata._sClassName);
      for (const name of metadata._aInterfaces) {
        names.add(name);
      }
    }
    return names;
  }

  /** The static member of the nearest class in the chain that has it, be its value empty. */
  getStaticProperty(name: string): unknown {
    for (let metadata: Metadata | undefined = this; metadata; metadata = metadata._oParent) {
      if (name in metadata._oClass) {
        return (metadata._oClass as object as Record<string, unknown>)[name];
      }
    }
    return undefined;
  }
}
export default Metadata;

/**
 * In the old form the whole record is the metadata block, and the constructor stands in the global
 * namespace under the name of the class.
 */
function normalizeClassInfo(className: string, classInfo: ClassInfo | null): ClassInfo {
  const info = classInfo ?? {};
  if (info.metadata && typeof info.metadata === 'object') {
    info.metadata.__version ??= 2;
    return info;
  }
  info.__version = 1;
  return { metadata: info as MetadataBlock, constructor: ObjectPath.get(className) };
}
