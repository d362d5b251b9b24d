/*
 * Follows the entries of a card's actions menu from their three sources: the host, the extension
 * and action definitions added to the card. The toolbar collects them as menu items, and the tests
 * read those items directly, mostly without opening the menu. Visible and enabled may be
 * functions, even ones that answer later, so the toolbar has to change after the card is shown.
 * The remaining tests check that items survive a new header, follow changes to their definitions,
 * and disappear with whatever added them.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { MenuItem } from '../../../../../src/kaw/m/MenuItem.ts';
import { ActionDefinition } from '../../../../../src/kaw/ui/integration/ActionDefinition.ts';
import { Extension } from '../../../../../src/kaw/ui/integration/Extension.ts';
import { Host } from '../../../../../src/kaw/ui/integration/Host.ts';
import type { CardMenuAction } from '../../../../../src/kaw/ui/integration/manifest.ts';
import { press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { errors, manifestOf, moduleOf, show } from '../widgets/cards.ts';

let host: Host;
afterEach(() => host.destroy());

/**
 * The returned texts function reads the toolbar anew on each call, so one test can compare the
 * state before and after a change.
 */
async function showCard(hostActions: CardMenuAction[], extensionActions: CardMenuAction[] = []) {
  class Offering extends Extension {
    override getActions = () => extensionActions;
  }
  const fired: unknown[] = [];
  // Assigning puts getActions on this one host object, where it hides the method of the class.
  host = Object.assign(new Host(), { getActions: () => hostActions });
  const card = await show(manifestOf({ header: { title: 'T' }, extension: moduleOf(Offering) }), {
    host,
    action: (event) => void fired.push(event.getParameter('parameters')),
  });
  const toolbar = card._getActionsToolbar();
  const texts = () => toolbar.getItems().map((item) => item.getText());
  return { card, toolbar, texts, fired };
}

const subItemsOf = (item: MenuItem) => item.getItems() as MenuItem[];

it('lists the actions of host and extension, and keeps its items for the next header', async () => {
  // The text '{B}' has to stay as it is: texts from a host are not read as bindings. The order is
  // host first, then extension.
  const { card, toolbar, texts } = await showCard(
    [{ text: 'A' }, { text: '{B}' }],
    [{ text: 'C' }],
  );
  const [first] = toolbar.getItems();
  expect(texts()).toEqual(['A', '{B}', 'C']);

  // Setting parameters builds the card's content again. The first item must be the very same
  // object afterwards, and the toolbar must sit inside the new header.
  card.setParameters({});
  await platform.flush();
  expect(toolbar.getItems()[0]).toBe(first);
  expect(card.getCardHeader()?.getDomRef()?.contains(toolbar.getDomRef())).toBe(true);
});

it('stays hidden until a function has allowed an item, whatever becomes of the others', async () => {
  // Filled in by the executor below, which runs as soon as visible is called. The test can then
  // decide when the answer comes.
  let allow = (_isVisible: boolean) => {};
  const { card, toolbar } = await showCard([
    {
      text: 'late',
      visible: () => new Promise((resolve) => (allow = resolve)),
      // The function receives a truthy argument, so the negation turns the item off.
      enabled: (given) => !given,
    },
    { text: 'broken', visible: () => Promise.reject(new Error('no')) },
  ]);
  expect(toolbar.getDomRef()).toBeNull();

  allow(true);
  await platform.flush();
  // The rejected promise leaves its item hidden and logs one error, but neither the other item nor
  // the card's readiness suffers from it.
  expect(toolbar.getItems().map((item) => [item.getVisible(), item.getEnabled()])).toEqual([
    [true, false],
    [false, true],
  ]);
  expect([!!toolbar.getDomRef(), errors.length, card.isReady()]).toEqual([true, 1, true]);
});

