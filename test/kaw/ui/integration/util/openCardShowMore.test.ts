/*
 * Checks how a card and the copy that openCardShowMore puts into a dialog share what the user has
 * typed. Typed values belong to the record shown, which the filter 'of' selects through the
 * request address. The tests therefore switch the filter in the copy or in the card and look at
 * which values turn up where. The last test covers closing the dialog under a host that handles
 * hidden cards itself.
 */
import { expect, it } from 'vitest';
import { Host } from '../../../../../src/kaw/ui/integration/Host.ts';
import openCardShowMore from '../../../../../src/kaw/ui/integration/util/openCardShowMore.ts';
import type { Card } from '../../../../../src/kaw/ui/integration/widgets/Card.ts';
import { platform } from '../../../../support/platform.ts';
import { BASE, manifestOf, show } from '../widgets/cards.ts';

/**
 * With 'of' set to 2 the card asks for resident/2. The field 'note' starts empty and 'diet' starts
 * with the loaded value, so both kinds of field are covered.
 */
const manifest = manifestOf({
  type: 'Object',
  configuration: {
    filters: { of: { type: 'Select', value: '1', items: [{ key: '1' }, { key: '2' }] } },
    actionHandlers: { submit: { url: `${BASE}/note` } },
  },
  data: { request: { url: 'resident/{filters>/of/value}' } },
  content: {
    groups: [
      {
        items: [
          { id: 'note', type: 'Input' },
          { id: 'diet', type: 'Input', value: '{/diet}' },
        ],
      },
    ],
  } as object,
});

it.each(['closed', 'saved and closed at once'])(
  'what is typed for another record is with that in the card, too, until it is saved: %s',
  async (end) => {
    platform.network.answerAll({
      [`${BASE}/resident/1`]: { json: { id: '1', diet: 'none' } },
      [`${BASE}/resident/2`]: { json: { id: '2', diet: 'none' } },
      [`POST ${BASE}/note`]: { json: {} },
    });
    const card = await show(manifest);
    const typed = () => card.getBaseContent()?.getTypedValues();
    const dialog = openCardShowMore(card);
    await platform.flush();
    // The dialog holds the copy as its first content; from here on, card is the original and copy
    // the one in the dialog.
    const [copy] = dialog.getContent() as [Card];
    copy.setFilterValue('of', '2');
    await platform.flush();
    copy.setFormValues([
      { id: 'note', value: 'fell' },
      { id: 'diet', value: 'soft' },
    ]);
    if (end !== 'closed') {
      // Nothing is flushed between submitting and closing, so the dialog closes while the request
      // is still on its way.
      copy.triggerAction({ type: 'Submit' });
    }
    dialog.close();
    await platform.flush();
    // The card still shows record 1, so the values typed for record 2 must not appear in it.
    expect(typed()).toEqual([]);

    card.setFilterValue('of', '2');
    await platform.flush();
    // Once the card shows record 2, unsent values turn up in it; after a submit there is nothing
    // left to carry over.
    const unsent = end === 'closed' ? [{ value: 'fell' }, { value: 'soft' }] : [];
    expect(typed()).toMatchObject(unsent);
  },
);

it('what is typed for a record that is being left is not there for the next one', async () => {
  platform.network.answerAll({
    [`${BASE}/resident/1`]: { json: { id: '1', diet: 'none' } },
    [`${BASE}/resident/2`]: { json: { id: '2', diet: 'none' } },
  });
  const card = await show(manifest);
  card.setFormValues([{ id: 'diet', value: 'soft' }]);
  card.setFilterValue('of', '2');
  // The copy is opened in the same turn as the filter change, while the card is still leaving
  // record 1. 'soft' belongs to that record and must not slip into record 2.
  const [copy] = openCardShowMore(card).getContent() as [Card];
  await platform.flush();
  expect(copy.getBaseContent()?.getTypedValues()).toEqual([]);

  // Going back to record 1 brings its typed value back, so it was kept and not dropped.
  card.setFilterValue('of', '1');
  await platform.flush();
  expect(card.getBaseContent()?.getTypedValues()).toMatchObject([{ value: 'soft' }]);
});

it('closes by its own button where the page has another place for child cards', async () => {
  const host = new Host();
  // This handler destroys the card it is given and knows nothing of the dialog, which still has to
  // close when its copy is hidden.
  host.onHideCard = (card) => card.destroy();
  const dialog = openCardShowMore(await show(manifestOf({}), { host }));
  await platform.flush();
  const [copy] = dialog.getContent() as [Card];
  copy.hide();
  await platform.flush();
  expect(dialog.isDestroyed()).toBe(true);
});
