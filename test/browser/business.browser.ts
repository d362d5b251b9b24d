/** The business controls in the hands of a user, who sees what is cut off, covered or out of reach. */
import { expect, it } from 'vitest';
import { boxOf, show, useGallery } from './gallery.ts';
import { showPage, showView } from './view.ts';

useGallery();

it.each([375, 1000])(
  'a target filter selects and deselects a value with a press each, %i wide',
  async (width) => {
    const query = { 'kaw-ui-language': 'de' };
    const page = await show({ cards: ['business-filters'], width, query });
    const germany = page.getByRole('link', { name: 'Germany' });
    const selection = page.getByText(/Ihre Auswahl/);
    await germany.click();
    await expect.poll(() => selection.textContent()).toBe('Ihre Auswahl (1)');
    expect(await germany.evaluate((link) => link.scrollWidth - link.clientWidth)).toBe(0);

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
  await page.getByRole('link', { name: 'France' }).click();
  await page.getByRole('button', { name: 'Saved selections' }).click();
  await page.getByRole('button', { name: 'Save selection' }).click();

  for (const other of ['Italy', 'Spain']) {
    await page.getByRole('link', { name: other }).click();
    await expect.poll(() => selected.allTextContents()).toEqual(['France', other]);
    await page.locator('.kawSuiteUiTFVM .kawMSltLabel').click();
    await page.getByRole('option', { name: 'Selection 1' }).click();
    await expect.poll(() => selected.allTextContents()).toEqual(['France']);
  }
});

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
  const isLaidOut = async () => {
    const [inner, outer] = [await boxOf(page.locator(part)), await boxOf(page.locator(room))];
    const isInside = inner.left >= outer.left && inner.right <= outer.right;
    return isInside && inner.top > outer.top && inner.bottom <= outer.bottom;
  };

  await showView(page, `<Panel headerText="More" expandable="true">${content}</Panel>`, data);
  await page.locator(part).waitFor({ state: 'attached' });
  await page.getByRole('button', { name: 'More' }).click();
  await expect.poll(isLaidOut).toBe(true);

  // the page may hide it too, which nothing is rendered for
  const style = await page.addStyleTag({ content: '.later { display: none }' });
  await showView(page, `<Text text="Page" /><VBox class="later">${content}</VBox>`, data);
  await page.locator(part).waitFor({ state: 'attached' });
  await style.evaluate((element) => element.parentNode!.removeChild(element));
  await expect.poll(isLaidOut).toBe(true);
});
