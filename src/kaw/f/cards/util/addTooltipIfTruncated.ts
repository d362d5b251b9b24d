import type { Control } from '../../../ui/core/Control.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';

type TextControl = Control & { getText(): string | null };

const delegate = {
  canSkipRendering: true,

  onmouseover(this: TextControl, _event: ControlEvent): void {
    const element = this.getDomRef('inner') ?? this.getDomRef();
    if (element && !this.getTooltip()) {
      const isCut =
        element.offsetWidth < element.scrollWidth || element.offsetHeight < element.scrollHeight;
      element.title = (isCut && this.getText()) || '';
    }
  },
};

/** Lets a text that is cut off show in full under the mouse, unless it has a tooltip of its own. */
function addTooltipIfTruncated(control: TextControl): void {
  control.addEventDelegate(delegate, control);
}

export default addTooltipIfTruncated;
