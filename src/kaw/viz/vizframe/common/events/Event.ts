/** What the listeners of a frame or one of its parts are told. */
export class Event<Target = unknown, Data = unknown> {
  data: Data;
  private readonly _type: string;
  private readonly _target: Target;

  constructor(type: string, target: Target, data: Data) {
    this._type = type;
    this._target = target;
    this.data = data;
  }

  type(): string {
    return this._type;
  }

  target(): Target {
    return this._target;
  }
}

export default Event;
