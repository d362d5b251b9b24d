/*
 * Builds action strips on a loaded card and checks the controls they make, their enabled state and
 * the parameters their actions fire. A strip is created from a section whose bindings have been
 * parsed, and takes its data from the card it depends on. Items come either from a fixed list or
 * from a template repeated over a data path, and the tests change the binding context to see which
 * entries are used. The last tests call the static helpers, which work from a section and a card
 * without any strip.
 */
import { expect, it } from 'vitest';
import type { Button } from '../../../../../src/kaw/m/Button.ts';
import { ActionsStrip } from '../../../../../src/kaw/ui/integration/controls/ActionsStrip.ts';
import type {
  ActionsStripItem,
  ActionsStripSection,
} from '../../../../../src/kaw/ui/integration/manifest.ts';
import BindingHelper from '../../../../../src/kaw/ui/integration/util/BindingHelper.ts';
import { platform } from '../../../../support/platform.ts';
import { manifestOf, requestedUrls, show } from '../widgets/cards.ts';

const icon = 'kaw-icon://add';
/**
 * Several entries hold text that looks like binding syntax or an escape. They must reach the
 * buttons character by character, so '{/name}' may not turn into 'root'. The name and links keys
 * occur both at the root and in the items, which tells relative from absolute paths.
 */
const json = {
  name: 'root',
  links: [{ label: 'top' }],
  items: [
    { name: 'one', links: [{ label: '{/name}' }, { label: 'a\\\\b' }] },
    { name: 'two', links: [] },
  ],
};

/**
 * The card is shown first, so its data is there when the strip is created. Every action fired on
 * the card ends up in the returned list, in order.
 */
async function createStrip(section: ActionsStripSection, isHeldBack = false) {
  const fired: unknown[] = [];
  const url = 'https://api.example/links';
  platform.network.answer(url, { json });
  const card = await show(manifestOf({ data: { request: { url } } }), {
    action: (event) => void fired.push(event.getParameter('parameters')),
  });
  const strip = ActionsStrip.create(BindingHelper.createBindingInfos(section), card, isHeldBack)!;
  // As a dependent, the strip inherits the models of the card and is destroyed along with it.
  card.addDependent(strip);
  return { card, strip, fired };
}

const buttonsOf = (strip: ActionsStrip) => strip.getItems() as Button[];

// The expected tooltip shows where the text goes: with preferIcon the text 'root' also becomes the
// tooltip, while a plain button has none. The label has an action in its section and still gets no
// press listener.
it.each<[ActionsStripItem, string, string, string | null]>([
  [{ icon, tooltip: 'Add' }, 'OverflowToolbarButton', 'Add', 'Add'],
  [{ icon, text: '{/name}', preferIcon: true }, 'OverflowToolbarButton', 'root', 'root'],
  [{ icon, text: 'Add', type: 'Other' }, 'Button', 'Add', null],
  [{ type: 'Link', text: 'All' }, 'Link', 'All', null],
  [{ type: 'Label', text: 'Total', actions: [{ type: 'Custom' }] }, 'Label', 'Total', null],
])('makes %j a %s', async (item, name, text, tooltip) => {
  const [control] = buttonsOf((await createStrip([{ ...item, overflowPriority: 'Low' }])).strip);
  expect([control.getMetadata().getName(), control.getText(), control.getTooltip()]).toEqual([
    `kaw.m.${name}`,
    text,
    tooltip,
  ]);
  expect([control.getLayoutData()?.getProperty('priority'), control.hasListeners('press')]).toEqual(
    ['Low', false],
  );
});

