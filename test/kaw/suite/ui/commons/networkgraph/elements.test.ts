/*
 * Checks the measures, texts, colours and paths that nodes and lines work out for themselves. Most
 * cases draw a small graph first, because sizes, DOM parts and arrow heads are read after drawing;
 * bends and paths are tried on a line that stands alone. Where the size of letters matters, the
 * SVG measuring methods are replaced, so that line breaks follow from simple sums.
 */
import { describe, expect, it, vi } from 'vitest';
import { Coordinate } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Coordinate.ts';
import { ElementAttribute } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/ElementAttribute.ts';
import { Line } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Line.ts';
import { Node } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Node.ts';
import { NodeImage } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/NodeImage.ts';
import { Status } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Status.ts';
import type { Drawing } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/SvgBase.ts';
import type { Settings } from '../../../../../../src/kaw/ui/base/declared.ts';
import { lines, makeGraph, nodes, show } from './graphs.ts';

const attributes = () =>
  ['x', 'y', 'z'].map((label) => new ElementAttribute({ label, value: '1' }));

describe('nodes', () => {
  // The numbers are width, height and, for circles, the diameter, which counts as 0 if left out. A
  // size of 5 is raised to 30. With `maxWidth` the width follows the title: a short one gives 80,
  // and a long one stops at 120.
  it.each<[Settings<Node>, number, number, number?]>([
    [{}, 160, 32],
    [{ attributes: attributes() }, 160, 88],
    [{ width: 5, height: 5 }, 30, 30],
    [{ shape: 'Circle' }, 96, 79, 64],
    [{ shape: 'Circle', height: 100 }, 100, 115, 100],
    [{ image: new NodeImage({ src: 'a.png', height: 40 }) }, 160, 55],
    [{ maxWidth: 400, title: 'x' }, 80, 32],
    [{ maxWidth: 120, title: 'A title that is too long for this' }, 120, 32],
  ])(
    'are as large as their shape and content: %o',
    async (settings, width, height, diameter = 0) => {
      const graph = await show(makeGraph({ nodes: nodes('a', settings) }));
      const [{ _iWidth, _iHeight, _iCircleSize }] = graph.getNodes();
      expect([_iWidth, _iHeight, _iCircleSize]).toEqual([width, height, diameter]);
    },
  );

  // A limit of 0 means that there is none.
  it.each([
    [0, ['aa bb', 'cc dd', 'ee']],
    [2, ['aa bb', 'cc...']],
    [1, ['aa...']],
  ])('break their texts into at most %i lines', async (maxLines, expected) => {
    const letters = SVGElement.prototype as SVGTextElement;
    // A piece of text measures 10 for a character, so "aa bb" just fills the width of 50. The
    // fixed length of 30 equals three characters, and "cc..." comes to 20 + 30 = 50.
    vi.spyOn(letters, 'getSubStringLength').mockImplementation((_start, count) => count * 10);
    vi.spyOn(letters, 'getComputedTextLength').mockReturnValue(30);
    const graph = await show(makeGraph({ nodes: nodes('a') }));
    // Lines come back as lists of words, which are joined here to compare them as texts.
    const wrap = (text: string, width: number) =>
      graph
        .getNodes()[0]
        .computeTextDimensions({ text, width, maxLines })!
        .text!.map((line) => line.join(' '));

    expect(wrap('aa bb cc dd ee', 50)).toEqual(expected);
    // no character fits, and each gets a line all the same
    expect(wrap('abc', 5)).toHaveLength(maxLines || 3);
  });

  it('can be drawn by the application, whose markup stands where the content belongs', async () => {
    // Content can come in two ways, both used here: `renderText` is handed the render manager,
    // while the path is returned as a string of markup.
    class Diamond extends Node {
      override renderContent({ renderManager }: Drawing) {
        // The x counts from the left side of the node, which stands at 10, so the text ends up at
        // 15.
        this.renderText({ text: 'a <b>', x: 5, renderManager });
        return this._renderControl('path', { d: 'M0,0', class: 'diamond', title: '"' });
      }
    }
    const graph = await show(
      makeGraph({
        nodes: [new Diamond({ key: 'a', shape: 'Custom', width: 50, height: 50, x: 10, y: 0 })],
      }),
    );
    const wrapper = graph.getNodes()[0].getDomRef('wrapper')!;
    const { namespaceURI } = wrapper.querySelector('.diamond')!;
    expect([wrapper.querySelector('text')!.getAttribute('x'), wrapper.textContent]).toEqual([
      '15',
      'a <b>',
    ]);
    // An element in the HTML namespace would be found by its class as well, but a browser would
    // not draw it as a shape.
    expect(namespaceURI).toBe('http://www.w3.org/2000/svg');
  });
});

