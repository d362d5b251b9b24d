import Event from '../../common/events/Event.ts';
import className from '../../common/utils/className.ts';

export class PropertyEditorEvent<Data = unknown> extends Event<Data> {
  /** Its data is the list of the colours that were picked lately. */
  static readonly RECENTCOLORS_CHANGED = 'recentColorsChanged';

  static {
    className(this, 'kaw.viz.controls.propertyEditor.PropertyEditorEvent');
  }
}
export default PropertyEditorEvent;
