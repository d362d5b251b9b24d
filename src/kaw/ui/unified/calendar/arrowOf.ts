/*
 * Translates a key event into a direction and a step size by looking up its type, then corrects
 * the step for vertical arrows.
 */
import type { ControlEvent } from '../../events/ControlEvent.ts';
import Keys from '../../events/KeyCodeTable.ts';

export interface Arrow {
  direction: 1 | -1;
  by: 'item' | 'row' | 'page';
}

const ARROWS = new Map<string, Arrow>([
  ['kawnext', { direction: 1, by: 'item' }],
  ['kawnextmodifiers', { direction: 1, by: 'item' }],
  ['kawprevious', { direction: -1, by: 'item' }],
  ['kawpreviousmodifiers', { direction: -1, by: 'item' }],
  ['kawpagedown', { direction: 1, by: 'page' }],
  ['kawpageup', { direction: -1, by: 'page' }],
]);

/** Where an arrow key or a page key leads in a grid. */
function arrowOf(event: ControlEvent): Arrow | undefined {
  const arrow = ARROWS.get(event.type);
  const isVertical = event.keyCode === Keys.ARROW_DOWN || event.keyCode === Keys.ARROW_UP;
  // The entry is copied because the map shares it among calls. Other event types give undefined,
  // whatever their key code.
  return arrow && isVertical ? { ...arrow, by: 'row' } : arrow;
}

export default arrowOf;
