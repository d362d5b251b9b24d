/*
 * Checks that text which comes in as data is carried through a manifest unchanged, even where it
 * looks like a placeholder, a binding or an expression. Most cases open a child card through
 * openChild, or show a card made by sender, whose request posts the texts in question, and then
 * read the result back from the sent body. The host is shared between the tests, so its handler is
 * taken off after each one. The later tests mark the other side: parameters given by the app are
 * resolved like manifest text, but call no module that is loaded.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { Host } from '../../../../../src/kaw/ui/integration/Host.ts';
import type { CardManifest } from '../../../../../src/kaw/ui/integration/manifest.ts';
import resolveSection from '../../../../../src/kaw/ui/integration/util/resolveSection.ts';
import type { Card } from '../../../../../src/kaw/ui/integration/widgets/Card.ts';
import { press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import {
  BASE,
  entries,
  errors,
  manifestOf,
  place,
  resolved,
  sentBody,
  show,
} from '../widgets/cards.ts';

/**
 * Every text here would mean something if it were read once more: three placeholders, an
 * expression that gives 42, a break out of a quoted string in an expression, a break out of a JSON
 * string that adds a path, and characters that need escaping.
 */
const HOSTILE = [
  '{{csrfTokens.t}}',
  '{{destinations.shop}}',
  '{{parameters.other}}',
  '{= 6 * 7 }',
  "' + (6 * 7) + '",
  'x", "path": "/secret',
  "O'Neil \\} C:\\temp\\",
];

const host = new Host();
// openChild leaves a handler on the shared host that closes over its own list; without this it
// would stay for the next test.
afterEach(() => void Reflect.deleteProperty(host, 'onShowCard'));

/** A card that sends its texts, beside a token and to a destination of its own. */
function sender(texts: Record<string, string>): CardManifest {
  platform.network.answer('https://shop.example/token', { headers: { 'X-CSRF-Token': 'secret' } });
  platform.network.answer('POST https://shop.example/list', { json: entries('a') });
  return manifestOf({
    configuration: {
      destinations: { shop: { defaultUrl: 'https://shop.example' } },
      csrfTokens: { t: { data: { request: { url: '{{destinations.shop}}/token' } } } },
      parameters: { given: { value: '' }, other: { value: 'other' } },
      filters: { preset: { type: 'ComboBox', value: '{{parameters.given}}' } },
    },
    data: { request: { url: '{{destinations.shop}}/list', method: 'POST', parameters: texts } },
  });
}

/**
 * The same text reaches the opener in two ways, as its data under /text and as the value of the
 * filter 'typed', so that a child manifest can pick it up from either.
 */
async function openChild(manifest: CardManifest | string, text: string): Promise<Card> {
  const opened: Card[] = [];
  host.onShowCard = (child) => void opened.push(place(child));
  const parameters = { manifest, parameters: { given: '{/text}' } };
  platform.network.answer(`${BASE}/text`, { json: { text } });
  const card = await show(
    manifestOf({
      configuration: { filters: { typed: { type: 'ComboBox' } } },
      data: { request: { url: 'text' } },
      footer: { actionsStrip: [{ text: 'Open', actions: [{ type: 'ShowCard', parameters }] }] },
    }),
    { host },
  );
  // The filter has to be set before the button is pressed, because the action takes the value as
  // it is then.
  card.setFilterValue('typed', text);
  await platform.flush();
  press(card.getDomRef()!.querySelector('.kawFCardFooter button'));
  await platform.flush();
  return opened[0];
}

/**
 * Decodes a form body into an object; a name that occurs twice would keep its last value.
 */
const sent = () => Object.fromEntries(new URLSearchParams(sentBody()));

describe.each(HOSTILE)('the data %s stays data', (text) => {
  it('as the parameter of a card that is opened', async () => {
    // The same parameter is put into each kind of place that could read it again: bare, beside a
    // token and a binding, within expression strings, through a filter's preset value, through a
    // model binding and inside JSON.
    const json = sender({
      whole: '{{parameters.given}}',
      mixed: '{{csrfTokens.t}} {{parameters.given}}{parameters>/other/value}',
      quoted: "{= '}' + '{{parameters.given}}' }",
      preset: "{= '{{filters.preset}}' }",
      bound: '{parameters>/given/value}',
      json: '{"q": "{{parameters.given}}"}',
    });
    platform.network.answer('https://shop.example/child.json', { json });
    await openChild('https://shop.example/child.json', text);

    const { json: body, ...others } = sent();
    // For the text '{= 6 * 7 }', mixed has to be 'secret {= 6 * 7 }other': the token and the
    // binding of the manifest are filled in, the inserted text is not computed.
    expect(others).toEqual({
      whole: text,
      mixed: `secret ${text}other`,
      quoted: `}${text}`,
      preset: text,
      bound: text,
    });
    // No quote may stand within the value, so the text with '", "path"' cannot end the string and
    // add a property.
    expect(body).toMatch(/^\{"q": "[^"]*"\}$/);
  });

  it('in the manifest that an action holds', async () => {
    // Here the manifest is part of the opener's action, so the text and the filter come from the
    // opener, while the token is configured in the child.
    await openChild(
      sender({ mixed: '{{csrfTokens.t}} {/text}', typed: '{{filters.typed}}' }),
      text,
    );
    expect([sent(), errors]).toEqual([{ mixed: `secret ${text}`, typed: text }, []]);
  });

  it('as the value of a filter in an expression', async () => {
    const filters = { f: { type: 'ComboBox' } };
    const header = { title: "{= '{{filters.f}}' }" };
    const card = await show(manifestOf({ configuration: { filters }, header }));
    card.setFilterValue('f', text);
    await platform.flush();
    expect(resolved(card).header?.title).toBe(text);
  });
});

it('reads the parameters that the app gives as texts of the manifest', async () => {
  const card = await show(sender({ given: '{{parameters.given}}' }));
  card.setParameters({ given: '{{destinations.shop}} {= 6 * 7 }' });
  await platform.flush();
  // Unlike data, a parameter from the app is resolved: its placeholder becomes the shop's address
  // and its expression becomes 42.
  expect(sent()).toEqual({ given: 'https://shop.example 42' });
});

it('calls nothing for them that the application has loaded: a page may have them from its address', async () => {
  const pay = vi.fn();
  kaw.ui.define('my/bank', [], { pay });
  // The module must really be loaded, or a function that is not called would prove nothing.
  kaw.ui.requireSync('my/bank');
  const card = await show(sender({ given: '{{parameters.given}}' }));
  card.setParameters({ given: "{= my.bank.pay('x') }{path: '/', formatter: 'my.bank.pay'}" });
  await platform.flush();
  sent();
  expect(pay).not.toHaveBeenCalled();
});

it('keeps data as it is through a manifest inside the manifest of an action', async () => {
  // The backslashes keep the braces literal in the inline data, so the model holds '{= 6 * 7 }' as
  // plain text.
  const card = await show(manifestOf({ data: { json: { text: '\\{= 6 * 7 \\}' } } }));
  const read = <Value>(section: Value) => resolveSection(section, card);
  const inner = { 'kaw.card': { title: 'Is {/text}' } };

  // Three reads follow, one for each level of nesting. A read that took the inserted text for
  // manifest text would end in 'Is 42'.
  const [child] = read([{ 'kaw.card': { inner } }]);
  const grandchild = read(child['kaw.card']).inner;
  expect(read(grandchild['kaw.card']).title).toBe('Is {= 6 * 7 }');
});
