/**
 * Describes a class of managed objects: its properties, aggregations, associations and events,
 * beside what every class has. Settings of base classes count as the class's own.
 */
import type { ClassInfo, MetadataBlock, ObjectClass, PropertyDeclaration } from './classInfo.ts';
import { Metadata } from './Metadata.ts';
import type { AggregationForwarder } from './metadata/AggregationForwarder.ts';
import { AggregationInfo } from './metadata/AggregationInfo.ts';
import { AssociationInfo } from './metadata/AssociationInfo.ts';
import { EventInfo } from './metadata/EventInfo.ts';
import { PropertyInfo } from './metadata/PropertyInfo.ts';
import type { SettingInfo } from './metadata/SettingInfo.ts';
import { SettingTable } from './metadata/SettingTable.ts';

type Settings<Info> = Readonly<Record<string, Info>>;

/** Running numbers of generated ids, by prefix. */
const idCounts = new Map<string, number>();

export class ManagedMetadata extends Metadata {
  // The classes of the info objects. A metadata class may bring its own, with other accessors.
  declare metaFactoryProperty: typeof PropertyInfo;
  declare metaFactoryAggregation: typeof AggregationInfo;
  declare metaFactoryAssociation: typeof AssociationInfo;
  declare metaFactoryEvent: typeof EventInfo;

  static {
    Object.assign(this.prototype, {
      metaFactoryProperty: PropertyInfo,
      metaFactoryAggregation: AggregationInfo,
      metaFactoryAssociation: AssociationInfo,
      metaFactoryEvent: EventInfo,
    });
  }

  declare _oParent: ManagedMetadata | undefined;
  declare _sLibraryName: string;
  declare _sDefaultAggregation: string | undefined;
  declare _designtime: MetadataBlock['designtime'];
  declare _dnd: MetadataBlock['dnd'];
  declare _idPrefix: string;

  declare properties: SettingTable<PropertyInfo>;
  declare aggregations: SettingTable<AggregationInfo>;
  declare associations: SettingTable<AssociationInfo>;
  declare events: SettingTable<EventInfo>;
  declare _allSettings: Settings<SettingInfo> | undefined;
  /**
   * The accessors made from the settings. They stand between the class and its base, so methods of
   * the class replace them and can still call them by `super`.
   */
  declare accessors: object;
  declare _inherited: Record<string, unknown>;

  /** A fresh id that begins with the prefix. */
  static uid(prefix: string): string {
    const count = idCounts.get(prefix) ?? 0;
    idCounts.set(prefix, count + 1);
    return prefix + count;
  }

  override applySettings(classInfo: ClassInfo): void {
    super.applySettings(classInfo);

    const block = classInfo.metadata as MetadataBlock;
    const name = this.getName();
    // the base of the first managed class has no settings
    const parent = this._oParent?.properties && this._oParent;
    this._sLibraryName = block.library || name.slice(0, Math.max(0, name.lastIndexOf('.')));
    this._sDefaultAggregation = block.defaultAggregation ?? parent?._sDefaultAggregation;
    this._designtime = block.designtime;
    this._dnd = block.dnd ?? parent?._dnd;
    this._idPrefix = `__${lastWord(name)}`;

    this.properties = new SettingTable(parent?.properties);
    this.aggregations = new SettingTable(parent?.aggregations);
    this.associations = new SettingTable(parent?.associations);
    this.events = new SettingTable(parent?.events);

    const objectClass = this.getClass();
    fill(this.properties, block.properties, this.metaFactoryProperty, objectClass);
    fill(this.aggregations, block.aggregations, this.metaFactoryAggregation, objectClass);
    fill(this.associations, block.associations, this.metaFactoryAssociation, objectClass);
    fill(this.events, block.events, this.metaFactoryEvent, objectClass);
  }

  override afterApplySettings(): void {
    super.afterApplySettings();
    const prototype = this.getClass().prototype;
    this.accessors = Object.create(null);
    this._inherited = Object.getPrototypeOf(prototype);
    for (const table of [this.properties, this.aggregations, this.associations, this.events]) {
      for (const info of Object.values<SettingInfo>(table.own)) {
        this.generateAccessors(info);
      }
    }

    // linked when it is complete: a prototype in use takes new members slowly
    Object.setPrototypeOf(this.accessors, this._inherited);
    Object.setPrototypeOf(prototype, this.accessors);
  }

