import type { FieldMetadata } from '../../framework/chartmodel/types.ts';

/**
 * What all scales share: a domain of data values, a range of drawing values, and the mark that one
 * of them was replaced. A subclass builds its mapping from them when it next needs it.
 */
export abstract class BaseScale<Domain = unknown, Range = unknown, Option = unknown> {
  /** Tells a legend what it can list: "color", "shape". */
  _type: string | null = null;
  protected _domain: Domain[];
  protected _range: Range[];
  protected _metaData: FieldMetadata[] | null = null;
  protected _option: Option | null = null;
  protected _isReset = false;

  constructor(domain: Domain[], range: Range[]) {
    this._domain = domain;
    this._range = range;
  }

  abstract scale(value: unknown): unknown;

  getType(): string | null {
    return this._type;
  }

  getDomain(): Domain[] {
    return this._domain;
  }

  setDomain(domain: Domain[]): this {
    this._domain = domain;
    this._isReset = true;
    return this;
  }

  getRange(): Range[] {
    return this._range;
  }

  setRange(range: Range[]): this {
    this._range = range;
    this._isReset = true;
    return this;
  }

  getOption(): Option | null {
    return this._option;
  }

  setOption(option: Option): this {
    this._option = option;
    return this;
  }

  getMetaData(): FieldMetadata[] | null {
    return this._metaData;
  }

  /** The value in the form that the domain has. */
  normalizeValue(value: unknown): unknown {
    return value;
  }

  destroy(): void {
    this._domain = [];
    this._range = [];
    this._type = this._metaData = null;
    this._isReset = true;
  }
}

export default BaseScale;
