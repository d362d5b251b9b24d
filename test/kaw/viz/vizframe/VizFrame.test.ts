/*
 * Draws a column chart of a single row in a real container, then changes its title and checks that
 * the frame reports the start and the end of that second drawing, in this order and with itself as
 * the target. Drawing is asynchronous, so platform.flush has to be awaited after the frame is made
 * and again after the update.
 */
import { expect, it } from 'vitest';
import installTextMeasuring from '../../../../src/kaw/viz/host/installTextMeasuring.ts';
import startEngine from '../../../../src/kaw/viz/startEngine.ts';
import { VizFrame } from '../../../../src/kaw/viz/vizframe/api/VizFrame.ts';
import VizFrameEvent from '../../../../src/kaw/viz/vizframe/frame/VizFrameEvent.ts';
import { dataOf } from '../../../support/charts.ts';
import { platform } from '../../../support/platform.ts';

it('tells its listeners of the beginning and the end of a drawing', async () => {
  startEngine();
  installTextMeasuring();
  const type = 'column';
  const bindings = { categoryAxis: ['city'], valueAxis: ['sales'] };
  const frame = new VizFrame({
    ...dataOf({ type, bindings, rows: [{ city: 'Oslo', sales: 4 }] }),
    type: `info/${type}`,
    container: document.body.appendChild(document.createElement('div')),
    size: { width: 400, height: 300, auto: false },
  });
  await platform.flush();

  // The listeners come after the first flush, so that the initial drawing adds nothing to the
  // list; two entries then mean exactly one redraw.
  const heard: unknown[] = [];
  for (const name of [VizFrameEvent.BEFORE_RENDER, VizFrameEvent.AFTER_RENDER]) {
    frame.on(name, (event: VizFrameEvent) => heard.push([event.type(), event.target() === frame]));
  }
  frame.update({ properties: { title: { text: 'Again' } } });
  await platform.flush();
  frame.destroy();
  expect(heard).toEqual([
    ['beforeRender', true],
    ['afterRender', true],
  ]);
});
