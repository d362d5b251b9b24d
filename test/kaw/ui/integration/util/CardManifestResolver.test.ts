import { expect, it } from 'vitest';
import type { ListContent } from '../../../../../src/kaw/ui/integration/cards/ListContent.ts';
import type { ListContentItem } from '../../../../../src/kaw/ui/integration/controls/ListContentItem.ts';
import { entries, errors, manifestOf, resolved, show } from '../widgets/cards.ts';

it.each([
  [String.raw`\{name\}`, '{name}'],
  [String.raw`\{name\} is {/0/name}`, '{name} is a'],
  [String.raw`C:\files \\`, 'C:\\files \\'],
  ['{{parameters.undeclared}}', '{{parameters.undeclared}}'],
  ['no {{KEY}} alone', 'no {{KEY}} alone'],
])('gives for the text %s what the controls show', async (text, shown) => {
  const section = {
    type: 'List',
    data: { json: entries('a') },
    header: { title: text, icon: { initials: text } },
    content: {
      maxItems: 1,
      item: { title: text, actions: [{ type: 'Custom', parameters: { text } }] },
    },
    footer: { actionsStrip: [{ text }] },
  };
  const card = await show(manifestOf(section));
  const [item] = (card.getBaseContent() as ListContent).getInnerList()!.getItems();

  expect(card.getCardHeader()?.getTitle()).toBe(shown);
  expect((item as ListContentItem).getTitle()).toBe(shown);
  expect(resolved(card)).toMatchObject({
    header: { title: shown, icon: { initials: shown } },
    content: {
      groups: [{ items: [{ title: shown, actions: [{ parameters: { text: shown } }] }] }],
    },
    footer: { actionsStrip: [{ text: shown }] },
  });
  expect(errors).toEqual([]);
});
