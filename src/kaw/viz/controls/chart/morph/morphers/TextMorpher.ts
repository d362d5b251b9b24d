/*
 * Moves a label from its old place, font size and transform to the new ones, or fades it in where
 * there is no old shape. The font size is read and written on the group, position and transform on
 * the text inside it. An old shape that is no label leaves the shown one untouched.
 */
import numbers from '../utils/numbers.ts';
import type { ShapeMorpher } from './ShapeMorpher.ts';
import TransformMorpher from './TransformMorpher.ts';

const SIZE = /(\d*\.?\d+)(in|cm|mm|pt|pc|em|ex|px)/i;
const PIXELS_PER_POINT = 1.33;

/** Labels: groups that hold a text. */
const TextMorpher: ShapeMorpher = {
  svg(from, to, display, percentage) {
    if (!display || !isLabel(to)) {
      return;
    }
    if (!from) {
      display.setAttribute('opacity', String(percentage / 100));
      return;
    }
    if (isLabel(from)) {
      const [old, next, text] = [from, to, display].map(
        ({ firstElementChild }) => firstElementChild!,
      );
      for (const name of ['x', 'y']) {
        const value = numbers.between(numbers.of(old, name), numbers.of(next, name), percentage);
        text.setAttribute(name, String(value));
      }
      morphSize(from, to, display, percentage);
      // With the flag the text follows its own translation, not the noted place.
      TransformMorpher.svg(old, next, text, percentage, true);
    }
  },
};

export default TextMorpher;

function isLabel(shape: Element | null | undefined): shape is Element {
  return shape?.localName === 'g' && shape.firstElementChild?.localName === 'text';
}

function morphSize(from: Element, to: Element, display: Element, percentage: number): void {
  const [old, next] = [from, to].map((shape) => shape.getAttribute('font-size'));
  if (!old || !next || old === next) {
    return;
  }
  const [start, end] = [old, next].map(sizeOf);
  const size = start.isPoints ? start.size * PIXELS_PER_POINT : start.size;
  // The start is converted to the unit of the end: from 12pt to 20px it is 15.96, and 50 percent
  // gives 17.98, written as 18px.
  const shown = numbers.between(
    end.isPoints ? size / PIXELS_PER_POINT : size,
    end.size,
    percentage,
  );
  // A size in words, such as "large", parses to NaN and is left alone.
  if (!Number.isNaN(shown)) {
    display.setAttribute('font-size', Math.round(shown) + end.unit);
  }
}

function sizeOf(text: string) {
  const [, size = text, unit = ''] = SIZE.exec(text) ?? [];
  return { size: Number.parseFloat(size), unit, isPoints: unit.toLowerCase() === 'pt' };
}
