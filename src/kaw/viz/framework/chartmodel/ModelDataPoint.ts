import type { DataContext } from './types.ts';

/** The positions within an address, which runs innermost first. */
const ADDRESS_TYPE = { ITEM: 0, SERIES: 1, TRELLIS_COLUMN: 2, TRELLIS_ROW: 3 } as const;

let nextId = 0;

/** One drawable item of a chart: its number, where it stands, and what it shows. */
export class ModelDataPoint {
  /** Rises in the order of creation. */
  readonly id: number;
  kind: 'tree' | undefined = undefined;
  /** Left out of lines, selections and the keyboard's way: it has no value. */
  ignore = false;
  /** A line breaks here. */
  _break: boolean | undefined = undefined;
  /** Set by the plots when a semantic rule decided its colour. */
  _isSemantic = false;
  private _address: number[];
  private _context: DataContext | (() => DataContext);
  private _addition: DataContext | undefined = undefined;

  /** A context given as a function is built when it is first read. */
  constructor(context: DataContext | (() => DataContext), address: number[], id = nextId++) {
    this.id = id;
    this._context = context;
    this._address = address;
  }

  get addressType(): typeof ADDRESS_TYPE {
    return ADDRESS_TYPE;
  }

  /** [item, series], then trellis column and row; for a tree node its index before its parent's. */
  address(): number[];
  address(position: number): number;
  address(position?: number): number[] | number | undefined {
    return position === undefined ? this._address : this._address[position];
  }

  setAddress(address: number[]): void {
    this._address = address;
  }

  /** The same record on every call. */
  context(): DataContext {
    if (typeof this._context === 'function') {
      this._context = this._context();
    }
    return this._context;
  }

  /** The fields of additional information that the context does not hold. */
  additionCtx(addition?: DataContext): DataContext | undefined {
    this._addition = addition ?? this._addition;
    return this._addition;
  }
}

export default ModelDataPoint;
