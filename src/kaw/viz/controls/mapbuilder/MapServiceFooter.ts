/*
 * Builds a footer that first shows only a link-like text, and after a service is chosen a checkbox
 * with a label instead. User actions are reported through the callback, while showService sets the
 * display from outside.
 */
import CSSConst from '../common/constants/CSSConst.ts';
import LangManager from '../common/managers/LangManager.ts';
import createPart from '../common/utils/createPart.ts';

const { MAPBUILDER_PREFIX: MAP } = CSSConst;

/** Lets the user choose a service with further data for the map, and switch that on and off. */
export class MapServiceFooter {
  private readonly _text$ = createPart(`${MAP}footer-text`).text(
    LangManager.get('VIZ_MAPBUILDER_IMPORT_ESRI_CUSTOM_SERVICE'),
  );
  private readonly _box$ = createPart(`${MAP}footer-radio`, 'input')
    .attr('type', 'checkbox')
    .hide();
  private readonly _boxText$ = createPart(`${MAP}footer-radio-text`)
    .text(LangManager.get('VIZ_MAPBUILDER_ESRI_CUSTOM_SERVICE'))
    .hide();
  readonly root$ = createPart(`${MAP}footer`).append(this._text$, this._box$, this._boxText$);

  constructor(tellMap: (action: 'select' | 'enable' | 'disable') => void) {
    // The label also reports select, so another service can be chosen later; it doesn't toggle the
    // box.
    this._text$.add(this._boxText$).on('click', () => tellMap('select'));
    // Fires for the user's changes only. Setting the checked property in showService triggers no
    // change event, so the map doesn't hear its own state back.
    this._box$.on('change', () => {
      const isEnabled = !!this._box$.prop('checked');
      this._boxText$.toggleClass('disable', !isEnabled);
      tellMap(isEnabled ? 'enable' : 'disable');
    });
  }

  /** A service is chosen. */
  showService(isEnabled: boolean): void {
    this._text$.hide();
    this._box$.prop('checked', isEnabled).show();
    this._boxText$.toggleClass('disable', !isEnabled).show();
  }
}
export default MapServiceFooter;
