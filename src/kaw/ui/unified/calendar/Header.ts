/*
 * Keeps the state of two arrow buttons, a current-date button and five numbered text buttons as
 * control properties, and turns a click on one of them into its own event. The numbered buttons
 * are read and written through names built from the number, by a getter that the renderer uses
 * too. The renderer gives each button the id suffix that the click handler looks up later, so the
 * suffixes have to stay the same on both sides.
 */
import '../library.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { Control } from '../../core/Control.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import HeaderRenderer from './HeaderRenderer.ts';

export type ButtonNumber = 0 | 1 | 2 | 3 | 4;

export interface HeaderButton {
  visible: boolean;
  text: string;
  additionalText: string;
  ariaLabel: string;
}

/**
 * The static block reads these three while the class is being evaluated, so they must stand above
 * it. The helper at the end of the module can stand below, since function declarations are
 * hoisted.
 */
const TEXT = { type: 'string', defaultValue: '' } as const;
const ON = { type: 'boolean', defaultValue: true } as const;
const OFF = { type: 'boolean', defaultValue: false } as const;

/** The arrows and text buttons above a calendar. It shows what it is given and reports presses. */
export class Header extends Control {
  static {
    declareClass(this, 'kaw.ui.unified.calendar.Header', {
      metadata: {
        library: 'kaw.ui.unified',
        properties: {
          enabledPrevious: ON,
          enabledNext: ON,
          visibleCurrentDateButton: OFF,
          ...buttonProperties(0, OFF),
          ...buttonProperties(1, ON),
          ...buttonProperties(2, ON),
          // of a second month beside the first
          ...buttonProperties(3, OFF, 'hidden'),
          ...buttonProperties(4, OFF, 'hidden'),
        },
        events: {
          pressPrevious: {},
          pressNext: {},
          pressCurrentDate: {},
          pressButton0: {},
          pressButton1: {},
          pressButton2: {},
        },
      },
      renderer: HeaderRenderer,
    });
  }

  constructor(...args: Arguments<Header>) {
    super(...args);
  }

  _getButton(number: ButtonNumber): HeaderButton {
    return {
      visible: this.getProperty(`visibleButton${number}`),
      text: this.getProperty(`textButton${number}`),
      additionalText: this.getProperty(`additionalTextButton${number}`),
      ariaLabel: this.getProperty(`ariaLabelButton${number}`),
    };
  }

  /** Changes the given values only. */
  _setButton(number: ButtonNumber, values: Partial<HeaderButton>): this {
    for (const [name, value] of Object.entries(values)) {
      // The key becomes the start of the property name: text for number 1 is stored as
      // textButton1. A key that is absent from the values leaves its property untouched.
      this.setProperty(`${name}Button${number}`, value);
    }
    return this;
  }

  override onclick(event: ControlEvent): void {
    // A disabled arrow stays in the document and can still be clicked, so its enabled flag is
    // checked here. Text buttons need no flag, because an invisible one is not rendered and has no
    // element to be found.
    const parts: [suffix: string, event: string, reacts: boolean][] = [
      ['prev', 'pressPrevious', this.getEnabledPrevious()],
      ['next', 'pressNext', this.getEnabledNext()],
      ['today', 'pressCurrentDate', this.getVisibleCurrentDateButton()],
      ...[0, 1, 2, 3, 4].map((n): [string, string, boolean] => [`B${n}`, `pressButton${n}`, true]),
    ];
    // Testing with contains lets a click on the icon or a text span inside a button count as a
    // click on that button.
    const pressed = parts.find(
      ([suffix, , reacts]) => reacts && this.getDomRef(suffix)?.contains(event.target),
    );
    if (pressed && !event.isMarked('delayedMouseEvent')) {
      this.fireEvent(pressed[1]);
    }
  }

  /** Keeps the arrow keys from scrolling the page. */
  override onkawnext(event: ControlEvent): void {
    event.preventDefault();
  }
}

export default Header;

function buttonProperties(
  number: ButtonNumber,
  visible: typeof ON | typeof OFF,
  visibility: 'public' | 'hidden' = 'public',
) {
  // Spreading makes a new object for each property, so the visibility is never written into the
  // shared constants.
  return {
    [`visibleButton${number}`]: { ...visible, visibility },
    [`textButton${number}`]: { ...TEXT, visibility },
    [`additionalTextButton${number}`]: { ...TEXT, visibility },
    [`ariaLabelButton${number}`]: { ...TEXT, visibility },
  };
}
