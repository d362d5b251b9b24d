import assert from '../../base/assert.ts';
import { LanguageTag } from '../../base/i18n/LanguageTag.ts';
import Localization from '../../base/i18n/Localization.ts';
import { BaseObject } from '../base/BaseObject.ts';
import { declareClass } from '../base/declareClass.ts';

/** The locale by which formatters and locale data are chosen: a language tag as a framework object. */
export class Locale extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.core.Locale', { metadata: { library: 'kaw.ui.core' } });
  }

  declare oLanguageTag: LanguageTag;
  /** As given; `toString` answers the usual spelling. */
  declare sLocaleId: string;
  declare sLanguage: string;

  declare language: LanguageTag['language'];
  declare script: LanguageTag['script'];
  declare region: LanguageTag['region'];
  declare variant: LanguageTag['variant'];
  declare variantSubtags: LanguageTag['variantSubtags'];
  declare extension: LanguageTag['extension'];
  declare extensionSubtags: LanguageTag['extensionSubtags'];
  declare privateUse: LanguageTag['privateUse'];
  declare privateUseSubtags: LanguageTag['privateUseSubtags'];

  /** Throws a type error for a text that is no language tag. */
  constructor(locale: LanguageTag | string) {
    super();

    const tag = locale instanceof LanguageTag ? locale : new LanguageTag(locale);
    Object.assign(this, tag);
    this.oLanguageTag = tag;
    this.sLocaleId = String(locale);
    this.sLanguage = tag.language;
  }

  getLanguage(): string {
    return this.language;
  }

  getScript(): string | null {
    return this.script;
  }

  getRegion(): string | null {
    return this.region;
  }

  getVariant(): string | null {
    return this.variant;
  }

  getVariantSubtags(): readonly string[] {
    return this.variantSubtags;
  }

  getExtension(): string | null {
    return this.extension;
  }

  getExtensionSubtags(): readonly string[] {
    return this.extensionSubtags;
  }

  getPrivateUse(): string | null {
    return this.privateUse;
  }

  getPrivateUseSubtags(): readonly string[] {
    return this.privateUseSubtags;
  }

  hasPrivateUseSubtag(subtag: string): boolean {
    assert(/^[0-9A-Za-z]{1,8}$/.test(subtag), 'subtag must be a valid BCP47 private use tag');
    return this.privateUseSubtags.includes(subtag);
  }

  /** The code by which the server platform knows this language, or the empty text. */
  getKAWLogonLanguage(): string {
    return Localization._getKAWLogonLanguage(this);
  }

  override toString(): string {
    return this.oLanguageTag.toString();
  }

  /** The one locale of a language tag; anything else is answered as it is. */
  static _getCoreLocale<T>(value: T | LanguageTag): T | Locale {
    if (!(value instanceof LanguageTag)) {
      return value;
    }
    const id = value.toString();
    let locale = locales.get(id);
    if (!locale) {
      locale = new Locale(value);
      locales.set(id, locale);
    }
    return locale;
  }
}

const locales = new Map<string, Locale>();

export default Locale;
