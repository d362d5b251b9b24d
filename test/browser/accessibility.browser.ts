/** Meets the cards as somebody does who can't see them, or has no mouse. */
import axe from 'axe-core';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { findCards } from '../../tools/gallery/serveGallery.ts';
import { THEMES } from '../../tools/styleSheets.ts';
import { show, useGallery } from './gallery.ts';
import { showPage, showView } from './view.ts';

/** Markup that stays as it is, since applications rely on it, or since the tool takes it for something else. */
const KEPT: [rules: string, selector: string, reason: string][] = [
  [
    'aria-input-field-name aria-toggle-field-name aria-required-children',
    '.v-m-root *',
    'a chart is read as a whole, or by the element that its keys have reached',
  ],
  ['aria-prohibited-attr', '.kawSuiteUiCommonsProcessFlowConnection', 'lines say where they lead'],
  [
    'aria-valid-attr-value aria-input-field-name',
    '[id*="-dateRangeSliderInternal-grip"]',
    'it moves among dates, and tells the one where it is',
  ],
  [
    'aria-required-children',
    '.kawSuiteUiCommonsDateRangeScroller [role=list]',
    'it tells the range',
  ],
  [
    'aria-required-children',
    '.kawSuiteUiCommonsTimelineItemUlWrapper',
    'the icon beside an entry tells its kind',
  ],
  ['nested-interactive', '.kawSuiteUiTFShowSelected', 'a text and a button are one stop'],
  [
    'scrollable-region-focusable',
    '.kawSuiteUiCommonsNetworkGraphScroller',
    'arrow keys scroll it through its elements',
  ],
  ['landmark-unique heading-order', '*', 'no application shows all cards below each other'],
  ['label-title-only', '[aria-labelledby]', 'the tool does not see texts for screen readers'],
  ['label-content-name-mismatch', '*', 'names tell first what it is, and then what it shows'],
  ['color-contrast', '.Loading *, [id*=dateRangeSliderInternal-text]', 'it can not be used now'],
];

/**
 * Each entry holds a name, which marks the failures of that popup, and the selector of what opens
 * it. Only the first match is clicked, and the popups are opened one after the other on the same
 * page.
 */
const POPUPS: [name: string, opener: string][] = [
  ['menu of a card', '#contact .kawFCardHeader [id$="-overflowButton"]'],
  ['select list', '#filtered-list .kawMSlt'],
  ['combo box', '#form .kawMComboBox .kawUiIcon'],
  ['calendar', '#form [id^=__picker0] .kawUiIcon'],
  ['clocks', '#form [id^=__picker1] .kawUiIcon'],
  ['ranges', '#paged-list [id^=__range] .kawUiIcon'],
  ['popover of a chart', '#chart-popover .v-datapoint'],
  ['value help', '#business-filters [id$="quadrant0-btn"]'],
];

useGallery();

