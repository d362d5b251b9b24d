import isPlainObject from '../../../base/util/isPlainObject.ts';
import ObjectUtils from '../common/util/ObjectUtils.ts';
import type { PropertyTree } from '../core/options.ts';
import PropertyManager from '../property/PropertyManager.ts';
import type { InstanceInfo } from './VizInstanceInfo.ts';

export interface PartMetadata {
  /** The part's own properties, as a property tree declares them. */
  propertyDefinition?: PropertyTree;
  eventDefinition?: unknown[];
}

/** What renderers, overlays and interactions share: an id, properties of their own, a view of the chart. */
export class CustomPart {
  static id = '';
  static metadata: PartMetadata = { propertyDefinition: {} };

  readonly id: string;
  readonly metadata: PartMetadata;
  readonly _properties = new PropertyManager();
  private readonly _instanceInfo: InstanceInfo | null;

  constructor(instanceInfo: InstanceInfo | null = null) {
    this.id = new.target.id;
    this.metadata = new.target.metadata;
    this._instanceInfo = instanceInfo;
    this._properties.add(ObjectUtils.clone(this.metadata?.propertyDefinition));
  }

  /** The customization puts the view of its chart here. */
  vizInstanceInfo(): InstanceInfo | null {
    return this._instanceInfo;
  }

  /** Reads all values or one, or sets some or one. Only declared properties take a value. */
  properties(): PropertyTree;
  properties<T = unknown>(name: string): T;
  properties(values: PropertyTree): this;
  properties(name: string, value: unknown): this;
  properties(...given: unknown[]): unknown {
    const [first, value] = given;

    if (given.length > 2) {
      return this._answerToExcess();
    }
    if (given.length === 2) {
      this._properties.set(String(first), value);
    } else if (isPlainObject(first)) {
      this._properties.set(first);
    } else {
      return typeof first === 'string'
        ? this._properties.get(first)
        : (this._properties.get() ?? {});
    }
    return this;
  }

  /** What `properties` answers to more than two arguments. */
  protected _answerToExcess(): PropertyTree | null {
    return this.properties();
  }
}

export default CustomPart;
