/*
 * Opens a popover when the connected chart asks for a tooltip, and closes it when the chart says
 * so. The listeners are added on connecting and removed on disconnecting, while the popover itself
 * lives as long as this control. Contents and actions are gathered here, and the whole list is
 * handed to the popover after each addition.
 */
import { VBox } from '../../../m/VBox.ts';
import type { Control } from '../../../ui/core/Control.ts';
import type {
  ChartPopoverActionItem,
  ChartPopoverOptions,
  SubActionItem,
} from '../../zt5/controls/chartpopover/types.ts';
import className from '../common/utils/className.ts';
import VizControlBase from '../common/VizControlBase.ts';
import ChartPopover from './chartpopover/ChartPopover.ts';
import tooltipOptions from './tooltipOptions.ts';

const [SHOW, HIDE] = ['showTooltip.PopOver', 'hideTooltip.PopOver'];

/** Tells of the selected data points of the chart that it is connected to. */
export class PopOver extends VizControlBase {
  static {
    className(this, 'kaw.viz.controls.popover.PopOver');
  }

  private readonly _popover = ChartPopover.create();
  private _contents: Control[] = [];
  private _actionItems: ChartPopoverActionItem[] = [];

  /** They join those that were given before, and take the place of the data. */
  setContents(contents: readonly Control[]): void {
    this._contents = [...this._contents, ...contents];
    // A new box is made each time that the popover calls this, but around the same controls.
    this._popover.setCustomDataControl(
      this._contents.length > 0 ? () => new VBox({ items: this._contents }) : null,
    );
  }

  setActionItems(items: readonly ChartPopoverActionItem[]): void {
    this._actionItems = [...this._actionItems, ...items];
    this._popover.setActionItems(this._actionItems);
  }

  /** They belong to the last action that leads on. */
  setSubActionItems(items: readonly SubActionItem[]): void {
    // Without a navigation action the index is -1, which matches no item, so the given ones are
    // left out.
    const last = this._actionItems.findLastIndex(({ type }) => type === 'navigation');
    this._popover.setActionItems(
      (this._actionItems = this._actionItems.map((item, index) =>
        index === last ? { ...item, children: [...(item.children ?? []), ...items] } : item,
      )),
    );
  }

  override _onConnect(uid: string): void {
    super._onConnect(uid);
    this._vizProxy().on(SHOW, (event) => {
      const options: ChartPopoverOptions | undefined = tooltipOptions(event?.data ?? event);
      // An event without a target leaves the popover as it is.
      if (options) {
        // The options come first, so that the popover opens with the data of this event.
        this._popover.setOptions(options);
        this._popover.openBy(options.target);
      }
    });
    this._vizProxy().on(HIDE, () => void this._popover.close());
  }

  override disconnect(): void {
    this._vizProxy().off(SHOW);
    this._vizProxy().off(HIDE);
    super.disconnect();
  }

  override destroy(): void {
    super.destroy();
    this._popover.destroy();
  }
}
export default PopOver;
