/*
 * Checks a selection variant from outside: how its ranges are stored and written as text, which
 * changes it refuses, and how it reads incomplete input. `filled` builds a fresh variant for each
 * call, so no case sees what another has changed. The table of refusals runs one change per row on
 * such a variant and compares the error code, not the message.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { SelectionVariant } from '../../../../src/kaw/qo/navigation/SelectionVariant.ts';

/**
 * P and Q are parameters and S is a select option, which the collision cases below rely on. Sign
 * and option are given in lower case, while the text is expected to hold `I` and `EQ`.
 */
const filled = () =>
  new SelectionVariant()
    .addParameter('P', '7')
    .addParameter('Q', '8')
    .addSelectOption('S', 'i', 'eq', 'A', '', 'First');

it('keeps each range once, and comes back from its text as it was', () => {
  // The second range for S differs from the first in its text and in `null` instead of an empty
  // high value. Neither makes it a new range, so one remains, with the text `First`.
  const variant = filled()
    .setFilterContextUrl('service#Set')
    .addSelectOption('S', 'I', 'EQ', 'A', null, 'Second')
    .addSelectOption('constructor', 'E', 'BT', '1', '2')
    .renameParameter('Q', '__proto__');
  // Writes into the returned range. The text taken afterwards still has `A`, so callers can't
  // change the variant through what they get.
  variant.getSelectOption('S')![0].Low = 'changed';
  const text = variant.toJSONString();

  expect(text).toContain(
    '"Ranges":[{"Sign":"I","Option":"EQ","Low":"A","Text":"First","High":null}]',
  );
  expect(new SelectionVariant(text).toJSONString()).toBe(text);
  // Parameters come before select options, and a renamed parameter keeps its place. Names such as
  // `__proto__` and `constructor` have to work as plain keys, and `toString` must not find the
  // inherited member.
  expect(variant.getPropertyNames()).toEqual(['P', '__proto__', 'S', 'constructor']);
  expect([variant.getValue('P'), variant.getValue('toString')]).toEqual([
    [{ Sign: 'I', Option: 'EQ', Low: '7', High: null }],
    undefined,
  ]);
});

// Two rows break two rules at once and so fix the order of the checks: `X` with `XX` reports the
// sign, and `XX` on the parameter P reports the option before the collision. Renaming S to its own
// name counts as a collision too.
it.each<[string, (variant: SelectionVariant) => unknown]>([
  ['INVALID_INPUT_TYPE', (variant) => variant.addSelectOption('S', 'I', 'BT', '1')],
  ['INVALID_INPUT_TYPE', (variant) => variant.parseFromString('{')],
  ['INVALID_PROPERTY_NAME', (variant) => variant.getValue('')],
  ['INVALID_SIGN', (variant) => variant.addSelectOption('S', 'X', 'XX', '1')],
  ['INVALID_OPTION', (variant) => variant.addSelectOption('P', 'I', 'XX', '1')],
  [
    'HIGH_PROVIDED_THOUGH_NOT_ALLOWED',
    (variant) => variant.addSelectOption('S', 'I', 'bt', '1', '2'),
  ],
  ['PARAMETER_SELOPT_COLLISION', (variant) => variant.addSelectOption('P', 'I', 'EQ', '1')],
  ['PARAMETER_SELOPT_COLLISION', (variant) => variant.addParameter('S', '1')],
  ['PARAMETER_SELOPT_COLLISION', (variant) => variant.renameSelectOption('S', 'P')],
  ['PARAMETER_COLLISION', (variant) => variant.renameParameter('P', 'Q')],
  ['SELOPT_COLLISION', (variant) => variant.renameSelectOption('S', 'S')],
  [
    'SELECT_OPTION_RANGES_NOT_ARRAY',
    (variant) =>
      variant.parseFromString('{"SelectionVariantID":"","SelectOptions":[{"Ranges":{}}]}'),
  ],
])('refuses with %s', (code, change) => {
  expect(() => change(filled())).toThrow(
    expect.objectContaining({ errorCode: `SelectionVariant.${code}` }),
  );
});

it('reads on past what is missing', () => {
  // The spy has to be in place before the constructor runs, because the object is read there.
  const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
  const variant = new SelectionVariant({ Text: '', SelectOptions: [{ PropertyName: 'S' }] });

  expect([variant.isEmpty(), variant.toJSONObject().Text]).toEqual([
    true,
    'Selection Variant with ID ',
  ]);
  expect(warning).toHaveBeenCalledTimes(2);
});
