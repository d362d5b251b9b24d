import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { Control } from '../ui/core/Control.ts';
import { ViewSettingsItem } from './ViewSettingsItem.ts';

/** A control, which may come as the one element of a list. */
export type CustomControl = Control | Control[];

/** A filter page that shows a control of its owner's, who also counts its filters and destroys it. */
export class ViewSettingsCustomItem extends ViewSettingsItem {
  static {
    declareClass(this, 'kaw.m.ViewSettingsCustomItem', {
      metadata: {
        library: 'kaw.m',
        properties: {
          filterCount: { type: 'int', group: 'Behavior', defaultValue: 0 },
          /** No child of the item: the dialog takes it in while the page is shown. */
          customControl: { type: 'object', defaultValue: null },
        },
      },
    });
  }

  declare _control: CustomControl | null | undefined;

  constructor(...args: Arguments<ViewSettingsCustomItem>) {
    super(...args);
  }

  override init(): void {
    this.attachModelContextChange(this._passModelOn, this);
  }

  getCustomControl(): CustomControl | null | undefined {
    return this._control;
  }

  setCustomControl(control: CustomControl | null | undefined): this {
    this._control = control;
    if (this.getModel()) {
      this._passModelOn();
    }
    return this;
  }

  setFilterCount(count: number | null | undefined): this {
    return this.setProperty('filterCount', count, true);
  }

  _getControl(): Control | undefined {
    return Array.isArray(this._control) ? this._control[0] : (this._control ?? undefined);
  }

  _passModelOn(): void {
    this._getControl()?.setModel(this.getModel());
  }
}

export default ViewSettingsCustomItem;
