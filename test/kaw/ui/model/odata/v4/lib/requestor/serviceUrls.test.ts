/*
 * Checks the strings that are built from query options and operation parameters. Option objects
 * are turned into strings, a URL is completed with options it may already hold as placeholders,
 * and functions and actions get their paths from the parameters they declare.
 */
import { expect, it } from 'vitest';
import _Helper from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_Helper.ts';
import serviceUrls from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/requestor/serviceUrls.ts';

it('writes nested options, sorted and without what is selected twice', () => {
  const options = {
    custom: 'x',
    $expand: {
      N: { $select: ['b', 'a/x', 'a'], $filter: "A eq ';'", $expand: { M: {} } },
      L: { $select: [] },
    },
    $select: ['b', 'a/x', 'a-b', 'a'],
  };

  // The path a/x is dropped because a already covers it, and L gets no parentheses because its
  // $select is empty.
  expect(serviceUrls.convertQueryOptions(options, false, true)).toEqual({
    custom: 'x',
    $expand: "L,N($select=a,b;$filter=A eq ';';$expand=M)",
    $select: 'a,a-b,b',
  });
  expect(serviceUrls.convertQueryOptions(options, true)).toEqual({ custom: 'x' });
});

// A tilde is filled in where $select or $expand is an option of its own. In the third URL it
// belongs to the value of y, so both options are appended.
it.each([
  ['A?$expand=~&$select=~', 'A?$expand=N&$select=a&x=1'],
  ['A', 'A?x=1&$select=a&$expand=N'],
  ['A?y=$select=~', 'A?y=$select=~&x=1&$select=a&$expand=N'],
])('completes %s', (url, result) => {
  const options = { x: '1', $select: ['a'], $expand: { N: {} } };
  expect(serviceUrls.addQueryString(url, options)).toBe(result);
});

it('calls operations with what they declare', () => {
  const $Parameter = [
    { $Name: 'Text', $Type: 'Edm.String' },
    { $Name: 'List', $isCollection: true },
  ];
  const parameters: Record<string, unknown> = { Text: "a'/b", other: 1 };
  const pathOf = ($kind: string) =>
    serviceUrls.getPathAndAddQueryOptions(
      '/ns.Op(...)',
      { $kind, $Parameter },
      parameters,
      (value, { $Type }) => _Helper.formatLiteral(value, $Type!),
    );

  expect(pathOf('Function')).toBe("ns.Op(Text='a''%2Fb')");
  // After these calls the caller's own object has lost the entry named other, which is not
  // declared.
  expect([pathOf('Action'), parameters]).toEqual(['ns.Op', { Text: "a'/b" }]);
  parameters.List = [];
  expect(() => pathOf('Function')).toThrow('Unsupported collection-valued parameter: List');
});
