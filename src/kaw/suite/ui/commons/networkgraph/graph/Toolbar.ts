/** The bar above a graph: search, zoom and full screen. */
import { Label } from '../../../../../m/Label.ts';
import { OverflowToolbar } from '../../../../../m/OverflowToolbar.ts';
import { OverflowToolbarButton } from '../../../../../m/OverflowToolbarButton.ts';
import { SearchField } from '../../../../../m/SearchField.ts';
import { ToolbarSpacer } from '../../../../../m/ToolbarSpacer.ts';
import { InvisibleText } from '../../../../../ui/core/InvisibleText.ts';
import FullScreenUtil from '../../util/FullScreenUtil.ts';
import getText from '../../util/getText.ts';
import withTexts from '../../util/withTexts.ts';
import type { Graph } from '../Graph.ts';

/**
 * Builds the controls above a graph and passes what the user does on to the graph: typing and
 * searching to its search, the buttons to its zoom, fit and full screen methods. In the other
 * direction, the graph calls `showZoom` and `setEnabled` to keep the controls in step with its
 * state. Whether the graph fills the screen, and the size to return to, are kept on the graph
 * itself.
 */
export class Toolbar {
  readonly #graph: Graph;
  readonly searchField: SearchField;
  readonly fullScreenButton: OverflowToolbarButton;
  readonly #zoomLabel: Label;
  /** For screen readers. */
  readonly #zoomText: InvisibleText;
  /**
   * Only the three zoom buttons. The search field and the full screen button are not affected by
   * `setEnabled`.
   */
  readonly #buttons: OverflowToolbarButton[];

  constructor(graph: Graph) {
    // Ids are derived from that of the graph, so several graphs on a page don't clash.
    const id = (suffix: string) => graph.getId(suffix);
    const button = (suffix: string, icon: string, key: string, press: () => void) =>
      withTexts(new OverflowToolbarButton(id(suffix), { icon, type: 'Transparent', press }), {
        text: `NETWORK_GRAPH_${key}`,
        tooltip: `NETWORK_GRAPH_${key}`,
      });

    this.#graph = graph;
    this.searchField = withTexts(
      new SearchField(id('searchField'), {
        width: '15rem',
        // The search is looked up when the user types, so it need not exist yet when the toolbar
        // is built.
        liveChange: (event) => graph._search.suggest(event.getParameter('value') ?? ''),
        search: (event) => {
          // Without a chosen suggestion, key and kind are undefined and the search compares the
          // typed term with the texts.
          const item = event.getParameter('suggestionItem');
          graph._search.search(
            event.getParameter('query') ?? '',
            item?.getKey(),
            item?.data('type'),
          );
        },
      }),
      { placeholder: 'NETWORK_GRAPH_SEARCH' },
    );

    this.#zoomLabel = new Label(id('zoomLabel'));
    this.#zoomText = new InvisibleText(id('zoomText'));
    this.fullScreenButton = new OverflowToolbarButton(id('fullScreen'), {
      type: 'Transparent',
      press: () => graph._toggleFullScreen(),
    });
    this.#buttons = [
      button('zoomOut', 'kaw-icon://zoom-out', 'ZOOMOUT', () => graph._zoom({ deltaY: -1 })),
      button('zoomIn', 'kaw-icon://zoom-in', 'ZOOMIN', () => graph._zoom({ deltaY: 1 })),
      button('fit', 'kaw-icon://resize', 'ZOOMTOFIT', () => graph._fitToScreen()),
    ];
    // Puts the level between the buttons: zoom out, label, hidden text, zoom in, fit.
    const [first, ...others] = this.#buttons;
    const zoom = [first, this.#zoomLabel, this.#zoomText, ...others];
    const content = [this.searchField, ...zoom, this.fullScreenButton];
    graph.setAggregation(
      '_toolbar',
      new OverflowToolbar(id('toolbar'), { content: [new ToolbarSpacer(), ...content] }),
      true,
    );
    // Reads the level from the graph's viewport, which therefore has to exist before the toolbar
    // is made.
    this.showZoom();
    // The button was created without icon and texts; it gets them here.
    this.#showFullScreen(false);
  }

  /** Follows the zoom level. */
  showZoom(): void {
    const text = this.#graph._viewport.getText();
    this.#zoomLabel.setText(text);
    // A function instead of a key, because the translated words are joined with the level, such as
    // 50%.
    withTexts(this.#zoomText, { text: () => `${getText('NETWORK_GRAPH_ZOOM_LEVEL')}: ${text}` });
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
      // Height and width must be saved before the next line overwrites them with 100%.
      graph._sControlHeight = graph.getHeight();
      graph._sControlWidth = graph.getWidth();
      graph.setHeight('100%').setWidth('100%');
    }
    this.#showFullScreen(isOn);
    // Set before the graph's toggle method is handed over, so a call of that method sees the new
    // state and switches back.
    graph._bIsFullScreen = isOn;
    FullScreenUtil.toggleFullScreen(graph, isOn, this.fullScreenButton, graph._toggleFullScreen);
    // The saved size is put back only after the utility was told to leave full screen.
    if (!isOn) {
      graph.setHeight(graph._sControlHeight).setWidth(graph._sControlWidth);
    }
  }

  #showFullScreen(isOn: boolean): void {
    // While full screen is on, the key is CALCULATION_BUILDER_EXIT_FULL_SCREEN_BUTTON: text and
    // icon tell what a press will do, not what is the case.
    const key = `CALCULATION_BUILDER_${isOn ? 'EXIT' : 'ENTER'}_FULL_SCREEN_BUTTON`;
    this.fullScreenButton.setIcon(isOn ? 'kaw-icon://exit-full-screen' : 'kaw-icon://full-screen');
    withTexts(this.fullScreenButton, { text: key, tooltip: key });
  }
}
export default Toolbar;
