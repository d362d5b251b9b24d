/*
 * Lets an appointment in a card be pressed by tap or by the enter event. Both end in _firePress,
 * which does nothing unless clickable is set, and otherwise marks the element for a moment and
 * fires press. The timer that ends the mark is created at the first press and stopped on exit.
 */
import './library.ts';
import { Timers } from '../base/util/Timers.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { CalendarAppointment } from '../ui/unified/CalendarAppointment.ts';

const PRESSED_CLASS = 'kawUiCalendarAppSel';
/** In milliseconds. */
const PRESSED_TIME = 180;

/** An appointment of a calendar card, which can be pressed. */
export class CalendarAppointmentInCard extends CalendarAppointment {
  static {
    declareClass(this, 'kaw.f.CalendarAppointmentInCard', {
      metadata: {
        library: 'kaw.f',
        properties: { clickable: { type: 'boolean', defaultValue: false } },
        events: { press: {} },
      },
    });
  }

  declare _timers: Timers | undefined;

  constructor(...args: Arguments<CalendarAppointmentInCard>) {
    super(...args);
  }

  override exit(): void {
    super.exit();
    this._timers?.stopAll();
  }

  override ontap(): void {
    this._firePress();
  }

  override onkawenter(): void {
    this._firePress();
  }

  _firePress(): void {
    if (this.getClickable()) {
      // Without a DOM element the marking is skipped, but press is still fired below.
      this.getDomRef()?.classList.add(PRESSED_CLASS);
      this._timers ??= new Timers();
      // The callback looks the element up anew, because a rendering within the 180 ms may have
      // replaced it.
      this._timers.restart(
        'pressed',
        () => this.getDomRef()?.classList.remove(PRESSED_CLASS),
        PRESSED_TIME,
      );
      this.firePress();
    }
  }
}

export default CalendarAppointmentInCard;
