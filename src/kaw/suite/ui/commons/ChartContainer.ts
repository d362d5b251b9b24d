/*
 * Shows one chosen content control at a time and keeps toolbar, size and legend in step with it.
 * Before a rendering the contents on offer are compared with the last ones, a selection is settled
 * and the toolbar is put together; afterwards a resize listener and a delayed call fit the chart's
 * height. The zoom, legend and height code share the selected content and ask the control what it
 * supports, since tables and charts differ. Full screen changes heights for a while, so the former
 * ones are remembered and put back on leaving.
 */
import './library.ts';
import Log from '../../../base/Log.ts';
import { Timers } from '../../../base/util/Timers.ts';
import { OverflowToolbar } from '../../../m/OverflowToolbar.ts';
import type { Toolbar } from '../../../m/Toolbar.ts';
import { ToolbarSpacer } from '../../../m/ToolbarSpacer.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import ResizeHandler from '../../../ui/core/ResizeHandler.ts';
import type { ChartContainerContent } from './ChartContainerContent.ts';
import ChartContainerRenderer from './ChartContainerRenderer.ts';
import { ChartContainerToolbarPlaceholder } from './ChartContainerToolbarPlaceholder.ts';
import { ChartTools } from './containers/ChartTools.ts';
import FullScreenUtil from './util/FullScreenUtil.ts';
import keepState from './util/keepState.ts';

const VIZ_FRAME = 'kaw.viz.zt5.controls.VizFrame';
const CHARTS = [VIZ_FRAME, 'kaw.chart.Chart'];
/** After a rendering, charts may still be about to find their size. */
const SETTLE = 500;

const nameOf = (control: Control | null | undefined) => control?.getMetadata().getName() ?? '';

type AdjustableSelector = Control & { setAutoAdjustWidth?(isOn: boolean): unknown };

/** A control that the container can show, with what only charts have. */
export type ShownChart = Control & {
  getHeight?(): string;
  setHeight?(height: string): unknown;
  setWidth?(width: string): unknown;
  setVizProperties?(properties: object): unknown;
  getLegendVisible?(): boolean;
  setLegendVisible?(isVisible: boolean): unknown;
  vizSelection?(): unknown;
  getDataset?(): { getMeasures(): { getName(): string | null }[] } | null;
  zoom?(step: { direction: 'in' | 'out' }): unknown;
  _getZoomInfo?(): { currentZoomLevel?: number | null };
  attachRenderComplete?(listener: () => void, scope: object): unknown;
  detachRenderComplete?(listener: () => void, scope: object): unknown;
};

