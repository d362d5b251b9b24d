/*
 * Shows the width and height of a chart in two spins and writes changes back through the proxy.
 * The spins are filled from getSize at the start, after an edit, and whenever the proxy reports
 * that it is initialized, so they follow the chart and not the typed text.
 */
import { Label } from '../../../../../m/Label.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import Spin from '../../spin/Spin.ts';
import SpinEvent from '../../spin/SpinEvent.ts';
import createItemRow from '../../utils/createItemRow.ts';
import SectionViewHelper from '../SectionViewHelper.ts';

const LISTENER = 'initialized.propertyeditorsize';
const LEAST = 50;

/** Edits how large a chart is, in pixels. */
export class SizeViewHelper extends SectionViewHelper {
  /**
   * Runs right after the base constructor, which must have set _target and _parts for _add.
   */
  private readonly _spins = { width: this._add('width'), height: this._add('height') };

  constructor(...given: ConstructorParameters<typeof SectionViewHelper>) {
    super(...given);
    this._follow();
    this._target.proxy.on(LISTENER, () => this._follow());
  }

  override destroy(): void {
    // Has to be the name used for on, or the handler would go on updating destroyed spins.
    this._target.proxy.off(LISTENER);
    super.destroy();
  }

  private _add(side: 'width' | 'height'): Spin {
    const cells$ = createItemRow(this._target.dom$, 2, 'view-item-row').children();
    const text = LangManager.get(`PROPERTY_EDITOR_CHART_${side.toUpperCase()}`);
    const label = this._parts.place(new Label({ text }), cells$.first());
    const spin = new Spin(cells$.last(), { min: LEAST, label });
    spin.addEventListener(SpinEvent.CHANGED, ({ data }) => {
      // Passes the edited side alone; both spins are then read again from the proxy.
      this._target.proxy.setSize({ [side]: Number(data.value) });
      this._follow();
    });
    return this._parts.add(spin);
  }

  private _follow(): void {
    const { width, height } = this._target.proxy.getSize() ?? {};
    this._spins.width.updateUI(width);
    this._spins.height.updateUI(height);
  }
}
export default SizeViewHelper;
