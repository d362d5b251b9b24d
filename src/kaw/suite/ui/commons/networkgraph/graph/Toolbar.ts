/** The bar above a graph: search, zoom and full screen. */
import { Label } from '../../../../../m/Label.ts';
import { OverflowToolbar } from '../../../../../m/OverflowToolbar.ts';
import { OverflowToolbarButton } from '../../../../../m/OverflowToolbarButton.ts';
import { SearchField } from '../../../../../m/SearchField.ts';
import { ToolbarSpacer } from '../../../../../m/ToolbarSpacer.ts';
import { InvisibleText } from '../../../../../ui/core/InvisibleText.ts';
import FullScreenUtil from '../../util/FullScreenUtil.ts';
import getText from '../../util/getText.ts';
import type { Graph } from '../Graph.ts';

export class Toolbar {
  readonly #graph: Graph;
  readonly searchField: SearchField;
  readonly fullScreenButton: OverflowToolbarButton;
  readonly #zoomLabel: Label;
  /** For screen readers. */
  readonly #zoomText: InvisibleText;
  readonly #buttons: OverflowToolbarButton[];

  constructor(graph: Graph) {
    const id = (suffix: string) => graph.getId(suffix);
    const button = (suffix: string, icon: string, text: string, press: () => void) =>
      new OverflowToolbarButton(id(suffix), {
        icon,
        type: 'Transparent',
        press,
      })
        .setText(text)
        .setTooltip(text);

    this.#graph = graph;
    this.searchField = new SearchField(id('searchField'), {
      width: '15rem',
      liveChange: (event) => graph._search.suggest(event.getParameter('value') ?? ''),
      search: (event) => {
        const item = event.getParameter('suggestionItem');
        graph._search.search(event.getParameter('query') ?? '', item?.getKey(), item?.data('type'));
      },
    }).setPlaceholder(getText('NETWORK_GRAPH_SEARCH'));

    this.#zoomLabel = new Label(id('zoomLabel'));
    this.#zoomText = new InvisibleText(id('zoomText'));
    const zoomOut = getText('NETWORK_GRAPH_ZOOMOUT');
    const zoomIn = getText('NETWORK_GRAPH_ZOOMIN');
    const fit = getText('NETWORK_GRAPH_ZOOMTOFIT');
    this.fullScreenButton = button('fullScreen', '', '', () => graph._toggleFullScreen());
    this.#buttons = [
      button('zoomOut', 'kaw-icon://zoom-out', zoomOut, () => graph._zoom({ deltaY: -1 })),
      button('zoomIn', 'kaw-icon://zoom-in', zoomIn, () => graph._zoom({ deltaY: 1 })),
      button('fit', 'kaw-icon://resize', fit, () => graph._fitToScreen()),
    ];
    const [first, ...others] = this.#buttons;
    const zoom = [first, this.#zoomLabel, this.#zoomText, ...others];
    const content = [this.searchField, ...zoom, this.fullScreenButton];
    graph.setAggregation(
      '_toolbar',
      new OverflowToolbar(id('toolbar'), { content: [new ToolbarSpacer(), ...content] }),
      true,
    );
    this.showZoom();
    this.#showFullScreen(false);
  }

  /** Follows the zoom level. */
  showZoom(): void {
    const text = this.#graph._viewport.getText();
    this.#zoomLabel.setText(text);
    this.#zoomText.setText(`${getText('NETWORK_GRAPH_ZOOM_LEVEL')}: ${text}`);
  }

  /** For the buttons that have nothing to work on while the graph is drawn. */
  setEnabled(isEnabled: boolean): void {
    for (const button of this.#buttons) {
      button.setEnabled(isEnabled);
    }
  }

  /** The graph fills the screen, or goes back to its place and its size. */
  toggleFullScreen(): void {
    const graph = this.#graph;
    const isOn = !graph._bIsFullScreen;
    if (isOn) {
      graph._sControlHeight = graph.getHeight();
      graph._sControlWidth = graph.getWidth();
      graph.setHeight('100%').setWidth('100%');
    }
    this.#showFullScreen(isOn);
    graph._bIsFullScreen = isOn;
    FullScreenUtil.toggleFullScreen(graph, isOn, this.fullScreenButton, graph._toggleFullScreen);
    if (!isOn) {
      graph.setHeight(graph._sControlHeight).setWidth(graph._sControlWidth);
    }
  }

  #showFullScreen(isOn: boolean): void {
    const verb = isOn ? 'EXIT' : 'ENTER';
    const text = getText(`CALCULATION_BUILDER_${verb}_FULL_SCREEN_BUTTON`);
    this.fullScreenButton
      .setIcon(isOn ? 'kaw-icon://exit-full-screen' : 'kaw-icon://full-screen')
      .setText(text)
      .setTooltip(text);
  }
}
export default Toolbar;
