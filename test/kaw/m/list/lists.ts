/** Lists and tables for tests, on a device with a keyboard. */
import { afterEach, beforeEach, vi } from 'vitest';
import { List } from '../../../../src/kaw/m/List.ts';
import type { ListBase } from '../../../../src/kaw/m/ListBase.ts';
import { StandardListItem } from '../../../../src/kaw/m/StandardListItem.ts';
import type { Settings } from '../../../../src/kaw/ui/base/declared.ts';
import ElementRegistry from '../../../../src/kaw/ui/core/ElementRegistry.ts';
import Device from '../../../../src/kaw/ui/Device.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import type { Sorter } from '../../../../src/kaw/ui/model/Sorter.ts';
import { nextRendering, show } from '../../../support/testControls.ts';

beforeEach(() => {
  Device.system.desktop = true;
  if (!document.getElementById('area')) {
    document.body.insertAdjacentHTML('beforeend', '<div id="area"></div>');
  }
});

// the shared hidden texts stay, as they do in the app
afterEach(async () => {
  ElementRegistry.filter((element) => element.getParent()?.getId() === 'area').forEach(
    (element) => {
      element.destroy();
    },
  );
  await nextRendering();
  vi.restoreAllMocks();
});

/** One entry for each word; its first letter is its group. */
export const entriesOf = (names: string) =>
  names.split(' ').map((name) => ({ name, group: name[0] }));

export async function boundList(names: string, settings: Settings<List> = {}, sorter?: Sorter) {
  const model = new JSONModel(entriesOf(names));
  const template = new StandardListItem({ title: '{name}' });
  const list = new List('list', {
    items: { path: '/', template, templateShareable: false, sorter },
    ...settings,
  });
  await show(list.setModel(model));
  return { list, model };
}

/** What the document shows of each row. */
export const shownIn = (list: ListBase) =>
  Array.from(list.getItemsContainerDomRef()!.children, (row) => row.textContent).join(' ');

export const selectedIn = (list: ListBase) =>
  Array.from(list.getDomRef()!.querySelectorAll('.kawMLIBSelected'), (row) => row.textContent).join(
    ' ',
  );

export const focusedId = () => document.activeElement?.id;

/** The text that screen readers say for what has the focus. */
export const announced = () =>
  document.getElementById(
    document.activeElement!.getAttribute('aria-labelledby')!.split(' ').at(-1)!,
  )!.textContent;

/** Gives elements boxes by their ids; all others have none. */
export function giveBoxes(
  boxes: Record<string, { y?: number; width?: number; height?: number }>,
): void {
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (this: Element) {
    return { x: 0, y: 0, width: 0, height: 0, ...boxes[this.id] } as DOMRect;
  });
}
