import type { EngineEvent } from '../../controls/chart/views/types.ts';
import type VizFrame from '../../controls/frame/VizFrame.ts';

/**
 * Hands on what the charts of the frame tell. One that is drawn anew, with other data or as another type,
 * may drop its selection without a word: listeners hear of that, too, and once.
 */
function forwardEvents(frame: VizFrame, fire: (name: string, event: EngineEvent) => void): void {
  let told: { data: unknown }[] = [];
  let count = 0;

  for (const name of ['showTooltip', 'hideTooltip']) {
    frame.vizOn(name, (event) => fire(name, event));
  }
  frame.vizOn('selectData', (event) => {
    told.push(...(event.data ?? []));
    count += event.data?.length ?? 0;
    fire('selectData', event);
  });
  frame.vizOn('deselectData', (event) => {
    const isNews = count > 0;
    count -= event.data?.length ?? 0;
    if (count <= 0) {
      [told, count] = [[], 0];
    }
    if (isNews) {
      fire('deselectData', event);
    }
  });
  frame.vizOn('initialized', (event) => {
    if (count > 0 && !frame.vizSelection()?.length) {
      const data = told.map((point) => ({ target: null, data: point.data }));
      [told, count] = [[], 0];
      fire('deselectData', { name: 'deselectData', data });
    }
    fire('initialized', event);
  });
}

export default forwardEvents;
