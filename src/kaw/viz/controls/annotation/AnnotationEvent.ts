/*
 * Names the events that `Comments` raises when a box is dragged or a comment is removed, with the
 * comments concerned as data.
 */
import Event from '../common/events/Event.ts';
import className from '../common/utils/className.ts';

/** What the comments of a chart tell. */
export class AnnotationEvent<Data = unknown> extends Event<Data> {
  static readonly DRAG_COMMENT = 'dragComment';
  static readonly REMOVE_COMMENT = 'removeComment';

  static {
    className(this, 'kaw.viz.controls.annotation.AnnotationEvent');
  }
}
export default AnnotationEvent;
