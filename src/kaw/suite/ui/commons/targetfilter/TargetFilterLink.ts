import { Link } from '../../../../m/Link.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import '../library.ts';

/** A value of a column, in a size that follows how often it occurs. */
export class TargetFilterLink extends Link {
  static {
    declareClass(this, 'kaw.suite.ui.commons.targetfilter.TargetFilterLink', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          key: { type: 'string', group: 'Data', defaultValue: '' },
          /** Services also write counts as texts. */
          count: { type: 'any', group: 'Data', defaultValue: 0 },
        },
      },
      renderer: 'kaw.m.LinkRenderer',
    });
  }

  constructor(...args: Arguments<TargetFilterLink>) {
    super(...args);
  }

  /** Where the cloud has put the link, as styles. */
  declare _place: Record<string, string> | undefined;

  override onAfterRendering(): void {
    super.onAfterRendering();
    this._showPlace();
  }

  _setPlace(place: Record<string, string> | undefined): void {
    this._place = place;
    this._showPlace();
  }

  setSelected(isSelected: boolean): this {
    return this.setEmphasized(isSelected).setSubtle(!isSelected);
  }

  private _showPlace(): void {
    const element = this.getDomRef();
    if (element) {
      element.removeAttribute('style');
      Object.assign(element.style, this._place);
    }
  }
}
export default TargetFilterLink;
