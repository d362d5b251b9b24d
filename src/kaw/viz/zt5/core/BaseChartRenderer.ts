/*
 * Writes the HTML shell of a chart: a sized root div that stays empty for a drawable chart, or
 * else holds one message or control in its place.
 */
import { Lib } from '../../../ui/core/Lib.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';

import library from '../../library.ts';
import type { BaseChart } from './BaseChart.ts';

/** The engine draws into the root after each rendering, unless that says why there is no chart. */
const BaseChartRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, chart: BaseChart): void {
    // A FlattenedDataset gives undefined while its rows are still on their way as well as when it
    // has none, so loading counts as no data here.
    const hasData = !!chart.getDataset()?.getVIZDataset();
    const tooltip = chart.getTooltip_AsString();

    rm.openStart('div', chart).class('kawVizChart');
    if (tooltip) {
      rm.attr('title', tooltip);
    }
    if (!hasData) {
      rm.class('kawVizNoData');
    }
    rm.style('width', chart.getWidth()).style('height', chart.getHeight()).openEnd();

    // The first match wins: without SVG support and without data, only NO_SVG_SUPPORT appears,
    // though the root still has the class kawVizNoData.
    if (!library.__svg_support) {
      renderText(rm, 'NO_SVG_SUPPORT');
    } else if (!hasData && chart.getNoData()) {
      rm.renderControl(chart.getNoData());
    } else if (!hasData) {
      renderText(rm, 'NO_DATA');
    }
    rm.close('div');
  },
};

export default BaseChartRenderer;

/**
 * Writes a complete div of its own, so call it only between the root's openEnd and close.
 */
function renderText(rm: RendererInterface, key: string): void {
  const texts = Lib.getResourceBundleFor('kaw.viz.zt5.messages');
  rm.openStart('div').class('kawVizNoDataDefault').openEnd().text(texts.getText(key)).close('div');
}
