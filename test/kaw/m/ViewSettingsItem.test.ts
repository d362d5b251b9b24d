/*
 * Checks the items of the view settings dialog: their change events, the custom control they hold,
 * and the filter pages they open. The dialog tests work as a user would, pressing rows by their
 * text and flushing the rendering before the next press, because each page shows only after a
 * flush.
 */
import { expect, it, vi } from 'vitest';
import { Text } from '../../../src/kaw/m/Text.ts';
import { ViewSettingsCustomItem } from '../../../src/kaw/m/ViewSettingsCustomItem.ts';
import { ViewSettingsDialog } from '../../../src/kaw/m/ViewSettingsDialog.ts';
import { ViewSettingsFilterItem } from '../../../src/kaw/m/ViewSettingsFilterItem.ts';
import { ViewSettingsItem } from '../../../src/kaw/m/ViewSettingsItem.ts';
import { JSONModel } from '../../../src/kaw/ui/model/json/JSONModel.ts';
import { press } from '../../support/gestures.ts';
import { platform } from '../../support/platform.ts';

it('tells of real changes, and renders nothing for its mark and its count', () => {
  const changes: unknown[] = [];
  const item = new ViewSettingsCustomItem().attachItemPropertyChanged((event) =>
    changes.push([event.getParameter('propertyKey'), event.getParameter('propertyValue')]),
  );
  const invalidate = vi.spyOn(item, 'invalidate');
  // The second setSelected(true) changes nothing and must not fire, which leaves two events for
  // three calls.
  item.setSelected(true).setSelected(true).setFilterCount(1);

  expect(changes).toEqual([
    ['selected', true],
    ['filterCount', 1],
  ]);
  expect(invalidate).not.toHaveBeenCalled();
});

it.each([false, true])(
  'passes a later model on to the custom control (in a list: %s)',
  (isListed) => {
    const text = new Text({ text: '{/name}' });
    // The getter must hand back the very value that was set, so an array stays the same array and
    // a single control is not wrapped in one.
    const customControl = isListed ? [text] : text;
    const item = new ViewSettingsCustomItem({ customControl });
    const dialog = new ViewSettingsDialog({ filterItems: [item] });
    // The model arrives after the text is already held by the item, so its binding resolves only
    // if the dialog passes the model down to it.
    dialog.setModel(new JSONModel({ name: 'Range' }));

    expect(item.getCustomControl()).toBe(customControl);
    expect(text.getText()).toBe('Range');
    dialog.destroy();
    // The custom control belongs to the caller and outlives the dialog.
    expect(text.isDestroyed()).toBe(false);
  },
);

it('shows values that arrive while their page is open, and keeps the choice at its value', async () => {
  const values = (texts: string) => texts.split(' ').map((text) => ({ text }));
  const model = new JSONModel(values('Amber Blue'));
  const template = new ViewSettingsItem({ text: '{text}' });
  const page = new ViewSettingsFilterItem({ text: 'Kind', items: { path: '/', template } });
  const dialog = new ViewSettingsDialog({ filterItems: [page] }).setModel(model).open();
  const pressRow = async (text: string) => {
    // The rows are looked up anew for each press, since opening a page or changing the data puts
    // other rows in the list.
    const rows = [...dialog._getDialog().getDomRef()!.querySelectorAll('li')];
    press(rows.find((row) => row.textContent!.includes(text)));
    await platform.flush();
  };

  await platform.flush();
  await pressRow('Kind');
  await pressRow('Blue');
  // Blue moves from index 1 to index 2. If the choice were kept by position, Cyan would now be
  // selected instead.
  model.setData(values('Pink Cyan Blue'));
  await platform.flush();
  await pressRow('Pink');
  const chosen = page.getItems().filter((item) => item.getSelected());
  // The result follows the order of the items, not that of the presses, and the later choice of
  // Pink adds to Blue rather than replacing it.
  expect(chosen.map((item) => item.getText())).toEqual(['Pink', 'Blue']);
  dialog.destroy();
});

it('goes back to the row of the page that was open', async () => {
  // The test opens the middle one of three rows, so falling back to the first or the last row
  // would be noticed.
  const filterItems = ['Kind', 'Size', 'Age'].map((text) => new ViewSettingsFilterItem({ text }));
  const dialog = new ViewSettingsDialog({ filterItems }).open();
  const pressShown = async (selector: string, text: string) => {
    const shown = [...dialog._getDialog().getDomRef()!.querySelectorAll(selector)];
    press(shown.find((element) => element.textContent!.includes(text)));
    await platform.flush();
  };

  await platform.flush();
  await pressShown('li', 'Size');
  await pressShown('button', 'Back');
  expect(document.activeElement?.textContent).toContain('Size');
  dialog.destroy();
});
