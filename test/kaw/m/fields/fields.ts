/** What the tests of fields share. */
import type { InputBase } from '../../../../src/kaw/m/InputBase.ts';
import type { EventProvider } from '../../../../src/kaw/ui/base/EventProvider.ts';
import { Item } from '../../../../src/kaw/ui/core/Item.ts';
import { SeparatorItem } from '../../../../src/kaw/ui/core/SeparatorItem.ts';
import isDisplayed from '../../../../src/kaw/ui/dom/isDisplayed.ts';
import { page, wait } from '../popups/page.ts';

/** The key is the text in lower case. "#" begins a group, "-" a disabled item. */
export function itemsOf(...texts: string[]): Item[] {
  return texts.map((given) => {
    const text = given.replace(/^[#-]/, '');
    return given.startsWith('#')
      ? new SeparatorItem({ text })
      : new Item({ text, key: text.toLowerCase(), enabled: given === text });
  });
}

export const boundItems = () => ({
  path: '/items',
  template: new Item({ key: '{key}', text: '{text}' }),
});

export const entries = (...texts: string[]) =>
  texts.map((text) => ({ key: text.toLowerCase(), text }));

/** Each event as it is fired: its name, and the value or the text of the item that it carries. */
export function listen(source: EventProvider, ...names: string[]): string[] {
  const log: string[] = [];
  for (const name of names) {
    source.attachEvent(name, (event) => {
      const carried =
        event.getParameter('selectedItem')?.getText() ??
        event.getParameter('value') ??
        event.getParameter('suggestValue');
      log.push(`${name} ${carried ?? ''}`.trim());
    });
  }
  return log;
}

/** What browsers and password managers do in fields that the user has not visited. */
export function fillIn(field: InputBase, text: string): void {
  const inner = field._getInner()!;
  inner.value = text;
  for (const name of ['input', 'change']) {
    inner.dispatchEvent(new Event(name, { bubbles: true }));
  }
}

/** The text of a field, with its selected part in brackets. */
export function shown(field: InputBase): string {
  const { value, selectionStart, selectionEnd } = field._getInner()!;
  const [start, end] = [selectionStart ?? 0, selectionEnd ?? 0];
  return start === end
    ? value
    : `${value.slice(0, start)}[${value.slice(start, end)}]${value.slice(end)}`;
}

export const textsOf = (selector: string) =>
  [...document.querySelectorAll(selector)].map((element) => element.textContent);

/** Lets a chain of zero timers run, with the renderings between them. */
export async function settle(): Promise<void> {
  for (let turn = 0; turn < 4; turn++) {
    await wait(1);
  }
}

export async function leave(): Promise<void> {
  page.opener.focus();
  await settle();
}

/** The rows that an open popup shows. */
export const options = () =>
  [...document.querySelectorAll('.kawMSuggestionsPopover .kawMLIB')]
    .filter((row) => isDisplayed(row))
    .map((row) => row.textContent);
