import type UIComponent from './UIComponent.ts';

/** An event of the engine's user interface. It goes from its target up to the top component. */
export class Event {
  readonly type: string;
  readonly target: UIComponent;
  /** The component whose listeners hear of it now. */
  currentTarget: UIComponent;
  readonly timestamp = Date.now();
  /** What a sender adds. */
  load: unknown;
  private _canBubble: boolean;

  constructor(type: string, target: UIComponent, canBubble = true) {
    this.type = type;
    this.target = target;
    this.currentTarget = target;
    this._canBubble = canBubble;
  }

  isInBubbling(): boolean {
    return this.target.id !== this.currentTarget.id;
  }

  shouldBubble(): boolean {
    return this._canBubble;
  }

  stopPropagation(): void {
    this._canBubble = false;
  }
}

export default Event;
