/*
 * Compares the text bundles found under the source folder with each other and with the keys that
 * the sources use, then looks up one text in two languages.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import Properties from '../../../../src/kaw/base/util/Properties.ts';
import { Lib } from '../../../../src/kaw/ui/core/Lib.ts';

const src = `${import.meta.dirname}/../../../../src`;
const files = readdirSync(src, { recursive: true, encoding: 'utf8' });
const read = (file: string) => readFileSync(`${src}/${file}`, 'utf8');
const bundles = files.filter((file) => file.endsWith('/messagebundle.properties'));

it.each(bundles)('%s has every text in all languages, with the same placeholders', (bundle) => {
  // Only the first dot is replaced, so 'messagebundle.properties' becomes
  // 'messagebundle_en.properties'.
  const [raw, ...others] = ['', '_en', '_de'].map((locale) => {
    const texts = [...Properties.parse(read(bundle.replace('.', `${locale}.`)))];
    // Sorting makes the order of keys irrelevant, but the placeholders stay in the order of the
    // text.
    return texts.map(([key, text]) => `${key} ${text.match(/\{\d\}/g) ?? ''}`).sort();
  });
  expect(others).toEqual([raw, raw]);
});

it('has all texts that the sources name', () => {
  const known = new Set(bundles.flatMap((bundle) => [...Properties.parse(read(bundle)).keys()]));
  const named = files
    .filter((file) => file.endsWith('.ts'))
    .flatMap((file) => [...read(file).matchAll(/(?:getText|_getMessage)\(\s*'([^']+)'/g)])
    .map(([, key]) => key!);

  // Without this, a pattern that matches nothing would let the next check pass.
  expect(named.length).toBeGreaterThan(10);
  expect(named.filter((key) => !known.has(key))).toEqual([]);
});

it('is there for languages near and far', () => {
  const textIn = (locale: string) =>
    Lib.getResourceBundleFor('kaw.ui.core', locale).getText('EnterNumberMax', [10]);
  expect(textIn('de-CH')).toBe('Geben Sie eine Zahl ein, die höchstens 10 ist.');
  // Japanese gets the English text.
  expect(textIn('ja')).toBe('Enter a number that is 10 or less.');
});
