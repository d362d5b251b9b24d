/** Which appointments belong to a day, and which of those a card has room for. */
import type { CalendarAppointment } from '../../../unified/CalendarAppointment.ts';
import { DayDate } from '../../../unified/DayDate.ts';

const dayAgenda = {
  /** Those that touch the day, from its midnight to the next. One that ends as it begins does not. */
  ofDay<Item extends CalendarAppointment>(appointments: Item[], day: DayDate): Item[] {
    const [from, to] = [day, day.plusDays(1)].map((midnight) => +midnight.toLocalJSDate());
    return appointments.filter((appointment) => {
      const span = appointment._getSpan();
      return span && span.start < to && (span.start >= from || span.end > from);
    });
  },

  /** The earliest ones. Today, those that are over give way to those that are to come, if there is no room for all. */
  pickVisible<Item extends CalendarAppointment>(
    ofDay: Item[],
    day: DayDate,
    count: number,
  ): Item[] {
    const now = Date.now();
    const sorted = ofDay.toSorted((one, other) => startOf(one) - startOf(other));
    const over = day.isSame(DayDate.today()) ? sorted.filter((item) => endOf(item) <= now) : [];
    const left = new Set(over.slice(0, Math.max(0, ofDay.length - count)));
    return sorted.filter((item) => !left.has(item)).slice(0, count);
  },

  /** The last one that is going on now, if the day is today. */
  findCurrent<Item extends CalendarAppointment>(visible: Item[], day: DayDate): Item | undefined {
    const now = Date.now();
    return day.isSame(DayDate.today())
      ? visible.findLast((appointment) => startOf(appointment) < now && now < endOf(appointment))
      : undefined;
  },
};

export default dayAgenda;

function startOf(appointment: CalendarAppointment): number {
  return appointment._getSpan()?.start ?? 0;
}

function endOf(appointment: CalendarAppointment): number {
  return appointment._getSpan()?.end ?? 0;
}
