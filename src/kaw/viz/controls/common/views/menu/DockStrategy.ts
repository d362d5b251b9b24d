/**
 * Names the eight ways a pop-up can stand beside its anchor and answers questions about them by
 * membership in fixed lists. An unknown string is no error: the tests give false for it, and the
 * lookup of an opposite gives undefined.
 */
const RIGHT = 'right';
const RIGHT_WITH_ARROW = 'rightWithArrow';
const LEFT = 'left';
const LEFT_WITH_ARROW = 'leftWithArrow';
const DOWN = 'down';
const DOWN_WITH_ARROW = 'downWithArrow';
const UP = 'up';
const UP_WITH_ARROW = 'upWithArrow';

/**
 * Pairs keep the arrow variant, so a flip changes only the side: "rightWithArrow" becomes
 * "leftWithArrow", not "left".
 */
const OPPOSITES = [
  [RIGHT, LEFT],
  [RIGHT_WITH_ARROW, LEFT_WITH_ARROW],
  [DOWN, UP],
  [DOWN_WITH_ARROW, UP_WITH_ARROW],
];

const isOneOf =
  (...strategies: string[]) =>
  (strategy: string): boolean =>
    strategies.includes(strategy);

/** On which side of its anchor a pop-up stands, and whether an arrow joins them. */
const DockStrategy = {
  RIGHT,
  RIGHT_WITH_ARROW,
  LEFT,
  LEFT_WITH_ARROW,
  DOWN,
  DOWN_WITH_ARROW,
  UP,
  UP_WITH_ARROW,

  oppsosite(strategy: string): string | undefined {
    const pair = OPPOSITES.find((one) => one.includes(strategy));
    return pair?.find((other) => other !== strategy);
  },

  arrow: isOneOf(RIGHT_WITH_ARROW, LEFT_WITH_ARROW, DOWN_WITH_ARROW, UP_WITH_ARROW),
  up: isOneOf(UP, UP_WITH_ARROW),
  down: isOneOf(DOWN, DOWN_WITH_ARROW),
  left: isOneOf(LEFT, LEFT_WITH_ARROW),
  right: isOneOf(RIGHT, RIGHT_WITH_ARROW),
  horizontal: isOneOf(LEFT, LEFT_WITH_ARROW, RIGHT, RIGHT_WITH_ARROW),
  vertical: isOneOf(UP, UP_WITH_ARROW, DOWN, DOWN_WITH_ARROW),
};

export default DockStrategy;
