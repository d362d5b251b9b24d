/** What tells an author that something in a manifest is misspelt. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { findCards } from '../../tools/gallery/serveGallery.ts';
import { findMistakes } from '../../tools/run/findMistakes.ts';
import { manifestSchema } from '../../tools/schema/manifestSchema.ts';
import type { Schema } from '../../tools/schema/SchemaWriter.ts';

const root = join(import.meta.dirname, '../..');
/**
 * Paths count from the project's root, so the tests don't depend on the folder they are started
 * in.
 */
const readJSON = (path: string) => JSON.parse(readFileSync(join(root, path), 'utf8'));
const schema = readJSON('docs/manifest.schema.json');

it('the schema is that of the sources: `npm run schema` writes it anew', () => {
  // The round trip through JSON reduces the built schema to what a file can hold, so that like is
  // compared with like.
  expect(schema).toEqual(JSON.parse(JSON.stringify(manifestSchema())));
});

it('says of each key what it is for', () => {
  // Each key becomes a pair such as ['Name.key', description], so a failure names the keys that
  // lack a text. A definition without properties adds nothing.
  const keys = Object.entries<Schema>(schema.definitions).flatMap(([name, { properties = {} }]) =>
    Object.entries(properties).map(([key, { description }]) => [`${name}.${key}`, description]),
  );
  expect(keys.filter(([, description]) => !description)).toEqual([]);
});

it('the cards of this project have no mistake', () => {
  // Paths that begin with "examples" already count from the root; the others count from
  // tools/gallery and get that folder put in front.
  const paths = Object.values(findCards()).map((path) =>
    path.startsWith('examples') ? path : `tools/gallery/${path}`,
  );
  // The path stays beside its mistakes, so a failure tells which card has them.
  const found = paths.map((path) => [path, findMistakes(readJSON(path), schema)]);
  expect(found.filter(([, mistakes]) => mistakes.length > 0)).toEqual([]);
});

// Each case is a section with one mistake, and its message without the leading "kaw.card/". A near
// miss such as "contnet" has to bring a suggestion, while "columns", which resembles no key there,
// brings none.
it.each([
  [{ contnet: {} }, 'contnet: there is no such key here, but "content" is one'],
  [{ header: { titel: 'Orders' } }, 'header/titel: there is no such key here, but "title" is one'],
  [{ content: { columns: [] } }, 'content/columns: there is no such key here'],
  [
    { content: { item: { info: { state: 'Good' } } } },
    'content/item/info/state: "Good" is not among Error, Information, None, Success, Warning',
  ],
  [
    { content: { item: { title: '{customer' } } },
    'content/item/title: a brace is not closed in "{customer"',
  ],
  [
    { header: { icon: { src: 'kaw-icon://callendar' } } },
    'header/icon/src: there is no icon "callendar", but "calendar" is one',
  ],
  [
    { data: { request: { url: '/orders/{{parameters.regoin}}/{{parameters.TODAY_ISO}}' } } },
    'data/request/url: there is no parameter "regoin"',
  ],
  [{ actions: { type: 'Navigation' } }, 'actions: this is a value of the type object, not array'],
])('names the mistake in %o', (section, mistake) => {
  const manifest = { 'kaw.card': { type: 'List', ...section } };
  // The whole list is compared, so a second message about the same mistake fails the test as well.
  expect(findMistakes(manifest, schema)).toEqual([`kaw.card/${mistake}`]);
});
