/*
 * Gives names to the two events that PlayControl sends, for a new slice dimension and for an
 * updated chart.
 */
import Event from '../common/events/Event.ts';
import className from '../common/utils/className.ts';

export class PlayControlEvent<Data = unknown> extends Event<Data> {
  static readonly SLICE_DIMENSION_CHANGED = 'sliceDimensionChanged';
  static readonly UPDATE_CHART_COMPLETE = 'updateChartComplete';

  static {
    className(this, 'kaw.viz.controls.playcontrol.PlayControlEvent');
  }
}
export default PlayControlEvent;