it('takes the colours of a status: of the theme, of CSS, or as a class', async () => {
  // The colours take different forms on purpose: "Good" ends up as a CSS class, the theme
  // parameter as a real colour value, and the text with a semicolon is refused, so that no second
  // style can slip in.
  const status = new Status({
    key: 'own',
    title: 'Own',
    borderColor: 'Good',
    backgroundColor: 'kawUiAccentColor',
    selectedBackgroundColor: '#123456',
    selectedBorderColor: '#654321',
    contentColor: 'red;x:y',
  });
  const graph = await show(makeGraph({ statuses: [status], nodes: nodes('a', { status: 'own' }) }));
  const [node] = graph.getNodes();
  const [frame, header] = ['innerBox', 'innerStatusBox'].map((part) => node.getDomRef(part)!);
  const { fill } = header.style;

  expect(frame.classList).toContain('strokeSemanticColorGood');
  expect([fill.startsWith('#') || fill.startsWith('rgb'), node._getColor('Content')]).toEqual([
    true,
    '',
  ]);
  node.setSelected(true);
  expect(header.style.fill).not.toBe(fill);
  node.setSelected(false);
  // The border colour of the status is a class and not a style, so once the selection is gone, the
  // stroke must be empty again.
  expect([header.style.fill, frame.style.stroke]).toEqual([fill, '']);
  node._setHovered(true);
  // This status names no colours for hovering, so the fill has to stay as it is.
  expect(header.style.fill).toBe(fill);
  expect(node._getAccessibilityLabel()).toMatch(/^Node Node a Status Own\./);
});

describe('lines', () => {
  it('set the coordinates that are given, and keep their bends between the ends', () => {
    const line = new Line();
    line.setTarget({ x: 0 });
    // Setting the target again must change the one that is there and not append another. The later
    // call with y alone keeps the x from before.
    line.setTarget({ x: 0 });
    line.setTarget({ y: 5 });
    line.addBend({ x: 1, y: 1 });
    line.addBend({ x: 2, y: 2 });
    line._shift({ x: 10, y: 10 });
    // The first point is left out, as no source was given. Bends added after the target still come
    // before it, and the target moves from 0,5 to 10,15.
    expect(line._getPoints().slice(1)).toEqual([
      { x: 11, y: 11 },
      { x: 12, y: 12 },
      { x: 10, y: 15 },
    ]);
    expect(line._validateLayout()).toBe(false);
    // What remains are the two ends.
    line.clearBends();
    expect(line.getCoordinates()).toHaveLength(2);
  });

  // Node a reaches from 0 to 160 and b begins at 200. A head at the end has its tip at 198, 2
  // short of b, and its base 12 further back at 186. In the middle, around 180, two heads lie back
  // to back.
  it.each<[Settings<Line>, number[]]>([
    [{}, [198, 186, 186]],
    [{ arrowPosition: 'Start', arrowOrientation: 'ChildOf' }, [162, 174, 174]],
    [{ arrowPosition: 'Middle', arrowOrientation: 'Both' }, [193, 181, 181, 167, 179, 179]],
  ])('carry a head where it is wanted, clear of the nodes: %o', async (settings, expected) => {
    const graph = await show(makeGraph({ nodes: nodes('ab'), lines: lines('ab', settings) }));
    const corners = graph.getLines()[0]._getArrowPoints();
    expect(corners.map(({ x }) => x)).toEqual(expected);
  });

  // A sideways step of 1 is swallowed, and the points after it move onto the straight line, so
  // 100,1 becomes 100,0. In the first case the path really turns at 100,1, and the corner stays.
  it.each([
    ['0,0 100,1 100,50', 'M0,0 L100,1 L100,50'],
    ['0,0 50,0 50,1 100,1', 'M0,0 L100,0'],
    ['0,0 50,30 100,0', 'M0,0 L50,30 L100,0'],
  ])('lead straight on over steps that nobody sees: %s', (points, expected) => {
    const line = new Line({
      coordinates: points.split(' ').map((point) => {
        const [x, y] = point.split(',').map(Number);
        return new Coordinate({ x, y });
      }),
    });
    // corners are rounded off, so only where the path turns counts
    const corners = line._createPath()!.replace(/ L[^ ]+ Q([^ ]+) [^ ]+/g, ' L$1');
    expect(corners).toBe(expected);
  });
});
