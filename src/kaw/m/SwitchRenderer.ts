/*
 * Writes the switch as an outer div that takes the focus and carries the role and state, around a
 * track with both texts and the handle. A hidden checkbox follows if the switch has a name, and a
 * hidden text for its state if accessibility is on. The parts are written in the order of their
 * nesting and are called through `this`, so `render` must be called on this object.
 */
import ControlBehavior from '../ui/core/ControlBehavior.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Switch } from './Switch.ts';
import animation from './shared/animation.ts';
import deviceKind from './shared/deviceKind.ts';
import writeTooltip from './shared/writeTooltip.ts';

const CSS_CLASS = 'kawMSwt';

const SwitchRenderer = {
  apiVersion: 2,
  CSS_CLASS,

  render(rm: RendererInterface, control: Switch): void {
    const isAccessible = ControlBehavior.isAccessibilityEnabled();

    rm.openStart('div', control).class(`${CSS_CLASS}Cont`);
    if (control.getEnabled()) {
      // A disabled switch gets no tabindex, so the Tab key passes it by.
      rm.attr('tabindex', 0);
    } else {
      rm.class(`${CSS_CLASS}ContDisabled`);
    }
    writeTooltip(rm, control);
    if (isAccessible) {
      // The id of the invisible element is added to the other labels. The same flag decides below
      // whether that element is written, so the reference has its target.
      rm.accessibilityState(control, {
        role: 'switch',
        checked: control.getState(),
        labelledby: { value: control.getInvisibleElementId(), append: true },
      });
    }
    rm.openEnd();

    this.renderTrack(rm, control);
    if (control.getName()) {
      this.renderCheckbox(rm, control);
    }
    if (isAccessible) {
      this.renderInvisibleElement(rm, control);
    }
    rm.close('div');
  },

  renderTrack(rm: RendererInterface, control: Switch): void {
    // Entries that come out false are filtered out below. An enabled switch of type Default that
    // is on, on a desktop with animation, gets the suffixes Trans, On, Default and Hoverable.
    const suffixes = [
      animation.isOn() && 'Trans',
      control.getState() ? 'On' : 'Off',
      control.getType(),
      control.getEnabled() ? deviceKind.isDesktop() && 'Hoverable' : 'Disabled',
      control._getText(true) === ' ' && control._getText(false) === ' ' && 'NoLabel',
    ];
    // Hidden from screen readers, since the outer div already tells them the role and state.
    rm.openStart('div', control.getId('switch')).attr('aria-hidden', true).class(CSS_CLASS);
    for (const suffix of suffixes.filter(Boolean)) {
      rm.class(CSS_CLASS + suffix);
    }
    rm.openEnd();
    rm.openStart('div', control.getId('inner')).class(`${CSS_CLASS}Inner`).openEnd();
    // Both texts are written whatever the state; the classes On and Off tell them apart.
    this.renderText(rm, control, true);
    this.renderText(rm, control, false);
    this.renderHandle(rm, control);
    rm.close('div').close('div');
  },

  renderText(rm: RendererInterface, control: Switch, state: boolean): void {
    rm.openStart('span').class(`${CSS_CLASS}Text`);
    rm.class(`${CSS_CLASS}Text${state ? 'On' : 'Off'}`).openEnd();
    // This type shows icons, so custom texts don't appear in the track.
    if (control.getType() === 'AcceptReject') {
      rm.icon(state ? 'kaw-icon://accept' : 'kaw-icon://decline', null, { title: null });
    } else {
      rm.text(control._getText(state));
    }
    rm.close('span');
  },

  renderHandle(rm: RendererInterface, control: Switch): void {
    rm.openStart('div', control.getId('handle')).class(`${CSS_CLASS}Handle`);
    rm.attr('data-kaw-ui-swt', control._getText(control.getState())).openEnd().close('div');
  },

  renderCheckbox(rm: RendererInterface, control: Switch): void {
    // Stands in for the switch when a form is sent. Browsers send a checkbox only if it is checked
    // and not disabled, so a switch that is off sends nothing under its name.
    rm.voidStart('input', control.getId('input')).attr('type', 'checkbox').attr('hidden', '');
    rm.attr('name', control.getName()).attr('value', control._getText(control.getState()));
    if (control.getState()) {
      rm.attr('checked', 'checked');
    }
    if (!control.getEnabled()) {
      rm.attr('disabled', 'disabled');
    }
    rm.voidEnd();
  },

  renderInvisibleElement(rm: RendererInterface, control: Switch): void {
    rm.openStart('span', control.getInvisibleElementId());
    // An element hidden in this way can still name another through aria-labelledby, and isn't read
    // a second time by itself.
    rm.class('kawUiInvisibleText').attr('aria-hidden', true).openEnd();
    rm.text(control.getInvisibleElementText(control.getState())).close('span');
  },
};

export default SwitchRenderer;
