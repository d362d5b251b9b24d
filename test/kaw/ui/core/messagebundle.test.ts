import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import Properties from '../../../../src/kaw/base/util/Properties.ts';
import { Lib } from '../../../../src/kaw/ui/core/Lib.ts';

const folder = `${import.meta.dirname}/../../../../src/kaw/ui/core`;

it('has every text in all languages, with the same placeholders', () => {
  const [raw, ...others] = ['', '_en', '_de'].map((locale) => {
    const content = readFileSync(`${folder}/messagebundle${locale}.properties`, 'utf8');
    const texts = [...Properties.parse(content)];
    return texts.map(([key, text]) => `${key} ${text.match(/\{\d\}/g) ?? ''}`).sort();
  });
  expect(others).toEqual([raw, raw]);
});

it('is there for languages near and far', () => {
  const textIn = (locale: string) =>
    Lib.getResourceBundleFor('kaw.ui.core', locale).getText('EnterNumberMax', [10]);
  expect(textIn('de-CH')).toBe('Geben Sie eine Zahl ein, die höchstens 10 ist.');
  expect(textIn('ja')).toBe('Enter a number that is 10 or less.');
});
