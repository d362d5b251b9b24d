/**
 * Reads rotation, translation and scale out of a transform text; a function that the text lacks,
 * or names without numbers, has no entry in the result.
 */
type Point = [x: number, y: number];

export interface ParsedTransform {
  rotate?: [angle: number, x: number, y: number];
  translate?: Point;
  scale?: Point;
}

const TransformParser = {
  /** The first of each function that the transform names. */
  parse(text: string | null | undefined): ParsedTransform {
    // With fewer than two numbers after the angle the centre is 0, 0.
    const [angle, ...centre] = numbersOf(text, 'rotate');
    const [x, y = 0] = numbersOf(text, 'translate');
    // One number stretches both axes: scale(2) gives [2, 2].
    const [width, height = width] = numbersOf(text, 'scale');

    return {
      ...(angle !== undefined && {
        rotate: centre.length > 1 ? [angle, centre[0], centre[1]] : [angle, 0, 0],
      }),
      ...(x !== undefined && { translate: [x, y] }),
      ...(width !== undefined && { scale: [width, height] }),
    };
  },
};

function numbersOf(text: string | null | undefined, name: string): number[] {
  const [, list = ''] = new RegExp(`${name}\\(([^)]*)\\)`).exec(text ?? '') ?? [];
  return list
    .split(/[\s,]+/)
    .filter(Boolean)
    .map((piece) => Number.parseFloat(piece) || 0);
}

export default TransformParser;
