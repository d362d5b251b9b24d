/** Every card in both looks. The pictures go to images/browser/: look at them after a change of style. */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { findCards } from '../../tools/gallery/serveGallery.ts';
import { THEMES } from '../../tools/styleSheets.ts';
import { screenshot, show, useGallery } from './gallery.ts';

useGallery();

const showings = THEMES.flatMap((theme) => [320, 1680].map((width) => ({ theme, width })));

it.each(showings)(
  'shows all cards legibly and within their width: $theme, $width',
  async (showing) => {
    const page = await show(showing);
    await expect
      .poll(() => page.locator('.kawFCardAnalyticalContent:not(:has(.v-datapoint))').count())
      .toBe(0);
    await page.getByText('Harbour Timber').first().waitFor();
    await page.frameLocator('#web-page iframe').getByText('Lentil soup').waitFor();

    expect(await page.locator('.kawFCard').count()).toBe(Object.keys(findCards()).length);
    expect(await idsOfCardsWith(page, '.kawUiIntBlockingMsg')).toEqual(['no-data']);
    await expect.poll(() => page.evaluate(findCutOff)).toEqual([]);
    await expect.poll(() => page.evaluate(findFaintTexts)).toEqual([]);
    await screenshot(page, `${showing.theme}-${showing.width}`, true);
  },
);

it('shows placeholders in place of the content', async () => {
  const page = await show({ width: 1680, query: { loading: '' } });

  await expect
    .poll(() => idsOfCardsWith(page, '.kawFCardLoadingShimmer:visible'))
    .toHaveLength(Object.keys(findCards()).length);
  await screenshot(page, 'loading', true);
});

it('changes the look of cards that are shown, their charts included', async () => {
  const page = await show({ cards: ['column', 'adaptive', 'list'] });
  await page.locator('.v-datapoint').first().waitFor();
  const background = () =>
    page.locator('#list .kawFCard').evaluate((card) => getComputedStyle(card).backgroundColor);
  const light = await background();

  await page.evaluate(`kaw.ui.requireSync('kaw/ui/core/Theming').setTheme('kaw_pellam_dark')`);
  await expect.poll(background).not.toBe(light);
  await expect.poll(() => page.evaluate(findFaintTexts)).toEqual([]);
});

it('lays cards out from right to left', async () => {
  const page = await show({ width: 1680, query: { 'kaw-ui-rtl': 'true' } });

  expect(await page.locator('html').getAttribute('dir')).toBe('rtl');
  await expect.poll(() => page.evaluate(findCutOff)).toEqual([]);
  await screenshot(page, 'right-to-left', true);
});

function idsOfCardsWith(page: Page, selector: string): Promise<string[]> {
  const cards = page.locator('ui-integration-card', { has: page.locator(selector) });
  return cards.evaluateAll((elements) => elements.map(({ id }) => id));
}

// these run in the page

/** The cards that reach out of the window, whose content is wider than they are, or whose chart is cut. */
function findCutOff(): string[] {
  const isCut = (card: Element) => {
    const { left, right } = card.getBoundingClientRect();
    const parts = [...card.querySelectorAll('.kawFCardHeader, .kawFCardContent, .kawFCardFooter')];
    const [drawing, picture] = ['.v-background-body', '.v-m-root'].map(
      (selector) => card.querySelector(selector)?.getBoundingClientRect().height ?? 0,
    );
    return (
      left < 0 ||
      right > innerWidth ||
      parts.some((part) => part.scrollWidth > part.clientWidth + 1) ||
      Math.abs(drawing - picture) > 1
    );
  };
  return [...document.querySelectorAll('ui-integration-card')].filter(isCut).map(({ id }) => id);
}

/** The texts with less than the contrast of 4.5 that small type needs. Icons and those on a chart's shapes are left out. */
function findFaintTexts(): string[] {
  const luminanceOf = (color: string) => {
    const [red, green, blue] = color
      .match(/[\d.]+/g)!
      .map((part) => ((Number(part) / 255 + 0.055) / 1.055) ** 2.4);
    return 0.2126 * red + 0.7152 * green + 0.0722 * blue + 0.05;
  };
  const backgroundOf = (element: Element): string => {
    const color = getComputedStyle(element).backgroundColor;
    return color.startsWith('rgba') && element.parentElement
      ? backgroundOf(element.parentElement)
      : color;
  };
  const isFaint = (element: Element) => {
    const { fill, color } = getComputedStyle(element);
    const ratio =
      luminanceOf(element instanceof SVGElement ? fill : color) /
      luminanceOf(backgroundOf(element));
    return Math.max(ratio, 1 / ratio) < 4.5;
  };

  const others = ['.v-datalabel *', '.v-treemapdatalabel', 'title', 'desc'];
  const icons = ['[class*="GraphIcon"]', '[class*="GraphIcon"] *'];
  return [...document.querySelectorAll(`.kawFCard :not(${[...others, ...icons].join()})`)]
    .filter((element) => element.childElementCount === 0 && element.textContent?.trim())
    .filter((element) => element.checkVisibility() && isFaint(element))
    .map((element) => `${element.closest('ui-integration-card')!.id}: ${element.textContent}`);
}
