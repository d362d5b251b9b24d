import type { Icon } from '../../ui/core/Icon.ts';

/**
 * For an icon that empties its field: after the tap of a finger, the browser's own press would take the focus
 * from the field, and with it what is typed next.
 */
function keepFocus(icon: Icon): Icon {
  return icon.addDelegate({ ontap: (event) => event.preventDefault() });
}

export default keepFocus;
