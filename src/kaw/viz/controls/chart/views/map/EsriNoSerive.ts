/*
 * Fills the given element with a title, a message and a close button, whose click hides the
 * control. Both texts come from the language manager and are set as HTML after passing through
 * sanitizeHTML, so markup in a translation can take effect. Nothing is shown or placed here:
 * EsriServices hides the panel at first, then shows and centres it when a listing holds no
 * services.
 */
import sanitizeHTML from '../../../../../base/security/sanitizeHTML.ts';
import CSSConst from '../../../common/constants/CSSConst.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import UIControl from '../../../common/UIControl.ts';
import className from '../../../common/utils/className.ts';
import createPart from '../../../common/utils/createPart.ts';

const { CHART_PREFIX } = CSSConst;

/** Tells the user that he has no services that could be laid over a map. */
export class EsriNoSerive extends UIControl {
  static {
    className(this, 'kaw.viz.controls.chart.views.EsriNoSerive');
  }

  constructor(element: JQuery<HTMLElement>) {
    super(element);
    const text = (name: string, key: string) =>
      createPart(CHART_PREFIX + name).html(sanitizeHTML(LangManager.get(key)));

    this._dom$.append(
      text('map-service-no-service-title', 'VIZ_CHART_IMPORT_ESRI_CUSTOM_SERVICE'),
      text('map-service-no-serive-message', 'VIZ_CHART_NO_ESRI_SERVICE'),
      createPart(`${CHART_PREFIX}map-service-selector-services-gallery-close`).on('click', () =>
        this.hide(),
      ),
    );
  }
}
export default EsriNoSerive;
