/*
 * Names the two answers of the chart editor, and the closing that follows either one, so a
 * listener for cleanup needs only EDITOR_CLOSED.
 */
import Event from '../../common/events/Event.ts';
import className from '../../common/utils/className.ts';

export class ChartEditorEvent<Data = unknown> extends Event<Data> {
  static readonly EDIT_CONFIRMED = 'editConfirmed';
  static readonly EDIT_CANCELED = 'editCanceled';
  static readonly EDITOR_CLOSED = 'editorClosed';

  static {
    className(this, 'kaw.viz.controls.frame.chartEditor.ChartEditorEvent');
  }
}
export default ChartEditorEvent;