// While held back, the four items with an action are disabled whatever their section says. Once
// released, a missing enabled counts as true, '{/name}' gives 'root' and so true, and '{/none}'
// gives nothing and so false. The last item has no action and is enabled from the start.
it('holds back the items with an action, which then follow that action', async () => {
  const withAction = (enabled?: boolean | string) => ({
    actions: [{ type: 'Custom' as const, enabled }],
  });
  const { strip } = await createStrip(
    [withAction(), withAction(false), withAction('{/name}'), withAction('{/none}'), {}],
    true,
  );
  const states = () => buttonsOf(strip).map((button) => button.getEnabled());
  expect(states()).toEqual([false, false, false, false, true]);
  // Four disabled items come first, so the focus has to skip to the fifth.
  expect(strip.getFirstFocusableItem()).toBe(strip.getItems()[4]);
  strip.enableItems();
  expect(states()).toEqual([true, false, true, false, true]);
});

// A relative path starts from the bound object and '/links' from the root, so for '/items/1' they
// give no item and one item. The parent model follows the bound object in both cases, hence 'top
// of two' and not 'top of root'.
it.each([
  ['/items/0', 'links', ['{/name} of one', 'a\\\\b of one']],
  ['/items/1', 'links', []],
  ['/items/1', '/links', ['top of two']],
  ['/', 'links', ['top of root']],
  [undefined, 'links', ['top of root']],
])('makes items at %s from the list at %s, whose data stays data', async (context, path, texts) => {
  const text = '{label} of {parent>/name}';
  const template = {
    text,
    tooltip: text,
    actions: [{ type: 'Custom' as const, parameters: { text } }],
  };
  const { strip, fired } = await createStrip({ item: { path, template } });
  if (context) {
    strip.bindObject(context);
  }
  // Called twice on purpose: the items must be replaced, not added to those of the first call.
  strip.onDataChanged();
  strip.onDataChanged();

  // The press comes before the text is read, and the map goes on to the text only because
  // firePress returns something truthy.
  expect(buttonsOf(strip).map((button) => button.firePress() && button.getText())).toEqual(texts);
  expect(buttonsOf(strip).map((button) => button.getTooltip())).toEqual(texts);
  expect(fired).toEqual(texts.map((text) => ({ text })));
  expect(strip.getStaticConfiguration().map((item) => item.text)).toEqual(texts);
});

it('gives each copy items of its own, for its own entry', async () => {
  const actions = [{ type: 'Custom' as const, parameters: { name: '{name}' } }];
  const { card, strip, fired } = await createStrip([{ text: '{name}', actions }]);
  // The original is destroyed before the copy is pressed, so the copy cannot be borrowing its
  // items or actions.
  const copy = strip.clone().bindObject('/items/1');
  card.addDependent(copy);
  strip.destroy();

  buttonsOf(copy)[0].firePress();
  expect([buttonsOf(copy)[0].getText(), fired]).toEqual(['two', [{ name: 'two' }]]);
});

it('tells without a strip whether there will be an item to see', async () => {
  const { card } = await createStrip([]);
  // The name is 'root', so the expression in the second section gives false and both items there
  // are hidden. In the last section the binding finds no value, and that counts as visible, unlike
  // an explicit false.
  const sections = [
    undefined,
    [{ visible: false }, { visible: "{= ${/name} !== 'root' }" as const }],
    { item: { path: 'links', template: { visible: false } } },
    [{ visible: false }, {}],
    { item: { path: 'links', template: { visible: '{unknown}' as const } } },
  ];
  expect(sections.map((section) => ActionsStrip.hasVisibleTemplateItems(section, card))).toEqual([
    false,
    false,
    false,
    true,
    true,
  ]);
});

// The row '/name' is the string 'root' and not an object, so '{parent>/}' yields the text itself.
// The single request counted is the one createStrip made for the card's data.
it('loads nothing for a row whose entry is a text', async () => {
  const { card } = await createStrip([]);
  const template = BindingHelper.createBindingInfos({ text: '{label} of {parent>/}' });
  const items = ActionsStrip.resolveItems({ item: { path: '/links', template } }, card, '/name');
  await platform.flush();
  expect([items, requestedUrls().length]).toEqual([[{ text: 'top of root' }], 1]);
});
