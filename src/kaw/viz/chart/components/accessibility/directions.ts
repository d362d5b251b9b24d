import type { Direction, Step } from './types.ts';

const directions = {
  isHorizontal(direction: Direction): boolean {
    return direction === 'left' || direction === 'right';
  },

  /** Forwards as a text is read: to the right and down. */
  readingStep(direction: Direction): Step {
    return direction === 'right' || direction === 'down' ? 1 : -1;
  },

  /** Forwards as values grow: to the right and up. */
  valueStep(direction: Direction): Step {
    return direction === 'right' || direction === 'up' ? 1 : -1;
  },
};

export default directions;
