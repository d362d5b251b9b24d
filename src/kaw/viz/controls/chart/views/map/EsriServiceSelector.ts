import CSSConst from '../../../common/constants/CSSConst.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import UIControl from '../../../common/UIControl.ts';
import className from '../../../common/utils/className.ts';
import createPart from '../../../common/utils/createPart.ts';
import ChartEvent from '../ChartEvent.ts';

/** One of the user's services, which can be laid over a map. */
export interface MapService {
  id: string;
  url: string;
  title?: string;
}

/** What is laid over the map, and the colour that it is drawn in. */
export interface ServiceChoice {
  serviceId?: string;
  color?: string;
}

const SELECTOR = `${CSSConst.CHART_PREFIX}map-service-selector-`;
const FIRST_COLOR = '#008fd3';

/** Lets the user pick one of his services, and the colour in which it is drawn. */
export class EsriServiceSelector extends UIControl<ChartEvent<ServiceChoice>> {
  static {
    className(this, 'kaw.viz.controls.chart.views.EsriServiceSelector');
  }

  private readonly _services$ = createPart(`${SELECTOR}services`);
  private readonly _color$ = createPart(`${SELECTOR}color`, 'input')
    .attr('type', 'color')
    .val(FIRST_COLOR);

  constructor(element: JQuery<HTMLElement>) {
    super(element);
    this._dom$.append(
      createPart(`${SELECTOR}title`).text(LangManager.get('VIZ_CHART_IMPORT_ESRI_CUSTOM_SERVICE')),
      createPart(`${SELECTOR}services-gallery-close`).on('click', () => this.hide()),
      this._color$,
      this._services$,
    );
  }

  override show(services: readonly MapService[] = [], _token?: string, selectedId?: string): this {
    this._services$.empty().append(
      services.map(({ id, title }) =>
        createPart(`${SELECTOR}service`, 'button')
          .toggleClass(`${SELECTOR}service-selected`, id === selectedId)
          .text(title ?? id)
          .on('click', () => this._pick(id)),
      ),
    );
    return super.show();
  }

  private _pick(serviceId: string): void {
    const color = String(this._color$.val());
    this.hide();
    this._dispatchEvent(
      new ChartEvent(ChartEvent.ESRI_CUSTOMIZED_SERVICE_CHANGED, this, { serviceId, color }),
    );
  }
}
export default EsriServiceSelector;
