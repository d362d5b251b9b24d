import { beforeAll, expect, it, vi } from 'vitest';
import IndicationColorSupport from '../../../../src/kaw/ui/core/IndicationColorSupport.ts';
import ValueStateSupport from '../../../../src/kaw/ui/core/ValueStateSupport.ts';

const getText = vi.fn((key: string) => `text of ${key}`);

beforeAll(() => {
  kaw.ui.loader._.defineModuleSync('kaw/ui/core/Lib.js', {
    getResourceBundleFor: () => ({ getText }),
  });
});

it('says value states and indication colours in words, each its own', () => {
  const control = (valueState: any) => ({ getValueState: () => valueState });
  const textsOf = (value: any) => [
    ValueStateSupport.getAdditionalText(value),
    IndicationColorSupport.getAdditionalText(value),
  ];

  expect(textsOf('Error')).toEqual(['text of VALUE_STATE_ERROR', null]);
  expect(textsOf(control('Warning'))).toEqual(['text of VALUE_STATE_WARNING', null]);
  expect(textsOf('Indication07')).toEqual([null, 'text of INDICATION_STATE_INDICATION07']);
  for (const nothing of ['None', control('None'), 'toString', '', undefined, null, {}]) {
    expect(textsOf(nothing)).toEqual([null, null]);
  }
  expect(getText).toHaveBeenCalledTimes(4 + 20);
});
