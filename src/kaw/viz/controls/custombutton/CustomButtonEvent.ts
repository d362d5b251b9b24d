/*
 * Names the click event of a custom button, and leaves the type of its data open.
 */
import Event from '../common/events/Event.ts';
import className from '../common/utils/className.ts';

export class CustomButtonEvent<Data = unknown> extends Event<Data> {
  static readonly CLICK_CUSTOM_BUTTON = 'clickCustomButton';

  static {
    className(this, 'kaw.viz.controls.custombutton.CustomButtonEvent');
  }
}
export default CustomButtonEvent;