/** Shows one of several charts and tables, below a toolbar with what can be done to it. */
export class ChartContainer extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.ChartContainer', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          showPersonalization: { type: 'boolean', group: 'Misc', defaultValue: false },
          showFullScreen: { type: 'boolean', group: 'Misc', defaultValue: false },
          /** Whether it fills the screen now. */
          fullScreen: { type: 'boolean', group: 'Misc', defaultValue: false },
          showLegend: { type: 'boolean', group: 'Misc', defaultValue: true },
          title: { type: 'string', group: 'Misc', defaultValue: '' },
          autoAdjustHeight: { type: 'boolean', group: 'Misc', defaultValue: false },
          showZoom: { type: 'boolean', group: 'Misc', defaultValue: true },
          showLegendButton: { type: 'boolean', group: 'Misc', defaultValue: true },
          showSelectionDetails: { type: 'boolean', group: 'Misc', defaultValue: false },
          enableScroll: { type: 'boolean', group: 'Misc', defaultValue: true },
          /** Lets the browser fill the screen; else the container lies over the page. */
          enableBrowserFullScreen: { type: 'boolean', group: 'Misc', defaultValue: false },
          width: { type: 'kaw.ui.core.CSSSize', group: 'Misc', defaultValue: '100%' },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.suite.ui.commons.ChartContainerContent', multiple: true },
          /** Holds a placeholder where the buttons belong. */
          toolbar: { type: 'kaw.m.OverflowToolbar', multiple: false },
          /** In place of one of the application's. */
          _toolbar: { type: 'kaw.m.OverflowToolbar', multiple: false, visibility: 'hidden' },
          /** Become buttons of the toolbar. */
          customIcons: { type: 'kaw.ui.core.Icon', multiple: true },
          dimensionSelectors: { type: 'kaw.ui.core.Control', multiple: true },
        },
        events: {
          contentChange: { parameters: { selectedItemId: 'string' } },
          personalizationPress: {},
          customZoomInPress: {},
          customZoomOutPress: {},
        },
      },
      renderer: ChartContainerRenderer,
    });
  }

  declare _tools: ChartTools;
  declare _spacer: ToolbarSpacer;
  declare _aDimensionSelectors: Control[];
  declare _oSelectedContent: ChartContainerContent | null;
  /** What the application has put into its toolbar. */
  declare _aToolbarContent: Control[] | undefined;
  /** The heights that charts had before the container changed them, by id. */
  declare _originalHeights: Map<string, string>;
  /**
   * Ids of the controls that were on offer at the last rendering, joined by commas, to notice a
   * change.
   */
  declare _shownContents: string;
  declare _timers: Timers;
  declare _sResizeListenerId: string | undefined;

  constructor(...args: Arguments<ChartContainer>) {
    super(...args);
  }

  override init(): void {
    this._timers = new Timers();
    this._tools = new ChartTools(this);
    this._spacer = new ToolbarSpacer();
    this._aDimensionSelectors = [];
    this._oSelectedContent = null;
    this._originalHeights = new Map();
    this._shownContents = '';
  }

  override exit(): void {
    this._timers.stopAll();
    ResizeHandler.deregister(this._sResizeListenerId);
    FullScreenUtil.cleanUpFullScreen(this);
    this._tools.destroy();
    // The spacer and the selectors may be outside the toolbar at this moment, as with an
    // application's toolbar or before the first rendering, so they are destroyed here explicitly.
    this._spacer.destroy();
    for (const selector of this._aDimensionSelectors) {
      selector.destroy();
    }
  }

  override onBeforeRendering(): void {
    this._releasePopups();
    // A new listener is registered after the rendering; without this the old ones would pile up.
    ResizeHandler.deregister(this._sResizeListenerId);
    this._updateContents();
    // The toolbar comes last, because updating the contents changes which tools are visible and
    // fills the switcher.
    this._adjustDisplay();
  }

  override onAfterRendering(): void {
    this._tools.markSelected(this._getChart()?.getId());
    this._sResizeListenerId = ResizeHandler.register(this, () => this._performHeightChanges());
    if (this.getAutoAdjustHeight() || this.getFullScreen()) {
      this._timers.restart('height', () => this._performHeightChanges(), SETTLE);
    }
    if (this.getEnableBrowserFullScreen() && this.getShowFullScreen()) {
      FullScreenUtil.attachFullScreenChangeEvent(this);
    }
  }

  // contents

  getSelectedContent(): ChartContainerContent | null {
    return this._oSelectedContent;
  }

  /** The control that shows. */
  _getChart(): ShownChart | undefined {
    return this._oSelectedContent?.getContent() as ShownChart | undefined;
  }

  private _getShownContents(): ChartContainerContent[] {
    return this.getContent().filter((item) => item.getVisible() && item.getContent());
  }

  /** The first one shows, unless the user has chosen another that is still there. */
  private _updateContents(): void {
    const contents = this._getShownContents();
    // With controls a and b this gives 'a,b'. Hiding b gives 'a', so the switcher is filled anew,
    // and a mere change of order counts as well.
    const shown = contents.map((item) => item.getContent()!.getId()).join();
    if (shown !== this._shownContents) {
      this._shownContents = shown;
      this._tools.fillSwitcher(contents);
      for (const item of contents) {
        (item.getContent() as ShownChart).setWidth?.('100%');
      }
      this._showLegends();
    }
    // With nothing selected yet, or a selection that was hidden or removed, the first shown
    // content takes over, or null if there is none.
    const isThere = contents.includes(this._oSelectedContent!);
    this._setSelectedContent(isThere ? this._oSelectedContent : (contents[0] ?? null));
  }

  _switchTo(chartId: string): void {
    // The id is that of the control inside, not of its content item. An unknown id or the one
    // already showing changes nothing and fires no event.
    const content = this.getContent().find((item) => item.getContent()?.getId() === chartId);
    if (content && content !== this._oSelectedContent) {
      this._setSelectedContent(content);
      this.fireContentChange({ selectedItemId: chartId });
      this.invalidate();
    }
  }

  _setSelectedContent(content: ChartContainerContent | null): void {
    // Null goes through even when nothing was selected, so that an empty container hides its
    // legend and zoom buttons.
    if (content === this._oSelectedContent && content) {
      return;
    }
    // The old chart must be let go before the selection changes, since _getChart reads the
    // selection; later it would name the new chart, and the old one would go on calling back.
    this._getChart()?.detachRenderComplete?.(this._checkZoomIcons, this);
    this._oSelectedContent = content;
    const chart = this._getChart();
    const isVizFrame = nameOf(chart) === VIZ_FRAME;
    chart?.attachRenderComplete?.(this._checkZoomIcons, this);
    // The legend button serves other controls with a legend setter too, whereas the zoom buttons
    // are for the VizFrame alone.
    this._tools.legend.setVisible(isVizFrame || !!chart?.setLegendVisible);
    this._tools.zoomIn.setVisible(isVizFrame);
    this._tools.zoomOut.setVisible(isVizFrame);
    this._checkZoomIcons();
  }

  // toolbar

  setToolbar(toolbar: Toolbar | null): this {
    const content = toolbar?.getContent() ?? [];
    if (!content.some((control) => control instanceof ChartContainerToolbarPlaceholder)) {
      Log.info(
        "A placeholder of type 'kaw.suite.ui.commons.ChartContainerToolbarPlaceholder' needs to be provided. Otherwise, the toolbar will be ignored",
      );
      return this;
    }
    // A copy, because _adjustDisplay later mixes title, selectors and tools into the toolbar, and
    // its content would no longer tell what the application put there.
    this._aToolbarContent = [...content];
    return this.setAggregation('toolbar', toolbar);
  }

  setTitle(title: string): this {
    this._tools.title.setText(title);
    return this.setProperty('title', title);
  }

  _getShownToolbar(): OverflowToolbar | null {
    return this.getToolbar() ?? this.getAggregation('_toolbar');
  }

  /** Title and selectors lead, and the buttons stand where the placeholder is. */
  _adjustDisplay(): void {
    if (!this._getShownToolbar()) {
      this.setAggregation('_toolbar', new OverflowToolbar({ design: 'Transparent' }), true);
    }
    const toolbar = this._getShownToolbar()!;
    const selectors = this._aDimensionSelectors;
    for (const selector of selectors as AdjustableSelector[]) {
      selector.setAutoAdjustWidth?.(true);
    }
    const start = selectors.length > 0 ? selectors : [this._tools.title as Control];
    const tools = this._tools.shown(this._getShownContents());
    // Controls that the application has destroyed meanwhile must not be added again.
    const own = this._aToolbarContent?.filter((control) => !control.bIsDestroyed);
    const place = own?.findIndex((one) => one instanceof ChartContainerToolbarPlaceholder) ?? -1;
    // With the application's A, placeholder, B and no selectors, the order becomes title, A,
    // tools, placeholder, B. A toolbar of the container's own has a spacer instead, which pushes
    // the tools to the end.
    const wanted = own
      ? [...start, ...own.slice(0, place), ...tools, ...own.slice(place)]
      : [...start, this._spacer, ...tools];

    const present = toolbar.getContent();
    // Comparing position by position leaves an unchanged toolbar alone, so an ordinary rendering
    // does not take its controls out and put them back.
    if (wanted.length !== present.length || wanted.some((one, index) => one !== present[index])) {
      toolbar.removeAllContent();
      for (const control of wanted) {
        toolbar.addContent(control);
      }
    }
    this._tools.legend.setPressed(this.getShowLegend());
  }

  // dimension selectors: the toolbar holds them

  addDimensionSelector(selector: Control | null): this {
    return this.insertDimensionSelector(selector, this._aDimensionSelectors.length);
  }

  insertDimensionSelector(selector: Control | null, index: number): this {
    const { length } = this._aDimensionSelectors;
    // With two selectors present, index 5 is forced to 2 and -1 to 0, both with a warning.
    const place = Math.min(Math.max(index, 0), length);
    if (selector) {
      if (place !== index) {
        Log.warning(
          `ManagedObject.insertAggregation: index '${index}' out of range [0,${length}], forced to ${place}`,
        );
      }
      this._aDimensionSelectors.splice(place, 0, selector);
      this.invalidate();
    }
    return this;
  }

  getDimensionSelectors(): Control[] {
    // A copy, so that a caller cannot change the order behind the container's back.
    return [...this._aDimensionSelectors];
  }

  indexOfDimensionSelector(selector: Control): number {
    return this._aDimensionSelectors.indexOf(selector);
  }

  removeDimensionSelector(given: Control | string | number): Control | null {
    // Accepts the control, its id or its position; the first match wins. Without a match the list
    // stays as it is and the answer is null.
    const index = this._aDimensionSelectors.findIndex(
      (one, at) => one === given || one.getId() === given || at === given,
    );
    const [removed = null] = index < 0 ? [] : this._aDimensionSelectors.splice(index, 1);
    if (removed) {
      this._getShownToolbar()?.removeContent(removed);
      this.invalidate();
    }
    return removed;
  }

  removeAllDimensionSelectors(): Control[] {
    const all = this._aDimensionSelectors.splice(0);
    for (const selector of all) {
      this._getShownToolbar()?.removeContent(selector);
    }
    this.invalidate();
    return all;
  }

  destroyDimensionSelectors(): this {
    for (const selector of this.removeAllDimensionSelectors()) {
      selector.destroy();
    }
    return this;
  }

  // full screen

  _onFullScreenButtonPress(): void {
    this._toggleFullScreen();
    this._tools.fullScreen.focus();
  }

  _toggleFullScreen(): void {
    const isOn = !this.getFullScreen();
    this.setProperty('fullScreen', isOn, true);
    this._tools.showFullScreen(isOn);
    if (!isOn) {
      this._restoreHeights();
    }
    if (this.getEnableBrowserFullScreen()) {
      FullScreenUtil.toggleFullScreenBrowserAPI(this, isOn);
    } else {
      FullScreenUtil.toggleFullScreen(this, isOn, this._tools.fullScreen, this._toggleFullScreen);
    }
    this.invalidate();
  }

  /** Where the browser fills the screen, popups lie inside the container. */
  // biome-ignore lint/suspicious/noExplicitAny: the base class takes any child
  override addDependent(dependent: any): this {
    if (this.getEnableBrowserFullScreen()) {
      // Some dependents hold their popup in a _popup aggregation; others are taken as the popup
      // themselves. One that lacks either hook is reported and not added at all.
      const popup = dependent.getAggregation?.('_popup') ?? dependent;
      if (!popup.attachAfterOpen || !popup.attachBeforeClose) {
        const name = nameOf(dependent);
        Log.error(`Display of dependant ${name} not supported within ChartContainer.`);
        return this;
      }
      popup.attachAfterOpen(() => this._movePopup(popup, true));
      popup.attachBeforeClose(() => this._movePopup(popup, false));
    }
    return super.addDependent(dependent);
  }

  private _movePopup(popup: Control, isInside: boolean): void {
    // After opening, the popup goes into the container, because a browser in full screen shows
    // just the chosen element and its descendants; before closing it returns to the page's static
    // area.
    const target = isInside ? this.getDomRef() : document.getElementById('kaw-ui-static');
    const layer = document.getElementById('kaw-ui-blocklayer-popup');
    if (this.getFullScreen() && target) {
      // The blocking layer is appended first and the popup after it, so the popup follows the
      // layer in the document. Whichever does not exist is skipped.
      for (const element of [layer, popup.getDomRef()]) {
        if (element) {
          keepState(element, () => target.append(element));
        }
      }
    }
  }

  /** They stand behind the container's own element, and would go with the rendering. */
  private _releasePopups(): void {
    // The first child is skipped and the rest are taken as popups. Spreading makes a fixed array,
    // which matters because children is live and shrinks as popups move away.
    const [, ...popups] = this.getDomRef()?.children ?? [];
    for (const popup of popups) {
      keepState(popup, () => document.getElementById('kaw-ui-static')?.append(popup));
    }
  }

  // height

  /** The chart takes what the toolbar leaves. */
  _performHeightChanges(): void {
    const [root, toolbar] = [this.getDomRef(), this._getShownToolbar()?.getDomRef()] as (
      | HTMLElement
      | null
      | undefined
    )[];
    const area = this.getDomRef('chartArea')?.firstElementChild as HTMLElement | null | undefined;
    const chart = this._getChart();
    if (!(this.getAutoAdjustHeight() || this.getFullScreen()) || !root || !toolbar || !area) {
      return;
    }
    // A border of '1px' gives 1, and a width that cannot be parsed gives 0. With a root of 600 and
    // a toolbar of 48, 551 is left.
    const border = Math.round(Number.parseFloat(getComputedStyle(toolbar).borderBottomWidth)) || 0;
    const available = root.offsetHeight - toolbar.offsetHeight - border;
    // The class name must match exactly, so tables keep their height, as do classes derived under
    // another name.
    const isChart = chart?.setHeight && CHARTS.includes(nameOf(chart));
    // Setting a height can trigger the resize listener again; when the area already has the
    // available height, the round ends here.
    if (isChart && available > 0 && available !== area.offsetHeight) {
      // Kept once per chart, so a second fitting does not overwrite the application's height, say
      // '400px', with a fitted one such as '551px'.
      if (!this._originalHeights.has(chart.getId())) {
        this._originalHeights.set(chart.getId(), chart.getHeight!());
      }
      chart.setHeight!(`${available}px`);
    }
  }

  /** Each chart has its own height again, unless it goes on fitting the container. */
  private _restoreHeights(): void {
    for (const item of this.getAutoAdjustHeight() ? [] : this.getContent()) {
      const chart = item.getContent() as ShownChart | null;
      const height = this._originalHeights.get(chart?.getId() ?? '');
      if (height !== undefined) {
        chart!.setHeight!(height);
      }
    }
    this._originalHeights.clear();
  }

  // zoom and legend

  _zoom(isIn: boolean): void {
    const chart = this._getChart();
    if (nameOf(chart) === VIZ_FRAME) {
      chart!.zoom!({ direction: isIn ? 'in' : 'out' });
    }
    if (isIn) {
      // The events fire for any content, so the application can zoom a control that this method
      // leaves alone.
      this.fireCustomZoomInPress();
    } else {
      this.fireCustomZoomOutPress();
    }
    this._checkZoomIcons();
  }

  _checkZoomIcons(): void {
    this._manageZoomIcons(this._getChart()?._getZoomInfo?.().currentZoomLevel);
  }

  /** From 0 to 1; null without a zoom. */
  _manageZoomIcons(level: number | null | undefined): void {
    // At 0.5 both buttons work, at 1 zooming in is off and at 0 zooming out is off. Null switches
    // both off, and undefined, as from a control without zoom information, leaves them as they
    // are.
    if (level !== undefined) {
      this._tools.zoomIn.setEnabled(level !== null && level !== 1);
      this._tools.zoomOut.setEnabled(level !== null && level !== 0);
    }
  }

  setShowLegend(isShown: boolean): this {
    this.setProperty('showLegend', isShown, true);
    this._tools.legend.setPressed(isShown);
    this._showLegends();
    return this;
  }

  _onLegendButtonPress(): void {
    const chart = this._getChart();
    // The chart's own state counts before the property, so if its legend was hidden by other
    // means, a press shows it.
    this.setShowLegend(!(chart?.getLegendVisible?.() ?? this.getShowLegend()));
  }

  private _showLegends(): void {
    const visible = this.getShowLegend();
    // Goes through hidden and unselected contents too, so that switching to one finds its legend
    // already right.
    for (const item of this.getContent()) {
      const chart = item.getContent() as ShownChart | null;
      if (chart?.setVizProperties) {
        chart.setVizProperties({ legend: { visible }, sizeLegend: { visible } });
      } else if (chart?.setLegendVisible) {
        chart.setLegendVisible(visible);
      } else {
        Log.info(`Chart with id ${chart?.getId()} is not supporting the legendVisible property`);
      }
    }
  }
}
export default ChartContainer;
