/** Works the business filters as a user does who sees what is cut off or covered. */
import { expect, it } from 'vitest';
import { boxOf, show, useGallery } from './gallery.ts';

useGallery();

it.each([375, 1000])(
  'a target filter selects and deselects a value with a press each, %i wide',
  async (width) => {
    const query = { 'kaw-ui-language': 'de' };
    const page = await show({ cards: ['business-filters'], width, query });
    const germany = page.getByRole('link', { name: 'Germany' });
    const selection = page.getByText(/Ihre Auswahl/);
    // The press makes the name selected, which may change its look, so the width of its text is
    // measured after this and not before.
    await germany.click();
    await expect.poll(() => selection.textContent()).toBe('Ihre Auswahl (1)');
    expect(await germany.evaluate((link) => link.scrollWidth - link.clientWidth)).toBe(0);

    // The link for showing the selection is measured while one value is selected, and has to stay
    // between the left and right sides of the circle.
    const center = await boxOf(page.locator('.kawSuiteUiTFCentralCircle'));
    const text = await boxOf(page.getByRole('link', { name: 'Auswahl anzeigen' }));
    expect([text.left >= center.left, text.right <= center.right]).toEqual([true, true]);
    await germany.click();
    await expect.poll(() => selection.textContent()).toBe('Ihre Auswahl (0)');
  },
);

it('a target filter comes back to a saved selection whenever it is chosen', async () => {
  const page = await show({ cards: ['business-filters'], width: 1000 });
  const selected = page.locator('.kawSuiteUiTFSelection .kawMSLIDiv');
  // France has to be selected before saving, as the saved selection is what both rounds below
  // return to.
  await page.getByRole('link', { name: 'France' }).click();
  await page.getByRole('button', { name: 'Saved selections' }).click();
  await page.getByRole('button', { name: 'Save selection' }).click();

  for (const other of ['Italy', 'Spain']) {
    await page.getByRole('link', { name: other }).click();
    // Waiting for both names makes sure that the added value has arrived. Otherwise the later
    // check for France alone could pass without anything having been taken back.
    await expect.poll(() => selected.allTextContents()).toEqual(['France', other]);
    await page.locator('.kawSuiteUiTFVM .kawMSltLabel').click();
    await page.getByRole('option', { name: 'Selection 1' }).click();
    await expect.poll(() => selected.allTextContents()).toEqual(['France']);
  }
});
