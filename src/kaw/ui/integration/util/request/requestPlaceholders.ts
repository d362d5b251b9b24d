/**
 * Tells the destinations and tokens that a request names from a text that only looks like one. Those
 * in the request as it is written are sealed before its bindings are resolved, and only sealed ones
 * are filled in: what a user has typed or a server has sent can't know the seal.
 */
import unguessable from '../../../../base/security/unguessable.ts';
import mapLeaves from '../mapLeaves.ts';

const SEAL = unguessable();
const WRITTEN = /\{\{((?:destinations|csrfTokens)\.[^{}]+)\}\}/g;
/** The slash behind a placeholder goes with it, so that a destination doesn't double it. */
const SEALED = new RegExp(`${SEAL}(.+?)${SEAL}(/?)`, 'g');

const requestPlaceholders = {
  seal<Value>(written: Value): Value {
    return mapTexts(written, (text) => text.replace(WRITTEN, `${SEAL}$1${SEAL}`));
  },

  /** Those of any kind: another card is to fill them in. */
  sealAll(written: string): string {
    return written.replace(/\{\{([^{}]+)\}\}/g, `${SEAL}$1${SEAL}`);
  },

  /** The sealed placeholders in the value, as they were written. */
  find(value: unknown): string[] {
    const found = new Set<string>();
    replaceSealed(value, (placeholder) => {
      found.add(placeholder);
      return placeholder;
    });
    return [...found];
  },

  /** A copy without seals. A placeholder for which there is no text reads as it was written. */
  unseal<Value>(value: Value, texts?: Map<string, string>): Value {
    return replaceSealed(value, (placeholder) => texts?.get(placeholder) ?? placeholder);
  },
};

export default requestPlaceholders;

function replaceSealed<Value>(value: Value, replace: (placeholder: string) => string): Value {
  return mapTexts(value, (text) =>
    text.replace(SEALED, (_, name: string, slash: string) => replace(`{{${name}}}${slash}`)),
  );
}

function mapTexts<Value>(value: Value, map: (text: string) => string): Value {
  return mapLeaves(value, (leaf) => (typeof leaf === 'string' ? map(leaf) : leaf)) as Value;
}
