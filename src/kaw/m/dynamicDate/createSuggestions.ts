/*
 * Turns a typed text into the items of a suggestion list. The offered options are split by the
 * types of their parameters: those without any must match the text, and those with a single count
 * take the first number in it. Options with other parameters are left out. Both groups end in
 * toItem(), which makes a separator from a header and a suggestion from an option.
 */
import ignoringCase from '../../base/strings/ignoringCase.ts';
import { CustomData } from '../../ui/core/CustomData.ts';
import FormatUtils from '../../ui/core/format/FormatUtils.ts';
import type { Item } from '../../ui/core/Item.ts';
import { SeparatorItem } from '../../ui/core/SeparatorItem.ts';
import type { DynamicDateOption } from '../DynamicDateOption.ts';
import type { DynamicDateRange } from '../DynamicDateRange.ts';
import { SuggestionItem } from '../SuggestionItem.ts';

/**
 * What a dynamic date range proposes for a typed text: the options without parameters that have a word
 * which begins with it, and for the first number in it all options that take one count.
 */
function createSuggestions(range: DynamicDateRange, typed: string): Item[] {
  const offered = range._offered;
  // The names are joined by commas: one count gives "int", two give "int,int", and an option
  // without parameters gives an empty text.
  const typesOf = (option: DynamicDateOption) =>
    option
      .getValueHelpUITypes(range)
      .map((type) => type.getType())
      .join();
  const fits = (option: DynamicDateOption) => {
    const text = option.format({ operator: option.getKey(), values: [] }, range._getFormatter());
    // The blank before both texts ties the match to the beginning of a word: "mo" fits "This
    // Month", "on" does not.
    return ignoringCase.includes(` ${text}`, ` ${typed}`);
  };
  // From "7 of 12" this takes 7. A typed 0 counts too, since the text "0" is truthy.
  const digits = /\d+/.exec(FormatUtils.normalize(typed))?.[0];

  const fixed = offered.getAll().filter((option) => !typesOf(option) && fits(option));
  const counting = digits ? offered.getAll().filter((option) => typesOf(option) === 'int') : [];
  return [
    ...offered.list(fixed, true).map((entry) => toItem(range, entry, [])),
    ...offered.list(counting, false).map((entry) => toItem(range, entry, [Number(digits)])),
  ];
}

export default createSuggestions;

function toItem(
  range: DynamicDateRange,
  entry: DynamicDateOption | string,
  values: number[],
): Item {
  if (typeof entry === 'string') {
    return new SeparatorItem().setText(entry);
  }
  const value = { operator: entry.getKey(), values };
  return new SuggestionItem({
    customData: new CustomData({ key: 'operator', value: value.operator }),
  })
    .setText(range._toOptionText(value))
    .setDescription(range._toDatesString(value));
}
