import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { ResourceBundle } from '../../../../src/kaw/base/i18n/ResourceBundle.ts';
import Properties from '../../../../src/kaw/base/util/Properties.ts';
import { answerResourceRequests } from '../../../../tools/resourceRequests.ts';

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
  answerResourceRequests();
  const textIn = (locale: string) =>
    ResourceBundle.create({ url: 'kaw/ui/core/messagebundle.properties', locale }).getText(
      'EnterNumberMax',
      [10],
    );
  expect(textIn('de-CH')).toBe('Geben Sie eine Zahl ein, die höchstens 10 ist.');
  expect(textIn('ja')).toBe('Enter a number that is 10 or less.');
});
