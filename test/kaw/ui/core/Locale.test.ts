/*
 * Checks that a locale splits its tag into parts, and that equal tags share one locale object.
 */
import { expect, it } from 'vitest';
import { LanguageTag } from '../../../../src/kaw/base/i18n/LanguageTag.ts';
import { Locale } from '../../../../src/kaw/ui/core/Locale.ts';

it('has the parts of its tag, and knows what it was made from', () => {
  const locale = new Locale('de_CH-1996-a-bbb-x-kawufmt');

  // The id keeps the underscore it was given, while the text form has hyphens. 'x' merely
  // introduces the private part and is not a subtag itself.
  expect(locale).toMatchObject({ sLocaleId: 'de_CH-1996-a-bbb-x-kawufmt', sLanguage: 'de' });
  expect(locale.toString()).toBe('de-CH-1996-a-bbb-x-kawufmt');
  expect(locale.getRegion()).toBe('CH');
  expect(locale.getVariantSubtags()).toEqual(['1996']);
  expect(locale.getExtensionSubtags()).toEqual(['a', 'bbb']);
  expect(locale.hasPrivateUseSubtag('kawufmt')).toBe(true);
  expect(locale.hasPrivateUseSubtag('x')).toBe(false);
  expect(locale.getKAWLogonLanguage()).toBe('DE');
  expect(locale.isA('kaw.ui.core.Locale')).toBe(true);
  expect(() => new Locale('no locale')).toThrow(TypeError);
});

it('exists once for each language tag', () => {
  const locale = Locale._getCoreLocale(new LanguageTag('de-de'));
  expect(locale).toBeInstanceOf(Locale);
  expect(Locale._getCoreLocale(new LanguageTag('de-DE'))).toBe(locale);
  expect(Locale._getCoreLocale(locale)).toBe(locale);
  // A plain string is handed back unchanged; no locale is made from it.
  expect(Locale._getCoreLocale('de')).toBe('de');
});