it('fires the action of a sub-item, and none for the item that leads to it', async () => {
  const actions: CardMenuAction[] = [{ type: 'Custom', text: 'sub', parameters: { id: 2 } }];
  const { toolbar, fired } = await showCard([{ type: 'Custom', parameters: { id: 1 }, actions }]);
  const [item] = toolbar.getItems();
  // An item with sub-items only opens them, so its own action with id 1 must not appear in the
  // list.
  item.firePress();
  subItemsOf(item)[0].firePress();
  expect(fired).toEqual([{ id: 2 }]);
});

// One action is added by the extension each time the card is ready, the other once from outside.
// The first belongs to the extension and goes with it; the second belongs to the card and stays.
it('lets go of what an extension has added when the card is loaded anew', async () => {
  class Adding extends Extension {
    override onCardReady() {
      this.getCard()!.addActionDefinition(new ActionDefinition({ text: 'Print' }));
    }
  }
  const manifest = manifestOf({ header: { title: 'T' }, extension: moduleOf(Adding) });
  const card = await show(manifest);
  card.addActionDefinition(new ActionDefinition({ text: 'own' }));
  const texts = () =>
    card
      ._getActionsToolbar()
      .getItems()
      .map((item) => item.getText());

  card.refresh();
  await platform.flush();
  // A single 'Print' shows that the earlier one was removed before onCardReady added it again.
  // Sorting takes the order out of the check, and capitals sort before small letters.
  expect(texts().toSorted()).toEqual(['Print', 'own']);
  card.setManifest(manifestOf({ header: { title: 'T' } }));
  await platform.flush();
  expect(texts()).toEqual(['own']);
});

it('follows action definitions as they come, change and go', async () => {
  const { card, toolbar, texts, fired } = await showCard([{ text: 'host' }]);
  const pressed = vi.fn();
  const nested = new ActionDefinition({ text: 'nested', press: pressed });
  const definition = new ActionDefinition({ text: 'own', tooltip: 'Hint' });

  card.insertActionDefinition(definition, 0);
  // The definition is already on the card, so the item made for it must follow each of these
  // calls. A null tooltip takes 'Hint' away again.
  definition.addActionDefinition(nested).setText('renamed').setTooltip(null);
  // Ends enabled, as the press below needs. Both steps have to reach the existing sub-item.
  nested.setParameters({ id: 3 }).setEnabled(false).setEnabled(true);
  const [item] = toolbar.getItems();
  const [subItem] = subItemsOf(item);
  item.firePress();
  subItem.firePress();
  // The parent item was pressed too, but only the parameters of the nested one were fired.
  expect([texts(), item.getTooltip(), fired]).toEqual([['renamed', 'host'], null, [{ id: 3 }]]);
  expect(pressed).toHaveBeenCalledOnce();

  card.removeActionDefinition(definition);
  // Removing a definition destroys the items made for it and ends the observing, down to the
  // nested level. The definition itself lives on and passes to the caller, who has to destroy it.
  expect([texts(), subItem.isDestroyed(), nested._observer]).toEqual([['host'], true, undefined]);
  definition.destroy();
});

it('makes its menu when that is first opened, and goes on filling it', async () => {
  const { card, toolbar, texts } = await showCard([]);
  card.addActionDefinition(new ActionDefinition({ text: 'first' }));
  await platform.flush();
  // Having an entry is not enough to create the menu; only the press below does that.
  expect(toolbar.getAggregation('_actionsMenu')).toBeNull();

  press(toolbar._getToolbar());
  await platform.flush();
  // Looks through the whole body, as an open menu need not be drawn inside the card.
  expect(document.body.textContent).toContain('first');

  card.addActionDefinition(new ActionDefinition({ text: 'second' }));
  expect(texts()).toEqual(['first', 'second']);
  card.destroyActionDefinitions();
  // With its last entry gone the toolbar hides itself instead of leaving a button without a menu.
  expect([texts(), toolbar.getVisible()]).toEqual([[], false]);
});
