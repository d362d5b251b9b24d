/*
 * Checks that a content request has the placeholders of the manifest filled in while look-alikes
 * from loaded data or from a filter stay as they are. One card loads a text, gets a typed filter
 * value, and posts both in several forms; the decoded body is compared.
 */
import { expect, it } from 'vitest';
import { platform } from '../../../../support/platform.ts';
import { entries, manifestOf, sentBody, show } from '../widgets/cards.ts';

/**
 * Holds a token and a destination that the card does configure, and a destination that it does
 * not.
 */
const FOREIGN = '{{csrfTokens.t}} {{destinations.shop}} {{destinations.none}}';

it('fills in the placeholders of the manifest, and none that data or the user bring', async () => {
  platform.network.answer('https://shop.example/token', { headers: { 'X-CSRF-Token': 'secret' } });
  platform.network.answer('POST https://shop.example/list', { json: entries('a') });
  platform.network.answer('https://shop.example/text', { json: { text: FOREIGN } });
  // The address comes from a parameter whose value is itself a placeholder of the manifest, so
  // that one has to be resolved before the request goes out.
  const request = {
    url: '{parameters>/base/value}/list',
    method: 'POST',
    parameters: {
      mixed: '{{csrfTokens.t}} {/text}',
      bound: '{filters>/search/value}',
      inserted: '{{filters.search}}',
      manifest: '{{filters.ship}}: 7',
    },
  };
  const card = await show(
    manifestOf({
      configuration: {
        destinations: { shop: { defaultUrl: 'https://shop.example' } },
        csrfTokens: { t: { data: { request: { url: '{{destinations.shop}}/token' } } } },
        parameters: { base: { value: '{{destinations.shop}}' } },
        filters: { search: { type: 'Search' }, ship: { type: 'Search', value: 'Ada' } },
      },
      data: { request: { url: 'https://shop.example/text' } },
      content: { data: { request } },
    }),
  );
  // The typed text also names the loaded text by a binding, which must not be followed either.
  const typed = `${FOREIGN} {/text}`;
  card.setFilterValue('search', typed);
  await platform.flush();

  const body = new URLSearchParams(sentBody());
  // In mixed, the manifest's own token becomes 'secret' while the same token inside the loaded
  // text stays in braces.
  expect(Object.fromEntries(body)).toEqual({
    mixed: `secret ${FOREIGN}`,
    bound: typed,
    inserted: typed,
    manifest: 'Ada: 7',
  });
});
