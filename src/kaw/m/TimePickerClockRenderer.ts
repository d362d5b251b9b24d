/*
 * Draws a face as a cover and a ring of items, each turned about the centre to its place. Colours
 * and movement are left to the classes, which follow the properties of the clock.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { TimePickerClock } from './TimePickerClock.ts';

/** How many numbers a face shows at rest. */
const NUMBERS = 12;

const TimePickerClockRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, clock: TimePickerClock): void {
    // Screen readers skip the face.
    rm.openStart('div', clock).class('kawMTPClock').attr('aria-hidden', true);
    rm.class(clock.getFadeIn() ? 'kawMTPCActive' : '');
    rm.class(clock.getFadeIn() ? 'kawMTPCFadeIn' : '');
    rm.class(clock.getFadeOut() ? 'kawMTPCFadeOut' : '');
    rm.class(clock.getSkipAnimation() ? 'kawMTPCSkipAnimation' : '');
    rm.class(clock.getEnabled() ? '' : 'kawMTPCDisabled').openEnd();
    rm.openStart('div', clock.getId('cover')).class('kawMTPCCover').openEnd();
    rm.openStart('div').class('kawMTPCItems').openEnd();
    for (let item = clock.getItemMin(); item <= clock.getItemMax(); item++) {
      renderItem(rm, clock, item);
    }
    rm.close('div').close('div').close('div');
  },
};

export default TimePickerClockRenderer;

function renderItem(rm: RendererInterface, clock: TimePickerClock, item: number): void {
  const value = clock._getValueOf(item);
  // Counting from 1, the last item comes to 360 degrees, which is the top: of 12 items, number 3
  // stands at 90.
  const angle = item * clock._getAngleStep();
  const isSelected = value === clock.getSelectedValue();
  const isHovered = value === clock.getHoveredValue();

  rm.openStart('div').class('kawMTPCItem');
  rm.class(isSelected ? 'kawMTPCSelected' : '').class(isHovered ? 'kawMTPCHovered' : '');
  rm.style('transform', `rotate(${angle}deg)`).openEnd();
  rm.openStart('span').class('kawMTPCDot').openEnd().close('span');
  // On a ring of 60, item 5 gives 60 % 60 = 0 and has its number, while item 7 gives 84 % 60 = 24
  // and has just its dot, unless it is selected or hovered.
  if (isSelected || isHovered || (item * NUMBERS) % clock.getItemMax() === 0) {
    rm.openStart('span')
      .class('kawMTPCNumber')
      .style('transform', `rotate(${-angle}deg)`)
      .openEnd();
    rm.text(clock._getStringValue(value)).close('span');
  }
  rm.close('div');
}
