/*
 * Checks that a state or colour, given directly or read from a control, yields its text from the
 * one module that knows it and null from the other.
 */
import { expect, it } from 'vitest';
import IndicationColorSupport from '../../../../src/kaw/ui/core/IndicationColorSupport.ts';
import ValueStateSupport from '../../../../src/kaw/ui/core/ValueStateSupport.ts';

it('says value states and indication colours in words, each its own', () => {
  const control = (valueState: any) => ({ getValueState: () => valueState });
  const textsOf = (value: any) => [
    ValueStateSupport.getAdditionalText(value),
    IndicationColorSupport.getAdditionalText(value),
  ];

  expect(textsOf('Error')).toEqual(['Invalid entry', null]);
  expect(textsOf(control('Warning'))).toEqual(['Check this entry', null]);
  expect(textsOf('Indication07')).toEqual([null, 'Color 7']);
  // Covers 'toString', inherited by objects, and an object without getValueState.
  for (const nothing of ['None', control('None'), 'toString', '', undefined, null, {}]) {
    expect(textsOf(nothing)).toEqual([null, null]);
  }
});
