import type { Element } from './Element.ts';

const TEXT_PROPERTIES = ['text', 'title', 'alt'];

/**
 * Gives an inner control its texts, now and after each change of the language. For those that its owner makes
 * once; what an owner sets before each rendering needs none of this. A text that an application has put in
 * their place stays.
 */
function followLanguage<Inner extends Element>(
  inner: Inner,
  setTexts: (inner: Inner) => void,
): Inner {
  setTexts(inner);
  let given = textsOf(inner);
  return inner.addDelegate({
    canSkipRendering: true,
    onlocalizationChanged() {
      const present = textsOf(inner);
      if (given.every((text, index) => !text || text === present[index])) {
        setTexts(inner);
        given = textsOf(inner);
      }
    },
  });
}

export default followLanguage;

function textsOf(inner: Element): unknown[] {
  const properties = TEXT_PROPERTIES.map((name) => inner.mProperties[name]);
  return [inner.getAggregation('tooltip'), ...properties];
}
