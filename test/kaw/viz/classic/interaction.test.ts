/*
 * Plays a mouse click on the first column of a small chart and prints what follows from it: the
 * events raised, the markup of the columns and the tooltip, and the selected objects. Fake timers
 * stand in for real ones, so the chart is drawn, and delayed reactions to the mouse happen, only
 * when the timers are run.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { createClassicChart } from '../../../support/classicCharts.ts';
import { crosstable } from '../../../support/classicData.ts';

import globalSettings from '../../../../src/kaw/viz/framework/core/globalSettings.ts';
beforeEach(() => {
globalSettings.set('treatAsMobile','off');
  vi.useFakeTimers();
  // The returned function is called by vitest after each test and brings the real timers back.
  return () => vi.useRealTimers();
});

const still = { plotArea: { animation: { dataLoading: false, dataUpdating: false, resizing: false } } };

it('selects', () => {
  const dataset = crosstable(
    [{ Country: ['China', 'France'] }, { Year: ['2001', '2002'] }],
    [{ Profit: [[25, 136], [23, 80]] }],
  );
  const { svg, holder, chart } = createClassicChart({ type: 'column', dataset, options: still });
  vi.runAllTimers();
  const log: any[] = [];
  for (const name of ['selectData', 'deselectData', 'showTooltip', 'hideTooltip', 'lassoStart', 'lassoEnd'])
    chart.controller!.rootUIComponent!.attachEvent(name, (e: any) => log.push([name, JSON.stringify(e)]));
  const bars = [...svg.querySelectorAll('.v-datapoint')];
  const box = bars[0].getBoundingClientRect();
  const mouse = (type: string, target: Element, x = 0, y = 0, more = {}) =>
    target.dispatchEvent(new MouseEvent(type, { bubbles: true, clientX: x, clientY: y, ...more }));
  // The pointer stays one pixel inside the corner of the column, so moving, pressing and releasing
  // hit the same spot.
  mouse('mousemove', bars[0], box.x + 1, box.y + 1);
  mouse('mousedown', bars[0], box.x + 1, box.y + 1);
  mouse('mouseup', bars[0], box.x + 1, box.y + 1);
  vi.runAllTimers();
  console.log(log, bars.map((b) => b.outerHTML));
  console.log(holder.querySelector('.v-m-tooltip-container')!.outerHTML);
  console.log(chart.getSelectedObjects({ withDataCtx: true }));
});
