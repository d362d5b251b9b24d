/** A named set of a cross table, which may be placeholder data and may carry side data. */
export class DataContainer<Infos> {
  readonly _uId: string;
  private _isFake = false;
  private _infos: Infos | null = null;

  constructor(id: string) {
    this._uId = id;
  }

  getId(): string {
    return this._uId;
  }

  /** Reads the flag, after setting it when one is given. */
  fake(isFake?: boolean): boolean {
    return (this._isFake = isFake ?? this._isFake);
  }

  /** Reads the side data, after setting it when some is given. */
  infos(infos?: Infos | null): Infos | null {
    return (this._infos = infos === undefined ? this._infos : infos);
  }
}

export default DataContainer;
