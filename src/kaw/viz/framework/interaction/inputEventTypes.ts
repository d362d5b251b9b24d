import type { InputEventName } from './events.ts';

// biome-ignore format: a list of names
const desktop: readonly InputEventName[] = [
  'hover', 'click', 'down', 'up', 'contextmenu', 'wheelmove', 'blur',
  'lassostart', 'lassomove', 'lassoend', 'dragstart', 'dragmove', 'dragend',
  'leftarrow', 'uparrow', 'rightarrow', 'downarrow', 'tab', 'enter', 'space', 'plus', 'minus',
];
// biome-ignore format: a list of names
const mobile: readonly InputEventName[] = [
  'click', 'hover', 'down', 'up', 'dragstart', 'dragmove', 'dragend',
  'pinchstart', 'pinchmove', 'pinchend', 'touchchange',
];
const all: ReadonlySet<string> = new Set([...desktop, ...mobile]);

/** The names of the events that the monitors make of the user's input. */
const inputEventTypes = {
  desktop,
  mobile,
  all,
  isInput: (name: string): name is InputEventName => all.has(name),
};

export default inputEventTypes;
