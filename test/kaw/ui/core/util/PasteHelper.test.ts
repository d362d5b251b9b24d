/*
 * Checks that pasted text becomes rows at line breaks and cells at tabs, where quoted cells may
 * contain both and a final line break adds no row.
 */
import { expect, it } from 'vitest';
import PasteHelper from '../../../../../src/kaw/ui/core/util/PasteHelper.ts';

it.each([
  [
    'a\tb\r\nc\td\r\n',
    [
      ['a', 'b'],
      ['c', 'd'],
    ],
  ],
  ['\t\n\n1', [['', ''], [''], ['1']]],
  ['"a\t""b""\nc"\t"d" e\t5"', [['a\t"b"\nc', '"d" e', '5"']]],
  ['one', [['one']]],
  ['', undefined],
])('reads %j as cells', (text, expected) => {
  const event: any = { clipboardData: { getData: () => text } };
  expect(PasteHelper.getPastedDataAs2DArray(event)).toEqual(expected);
  // An event that wraps the native one in originalEvent gives the same cells.
  expect(PasteHelper.getPastedDataAs2DArray({ originalEvent: event } as any)).toEqual(expected);
});
