/*
 * Names the events for selecting and laying out annotations; the type of their data is left open.
 */
import Event from '../common/events/Event.ts';
import className from '../common/utils/className.ts';

export class AnnotationControlEvent<Data = unknown> extends Event<Data> {
  static readonly ANNOTATION_SELECTED_EVENT = 'annotationSelected';
  static readonly ANNOTATION_LAYOUTED_EVENT = 'annotationLayouted';

  static {
    className(this, 'kaw.viz.controls.annotationcontrol.AnnotationControlEvent');
  }
}
export default AnnotationControlEvent;
