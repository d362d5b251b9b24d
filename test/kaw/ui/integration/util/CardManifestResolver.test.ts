/*
 * Renders cards from small manifests and checks two results for each text: what the controls show,
 * and what the resolved manifest gives for the same place. Both have to agree, whether the text
 * holds escaped braces, placeholders or data.
 */
import { expect, it } from 'vitest';
import type { ListContent } from '../../../../../src/kaw/ui/integration/cards/ListContent.ts';
import type { ListContentItem } from '../../../../../src/kaw/ui/integration/controls/ListContentItem.ts';
import { entries, errors, manifestOf, requestedUrls, resolved, show } from '../widgets/cards.ts';

it.each([
  [String.raw`\{name\}`, '{name}'],
  [String.raw`\{name\} is {/0/name}`, '{name} is a'],
  [String.raw`C:\files \\`, 'C:\\files \\'],
  ['{{parameters.undeclared}}', '{{parameters.undeclared}}'],
  ['no {{KEY}} alone', 'no {{KEY}} alone'],
])('gives for the text %s what the controls show', async (text, shown) => {
  // The same text stands in header, icon, list item, action parameter and footer, so that each
  // place resolves it. The path `/0/name` leads to the first entry, `a`.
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

it('closes marks of direction that data leaves open in texts, and not in addresses or what is sent', async () => {
  const id = 'B\u202e7';
  const url = 'https://shop.example/{/id}/{/points}';
  const card = await show(
    manifestOf({
      type: 'List',
      data: { json: { id, points: 13 } },
      header: { title: '{/id} {/points}', icon: { src: url } },
      content: {
        data: {
          request: { url, parameters: { $filter: "ID eq '{/id}' and Points eq {/points}" } },
        },
      },
      actions: [{ type: 'Navigation', parameters: { url } }],
    }),
  );

  const address = `https://shop.example/${id}/13`;
  expect(resolved(card)).toMatchObject({
    header: { title: `${id}\u202c 13`, icon: { src: address } },
    actions: [{ parameters: { url: address } }],
  });
  // The icon has the same address without parameters, so the question mark tells the request of
  // the content from it.
  const sent = new URL(requestedUrls().find((address) => address.includes('?'))!);
  expect(decodeURI(sent.pathname)).toBe(`/${id}/13`);
  expect(sent.searchParams.get('$filter')).toBe(`ID eq '${id}' and Points eq 13`);
});
