import Log from '../../../../base/Log.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { ChartPopoverOptions } from '../chartpopover/types.ts';
import { VizFrame } from '../VizFrame.ts';

export interface DetailListener {
  /** The chart's events for it. */
  events: Record<'show' | 'hide', string>;
  show(options: ChartPopoverOptions, chart: VizFrame): void;
  hide(): void;
  /** The chart has been drawn again, perhaps in another size. */
  redrawn?(): void;
}

/**
 * Has a popover or a tooltip hear of the details that a chart control reports, whichever chart that has
 * at the time. A chart control has one of each kind: the latest. Answers what ends the connection.
 */
function connectToChart(
  vizUid: string,
  kind: 'Popover' | 'VizTooltip',
  listener: DetailListener,
): (() => void) | undefined {
  const chart = Control.getElementById(vizUid);
  if (!(chart instanceof VizFrame)) {
    Log.error(`${kind}.connect: there is no chart control with the uid "${vizUid}"`);
    return undefined;
  }

  const [shown, hidden, drawn] = [listener.events.show, listener.events.hide, 'initialized'].map(
    (name) => `${name}.${kind}`,
  );
  const subscribe = () => {
    chart._chart.frame?.on(hidden, () => listener.hide());
    chart._chart.frame?.on(drawn, () => listener.redrawn?.());
    chart._chart.frame?.on(shown, ({ data: options }: { data: ChartPopoverOptions }) => {
      // a chart that draws its tooltips itself tells of them in another form
      if (options.data) {
        listener.show(options, chart);
      }
    });
  };

  chart._connections.set(kind, subscribe);
  subscribe();
  return () => {
    if (chart._connections.get(kind) === subscribe) {
      chart._connections.delete(kind);
      chart._chart.frame?.off(shown).off(hidden).off(drawn);
    }
  };
}

export default connectToChart;