  /** For mixins, while the class is being set up. */
  addProperty(name: string, declaration: PropertyDeclaration): void {
    const info = new this.metaFactoryProperty(this.getClass(), name, declaration);
    this.properties.add(info);
    this._allSettings = undefined;
    this.generateAccessors(info);
  }

  /**
   * Adds the accessors of a setting, unless the class inherits a method of that name that somebody
   * wrote. Those of hidden settings are left to the class.
   */
  generateAccessors(info: SettingInfo): void {
    if (info.isHidden()) {
      return;
    }

    info.generate((name, value) => {
      const inherited = this._inherited[name];
      if (
        !Object.hasOwn(this.accessors, name) &&
        (!inherited || this._oParent?.isGenerated?.(name, inherited))
      ) {
        Object.defineProperty(this.accessors, name, { value, configurable: true, writable: true });
      }
      this._aPublicMethods.push(name);
    });
    this._bInterfacesUnique = false;
  }

  isGenerated(name: string, method: unknown): boolean {
    const isOwn = this.accessors && Object.hasOwn(this.accessors, name);
    return isOwn
      ? (this.accessors as Record<string, unknown>)[name] === method
      : !!this._oParent?.isGenerated?.(name, method);
  }

  getLibraryName(): string {
    return this._sLibraryName;
  }

  /** A fresh id; without a prefix it begins with the last word of the class name. */
  uid(prefix = this._idPrefix): string {
    return ManagedMetadata.uid(prefix);
  }

  getProperty(name: string): PropertyInfo | undefined {
    return this.properties.public[name];
  }

  /** The property, be it hidden. */
  getManagedProperty(name: string): PropertyInfo | undefined {
    return this.properties.withHidden[name];
  }

  getAllProperties(): Settings<PropertyInfo> {
    return this.properties.public;
  }

  getAggregation(name: string): AggregationInfo | undefined {
    return this.aggregations.public[name];
  }

  /** The aggregation, be it hidden. */
  getManagedAggregation(name: string): AggregationInfo | undefined {
    return this.aggregations.withHidden[name];
  }

  getAllAggregations(): Settings<AggregationInfo> {
    return this.aggregations.public;
  }

  /** The aggregation that takes children given without a name. */
  getDefaultAggregation(): AggregationInfo | undefined {
    return this._sDefaultAggregation ? this.getAggregation(this._sDefaultAggregation) : undefined;
  }

  getAggregationForwarder(name: string): AggregationForwarder | undefined {
    return this.aggregations.withHidden[name]?._forwarder;
  }

  getAssociation(name: string): AssociationInfo | undefined {
    return this.associations.public[name];
  }

  getAllAssociations(): Settings<AssociationInfo> {
    return this.associations.public;
  }

  /** All that the settings of a new object may name. */
  getAllSettings(): Settings<SettingInfo> {
    this._allSettings ??= Object.assign(
      Object.create(null),
      this.properties.public,
      this.aggregations.public,
      this.associations.public,
      this.events.public,
    );
    return this._allSettings!;
  }

  /** What can be bound to a value: a property, or an aggregation that also takes plain values. */
  getPropertyLikeSetting(name: string): PropertyInfo | AggregationInfo | undefined {
    const aggregation = this.getAggregation(name);
    return this.getProperty(name) ?? (aggregation?.altTypes ? aggregation : undefined);
  }

  /** Name of the module that describes the class to design tools. */
  getDesigntime(): MetadataBlock['designtime'] {
    return this._designtime;
  }

  /** Some classes have their objects stay where they are, also when all around them can be dragged. */
  isDraggable(): boolean {
    return typeof this._dnd === 'object' ? this._dnd.draggable !== false : this._dnd !== false;
  }
}
export default ManagedMetadata;

// biome-ignore lint/suspicious/noExplicitAny: each kind of setting is declared in its own way
type InfoClass<Info> = new (objectClass: ObjectClass, name: string, info: any) => Info;

function fill<Info extends SettingInfo>(
  table: SettingTable<Info>,
  declarations: Record<string, unknown> = {},
  InfoFactory: InfoClass<Info>,
  objectClass: ObjectClass,
): void {
  for (const [name, declaration] of Object.entries(declarations)) {
    table.add(new InfoFactory(objectClass, name, declaration));
  }
}

/** "kaw.m.AnalyticalContent" gives "content". A number at the end would run into that of the id. */
function lastWord(className: string): string {
  const simpleName = className.slice(className.lastIndexOf('.') + 1);
  const words = simpleName.replace(/\W|\d+$/g, '');
  return words.replace(/^.*[a-z\d](?=[A-Z])/, '').toLowerCase();
}
