/*
 * Builds a warning dialog once, in the constructor, from localised texts and a close button, and
 * shows it as a modal over the middle of the control's own element. Opening goes through
 * openModal, which gets the dialog and a layer, and whose returned function is kept in a field
 * while the dialog is open. The close button, the modal's close callback and a repeated show all
 * go through hide, which calls that function and forgets it.
 */
import jQuery from '../../../../ui/dom/jQuery.ts';
import PageGeometry from '../../../../ui/dom/PageGeometry.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import LangManager from '../../common/managers/LangManager.ts';
import type { UIConfig } from '../../common/records.ts';
import UIControl from '../../common/UIControl.ts';
import className from '../../common/utils/className.ts';
import pressable from '../../common/utils/pressable.ts';
import openModal from '../../common/views/openModal.ts';

const { CHART_PREFIX, COMMON_PREFIX } = CSSConst;

const part = (name: string) => jQuery<HTMLElement>('<div></div>').addClass(CHART_PREFIX + name);

/** Tells the user, over the middle of the chart, that it holds negative values. */
export class WarningView extends UIControl {
  static {
    className(this, 'kaw.viz.controls.chart.view.NegativeValuesView');
  }

  private readonly _blockLayer$ = part('block-layer');
  private readonly _dialog$ = part('warning');
  private readonly _content$ = jQuery<HTMLElement>('<div></div>');
  /**
   * Set between show and hide, and undefined otherwise, so it also tells whether there is a modal
   * to end.
   */
  private _end: (() => void) | undefined;

  constructor(element?: HTMLElement | JQuery<HTMLElement> | null, uiConfig?: UIConfig) {
    super(element, uiConfig);
    const text = (name: string, key: string) => part(name).text(LangManager.get(key));
    const close$ = part('warning-delete-icon').addClass(`${COMMON_PREFIX}icon`);

    this._dialog$.attr({
      role: 'alertdialog',
      'aria-label': LangManager.get('VIZ_CHART_NEGATIVE_VALUES_WARN'),
    });
    this._content$
      .append(
        part('warning-separator'),
        part('warning-title').append(
          part('warning-title-icon'),
          text('warning-title-text', 'VIZ_CHART_NEGATIVE_VALUES_WARN'),
        ),
        part('warning-info').append(text('warning-info-text', 'VIZ_CHART_NEGATIVE_VALUES_INFO')),
        pressable(close$, LangManager.get('VIZ_COMMON_CLOSE')).on('click', () => this.hide()),
      )
      .appendTo(this._dialog$);
  }

  override show(): this {
    const { x: left, y: top } = PageGeometry.placeOf(this._dom$[0]);
    const centre = {
      x: left + (this._dom$.width() ?? 0) / 2,
      y: top + (this._dom$.height() ?? 0) / 2,
    };
    // A second show without a hide in between would overwrite the end function of the first modal,
    // which nothing could then close. Ending it first keeps one modal at most for each view.
    this.hide();
    this._end = openModal({
      dialog$: this._dialog$,
      blockLayer$: this._blockLayer$,
      close: () => this.hide(),
    });
    // The size of the dialog is read after openModal has been called, because this class does not
    // put the dialog into the page itself, and an element outside the page has no layout to
    // measure. With a chart at x 100 that is 600 wide, the centre is 400, and a dialog 200 wide
    // gets left 300.
    this._dialog$.css({
      position: 'absolute',
      left: centre.x - (this._dialog$.width() ?? 0) / 2,
      top: centre.y - (this._dialog$.height() ?? 0) / 2,
    });
    this._content$.css('display', 'block');
    return this;
  }

  override hide(): this {
    // Without an open modal nothing is called, so hiding twice, or before the first show, does no
    // harm.
    this._end?.();
    this._end = undefined;
    return this;
  }
}
export default WarningView;
