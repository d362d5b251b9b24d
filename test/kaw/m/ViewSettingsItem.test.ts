import { expect, it, vi } from 'vitest';
import { Text } from '../../../src/kaw/m/Text.ts';
import { ViewSettingsCustomItem } from '../../../src/kaw/m/ViewSettingsCustomItem.ts';
import { ViewSettingsDialog } from '../../../src/kaw/m/ViewSettingsDialog.ts';
import { JSONModel } from '../../../src/kaw/ui/model/json/JSONModel.ts';

it('tells of real changes, and renders nothing for its mark and its count', () => {
  const changes: unknown[] = [];
  const item = new ViewSettingsCustomItem().attachItemPropertyChanged((event) =>
    changes.push([event.getParameter('propertyKey'), event.getParameter('propertyValue')]),
  );
  const invalidate = vi.spyOn(item, 'invalidate');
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
    const customControl = isListed ? [text] : text;
    const item = new ViewSettingsCustomItem({ customControl });
    const dialog = new ViewSettingsDialog({ filterItems: [item] });
    dialog.setModel(new JSONModel({ name: 'Range' }));

    expect(item.getCustomControl()).toBe(customControl);
    expect(text.getText()).toBe('Range');
    dialog.destroy();
    expect(text.isDestroyed()).toBe(false);
  },
);
