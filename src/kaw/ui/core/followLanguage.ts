import type { Element } from './Element.ts';

const TEXT_PROPERTIES = ['text', 'title', 'alt', 'placeholder'];

interface Texts {
  set(): void;
  /** As they were set last. */
  given: unknown[];
}

const followed = new WeakMap<Element, Texts>();

/**
 * Gives an inner control its texts, now and after each change of the language. For those that its owner makes
 * once; what an owner sets before each rendering needs none of this. A text that an application has put in
 * their place stays. An owner whose state asks for other texts calls it again.
 */
function followLanguage<Inner extends Element>(
  inner: Inner,
  setTexts: (inner: Inner) => void,
): Inner {
  const set = () => setTexts(inner);
  const isNew = !followed.has(inner);
  set();
  followed.set(inner, { set, given: textsOf(inner) });
  return isNew
    ? inner.addDelegate({ canSkipRendering: true, onlocalizationChanged: () => renew(inner) })
    : inner;
}

export default followLanguage;

function renew(inner: Element): void {
  const texts = followed.get(inner)!;
  const present = textsOf(inner);
  if (texts.given.every((text, index) => !text || text === present[index])) {
    texts.set();
    texts.given = textsOf(inner);
  }
}

function textsOf(inner: Element): unknown[] {
  const properties = TEXT_PROPERTIES.map((name) => inner.mProperties[name]);
  return [inner.getAggregation('tooltip'), ...properties];
}
