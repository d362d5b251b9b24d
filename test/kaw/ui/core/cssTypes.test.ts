/*
 * Holds the size and colour checks against texts they must accept and texts they must refuse. Each
 * assertion filters for the wrongly judged ones, so a failure lists them.
 */
import { expect, it } from 'vitest';
import cssTypes from '../../../../src/kaw/ui/core/cssTypes.ts';

it('knows sizes', () => {
  const sizes = ['', '0', 'auto', '12px', '-.5rem', '100%', 'calc(100% - (2 * 1em))', 'var(--gap)'];
  expect(sizes.filter((text) => !cssTypes.isSize(text))).toEqual([]);

  // Refused are missing units, unbalanced brackets, comment openers and text after the value. The
  // very long one must also be refused quickly.
  const others = [
    '12',
    '1 px',
    'px',
    '1px;color:red',
    'calc(1px);x',
    'calc(1px)}',
    'url(x)',
    'calc((1px)',
    'calc(1px) x()',
    'calc(1px/*)',
    'var([)',
    `${'1'.repeat(200_000)}x`,
  ];
  expect(others.filter(cssTypes.isSize)).toEqual([]);
});

it('knows colours', () => {
  const colors = [
    'red',
    'Transparent',
    '#abc',
    '#AABBCC80',
    'rgb(1, 2, 3)',
    'hsla(120, 5%, 5%, .5)',
    'var(--brand, #fff)',
    'color-mix(in srgb, red 20%, var(--brand))',
  ];
  expect(colors.filter((text) => !cssTypes.isColor(text))).toEqual([]);

  // "constructor" is inherited by plain objects, so a careless lookup among colour names would
  // find it.
  const others = [
    'reddish',
    '#ab',
    'rgb(1)',
    'red;x:y',
    'var(--a);x:y',
    'var(--a,(red)',
    'var(--a) url(x)',
    'color(/*)',
    'url(x)',
    'constructor',
  ];
  expect(others.filter(cssTypes.isColor)).toEqual([]);
});
