import Geometry from '../../src/kaw/ui/dom/Geometry.ts';

/** Where the texts of a drawn chart lie, and which of them spoil the picture. */

type Corner = [x: number, y: number];

export interface DrawnText {
  text: string;
  /** Of its glyphs, in the chart's coordinates: clockwise from the upper left. */
  corners: Corner[];
  centre: Corner;
}

export function drawnTexts(root: Element, selector = ''): DrawnText[] {
  return [...root.querySelectorAll(`${selector} text`)]
    .flatMap((text) => {
      const lines = [...text.querySelectorAll('tspan[y]')];
      return lines.length > 1 ? lines : [text];
    })
    .map(measure)
    .filter(({ text }) => text);
}

/** The texts that leave a chart of this size, and the pairs that overlap. */
export function textFaults(root: Element, [width, height]: [number, number]): string[] {
  const texts = drawnTexts(root);
  const isOutside = ([x, y]: Corner) => x < 0 || y < 0 || x > width || y > height;

  return texts.flatMap((one, index) => [
    ...(one.corners.some(isOutside) ? [`"${one.text}" is cut by the edge`] : []),
    ...texts
      .slice(index + 1)
      .filter((other) => !isApart(one, other) && !isApart(other, one))
      .map((other) => `"${one.text}" overlaps "${other.text}"`),
  ]);
}

/** A point of an element, in the chart's coordinates. */
export function inChart(element: Element, point: Corner): Corner {
  let [x, y] = point;

  for (let node: Element | null = element; node; node = node.parentElement) {
    const steps = (node.getAttribute('transform') ?? '').matchAll(/(\w+) ?\(([^)]*)\)/g);

    for (const [, name, values] of [...steps].reverse()) {
      const [a, b = 0, c = 0] = values.split(/[ ,]+/).map(Number);
      const [sin, cos] = [Math.sin((a * Math.PI) / 180), Math.cos((a * Math.PI) / 180)];
      [x, y] =
        name === 'rotate'
          ? [b + (x - b) * cos - (y - c) * sin, c + (x - b) * sin + (y - c) * cos]
          : [x + a, y + b];
    }
  }
  return [x, y];
}

function measure(element: Element): DrawnText {
  // a text that is set in lines has its place and its font on them
  const line = element.querySelector('tspan') ?? element;
  const inherited = (name: string) => line.closest(`[${name}]`)?.getAttribute(name) ?? undefined;
  const text = [...element.childNodes]
    .filter(({ nodeName }) => nodeName !== 'title')
    .map(({ textContent }) => textContent)
    .join('');
  const font = {
    size: inherited('font-size') ?? '12px',
    weight: inherited('font-weight'),
    family: '',
  };
  const size = Number.parseFloat(font.size);
  const width = Geometry.textWidth(text, font);
  const share = { middle: 0.5, end: 1 }[inherited('text-anchor') ?? ''] ?? 0;
  const left = Number(inherited('x') ?? 0) - share * width;
  const ascent = inherited('dominant-baseline') === 'central' ? 0.5 : 0.85;
  const lowered = Number.parseFloat(line.getAttribute('dy') ?? '0');
  const top = Number(inherited('y') ?? 0) + (lowered - ascent) * size;
  const corners: Corner[] = [
    [left, top],
    [left + width, top],
    [left + width, top + size],
    [left, top + size],
  ];

  return {
    text,
    corners: corners.map((corner) => inChart(element, corner)),
    centre: inChart(element, [left + width / 2, top + size / 2]),
  };
}

/** Whether a side of the first has all of the second beyond it. */
function isApart({ corners }: DrawnText, other: DrawnText): boolean {
  return corners.some(([x, y], index) => {
    const [toX, toY] = corners[(index + 1) % 4];
    return other.corners.every(([px, py]) => (toX - x) * (py - y) - (toY - y) * (px - x) <= 0.01);
  });
}
