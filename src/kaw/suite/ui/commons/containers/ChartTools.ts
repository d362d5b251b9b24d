/*
 * Makes the toolbar controls of a chart container once and picks from them those to show. Presses
 * go back to the container, which does the actual work; the tools hold no state of the chart. The
 * container fills the switcher with its contents, marks the selected one and asks for the list of
 * tools to place. Buttons for the application's own icons are the exception to the long life of
 * the rest: each request for the list makes them anew and destroys the former ones.
 */
import { OverflowToolbarButton } from '../../../../m/OverflowToolbarButton.ts';
import { OverflowToolbarToggleButton } from '../../../../m/OverflowToolbarToggleButton.ts';
import { SegmentedButton } from '../../../../m/SegmentedButton.ts';
import { SegmentedButtonItem } from '../../../../m/SegmentedButtonItem.ts';
import { Title } from '../../../../m/Title.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import type { Icon } from '../../../../ui/core/Icon.ts';
import Device from '../../../../ui/Device.ts';
import type { ChartContainer } from '../ChartContainer.ts';
import type { ChartContainerContent } from '../ChartContainerContent.ts';
import withTexts from '../util/withTexts.ts';
import { SelectionDetails } from './SelectionDetails.ts';

const FULL_SCREEN = {
  off: { icon: 'kaw-icon://full-screen', text: 'CHARTCONTAINER_FULLSCREEN' },
  on: { icon: 'kaw-icon://exit-full-screen', text: 'CHARTCONTAINER_FULLSCREEN_CLOSE' },
};

/** The buttons of a chart container, which live as long as it does. */
export class ChartTools {
  readonly title = new Title();
  readonly fullScreen: OverflowToolbarToggleButton;
  readonly legend: OverflowToolbarToggleButton;
  readonly zoomIn: OverflowToolbarButton;
  readonly zoomOut: OverflowToolbarButton;

  private readonly _container: ChartContainer;
  private readonly _details = new SelectionDetails();
  private readonly _personalization: OverflowToolbarButton;
  private readonly _switcher = new SegmentedButton({ width: 'auto' });
  /**
   * Those of the latest call of shown, kept so that the next call or destroy can dispose of them.
   */
  private _customButtons: OverflowToolbarButton[] = [];

  constructor(container: ChartContainer) {
    this._container = container;
    // Asks the container at the time of the press, so the details follow a switch to another
    // chart.
    this._details._getChart = () => container._getChart();
    this.fullScreen = new OverflowToolbarToggleButton({
      type: 'Transparent',
      press: () => container._onFullScreenButtonPress(),
    });
    this.legend = withTexts(
      new OverflowToolbarToggleButton({
        type: 'Transparent',
        icon: 'kaw-icon://legend',
        press: () => container._onLegendButtonPress(),
      }),
      { tooltip: 'CHARTCONTAINER_LEGEND' },
    );
    this._personalization = createButton('PERSONALIZE', 'kaw-icon://action-settings', () =>
      container.firePersonalizationPress(),
    );
    this.zoomIn = createButton('ZOOMIN', 'kaw-icon://zoom-in', () => container._zoom(true));
    this.zoomOut = createButton('ZOOMOUT', 'kaw-icon://zoom-out', () => container._zoom(false));
    // The item carries the id of its chart, which fillSwitcher has put there.
    this._switcher.attachSelectionChange((event) =>
      container._switchTo(event.getParameter('item').data('chartId')),
    );
    // Gives the button its first icon and texts, which its constructor call leaves out; it must
    // come after the button is made.
    this.showFullScreen(false);
  }

  /**
   * Names every tool itself, because one that is not shown at the moment may have no parent that
   * would destroy it.
   */
  destroy(): void {
    const all = [this.title, this._details, this.fullScreen, this.legend, this._personalization];
    for (const tool of [
      ...all,
      this.zoomIn,
      this.zoomOut,
      this._switcher,
      ...this._customButtons,
    ]) {
      tool.destroy();
    }
  }

  /** The icon, the text and the state go together. */
  showFullScreen(isOn: boolean): void {
    const { icon, text } = FULL_SCREEN[isOn ? 'on' : 'off'];
    withTexts(this.fullScreen, { text, tooltip: text }).setIcon(icon).setPressed(isOn);
  }

  /** Those that the container shows, in their order. */
  shown(contents: readonly ChartContainerContent[]): Control[] {
    const container = this._container;
    // Zooming is for desktops only, whatever the container's property says.
    const hasZoom = container.getShowZoom() && Device.system.desktop;
    // Each row is a condition followed by the controls that depend on it; the order of rows is the
    // order in the toolbar. The row of custom buttons is always built, so a call of this method
    // invalidates the buttons that an earlier call returned.
    const tools: [boolean, ...Control[]][] = [
      [container.getShowSelectionDetails(), this._details],
      [container.getShowLegendButton(), this.legend],
      [hasZoom, this.zoomIn, this.zoomOut],
      [container.getShowPersonalization(), this._personalization],
      [container.getShowFullScreen(), this.fullScreen],
      [true, ...this._makeCustomButtons(container.getCustomIcons())],
      [contents.length > 1, this._switcher],
    ];
    // With the legend on and zoom off, [true, legend] gives the legend and [false, zoomIn,
    // zoomOut] gives nothing.
    return tools.flatMap(([isShown, ...controls]) => (isShown ? controls : []));
  }

  /** One item for each content. */
  fillSwitcher(contents: readonly ChartContainerContent[]): void {
    this._switcher.destroyItems();
    for (const content of contents) {
      const item = new SegmentedButtonItem().setIcon(content.getIcon() ?? '');
      // The id of the content's control ties the item to its chart: the selection handler and
      // markSelected both go by it.
      item.setTooltip(content.getTitle()).data('chartId', content.getContent()?.getId());
      this._switcher.addItem(item);
    }
  }

  markSelected(chartId: string | undefined): void {
    // An id without an item leaves the selection as it is.
    const item = this._switcher.getItems().find((one) => one.data('chartId') === chartId);
    // The switcher answers the id of the selected item, not the item, hence the comparison with
    // getId. An item already selected is not set again.
    if (item && this._switcher.getSelectedItem() !== item.getId()) {
      this._switcher.setSelectedItem(item);
    }
  }

  /** Buttons that do what the icons of the application do. */
  private _makeCustomButtons(icons: readonly Icon[]): OverflowToolbarButton[] {
    const former = this._customButtons;
    this._customButtons = icons.map((icon) => {
      const text = icon.getTooltip_AsString() ?? '';
      // The icon remains the application's. Its source, tooltip and visibility are copied here, so
      // later changes to it show only after the next call of shown, while a press fires the icon's
      // own event and reaches its handlers.
      const button = new OverflowToolbarButton({
        type: 'Transparent',
        visible: icon.getVisible(),
        press: () => icon.firePress(),
      });
      return button.setIcon(icon.getSrc()).setText(text).setTooltip(text);
    });
    // Without this, each call of shown would leave a set of unused buttons behind.
    for (const button of former) {
      button.destroy();
    }
    return this._customButtons;
  }
}
export default ChartTools;

function createButton(key: string, icon: string, press: () => void): OverflowToolbarButton {
  // "ZOOMIN" becomes the key CHARTCONTAINER_ZOOMIN, which serves as text and tooltip alike.
  const text = `CHARTCONTAINER_${key}`;
  return withTexts(new OverflowToolbarButton({ type: 'Transparent', icon, press }), {
    text,
    tooltip: text,
  });
}
