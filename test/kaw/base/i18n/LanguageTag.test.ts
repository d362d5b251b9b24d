/*
 * Checks that `LanguageTag` splits a tag into its parts, brings it into the usual spelling and
 * cannot be changed afterwards. Bad input is tried on both ways in: the constructor throws, while
 * `parse` answers undefined.
 */
import { describe, expect, it } from 'vitest';
import { LanguageTag } from '../../../../src/kaw/base/i18n/LanguageTag.ts';

describe('LanguageTag', () => {
  // Only the parts that are listed are compared. Language, script and region get their usual case,
  // but private use keeps its own, as in `x-CCC`. The list of extension subtags includes the
  // letter `a`, while that of private use leaves out the `x`.
  it.each([
    ['EN_us', 'en-US', { language: 'en', script: null, region: 'US' }],
    ['sr-latn-rs', 'sr-Latn-RS', { language: 'sr', script: 'Latn', region: 'RS' }],
    ['zh-yue-hk', 'zh-yue-HK', { language: 'zh-yue', region: 'HK' }],
    ['es-419', 'es-419', { region: '419' }],
    ['de-DE-1996', 'de-DE-1996', { variant: '1996', variantSubtags: ['1996'], extension: null }],
    [
      'en-a-bbb-x-CCC',
      'en-a-bbb-x-CCC',
      {
        extension: 'a-bbb',
        extensionSubtags: ['a', 'bbb'],
        privateUse: 'x-CCC',
        privateUseSubtags: ['CCC'],
      },
    ],
  ])('takes %s apart', (text, spelling, parts) => {
    const tag = new LanguageTag(text);
    expect(tag).toMatchObject(parts);
    expect(tag.toString()).toBe(spelling);
  });

  it.each(['', 'x-private', 'e', 'en-', 'en-US-', 'en US', 'en-x', 'de-u'])(
    'refuses "%s"',
    (text) => {
      expect(() => new LanguageTag(text)).toThrow(
        new TypeError(`The given language tag '${text}' does not adhere to BCP-47.`),
      );
      expect(LanguageTag.parse(text)).toBeUndefined();
    },
  );

  it('cannot be changed', () => {
    const tag = new LanguageTag('en-x-abc');
    // Freezing is shallow, so a frozen tag alone would not protect its lists, and they are tried
    // separately.
    expect(() => (tag.privateUseSubtags as string[]).push('more')).toThrow(TypeError);
    expect(Object.isFrozen(tag)).toBe(true);
  });
});
