/** The element in which the widget of a card is drawn at the size of an image. */
import type { WidgetContainer } from '../../ui/integration/cards/LumidraContent.ts';
import XMLHelper from '../../ui/util/XMLHelper.ts';
import type { CardInfo } from '../CardInfo.ts';

const PREFIX = '--LumidraContent--';

const widgetRoot = {
  /** True where the root was there already, and has only been given the size. */
  setupDomRefForQEX(
    info: CardInfo,
    width: number,
    height: number,
    container: WidgetContainer,
  ): boolean {
    const existing = document.getElementById(PREFIX + info.cardId);
    const root = existing ?? createRoot(info, container);

    root.setAttribute('width', `${width}px`);
    root.setAttribute('height', `${height}px`);
    return !!existing;
  },

  /** The markup of the chart that the widget shows, if it shows one. */
  extractQEXSVG({ widgetContainerId = '' }: CardInfo): string | undefined {
    const widget = document.getElementById(widgetContainerId)?.querySelector('qex-widget');
    const renderer = widget?.shadowRoot?.children[1]?.querySelector('viz-renderer');
    const chart = renderer?.shadowRoot?.firstElementChild?.querySelector('.highcharts-container');
    const markup = chart?.firstElementChild?.outerHTML;
    return markup && XMLHelper.withoutForbidden(markup);
  },
};

export default widgetRoot;

/** It takes the place of the root that the card had as one of another type. */
function createRoot(info: CardInfo, { id, markup }: WidgetContainer): HTMLElement {
  const root = document.createElement('div');

  info.domRef?.remove();
  document.getElementById(id)?.remove();
  root.id = PREFIX + info.cardId;
  root.innerHTML = markup;
  info.domRef = (document.getElementById('content') ?? document.body).appendChild(root);
  info.widgetContainerId = id;
  return root;
}
