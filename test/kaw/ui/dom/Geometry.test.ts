/*
 * Checks the boxes and text widths computed from the styles and SVG attributes of the page, where
 * a height that is not given counts as 0.
 */
import { expect, it } from 'vitest';
import Geometry from '../../../../src/kaw/ui/dom/Geometry.ts';

it('answers what the app knows, and 0 for the rest', () => {
  document.body.innerHTML = `
    <div style="position:absolute;left:10px;top:20px;width:300px"><svg>
      <g transform="scale(2)"><rect x="1" y="2" width="3" height="4"/></g></svg></div>`;
  expect(Geometry.boxOf(document.querySelector('div')!)).toEqual({
    x: 10,
    y: 20,
    width: 300,
    height: 0,
  });

  const rect = document.querySelector('rect')!;
  expect(Geometry.svgBoxOf(rect)).toEqual({ x: 1, y: 2, width: 3, height: 4 });
  // The scale applies before the offset of the div: x is 10 + 2 * 1 = 12, y is 20 + 2 * 2 = 24,
  // and the size doubles.
  expect(Geometry.boxOf(rect)).toEqual({ x: 12, y: 24, width: 6, height: 8 });

  const font = { size: '12px', family: 'any' };
  expect(Geometry.textWidth('two words', font)).toBeGreaterThan(Geometry.textWidth('one', font));
  expect(Geometry.windowSize()).toEqual({ width: innerWidth, height: innerHeight });
});