// Checks the page itself first, then each popup while it is open. The soft expectations note a
// failure and go on, so that one run per theme tells about the page and about all popups.
it.each(THEMES)('tells a screen reader what there is on cards and in popups: %s', async (theme) => {
  const page = await show({ theme, width: 1680 });
  // Evaluating the source as a text defines the global `axe` in the page, which `findFaults` calls
  // there. It has to follow `show`, since a page that is loaded anew would have lost it.
  await page.evaluate(axe.source);
  // Counts the analytical cards that have no data point yet. Without the wait, axe could judge
  // cards whose charts are still to be drawn.
  await expect
    .poll(() => page.locator('.kawFCardAnalyticalContent:not(:has(.v-datapoint))').count())
    .toBe(0);
  await page.getByText('Harbour Timber').first().waitFor();
  expect.soft(await findFaults(page, 'body')).toEqual([]);

  for (const [name, opener] of POPUPS) {
    await page.locator(opener).first().click();
    // The static area can hold several popups, so the last visible one is taken as the one just
    // opened.
    const popup = page.locator('#kaw-ui-static > [data-kaw-ui-popup]:visible').last();
    await popup.waitFor();
    expect.soft(await findFaults(page, '#kaw-ui-static'), name).toEqual([]);
    // Where a dialog holds the focused element, both parts of the selector match. The first in
    // document order is the dialog, as it comes before what it contains.
    const focused = page.locator(':focus, [role=dialog]:has(:focus)').first();
    // Wants a role that is followed by a name of at least one character: `- button "Close"`
    // passes, `- button` does not.
    expect.soft(await focused.ariaSnapshot(), name).toMatch(/^\W+\w+ "./);
    await page.keyboard.press('Escape');
    // Were the popup still on its way out, `last()` could find it again in the next round.
    await popup.waitFor({ state: 'hidden' });
  }
});

// Notes the card of each stop and ends with the first stop that lies in no card, where `closest`
// finds nothing and the id is undefined.
it('leads by Tab through every card, and out at its end', async () => {
  const page = await show({ width: 1680 });
  const stops = new Map<string, number>();
  const next = async () => {
    await page.keyboard.press('Tab');
    // out of the frame of a web page, the focus comes back only after a moment
    await page.waitForFunction(() => document.activeElement !== document.body);
    return page.evaluate(() => document.activeElement?.closest('main > *')?.id);
  };

  // Gives Tab something to reach after the last card. Otherwise the focus could leave the document
  // there, and the wait in `next` would run out.
  await page.evaluate(() => document.body.append(document.createElement('button')));
  await page.locator('body > nav a').last().focus();
  for (let card = await next(); card; card = await next()) {
    stops.set(card, (stops.get(card) ?? 0) + 1);
    // A card that never lets the focus go would keep the loop running for ever. 59 stops in one
    // card pass, the 60th fails.
    expect(stops.get(card), `stops in ${card}`).toBeLessThan(60);
  }
  // A map keeps its keys in the order in which they were first set, so this finds a card that is
  // left out as well as one that is reached in the wrong order.
  expect([...stops.keys()]).toEqual(Object.keys(findCards()));
});

it('says of an input how it is called, and what is wrong with it', async () => {
  const page = await show({ cards: ['adaptive'] });
  await page.getByText('Approve').click();

  // The field is found only if its description holds the error text, so a message that is merely
  // drawn beside it does not suffice.
  const field = page.getByRole('textbox', {
    name: 'Comment',
    description: 'Please give a reason.',
  });
  expect(await field.ariaSnapshot()).toContain('[invalid] [required]');
});

it.each([
  ['link', 'Where Harbour 4', '<Link text="Harbour 4" />'],
  ['button', 'Where Lost', '<ObjectStatus text="Lost" active="true" />'],
  ['img', 'Where Flagged', '<ObjectMarker type="Flagged" />'],
  ['img', 'Where Map', '<Image src="data:," alt="Map" />'],
  ['img', 'Where Avatar AB', '<Avatar initials="AB" />'],
  ['img', 'Where Warning', '<core:Icon src="kaw-icon://alert" />'],
  ['img', 'Where 3 of 5', '<RatingIndicator value="3" displayOnly="true" />'],
] as const)(
  'names what it shows beside its label, in a form and in a table: %s, %s',
  async (role, name, fact) => {
    const page = await showPage();
    await showView(
      page,
      `<f:SimpleForm xmlns:f="kaw.ui.layout.form"><Label text="Where" />${fact}</f:SimpleForm>
    <Table>
      <columns><Column><Text text="Where" /></Column></columns>
      <ColumnListItem>${fact}</ColumnListItem>
    </Table>`,
      {},
    );
    // One match comes from the form and one from the table. With `exact`, a name that lacks the
    // label or tells it twice is not counted.
    expect(await page.locator('#view').getByRole(role, { name, exact: true }).count()).toBe(2);
  },
);

/**
 * Runs axe below the selector and gives a line for each element that breaks a rule, such as
 * `label: <input>`, without those that `KEPT` allows. An empty list means that nothing is left to
 * tell.
 */
async function findFaults(page: Page, selector: string): Promise<string[]> {
  return page.evaluate(
    async ([root, kept]) => {
      // `elementRef` adds the element itself to each node, which `matches` needs below. Elements
      // can not leave the page, so the filtering is done there and only texts come back.
      const { violations } = await (globalThis as unknown as { axe: typeof axe }).axe.run(root, {
        elementRef: true,
      });
      return violations.flatMap(({ id, nodes }) => {
        // Splitting compares whole rule names: an entry for `label-title-only` does not excuse
        // `label`.
        const exceptions = kept.filter(([rules]) => rules.split(' ').includes(id));
        // A node without an element matches no exception, and is therefore reported.
        return nodes
          .filter(({ element }) => !exceptions.some(([, which]) => element?.matches(which)))
          .map(({ html }) => `${id}: ${html}`);
      });
    },
    [selector, KEPT] as const,
  );
}
