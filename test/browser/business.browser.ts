/** The business controls in the hands of a user, who sees what is cut off, covered or out of reach. */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { answerBatch } from '../../tools/steady/answerBatch.ts';
import { createFileShares, type Entry, METADATA } from '../support/fileShareService.ts';
import { boxOf, holdsFocus, show, useGallery } from './gallery.ts';
import { showPage, showView } from './view.ts';

useGallery();

// Runs once on a narrow and once on a wide window, as room for the texts depends on the width.
it.each([375, 1000])(
  'a target filter selects and deselects a value with a press each, %i wide',
  async (width) => {
    const query = { 'kaw-ui-language': 'de' };
    const page = await show({ cards: ['business-filters'], width, query });
    const germany = page.getByRole('link', { name: 'Germany' });
    const selection = page.getByText(/Ihre Auswahl/);
    // Counting does not wait for elements, so the four boxes for the columns must be there as soon
    // as the gallery is shown.
    expect(await page.getByRole('combobox', { name: 'Spalte' }).count()).toBe(4);
    await germany.click();
    // The count is polled, since the page may update it a moment after the press has returned.
    await expect.poll(() => selection.textContent()).toBe('Ihre Auswahl (1)');
    // A link whose text is wider than its box has a scroll width above its client width, so a
    // difference of 0 means that the name is not cut off.
    expect(await germany.evaluate((link) => link.scrollWidth - link.clientWidth)).toBe(0);

    const center = await boxOf(page.locator('.kawSuiteUiTFCentralCircle'));
    const text = await boxOf(page.getByRole('link', { name: 'Auswahl anzeigen' }));
    // Comparing two answers as a list shows in a failure which side the text sticks out of.
    // Heights are left out here.
    expect([text.left >= center.left, text.right <= center.right]).toEqual([true, true]);
    await germany.click();
    await expect.poll(() => selection.textContent()).toBe('Ihre Auswahl (0)');
  },
);

it('a target filter comes back to a saved selection whenever it is chosen', async () => {
  const page = await show({ cards: ['business-filters'], width: 1000 });
  const selected = page.locator('.kawSuiteUiTFSelection .kawMSLIDiv');
  await page.getByRole('link', { name: 'France' }).click();
  await page.getByRole('button', { name: 'Saved selections' }).click();
  await page.getByRole('button', { name: 'Save selection' }).click();

  // The second round is the one that matters: "Selection 1" has been chosen before, and choosing
  // it again must still drop what was added since. The list goes from France to France and Italy,
  // back to France, then to France and Spain, and back again.
  for (const other of ['Italy', 'Spain']) {
    await page.getByRole('link', { name: other }).click();
    await expect.poll(() => selected.allTextContents()).toEqual(['France', other]);
    await page.locator('.kawSuiteUiTFVM .kawMSltLabel').click();
    await page.getByRole('option', { name: 'Selection 1' }).click();
    await expect.poll(() => selected.allTextContents()).toEqual(['France']);
  }
});

// A row holds the name for the title, the content of the view, the selector of a drawn part, and
// the selector of the room in which that part has to lie.
it.each([
  [
    'a target filter',
    `<s:TargetFilter xmlns:s="kaw.suite.ui.commons" entitySet="Sales">
      <s:columns><s:TargetFilterColumn path="Country" title="Country" /></s:columns>
      <s:measureColumn><s:TargetFilterMeasureColumn path="Count" /></s:measureColumn>
    </s:TargetFilter>`,
    '.kawSuiteUiTFLine',
    '.kawSuiteUiTFQuadrant.Quad0',
  ],
  [
    'an image editor',
    `<e:ImageEditorContainer xmlns:e="kaw.suite.ui.commons.imageeditor">
      <e:ImageEditor src="/specimens/image-editor/harbour.jpg" />
    </e:ImageEditorContainer>`,
    '.kawSuiteUiCommonsImageEditor canvas',
    '.kawSuiteUiCommonsImageEditor',
  ],
])('%s that is hidden at first is laid out when it shows', async (_name, content, part, room) => {
  const page = await showPage();
  const data = { Sales: [{ Country: 'Germany', Count: 9 }] };
  // The part must lie within its room on four sides. The top is compared strictly, so two empty
  // boxes at the origin do not pass: 0 > 0 is false, though the other three comparisons would
  // hold.
  const isLaidOut = async () => {
    const [inner, outer] = [await boxOf(page.locator(part)), await boxOf(page.locator(room))];
    const isInside = inner.left >= outer.left && inner.right <= outer.right;
    return isInside && inner.top > outer.top && inner.bottom <= outer.bottom;
  };

  await showView(page, `<Panel headerText="More" expandable="true">${content}</Panel>`, data);
  // Waiting for "attached" asks for the element in the document without asking that it can be
  // seen, which it cannot be before the panel is opened.
  await page.locator(part).waitFor({ state: 'attached' });
  await page.getByRole('button', { name: 'More' }).click();
  await expect.poll(isLaidOut).toBe(true);

  // the page may hide it too, which nothing is rendered for
  const style = await page.addStyleTag({ content: '.later { display: none }' });
  // The style has to be in the page before this view, or the content would be visible when it is
  // first rendered and the case would not be tested.
  await showView(page, `<Text text="Page" /><VBox class="later">${content}</VBox>`, data);
  await page.locator(part).waitFor({ state: 'attached' });
  // Taking the style away shows the content without a call to a control, so the control has to
  // notice by itself that it has got a size.
  await style.evaluate((element) => element.parentNode!.removeChild(element));
  await expect.poll(isLaidOut).toBe(true);
});

