/** What fields ask of the items from which their user chooses. */
import ignoringCase from '../../base/strings/ignoringCase.ts';
import type { Control } from '../../ui/core/Control.ts';
import { Element } from '../../ui/core/Element.ts';
import FormatUtils from '../../ui/core/format/FormatUtils.ts';
import { Item } from '../../ui/core/Item.ts';
import type { PropertyBinding } from '../../ui/model/PropertyBinding.ts';

const PAGE = 10;

/** Where a key leads from an index, which is -1 without a selection. */
const STEPS = {
  kawdown: (index: number) => index + 1,
  kawup: (index: number, last: number) => (index < 0 ? last : index - 1),
  kawhome: () => 0,
  kawend: (_index: number, last: number) => last,
  kawpagedown: (index: number, last: number) => Math.min(last, index + PAGE),
  kawpageup: (index: number) => Math.max(0, index - PAGE),
};

export type NavigationKey = keyof typeof STEPS;

const coreItems = {
  isSeparator(item: Element | null | undefined): boolean {
    return !!item?.isA('kaw.ui.core.SeparatorItem');
  },

  isSelectable(item: Item): boolean {
    return item.getEnabled() && !coreItems.isSeparator(item);
  },

  keyOf(item: Item | null | undefined): string {
    return item?.getKey() ?? '';
  },

  /** The type of the field's key may know other ways to write it. */
  findByKey(field: Control, items: Item[], key: string): Item | null {
    const type = field.getBinding<PropertyBinding>('selectedKey')?.getType();
    const find = (isSame: (own: string) => boolean | undefined) =>
      items.find((item) => isSame(coreItems.keyOf(item)) && !coreItems.isSeparator(item));
    return find((own) => own === key) ?? find((own) => type?.isSameKey?.(own, key)) ?? null;
  },

  /** Takes an item or its id. Answers null for null and for an unknown id, undefined for anything else. */
  resolve(itemOrId: unknown): Item | null | undefined {
    const item =
      typeof itemOrId === 'string' ? (Element.getElementById(itemOrId) ?? null) : itemOrId;
    return item === null || item instanceof Item ? item : undefined;
  },

  /** The entry to which a key leads; none beyond the ends. */
  step<Entry>(
    entries: Entry[],
    from: Entry | null | undefined,
    key: NavigationKey,
  ): Entry | undefined {
    return entries[STEPS[key](from ? entries.indexOf(from) : -1, entries.length - 1)];
  },

  startsWith(text: string | null | undefined, start: string): boolean {
    return !!text && !!start && ignoringCase.startsWith(text, start);
  },

  isSameText(first: string | null | undefined, second: string): boolean {
    return typeof first === 'string' && ignoringCase.isSame(first, second);
  },

  /**
   * What a typed or copied text may stand for. Keyboards of phones add a space to each word that they
   * complete, and some others give a letter and its accent apart. What is copied from a page or a mail
   * may have no-break spaces and invisible marks.
   */
  wordsIn(typed: string): string[] {
    const plain = coreItems.queryOf(typed).replace(/ +/g, ' ');
    return [typed.trim(), plain].filter(Boolean);
  },

  /** What a service is to search for, which would find nothing with the space at the end. */
  queryOf(typed: string): string {
    return FormatUtils.removeMarks(typed.normalize('NFC')).replace(/\s/g, ' ').trim();
  },

  isTypedAs(text: string | null | undefined, typed: string): boolean {
    return [typed, ...coreItems.wordsIn(typed)].some((word) => coreItems.isSameText(text, word));
  },

  /** Whether a filter accepts what was typed, or without the space at its end where a text has that whole word. */
  isAccepted(typed: string, texts: string[], accepts: (typed: string) => boolean): boolean {
    const hasWord = (word: string) =>
      texts.some((text) => ignoringCase.includes(`${text} `, `${word} `));
    return (
      accepts(typed) || coreItems.wordsIn(typed).some((word) => hasWord(word) && accepts(word))
    );
  },
};

export default coreItems;
