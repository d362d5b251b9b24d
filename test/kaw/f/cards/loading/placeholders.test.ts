/*
 * Renders the placeholders of loading cards and counts their blocks by CSS class. Each case names
 * the classes it cares about and how many elements it expects; countBlocks places the control in a
 * container of its own, waits for the rendering, counts and destroys it. The object placeholder
 * depends on the room it is given, so its test dictates the size instead of passing settings.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { CalendarPlaceholder } from '../../../../../src/kaw/f/cards/loading/CalendarPlaceholder.ts';
import { ListPlaceholder } from '../../../../../src/kaw/f/cards/loading/ListPlaceholder.ts';
import { ObjectPlaceholder } from '../../../../../src/kaw/f/cards/loading/ObjectPlaceholder.ts';
import type { PlaceholderBase } from '../../../../../src/kaw/f/cards/loading/PlaceholderBase.ts';
import { TablePlaceholder } from '../../../../../src/kaw/f/cards/loading/TablePlaceholder.ts';
import { TimelinePlaceholder } from '../../../../../src/kaw/f/cards/loading/TimelinePlaceholder.ts';
import Geometry from '../../../../../src/kaw/ui/dom/Geometry.ts';
import { platform } from '../../../../support/platform.ts';

afterEach(() => vi.restoreAllMocks());

/** How many elements have each class, given without its prefix "kawFCard". */
async function countBlocks(placeholder: PlaceholderBase, classes: string[]) {
  const container = document.body.appendChild(document.createElement('div'));
  placeholder.placeAt(container);
  await platform.flush();
  // Counted before the control is destroyed, since that takes its elements out of the container.
  const counts = classes.map((name) => [
    name,
    container.querySelectorAll(`.kawFCard${name}`).length,
  ]);
  placeholder.destroy();
  return Object.fromEntries(counts);
}

// Controls are made by functions, so that none exists before its own test runs. A table has one
// row more than minItems: 2 items and 3 columns give 3 × 3 = 9 cells. A timeline draws lines
// between its items, so 3 items have 2. A count of 0 states that a block must be absent.
it.each<[string, () => PlaceholderBase, Record<string, number>]>([
  [
    'list with attributes',
    () =>
      new ListPlaceholder({
        minItems: 3,
        hasIcon: true,
        hasDescription: true,
        attributesLength: 2,
      }),
    {
      ListPlaceholderImg: 3,
      ListPlaceholderRowCombined: 3,
      ListPlaceholderRow: 9,
      ListPlaceholderAttr: 9,
    },
  ],
  [
    'list with description and chart',
    () => new ListPlaceholder({ minItems: 1, hasDescription: true, hasChart: true }),
    { ListPlaceholderRow: 3, ListPlaceholderAttr: 0 },
  ],
  [
    'table',
    () => new TablePlaceholder({ minItems: 2, columns: 3 }),
    { TablePlaceholderColumns: 9 },
  ],
  [
    'table of one column',
    () => new TablePlaceholder({ minItems: 2, columns: 1 }),
    { TablePlaceholderItem: 3, TablePlaceholderColumns: 0 },
  ],
  ['nothing to show', () => new TablePlaceholder({ hasContent: false }), { ContentPlaceholder: 0 }],
  [
    'timeline',
    () => new TimelinePlaceholder({ minItems: 3, item: {} }),
    { TimelinePlaceholderLine: 2, TimelinePlaceholderRow40: 3 },
  ],
  [
    'calendar',
    () => new CalendarPlaceholder({ minItems: 3, maxLegendItems: 2, item: { text: 'a' } }),
    { ListPlaceholderLegendItem: 2, ListPlaceholderTextRow: 3, ListPlaceholderRow: 3 },
  ],
])('%s', async (_, create, expected) => {
  // The keys of the expected object choose what is counted, so other classes in the markup don't
  // matter.
  expect(await countBlocks(create(), Object.keys(expected))).toEqual(expected);
});

it('an object placeholder fills the room that it has', async () => {
  // The measured box is fixed at 500 by 160, which makes the counts below independent of the
  // layout of the test page.
  vi.spyOn(Geometry, 'boxOf').mockReturnValue({ x: 0, y: 0, width: 500, height: 160 });
  const expected = {
    ObjectPlaceholderColumn: 2,
    ObjectPlaceholderGroupFirstRow: 6,
    ObjectPlaceholderGroupLastRow: 2,
  };

  expect(await countBlocks(new ObjectPlaceholder(), Object.keys(expected))).toEqual(expected);
});