it('a slider for dates shows the whole date above a grip, as "12 de jun. de 2026"', async () => {
  const page = await show({ cards: [], width: 800, query: { 'kaw-ui-language': 'pt' } });
  await showView(page, '<s:DateRangeSlider xmlns:s="kaw.suite.ui.commons" width="24rem" />', {});
  const bubble = page.locator('.kawSuiteUiCommonsDateRangeSliderBubble').first();
  expect(await holdsText(bubble, bubble.locator('bdi'))).toBe(true);
});

it('the time filter of a timeline shows the whole first date, as "23 de septiembre de 2026"', async () => {
  const page = await show({ cards: [], width: 800, query: { 'kaw-ui-language': 'es' } });
  // Braces without a dollar sign are plain text to the template string. They reach the view as
  // bindings to the log that is handed over with it.
  const timeline = `<s:Timeline xmlns:s="kaw.suite.ui.commons" content="{/log}">
    <s:TimelineItem title="Weighed" dateTime="{at}" />
  </s:Timeline>`;
  // Noon in UTC falls on the same calendar day in zones less than twelve hours away, so the
  // expected date does not hang on where the test runs.
  const log = ['2026-09-23', '2026-12-02'].map((day) => ({ at: `${day}T12:00:00Z` }));
  await showView(page, timeline, { log });
  await page.getByRole('button', { name: 'Filter' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByText('Time range').click();
  await dialog.locator('.kawMSltLabel').click();
  // Without the exact match, another option that merely contains "day" could be found too.
  await page.getByRole('option', { name: 'Day', exact: true }).click();
  expect(await holdsText(dialog, dialog.getByText('23 de septiembre de 2026'))).toBe(true);
});

/** Whether all of the text lies between the sides of the element. */
async function holdsText(element: Locator, text: Locator): Promise<boolean> {
  // A range measures the text itself, where the box of its element could be narrower than the text
  // that runs out of it. The rectangle is turned into a plain object so that its numbers get from
  // the page to the test.
  const inner = await text.evaluate((it) => {
    const range = document.createRange();
    range.selectNodeContents(it);
    return range.getBoundingClientRect().toJSON();
  });
  const outer = await boxOf(element);
  // Text that is not rendered has a width of 0 and would otherwise count as held if its position
  // happened to fit.
  return inner.width > 0 && inner.left >= outer.left && inner.right <= outer.right;
}

it('the open search of notes leaves the tags of a new note in reach', async () => {
  const page = await show({ cards: ['notes'], width: 375 });
  await page.getByRole('button', { name: 'Search in the notes' }).click();
  const tags = page.locator('[id$="feeder-tag-button"]');
  await page.getByRole('searchbox').fill('offer');
  // A click waits until the button would really receive it, so this step runs into its timeout if
  // the open search covers the button.
  await tags.click();
  await page.getByPlaceholder('Tags').waitFor();
});

/** Opens a picker over a share with these entries. */
async function pickFile(page: Page, entries: Entry[]): Promise<void> {
  const { respond } = createFileShares(entries);
  // The route has to stand before the picker opens, as its first requests go out then. A request
  // with a body is answered as a batch from the entries. One without a body gets the metadata, and
  // as there are no headers in that case, spreading them adds nothing.
  await page.route('**/files/**', async (route) => {
    const batch = route.request().postData();
    const { headers, body } = batch ? await answerBatch(batch, respond) : { body: METADATA };
    await route.fulfill({
      body: String(body),
      headers: { 'odata-version': '4.0', ...(headers as Record<string, string>) },
    });
  });
  await page.evaluate(() => {
    const CloudFilePicker = kaw.ui.requireSync('kaw/suite/ui/commons/CloudFilePicker');
    new CloudFilePicker({ serviceUrl: '/files/' }).open();
  });
}

it.each([375, 1000])('a file picker shows names beside their icons, %i wide', async (width) => {
  const page = await show({ cards: [], width });
  await pickFile(page, [
    { id: 'a', name: 'Photos', parent: 'Root', kind: 'folder' },
    { id: 'b', name: 'Harbour at sunset seen from the lighthouse.jpg', parent: 'a', size: '9000' },
  ]);
  // The text may be a part of the name, so "Harbour" is enough to find the long one.
  const row = (name: string) => page.getByRole('row').filter({ hasText: name });
  const edgesOf = async (name: string) => {
    const icon = await boxOf(row(name).locator('.kawUiIcon'));
    const text = await boxOf(row(name).locator('.kawMText').first());
    return { start: icon.left - (await boxOf(row(name))).left, gap: text.left - icon.right };
  };
  await row('Photos').waitFor();
  const folder = await edgesOf('Photos');
  // The icon has to begin within 30 pixels of the row's left edge, and a gap below 0 would mean
  // that the name runs into the icon.
  expect([folder.start < 30, folder.gap >= 0]).toEqual([true, true]);

  // Opening the folder by keyboard replaces the rows, which is why the focus is looked for in the
  // grid at the end: it must not be lost with the row that had it.
  await row('Photos').focus();
  await page.keyboard.press('Enter');
  await row('Harbour').waitFor();
  expect((await edgesOf('Harbour')).gap).toBeGreaterThanOrEqual(0);
  await expect.poll(() => holdsFocus(page.getByRole('grid'))).toBe(true);
});
