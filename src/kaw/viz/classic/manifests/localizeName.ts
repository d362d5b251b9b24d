import LangManager from '../../framework/common/lang/LangManager.ts';
import '../lang/englishTexts.ts';

/** Has the record read its name in the language of the moment; what it holds now is the text's key. */
function localizeName(record: { name?: string }): void {
  const { name } = record;

  if (name !== undefined) {
    Object.defineProperty(record, 'name', { get: () => LangManager.get(name), enumerable: true });
  }
}

export default localizeName;
