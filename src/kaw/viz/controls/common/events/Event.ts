/** What the authoring controls tell their listeners, who may write into the data. */
export class Event<Data = unknown> {
  data: Data;

  private readonly _type: string;
  private readonly _target: unknown;

  constructor(type: string, target?: unknown, data?: Data) {
    this._type = type;
    this._target = target;
    this.data = data as Data;
  }

  type(): string {
    return this._type;
  }

  target(): unknown {
    return this._target;
  }
}
export default Event;
