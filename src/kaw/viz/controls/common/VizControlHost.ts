/*
 * Keeps a list of child controls in step with their host. Connecting or disconnecting the host
 * does the same to each child, after the host itself has moved. `_addChild` also puts chosen
 * operations of a child onto the host and raises chosen events again from there.
 */
import Log from '../../../base/Log.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type Event from './events/Event.ts';
import className from './utils/className.ts';
import VizControlBase from './VizControlBase.ts';

/** A control that owns others, and passes on what they offer and tell. */
export class VizControlHost extends VizControlBase {
  static {
    className(this, 'kaw.viz.controls.common.VizControlHost');
  }

  _children: VizControlBase[] = [];

  override _onConnect(uid: string): void {
    super._onConnect(uid);
    for (const child of this._children) {
      child.connect(uid);
    }
  }

  override _onDisconnect(): void {
    super._onDisconnect();
    for (const child of this._children) {
      child.disconnect();
    }
  }

  /** The host gets the child's operations of these names, and its events of these types. */
  _addChild(
    child: VizControlBase | null | undefined,
    operations: readonly string[] = [],
    eventTypes: readonly string[] = [],
  ): void {
    if (!child) {
      return;
    }
    this._children.push(child);

    for (const name of operations) {
      // The method becomes the host's own property and hides an inherited one of the same name. It
      // returns what the child returns, so a chained call goes on with the child.
      Object.assign(this, {
        [name]: (...given: unknown[]) => (child as PropertyTree)[name](...given),
      });
    }
    for (const type of eventTypes) {
      child.addEventListener(type, (event: Event) => this._dispatchEvent(event));
    }
  }

  override destroy(): void {
    // Each child leaves the list before it is destroyed, so the host's own disconnecting
    // afterwards finds none left. A child that throws does not keep the others from their turn.
    for (let child = this._children.shift(); child; child = this._children.shift()) {
      try {
        child.destroy();
      } catch (error) {
        Log.debug(`${child.__className} could not be destroyed`, String(error), this.__className);
      }
    }
    super.destroy();
  }
}
export default VizControlHost;
