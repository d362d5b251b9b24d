import deepEqual from '../../../base/util/deepEqual.ts';
import type { EngineEvent } from '../../controls/chart/views/types.ts';
import type VizFrame from '../../controls/frame/VizFrame.ts';

/**
 * Hands on what the charts of the frame tell. One that is drawn anew, with other data or as another type,
 * may drop its selection without a word: listeners hear of that, too, and once.
 */
function forwardEvents(frame: VizFrame, fire: (name: string, event: EngineEvent) => void): void {
  let selected: { data: unknown }[] = [];

  for (const name of ['showTooltip', 'hideTooltip']) {
    frame.vizOn(name, (event) => fire(name, event));
  }
  frame.vizOn('selectData', (event) => {
    selected.push(...(event.data ?? []));
    fire('selectData', event);
  });
  frame.vizOn('deselectData', (event) => {
    const isNews = selected.length > 0;
    for (const { data } of event.data ?? []) {
      // a point that has got another value since is none of these: one of them goes all the same
      const index = selected.findIndex((point) => deepEqual(point.data, data));
      selected.splice(Math.max(index, 0), 1);
    }
    if (isNews) {
      fire('deselectData', event);
    }
  });
  frame.vizOn('initialized', (event) => {
    if (selected.length > 0 && !frame.vizSelection()?.length) {
      const data = selected.map((point) => ({ target: null, data: point.data }));
      selected = [];
      fire('deselectData', { name: 'deselectData', data });
    }
    fire('initialized', event);
  });
}

export default forwardEvents;
