/*
 * Follows the dialogs and menus that cards open, through real presses and keys on the rendered
 * page. A test shows an opener card, presses an element found by its text, and then checks the
 * dialog, the child card inside it and where the focus lands. The child hangs among the dependents
 * of its opener, which is how tests reach it and why it must go when the dialog closes or the
 * opener is destroyed.
 */
import { describe, expect, it, vi } from 'vitest';
import Supportability from '../../../../../src/kaw/ui/core/Supportability.ts';
import { Host } from '../../../../../src/kaw/ui/integration/Host.ts';
import { Manifest } from '../../../../../src/kaw/ui/integration/util/Manifest.ts';
import type { Card } from '../../../../../src/kaw/ui/integration/widgets/Card.ts';
import { key, press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { flush, own, useDevice } from '../../../m/popups/page.ts';
import { BASE, entries, linesOf, manifestOf, show } from './cards.ts';

const dialog = () => document.querySelector('.kawMDialog');
const data = { json: entries('a', 'b', 'c') };

function findText(text: string, scope: Element | null = document.body): Element | undefined {
  // Descendants follow their ancestors in document order, so for a text nested in several wrappers
  // the last match is the innermost one. Texts meant for screen readers are passed over, and a
  // missing scope gives undefined.
  return [...(scope?.querySelectorAll('*') ?? [])].findLast(
    (element) => element.textContent === text && !element.closest('.kawUiInvisibleText'),
  );
}

async function use(element: Element | null | undefined): Promise<Element | null> {
  press(element);
  // The button is looked up before the flush, because the press may remove the element from the
  // page. Callers compare it later with the focused element.
  const focused = element?.closest('button') ?? null;
  await flush();
  return focused;
}

/**
 * Works while the dialog is open; without a dependent the lookup throws.
 */
function childOf(card: Card): Card {
  return card
    .getDependents()[0]
    .findElements(false, (element) => element.isA('kaw.ui.integration.widgets.Card'))[0] as Card;
}

describe.each(['desktop', 'phone'] as const)('on a %s', (kind) => {
  it('the header menu runs an action, and gives the focus back after the card that this opens', async () => {
    useDevice(kind);
    const manifest = manifestOf({ header: { title: 'Child' }, content: { data } });
    const host = own(new Host());
    // The braces in the text must be shown literally and not read as a binding.
    host.getActions = () => [
      { type: 'ShowCard', text: 'Open {it}', parameters: { manifest, showCloseButton: true } },
    ];
    const card = await show(manifestOf({ header: { title: 'Orders' }, content: { data } }), {
      host,
    });

    const button = await use(card.getDomRef()?.querySelector('[id$="overflowButton"]'));
    key('ESCAPE');
    await flush();
    // Escape closes the menu without running the action, and the focus returns to the button that
    // opened it.
    expect([findText('Open {it}'), document.activeElement]).toEqual([undefined, button]);

    await use(button);
    await use(findText('Open {it}'));
    const child = childOf(card);
    expect([linesOf(child), dialog()?.contains(document.activeElement)]).toEqual([
      ['a', 'b', 'c'],
      true,
    ]);
    await use(findText('Close', dialog()));
    expect([child.isDestroyed(), card.getDependents(), dialog()]).toEqual([true, [], null]);
    // The pressed menu entry is gone by now, so the focus has to return to the button behind the
    // menu.
    expect(document.activeElement).toBe(button);
  });

  it('the details of an error open as they are, and close with the focus back', async () => {
    useDevice(kind);
    vi.spyOn(Supportability, 'isDebugModeEnabled').mockReturnValue(true);
    const card = await show(manifestOf({ content: { data } }));
    // The details hold both braces and a tag, and have to appear as plain text, neither bound nor
    // parsed as markup.
    card.showBlockingMessage({ type: 'Error', title: 'Failed', details: '{"a": <b>}' });
    await flush();

    const button = await use(card.getDomRef()?.querySelector('button'));
    expect(findText('{"a": <b>}', dialog())).toBeDefined();
    await use(findText('Close', dialog()));
    expect([dialog(), document.activeElement]).toEqual([null, button]);
  });
});

it('the dialog of a card that has failed to load can be closed', async () => {
  useDevice('phone');
  // The manifest cannot be loaded, so the child has no close button of its own to offer; the
  // dialog still needs one.
  const actions = [{ type: 'ShowCard' as const, parameters: { manifest: './none.json' } }];
  const card = await show(manifestOf({ header: { title: 'Orders', actions }, content: { data } }));
  await use(findText('Orders', card.getDomRef()));
  expect(findText('Unable to load the card', dialog())).toBeDefined();
  await use(findText('Close', dialog()));
  expect(dialog()).toBe(null);
});

it('a card whose manifest comes late has one dialog, with one way out at any time', async () => {
  const manifest = manifestOf({ header: { title: 'Child' }, content: { data } });
  const actions = [{ type: 'ShowCard' as const, parameters: { manifest } }];
  const card = await show(manifestOf({ header: { title: 'Orders', actions }, content: { data } }));
  let arrive = () => {};
  // Set after the opener is shown, so it holds up just the children. Each opening stores its own
  // resolver in `arrive`, replacing the one before.
  vi.spyOn(Manifest.prototype, 'loadDependenciesAndIncludes').mockImplementation(
    () => new Promise<void>((resolve) => (arrive = resolve)),
  );
  const closeButtons = () =>
    [...document.querySelectorAll('.kawMDialog button')]
      .map((button) => button.textContent)
      .filter(Boolean);
  const open = async () => {
    // Two presses in a row, the first without a flush, must still lead to a single dialog.
    press(findText('Orders', card.getDomRef()));
    await use(findText('Orders', card.getDomRef()));
  };

  await open();
  // The dialog can be closed while the manifest is pending, and after it arrives there must still
  // be one button, not a second one from the child.
  expect(closeButtons()).toEqual(['Close']);
  await use(findText('Close', dialog()));
  expect(dialog()).toBe(null);

  await open();
  arrive();
  await flush();
  expect([linesOf(childOf(card)), closeButtons()]).toEqual([['a', 'b', 'c'], ['Close']]);
});

it('"show more" opens a copy that pages on, which goes with its opener', async () => {
  const card = await show(
    manifestOf({ content: { data }, footer: { paginator: { pageSize: 2 } } }),
  );
  await use(card.getDomRef()?.querySelector('.kawFCardFooterShowMoreButton'));
  const copy = childOf(card);
  // The copy pages on to 'c' while the opener stays at its two rows, so the two do not share a
  // paging position.
  copy.getPaginator()?.loadMore();
  expect([linesOf(card), linesOf(copy)]).toEqual([
    ['a', 'b'],
    ['a', 'b', 'c'],
  ]);
  const labelId = dialog()?.getAttribute('aria-labelledby') ?? '';
  expect(document.getElementById(labelId)?.textContent).toBeTruthy();

  // Destroying the opener has to take the open dialog along, or the copy would stay on the page
  // without an owner.
  card.destroy();
  await flush();
  expect([copy.isDestroyed(), dialog()]).toEqual([true, null]);
});

it.each(['{filters>/region/value}', '{{filters.region}}'])(
  'the copy begins with the value of a filter, and follows its own, for a request to %s',
  async (url) => {
    // The value 'so{u}th' has to be encoded in the address and must not be read as a binding when
    // it is handed to the copy.
    for (const region of ['north', 'so{u}th', 'west']) {
      const json = [1, 2, 3].map((number) => ({ name: `${region} ${number}` }));
      platform.network.answer(`${BASE}/${encodeURIComponent(region)}`, { json });
    }
    const card = await show(
      manifestOf({
        configuration: { filters: { region: { type: 'Search', value: 'north' } } },
        data: { request: { url } },
        footer: { paginator: { pageSize: 2 } },
      }),
    );
    // Changed before the copy is made, so the copy must start from the current value and not from
    // 'north' in the manifest.
    card.setFilterValue('region', 'so{u}th');
    await flush();
    await use(card.getDomRef()?.querySelector('.kawFCardFooterShowMoreButton'));
    const copy = childOf(card);
    expect(linesOf(copy)).toEqual(['so{u}th 1', 'so{u}th 2']);

    // From here the filters are separate: the copy loads 'west', and the opener keeps its rows.
    copy.setFilterValue('region', 'west');
    await flush();
    expect([linesOf(copy), linesOf(card)]).toEqual([
      ['west 1', 'west 2'],
      ['so{u}th 1', 'so{u}th 2'],
    ]);
  },
);
