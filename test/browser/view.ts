/** Shows a view of a test's own in the page, for what no card of the gallery has. */
import type { Page } from 'playwright-core';
import { show } from './gallery.ts';

interface Openable {
  open(): void;
  openBy(opener: unknown): void;
}

/** A page without cards, for one view after the other. */
export function showPage(): Promise<Page> {
  return show({ cards: [], width: 800 });
}

/** The content of an XML view over a JSON model. The ids of its controls begin with "view--". */
export async function showView(page: Page, content: string, data: object): Promise<void> {
  const definition = `<mvc:View xmlns:mvc="kaw.ui.core.mvc" xmlns:core="kaw.ui.core"
    xmlns:commons="kaw.ui.commons" xmlns="kaw.m">${content}</mvc:View>`;
  await page.evaluate(
    async ([markup, values]) => {
      const XMLView = kaw.ui.requireSync('kaw/ui/core/mvc/XMLView');
      const JSONModel = kaw.ui.requireSync('kaw/ui/model/json/JSONModel');
      kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')?.destroy();
      const view = await XMLView.create({ id: 'view', definition: markup });
      view.setModel(new JSONModel(values)).placeAt(document.querySelector('main')!);
    },
    [definition, data] as const,
  );
  await page.locator('#view').waitFor();
}

export function dataOf(page: Page): Promise<unknown> {
  return page.evaluate(() =>
    kaw.ui.requireSync('kaw/ui/core/Element').getElementById('view')!.getModel()!.getProperty('/'),
  );
}

/** Opens a dialog or another popup of the view that is shown; a popover by its opener. */
export function openById(page: Page, id: string, openerId?: string): Promise<void> {
  return page.evaluate(
    ([name, opener]) => {
      const { getElementById } = kaw.ui.requireSync('kaw/ui/core/Element');
      const popup = getElementById(`view--${name}`) as unknown as Openable;
      if (opener) {
        popup.openBy(getElementById(`view--${opener}`));
      } else {
        popup.open();
      }
    },
    [id, openerId] as const,
  );
}
