/*
 * Lets a status display an icon through style classes that are toggled before each rendering, and
 * counts that icon as content.
 */
import { ObjectStatus as MobileStatus } from '../../../m/ObjectStatus.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';

/** The status of cards: it can show the icon of its state, also without a text. */
export class ObjectStatus extends MobileStatus {
  static {
    declareClass(this, 'kaw.ui.integration.controls.ObjectStatus', {
      metadata: {
        library: 'kaw.ui.integration',
        properties: { showStateIcon: { type: 'boolean', defaultValue: false } },
      },
    });
  }

  constructor(...args: Arguments<ObjectStatus>) {
    super(...args);
  }

  override onBeforeRendering(): void {
    const showsIcon = this.getShowStateIcon();
    this.addStyleClass('kawUiIntObjStatus');
    // The two classes exclude each other: a custom icon takes the place of the state's own.
    this.toggleStyleClass('kawMObjStatusShowIcon', showsIcon && !this.getIcon());
    this.toggleStyleClass('kawMObjStatusShowCustomIcon', showsIcon && !!this.getIcon());
  }

  override _hasNoValue(): boolean {
    // State None without a custom icon offers nothing to show, so such a status without text still
    // counts as empty.
    const hasIcon = this.getShowStateIcon() && (this.getState() !== 'None' || !!this.getIcon());
    return !this.getText() && !hasIcon;
  }
}

export default ObjectStatus;
