/*
 * Checks what the legend of a planning calendar renders for its two groups and which text it finds
 * for the type of an item. Both tests go through create, which gives a day and an appointment
 * entry the same Type01, so that a lookup in the wrong group yields the wrong text.
 */
import { beforeEach, expect, it } from 'vitest';
import { PlanningCalendarLegend } from '../../../src/kaw/m/PlanningCalendarLegend.ts';
import type { Settings } from '../../../src/kaw/ui/base/declared.ts';
import { CalendarAppointment } from '../../../src/kaw/ui/unified/CalendarAppointment.ts';
import { CalendarLegendItem } from '../../../src/kaw/ui/unified/CalendarLegendItem.ts';
import { show, startPage } from '../../support/testControls.ts';

beforeEach(startPage);

const create = (settings: Settings<PlanningCalendarLegend> = {}) =>
  new PlanningCalendarLegend({
    standardItems: [],
    items: [new CalendarLegendItem({ text: 'Holiday', type: 'Type01' })],
    appointmentItems: [new CalendarLegendItem({ text: 'Visit', type: 'Type01' })],
    ...settings,
  });

it.each([
  [{}, 'Calendar - Holiday Appointments - Visit'],
  [{ itemsHeader: '', appointmentItemsHeader: '' }, 'Holiday - Visit'],
])('heads its groups with %j', async (settings, expected) => {
  await show(create(settings));
  const entries = document.querySelectorAll('[role="listitem"]');
  // An entry without text counts as '-': one follows each header, and with both headers empty a
  // single one still parts the groups.
  expect(Array.from(entries, (entry) => entry.textContent || '-').join(' ')).toBe(expected);
});

it('names the type of an appointment apart from that of a day', () => {
  const legend = create();
  const items = [
    new CalendarAppointment({ type: 'Type01' }),
    { type: 'Type01' },
    { type: 'Type02' },
  ];
  // No entry has Type02, so the type itself comes back as the name.
  const names = items.map((item) => PlanningCalendarLegend.findLegendItemForItem(legend, item));
  expect(names).toEqual(['Visit', 'Holiday', 'Type02']);
});
