/** A language tag as BCP-47 describes it, taken apart and in its usual spelling. Never changes. */

const LANGUAGE = '[A-Z]{2,3}(?:-[A-Z]{3}){0,3}|[A-Z]{4}|[A-Z]{5,8}';
const SCRIPT = '[A-Z]{4}';
const REGION = '[A-Z]{2}|[0-9]{3}';
const VARIANT = '[0-9A-Z]{5,8}|[0-9][0-9A-Z]{3}';
const EXTENSION = '[0-9A-WYZ](?:-[0-9A-Z]{2,8})+';
const PRIVATE_USE = 'X(?:-[0-9A-Z]{1,8})+';

const TAG = new RegExp(
  `^(${LANGUAGE})(?:-(${SCRIPT}))?(?:-(${REGION}))?` +
    `((?:-(?:${VARIANT}))*)((?:-${EXTENSION})*)(?:-(${PRIVATE_USE}))?$`,
  'i',
);

const parsed = new Map<unknown, LanguageTag>();

export class LanguageTag {
  /** In lower case; includes extended languages, as in "zh-yue". */
  declare readonly language: string;
  /** As in "Latn". */
  declare readonly script: string | null;
  /** Two letters in upper case, or three digits. */
  declare readonly region: string | null;
  declare readonly variant: string | null;
  declare readonly variantSubtags: readonly string[];
  declare readonly extension: string | null;
  declare readonly extensionSubtags: readonly string[];
  /** Begins with its "x", as in "x-kawufmt". */
  declare readonly privateUse: string | null;
  declare readonly privateUseSubtags: readonly string[];
  /** Each text of a library is looked up by it. */
  declare private readonly text: string;

  /** Takes underscores for hyphens. Throws a type error for a text that is no language tag. */
  constructor(tag: string) {
    const parts = TAG.exec(String(tag).replaceAll('_', '-'));
    if (!parts) {
      throw new TypeError(`The given language tag '${tag}' does not adhere to BCP-47.`);
    }
    const [, language, script, region, variants, extensions, privateUse] = parts;

    this.language = language!.toLowerCase();
    this.script = script ? script[0]!.toUpperCase() + script.slice(1).toLowerCase() : null;
    this.region = region?.toUpperCase() ?? null;
    this.variant = variants?.slice(1) || null;
    this.variantSubtags = subtags(this.variant);
    this.extension = extensions?.slice(1) || null;
    this.extensionSubtags = subtags(this.extension);
    this.privateUse = privateUse ?? null;
    this.privateUseSubtags = subtags(this.privateUse?.slice(2));
    this.text = [
      this.language,
      this.script,
      this.region,
      this.variant,
      this.extension,
      this.privateUse,
    ]
      .filter((part) => part !== null)
      .join('-');
    Object.freeze(this);
  }

  /** The tag of a text, or undefined where the text is none. Formatters ask for the same few again. */
  static parse(text: unknown): LanguageTag | undefined {
    let tag = parsed.get(text);
    if (!tag && typeof text === 'string' && TAG.test(text.replaceAll('_', '-'))) {
      tag = new LanguageTag(text);
      parsed.set(text, tag);
    }
    return tag;
  }

  toString(): string {
    return this.text;
  }
}

function subtags(section: string | null | undefined): readonly string[] {
  return Object.freeze(section ? section.split('-') : []);
}

export default LanguageTag;
