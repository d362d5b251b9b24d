import RuntimeManager from '../runtime/RuntimeManager.ts';
import type { ChangeFlags } from '../runtime/types.ts';
import VizModel from '../runtime/VizModel.ts';
import type VizProxy from '../runtime/VizProxy.ts';
import type Event from './events/Event.ts';
import type { UIConfig } from './records.ts';
import UIControl from './UIControl.ts';
import className from './utils/className.ts';

/**
 * A control that works on the definition of a chart: on one of its own until it is connected to that of
 * a chart control. All controls of one chart hear of each change to their definition.
 */
export class VizControlBase extends UIControl {
  static {
    className(this, 'kaw.viz.controls.common.VizControlBase');
  }

  /** The definition that the control works on. Whoever replaces it also moves the listener. */
  __vizModel: VizModel;

  private readonly _ownModel = new VizModel();
  private _connectedUid: string | undefined;
  private _openUpdates = 0;

  constructor(element?: HTMLElement | JQuery<HTMLElement> | null, uiConfig?: UIConfig | null) {
    super(element, uiConfig);
    this.__vizModel = this._ownModel;
    this._listen(this._ownModel);
  }

  /** Moves the control onto the chart with this id. An id that no chart has changes nothing. */
  connect(uid: string): void {
    const runtime = RuntimeManager.getRuntime();
    const model = runtime.getModel(uid);

    if (model && uid !== this._connectedUid) {
      this.disconnect();
      this._connectedUid = uid;
      runtime.addModelRef(uid);
      this._use(model);
      this._onConnect(uid);
    }
  }

  /** Back to the control's own definition. */
  disconnect(): void {
    const uid = this._connectedUid;

    if (uid !== undefined) {
      this._connectedUid = undefined;
      this._use(this._ownModel);
      RuntimeManager.getRuntime().removeModelRef(uid);
      this._onDisconnect();
    }
  }

  /** The id of the chart that the control works on. */
  vizUid(): string {
    return this._connectedUid ?? this._uid;
  }

  override destroy(): void {
    this.disconnect();
    this.__vizModel.removeEventListener(
      VizModel.PropertiesChangedEvent,
      this._onVizModelChanged,
      this,
    );
    super.destroy();
  }

  _vizModel(): VizModel {
    return this.__vizModel;
  }

  /** Asks the chart itself, whose answers come at once. */
  _vizProxy(): VizProxy {
    return this.__vizModel.proxy;
  }

  /** Hook: the definition has changed. The event's data says what. */
  _onVizModelChanged(_event: Event<ChangeFlags>): void {}

  /** Hook: the control is on another chart now. */
  _onConnect(_uid: string): void {}

  _onDisconnect(): void {}

  /** Brackets a change that comes through the control's own interface. Brackets nest. */
  _beginUpdateProperty(): void {
    this._openUpdates++;
  }

  _endUpdateProperty(): void {
    this._openUpdates--;
  }

  _inUpdatingProperty(): boolean {
    return this._openUpdates > 0;
  }

  /** Tells the outside of a change to the chart's definition. */
  _dispatchPropertyEvent(event: Event): void {
    this._dispatchEvent(event);
  }

  private _use(model: VizModel): void {
    const { PropertiesChangedEvent } = VizModel;
    this.__vizModel.removeEventListener(PropertiesChangedEvent, this._onVizModelChanged, this);
    this.__vizModel = model;
    this._listen(model);
  }

  private _listen(model: VizModel): void {
    model.addEventListener(VizModel.PropertiesChangedEvent, this._onVizModelChanged, this);
  }
}
export default VizControlBase;
