/*
 * Puts a close button into a tooltip's box and closes the tooltip when a touch on it ends. The
 * constructor creates the element with its listeners; draw then gives it size, place and colours
 * for a known corner.
 */
import type { Selection } from '../../../../framework/common/svg/Selection.ts';
import UADetector from '../../../../framework/common/util/UADetector.ts';
import displaySettings from './displaySettings.ts';
import type { TooltipColors } from './types.ts';

const { size, forkSize, borderSize, borderStyle } = displaySettings.closeButton;

/** The round button on the corner of a tooltip, for devices whose pointer cannot leave. The chart learns nothing of its touches. */
export class CloseButton {
  readonly element: Selection<HTMLElement>;

  constructor(box: Selection<HTMLElement>, close: () => void) {
    const [start, end] = UADetector.isWindowsSurface()
      ? ['pointerdown', 'pointerup']
      : ['touchstart', 'touchend'];
    const finish = (event: Event) => {
      close();
      swallow(event);
    };

    this.element = box
      .append('div', { class: 'v-closeButton', style: 'position:absolute;pointer-events:auto' })
      .on(start, swallow, true)
      .on(end, finish, true);
  }

  /** Centres it on the box's corner, which is given within the popup. */
  draw(corner: { x: number; y: number }, colors: TooltipColors): void {
    const color = colors.closeButtonBorder ?? '#cccccc';

    // Two strips without height, whose bottom border is the stroke, are turned about their middle
    // to form a cross. A further call would append two more, so draw once per button.
    for (const angle of [-45, 45]) {
      this.element.append('div').styles({
        position: 'absolute',
        top: `${(size - borderSize) / 2}px`,
        left: `${(size - forkSize) / 2}px`,
        width: `${forkSize}px`,
        'border-bottom-width': `${borderSize}px`,
        'border-bottom-style': borderStyle,
        'border-bottom-color': color,
        transform: `rotate(${angle}deg)`,
      });
    }
    // With content-box the border lies outside the width, so left takes it off as well: for size
    // 20, border 1 and corner x 100, left is 89, the outer width 22 and the middle 100.
    this.element.styles({
      left: `${corner.x - size / 2 - borderSize}px`,
      top: `${corner.y - size / 2}px`,
      width: `${size}px`,
      height: `${size}px`,
      'box-sizing': 'content-box',
      'border-width': `${borderSize}px`,
      'border-radius': `${size}px`,
      'border-style': borderStyle,
      'border-color': color,
      'background-color': colors.closeButtonBackground ?? '#ffffff',
    });
  }
}

export default CloseButton;

/**
 * For touches, preventDefault also stops the mouse events and the click that a browser sends after
 * them.
 */
function swallow(event: Event): void {
  event.stopPropagation();
  event.preventDefault();
}
