import { ManagedObject } from '../../../../ui/base/ManagedObject.ts';
import type { Element } from '../../../../ui/core/Element.ts';
import followLanguage from '../../../../ui/core/followLanguage.ts';
import getText from './getText.ts';

/** The key of a text of this library, or what composes one. */
type Text = string | (() => string);

/** Gives an inner control that its owner makes once texts that follow the language. */
function withTexts<Inner extends Element>(inner: Inner, texts: Record<string, Text>): Inner {
  return followLanguage(inner, () => {
    for (const [name, given] of Object.entries(texts)) {
      const text = typeof given === 'string' ? getText(given) : given();
      // with what users have typed in it, a text can look like a binding
      inner.applySettings({ [name]: ManagedObject.escapeSettingsValue(text) });
    }
  });
}

export default withTexts;
