/** Runs the examples of docs/libraries.md. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { XMLView } from '../../src/kaw/ui/core/mvc/XMLView.ts';
import { JSONModel } from '../../src/kaw/ui/model/json/JSONModel.ts';
import { platform } from '../support/platform.ts';

/**
 * The page is read while the module loads, because `it.each` needs its list of examples before the
 * first test runs.
 */
const page = readFileSync(join(import.meta.dirname, '../../docs/libraries.md'), 'utf8');
/**
 * The `s` flag lets `.` run across line ends and the lazy `.*?` stops at the next fence, so two
 * blocks are not joined into one. The destructuring drops the whole match and keeps the captured
 * text without its fences.
 */
const examples = (language: string) =>
  Array.from(
    page.matchAll(new RegExp(`\`\`\`${language}\\n(.*?)\`\`\``, 'gs')),
    ([, text]) => text,
  );

const DATA = {
  rows: [
    { month: 'May', orders: 5 },
    { month: 'June', orders: 7 },
  ],
  steps: [{ title: 'Packed', state: 'Success' }],
  events: [{ title: 'Sent', at: '2024-05-01', text: 'By ship' }],
  lanes: [
    { id: 'order', position: 0, text: 'Order' },
    { id: 'delivery', position: 1, text: 'Delivery' },
  ],
  nodes: [
    { id: 'a', lane: 'order', title: 'Ordered', next: ['b'] },
    { id: 'b', lane: 'delivery', title: 'Sent', next: [] },
  ],
};

it.each(examples('xml'))('shows %s', async (content) => {
  // The examples are fragments, so the wrapper supplies the root element and the namespaces. Tags
  // without a prefix belong to `kaw.suite.ui.commons`, and an example that uses another prefix
  // must declare it itself.
  const view = await XMLView.create({
    definition: `<mvc:View xmlns="kaw.suite.ui.commons" xmlns:mvc="kaw.ui.core.mvc" xmlns:m="kaw.m">${content}</mvc:View>`,
  });
  view.setModel(new JSONModel(DATA));
  view.placeAt(document.body.appendChild(document.createElement('div')));
  await platform.flush();
  // Without a DOM element the optional chain gives undefined, which fails the comparison just as
  // an element without children does.
  expect(view.getContent()[0].getDomRef()?.childElementCount).toBeGreaterThan(0);
  view.destroy();
  await platform.flush();
});

const METADATA = `<edmx:Edmx Version="4.0" xmlns:edmx="http://docs.oasis-open.org/odata/ns/edmx"><edmx:DataServices>
<Schema Namespace="shop" xmlns="http://docs.oasis-open.org/odata/ns/edm"><EntityType Name="Product">
<Key><PropertyRef Name="ID"/></Key><Property Name="ID" Type="Edm.Int32" Nullable="false"/><Property Name="Name" Type="Edm.String"/>
</EntityType><EntityContainer Name="Container"><EntitySet Name="Products" EntityType="shop.Product"/></EntityContainer>
</Schema></edmx:DataServices></edmx:Edmx>`;

// a browser test has the application of the page, and what is placed there
const snippets = examples('js').filter((code) => !/kaw\.ui\.define|placeAt/.test(code));

it.each(snippets)('runs %s', async (code) => {
  const { network } = platform;
  const product = { ID: 1, Name: 'Axe' };
  const headers = { 'OData-Version': '4.0' };
  network.answer('https://shop.example/v2/$metadata', METADATA);
  network.answer('https://shop.example/v2/Products(1)', { json: { d: product } });
  // The first page names the second in `__next` and the second names none, so a reader that
  // follows the links ends with 2.50 + 4.00 = 6.5, the sum expected below.
  const pages = 'https://shop.example/v2/Products?$skip=';
  network.answer(`${pages}0`, {
    json: { d: { results: [{ Price: '2.50' }], __next: `${pages}1` } },
  });
  network.answer(`${pages}1`, { json: { d: { results: [{ Price: '4.00' }] } } });
  network.answer('https://shop.example/v4/$metadata', { body: METADATA, headers });
  network.answer('https://shop.example/v4/Products?$skip=0&$top=1', {
    json: { value: [product] },
    headers,
  });
  const shown: unknown[] = [];
  // The example becomes the body of an async function, so it may use `await` at its top level.
  // From this module it sees nothing but `show`.
  const run = new Function('show', `return (async () => { ${code} })()`);
  const done = run((value: unknown) => shown.push(value));
  // The example has run up to its first wait by now, and the flush comes before `done` is awaited
  // so that pending work can go on. Awaiting `done` then turns a rejection into a failed test.
  await platform.flush();
  await done;
  // The expected value is picked by what the text of the example contains. An example that matches
  // no branch has only to run without an error.
  if (code.includes('show(service')) {
    expect(shown).toEqual([0]);
  } else if (code.includes('sum')) {
    expect(shown).toEqual([6.5]);
  } else if (code.includes('Name)')) {
    expect(shown).toEqual(['Axe']);
  }
});
