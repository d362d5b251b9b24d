/*
 * Feeds formulas to the calculation builder and checks the tokens it makes of them and the errors
 * it reports. The tables set the formula as a property and read labels or errors back, while the
 * later tests type it and compare the marks on the tiles with those in the text line. Functions,
 * operators and variables come from one factory, so each builder gets instances of its own.
 */
import { expect, it } from 'vitest';
import { CalculationBuilderFunction } from '../../../../../../src/kaw/suite/ui/commons/CalculationBuilderFunction.ts';
import { CalculationBuilderVariable } from '../../../../../../src/kaw/suite/ui/commons/CalculationBuilderVariable.ts';
import getText from '../../../../../../src/kaw/suite/ui/commons/util/getText.ts';
import { Item } from '../../../../../../src/kaw/ui/core/Item.ts';
import { labelsOf, lineOf, marksOf, showBuilder, typeText } from './builders.ts';

const definitions = () => ({
  variables: [new CalculationBuilderVariable({ key: 'Cost', label: 'Costs' })],
  functions: [
    new CalculationBuilderFunction({ key: 'TAX' }),
    new CalculationBuilderFunction({ key: 'FEE', useDefaultValidation: true }),
  ],
  operators: [new Item({ key: 'MOD' })],
});

// Operators of two characters win over their first one, an open quote takes the rest of the text,
// and words inside longer words, as in "order" or "and2", stay untouched.
it.each([
  ['12.5*(cost+ 3)', '12.5 * ( Costs + 3 )'],
  ['a<=b!=c<d', 'a <= b != c < d'],
  ['abs  (1) ABS 2', 'ABS ( 1 ) ABS 2'],
  ['"a <= b" = "c', '"a <= b" = "c'],
  ['order or and2', 'order or and2'],
])('splits %s into tokens', async (expression, labels) => {
  const builder = await showBuilder({ expression, ...definitions() });
  expect(labelsOf(builder).join(' ')).toBe(labels);
});

// The index counts tokens from zero, and a known function forms one token with its bracket: in
// "MAX(1, 2 3, 4)" the 3 is token 4. TAX, which lacks useDefaultValidation, accepts "2 3" among
// its parameters, so the one error there is the 4 after the bracket.
it.each<[expression: string, ...errors: [index: number, key: string][]]>([
  ['-1 - - cost'],
  ['1 - - - 2', [3, 'SYNTAX_ERROR_TEXT']],
  ['+ - + - 1', [2, 'SYNTAX_ERROR_TEXT'], [3, 'SYNTAX_ERROR_TEXT']],
  ['not (1 < 2) and "a b" = "c"'],
  ['1 MOD 2'],
  ['1 +', [1, 'MISSING_OPERAND_ERROR_TEXT']],
  ['* 2', [0, 'MISSING_OPERAND_ERROR_TEXT']],
  ['1 2', [1, 'MISSING_OPERATOR_ERROR_TEXT']],
  ['(1 + 2', [0, 'CLOSING_BRACKET_ERROR_TEXT']],
  ['1)', [1, 'OPENING_BRACKET_ERROR_TEXT']],
  ['()', [1, 'MISSING_OPERAND_ERROR_TEXT']],
  ['1, 2', [1, 'COMMA_ERROR_TEXT']],
  ['constructor + __proto__', [0, 'UNKNOWN_TOKEN_ERROR_TEXT'], [2, 'UNKNOWN_TOKEN_ERROR_TEXT']],
  ['ABS + 1', [0, 'UNKNOWN_TOKEN_ERROR_TEXT']],
  ['ABS(1', [0, 'CLOSING_BRACKET_ERROR_TEXT']],
  ['ABS()', [0, 'EMPTY_PARAMETER']],
  ['MAX()', [0, 'TOO_LITTLE_PARAMETERS'], [0, 'EMPTY_PARAMETER']],
  ['MAX(1, 2 3, 4)', [0, 'TOO_MANY_PARAMETERS'], [4, 'MISSING_OPERATOR_ERROR_TEXT']],
  ['MAX(ABS((1 + 2)), MIN(3, 4)) * 2'],
  ['ABS(MAX(1)) + 2', [1, 'TOO_LITTLE_PARAMETERS']],
  ['TAX(1, 2 3) 4', [6, 'MISSING_OPERATOR_ERROR_TEXT']],
  ['FEE(1, 2)', [0, 'TOO_MANY_PARAMETERS']],
])('checks %s', async (expression, ...errors) => {
  const builder = await showBuilder({ expression, ...definitions() });
  expect(builder.getErrors()).toEqual(
    errors.map(([index, key]) => ({ index, title: getText(`CALCULATION_BUILDER_${key}`) })),
  );
});

it('marks what is wrong at the same place in both views', async () => {
  const builder = await showBuilder(definitions());
  await typeText(builder, 'cost<=nil  * "x  y" 7');
  expect(marksOf(builder)).toEqual({ tiles: [2, 5], spans: ['nil', '7'] });
});

it('takes a mark back when the user has corrected the formula', async () => {
  const builder = await showBuilder(definitions());
  await typeText(builder, 'cost +');
  expect(marksOf(builder)).toEqual({ tiles: [1], spans: ['+'] });
  await typeText(builder, 'cost + 7');
  expect(marksOf(builder)).toEqual({ tiles: [], spans: [] });
  expect(lineOf(builder).getAttribute('aria-invalid')).toBe('false');
});

it('knows no operator or function that is switched off, and offers none', async () => {
  // The list may hold empty entries and ignores case. With ABS unknown, its bracket becomes a
  // token of its own, which moves the plus from index 3 to 4.
  const builder = await showBuilder({ disabledDefaultTokens: ';abs;;+', expression: 'ABS(1) + 2' });
  expect(builder.getErrors().map(({ index }) => index)).toEqual([0, 4]);
  expect(builder._getAllFunctions().map(({ key }) => key)).not.toContain('ABS');
});
