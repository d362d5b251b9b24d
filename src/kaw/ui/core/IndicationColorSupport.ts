/** Says in words what an indication colour shows. */
import library from './library.ts';
import readStateTexts from './readStateTexts.ts';

let texts: Map<string, string> | undefined;

const IndicationColorSupport = {
  /** Answers null for everything else, such as value states. */
  getAdditionalText(color: unknown): string | null {
    if (typeof color !== 'string' || !Object.hasOwn(library.IndicationColor, color)) {
      return null;
    }
    texts ??= readStateTexts('INDICATION_STATE', library.IndicationColor);
    return texts.get(color)!;
  },
};
export default IndicationColorSupport;
