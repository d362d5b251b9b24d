import type { Element } from '../../ui/core/Element.ts';
import type { InputBase } from '../InputBase.ts';
import deviceKind from '../shared/deviceKind.ts';
import coreItems from './coreItems.ts';

/**
 * Completes what the user has typed from the first entry that begins so, and selects the completion;
 * nothing is committed. Answers the entries that begin so, the proposed one first, or a full match alone.
 */
function typeAhead<Entry extends Element>(
  value: string,
  field: InputBase,
  entries: Entry[],
  getTexts: (entry: Entry) => string | string[],
): Entry[] {
  const characters = new Intl.Segmenter();
  const fits = (text: string) =>
    coreItems.startsWith(text, value) && !partsCharacter(characters, text, value.length);
  const offers = entries
    .filter(mayBeProposed)
    .map((entry) => ({ entry, texts: [getTexts(entry)].flat() }));
  const candidates = offers.filter(({ texts }) => texts.some(fits));

  const isWhole = (text: string) => coreItems.isTypedAs(text, value);
  const exact =
    offers.find(({ texts }) => isWhole(texts[0])) ??
    (candidates.length ? undefined : offers.find(({ texts }) => texts.some(isWhole)));
  if (exact) {
    return [exact.entry];
  }

  // a main text goes before a secondary one
  candidates.sort((a, b) => Number(fits(b.texts[0])) - Number(fits(a.texts[0])));
  const proposal = candidates[0]?.texts.find(fits);
  if (proposal && !field.isComposingCharacter()) {
    propose(field, proposal, value.length);
  }
  return candidates.map(({ entry }) => entry);
}

export default typeAhead;

function mayBeProposed(entry: Element & { getVisible?(): boolean }): boolean {
  const isHeader = coreItems.isSeparator(entry) || entry.isA('kaw.m.GroupHeaderListItem');
  return !isHeader && entry.getVisible?.() !== false;
}

/**
 * Whether the completion would begin within a character, as in Hindi and Thai, where vowels belong to
 * their letter. Browsers select none in part, so that the next key would leave its rest in the text.
 */
function partsCharacter(characters: Intl.Segmenter, text: string, index: number): boolean {
  const character = characters.segment(text).containing(index);
  return !!character && character.index !== index;
}

function propose(field: InputBase, proposal: string, typedLength: number): void {
  field.updateDomValue(proposal).selectText(typedLength);
  if (!deviceKind.isDesktop()) {
    // on-screen keyboards put the caret back after the event; a key that is faster has the last word
    const timer = setTimeout(() => field.selectText(typedLength));
    field._getInner()?.addEventListener('input', () => clearTimeout(timer), { once: true });
  }
}
