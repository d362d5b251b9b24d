/*
 * Shows a colour and a title for each bar of the associated chart. The titles are set up from the
 * bars of the manifest, while the colours are read from the chart at each rendering. Names of
 * theme parameters are looked up first, and `colorsLoad` is fired when an answer is handled. After
 * rendering, all entries get the width of the widest one.
 */
import '../library.ts';
import { Text } from '../../../m/Text.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { Control } from '../../core/Control.ts';
import { Element } from '../../core/Element.ts';
import Parameters, { type ParameterValues } from '../../core/theming/Parameters.ts';
import Geometry from '../../dom/Geometry.ts';
import applyManifestValues from '../util/applyManifestValues.ts';
import BindingHelper from '../util/BindingHelper.ts';
import MicrochartLegendRenderer from './MicrochartLegendRenderer.ts';
import type { StackedBarChart } from './microchart/chartLibrary.ts';
import type { Bar } from './microchart/sections.ts';

/** The legend of a stacked-bar micro chart: a colour and a title for each bar. */
export class MicrochartLegend extends Control {
  static {
    declareClass(this, 'kaw.ui.integration.controls.MicrochartLegend', {
      metadata: {
        library: 'kaw.ui.integration',
        aggregations: { _titles: { type: 'kaw.m.Text', multiple: true, visibility: 'hidden' } },
        associations: { chart: { type: 'kaw.ui.core.Control', multiple: false } },
        events: {
          /** The colours are known. Fired at least once for each rendering. */
          colorsLoad: {},
        },
      },
      renderer: MicrochartLegendRenderer,
    });
  }

  /** By the names of their theme parameters. */
  declare _mLegendColors: Map<string, string | undefined>;

  constructor(...args: Arguments<MicrochartLegend>) {
    super(...args);
  }

  /** The title of the n-th bar takes its values from the n-th entry of the list at the path. */
  initItemsTitles(bars: Bar[] = [], contextPath = ''): void {
    // Titles from an earlier call go first; otherwise new ones would be appended behind them and
    // the pairing by index with the bars would break.
    this.destroyAggregation('_titles');
    for (const [index, { legendTitle }] of bars.entries()) {
      // A trailing slash is removed so that none is doubled: both "/bars" and "/bars/" give
      // "/bars/1" for the second bar.
      const path = `${contextPath.replace(/\/$/, '')}/${index}`;
      const title = applyManifestValues(new Text(), {
        text: BindingHelper.prependRelativePaths(legendTitle, path),
      });
      // A title can render again by itself when its text changes, and the common width then has to
      // be measured anew.
      title.addEventDelegate({ onAfterRendering: () => this._equalizeWidths() });
      this.addAggregation('_titles', title);
    }
  }

  override onBeforeRendering(): void {
    this._loadLegendColors();
  }

  /** The colours are written out. */
  override onThemeChanged(): void {
    this.invalidate();
  }

  override onAfterRendering(): void {
    this._equalizeWidths();
  }

  _getBarColors(): string[] {
    const chart = Element.getElementById<StackedBarChart>(this.getChart());
    // Without a chart the list is empty. A bar without a colour keeps its place as an empty text,
    // so that colours and titles stay aligned.
    return chart?._calculateChartData().map(({ color }) => color ?? '') ?? [];
  }

  _loadLegendColors(): void {
    const names = this._getBarColors().filter((color) => color.startsWith('kawUi'));
    const callback = (values: ParameterValues) => this._handleColorsLoad(names, values);

    // The map is emptied before the callback runs, because the callback may fill it at once. It
    // runs directly with what the lookup returns, and can run again later when values arrive.
    this._mLegendColors = new Map();
    callback(names.length > 0 ? Parameters.get({ name: names, callback }) : undefined);
  }

  _handleColorsLoad(names: string[], values: ParameterValues): void {
    // A lone text is the value of the first requested name; an object already maps names to
    // values. Without values the map stays as it is, but the event is still fired.
    if (values) {
      this._mLegendColors = new Map(
        typeof values === 'string' ? [[names[0], values]] : Object.entries(values),
      );
    }
    this.fireColorsLoad();
  }

  _equalizeWidths(): void {
    const selector = '.kawUiIntMicrochartLegendItem';
    const items = [...(this.getDomRef()?.querySelectorAll<HTMLElement>(selector) ?? [])];
    // Earlier minimum widths must be cleared before measuring, or the entries could grow but never
    // shrink again.
    for (const item of items) {
      item.style.minWidth = '';
    }
    const widest = Math.max(0, ...items.map((item) => Geometry.boxOf(item).width));
    // A width of 0 means that nothing could be measured, so no minimum is set.
    for (const item of widest > 0 ? items : []) {
      item.style.minWidth = `${widest}px`;
    }
  }
}

export default MicrochartLegend;
