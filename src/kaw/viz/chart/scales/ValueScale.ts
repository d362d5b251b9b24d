import type { TimeUnitName } from '../../framework/common/format/shortTime.ts';
import { BaseScale } from './BaseScale.ts';
import LinearTicks from './LinearTicks.ts';
import type { ValueFlags } from './ScaleTypeHandler.ts';

export interface ValueScaleOption {
  /** The variant of the value scale that the factory is asked for. */
  type?: string;
  /** The domain of all pages of paged data. */
  maximizedDomain?: readonly number[] | null;
  /** The smallest and the largest value of the data. */
  dataBound?: readonly number[];
  /** Of a feed of sizes: what kinds of values it holds. */
  valueFlags?: ValueFlags;
  mekkoValue?: unknown;
}

export interface LinearMapping {
  map(value: number): number;
  invert(position: number): number;
}

/** The calendar unit in which an axis of times steps. */
export interface TimeUnit {
  get(date: Date): number;
  set(date: Date, value: number): void;
  /** Its ticks are written down to this unit. */
  precision: TimeUnitName;
}

/** Maps numbers linearly, and keeps what was worked out about the ticks of its axis. */
export class ValueScale extends BaseScale<number, number, ValueScaleOption> {
  maximizedDomain: readonly number[] | null | undefined;
  /** The number of ticks, both ends included, and the step between them. */
  tickNum: number | undefined;
  distance: number | undefined;
  timeUnit: TimeUnit | undefined;
  timeUnitGap: number | undefined;

  protected _scale: LinearMapping | undefined;
  private readonly _domainFixed: [min: boolean, max: boolean];
  private _autoDomain: number[];
  private _tickHint: number | undefined;
  private _allowDecimals = true;
  private _domainChanged = false;
  private _zeroAdjusted = false;

  constructor(
    domain: readonly number[],
    range: readonly number[] = [0, 1],
    domainFixed?: readonly boolean[] | null,
    option?: ValueScaleOption | null,
  ) {
    super([...domain], [...range]);
    this._type = 'linear';
    this._option = option ?? {};
    this._domainFixed = [Boolean(domainFixed?.[0]), Boolean(domainFixed?.[1])];
    this._autoDomain = [...domain];
    this.maximizedDomain = option?.maximizedDomain;
  }

  /** Values beyond the domain land beyond the range. A domain of one value maps to the start. */
  scale(value: unknown): number {
    return this._mapping().map(Number(value));
  }

  invert(position: number): number {
    return this._mapping().invert(position);
  }

  /** About that many round values within the domain, ascending. */
  ticks(count = 10): number[] {
    return LinearTicks.within(this._domain, count);
  }

  /** Widens the domain to round ends. */
  nice(): this {
    return this.setDomain(LinearTicks.nice(this._domain));
  }

  isFixed(): boolean {
    return this._domainFixed.includes(true);
  }

  getDomainFixed(): [min: boolean, max: boolean] {
    return this._domainFixed;
  }

  getDataBound(): readonly number[] | undefined {
    return this._option?.dataBound;
  }

  /** The domain that the data would have if no end were fixed. */
  getAutoDomain(): number[] {
    return this._autoDomain;
  }

  setAutoDomain(domain: readonly number[]): this {
    this._autoDomain = [...domain];
    return this;
  }

  getTickHint(): number | undefined {
    return this._tickHint;
  }

  setTickHint(count: number | undefined): this {
    this._tickHint = count;
    return this;
  }

  getAllowDecimals(): boolean {
    return this._allowDecimals;
  }

  setAllowDecimals(isAllowed: boolean): this {
    this._allowDecimals = isAllowed;
    return this;
  }

  getDomainChanged(): boolean {
    return this._domainChanged;
  }

  setDomainChanged(isChanged: boolean): this {
    this._domainChanged = isChanged;
    return this;
  }

  getZeroAdjusted(): boolean {
    return this._zeroAdjusted;
  }

  setZeroAdjusted(isAdjusted: boolean): this {
    this._zeroAdjusted = isAdjusted;
    return this;
  }

  protected _initScale(): LinearMapping {
    return { map: linear(this._domain, this._range), invert: linear(this._range, this._domain) };
  }

  private _mapping(): LinearMapping {
    if (!this._scale || this._isReset) {
      this._scale = this._initScale();
      this._isReset = false;
    }
    return this._scale;
  }
}

function linear([from, to]: number[], [start, end]: number[]): (value: number) => number {
  const span = to - from || Number.POSITIVE_INFINITY;
  return (value) => start + ((value - from) / span) * (end - start);
}

export default ValueScale;
