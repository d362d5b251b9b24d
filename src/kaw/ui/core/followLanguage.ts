import type { Element } from './Element.ts';

/**
 * Gives an inner control its texts, now and after each change of the language. For those that its owner makes
 * once; what an owner sets before each rendering needs none of this.
 */
function followLanguage<Inner extends Element>(
  inner: Inner,
  setTexts: (inner: Inner) => void,
): Inner {
  setTexts(inner);
  return inner.addDelegate({
    canSkipRendering: true,
    onlocalizationChanged: () => setTexts(inner),
  });
}

export default followLanguage;
