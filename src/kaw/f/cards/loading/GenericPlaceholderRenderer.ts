/*
 * Draws a fixed picture: a shimmering block with an SVG over it that covers the shimmer except for
 * some holes. Figures drawn on top fill parts of the holes again. All coordinates refer to a
 * square of 144 by 144 units, so the picture scales as a whole.
 */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import blocks from './blocks.ts';
import type { GenericPlaceholder } from './GenericPlaceholder.ts';
import PlaceholderBaseRenderer from './PlaceholderBaseRenderer.ts';

/** A square, with holes through which the shimmer shows: three bars and three panels. */
const COVER = [
  'M0 0h144v144H0z',
  'M27.6 114V87.8h8.8V114zM41.1 114V80.8h9.2V114zM54.9 114V99.9h9.2V114z',
  panel(24.4, 24, 66.9, 67.3),
  panel(76.6, 23.9, 119.6, 67.3),
  panel(76.7, 76.7, 119.6, 120),
].join('');
/**
 * Lies within the lower right panel.
 */
const CHECK_MARK = 'M85.7 99.7l3-3.8 3.2 2.5 12.3-17.2 3.6 1.5-15.5 22.1z';
/**
 * A head and shoulders within the upper right panel. The arc ends 0.1 beside its start, because
 * SVG draws no arc between two identical points.
 */
const PERSON = 'M98.9 27.2a9.5 9.5 0 1 0 .1 0zM81 63.9c0-10 7-16 17.9-16s17.9 6 17.9 16z';
/**
 * Three bars within the upper left panel. From x 32.8 and with a width of 25.9 they end at 58.7,
 * short of the panel's edge at 66.9.
 */
const TEXT_LINES = [
  { y: 33.8, height: 5.1 },
  { y: 43.1, height: 5.2 },
  { y: 52.5, height: 5.2 },
];

const GenericPlaceholderRenderer = {
  ...PlaceholderBaseRenderer,
  CSS_CLASS_PLACEHOLDER: 'kawFCardContentGenericPlaceholder',

  renderContent(_placeholder: GenericPlaceholder, rm: RendererInterface): void {
    blocks.start(rm, blocks.SHIMMER).openEnd();
    this.renderSVG(rm);
    rm.close('div');
  },

  renderSVG(rm: RendererInterface): void {
    rm.openStart('svg').class('kawFCardSVG').attr('height', '100%');
    rm.attr('xmlns', 'http://www.w3.org/2000/svg').attr('version', '1.1');
    rm.attr('viewBox', '0 0 144 144').openEnd();
    // Under this rule a point inside both the square and a panel is enclosed twice and stays
    // empty, which makes the holes.
    rm.openStart('g').attr('fill-rule', 'evenodd').openEnd();

    for (const outline of [COVER, CHECK_MARK, PERSON]) {
      rm.openStart('path').attr('d', outline).openEnd().close('path');
    }
    for (const { y, height } of TEXT_LINES) {
      rm.openStart('rect').attr('x', 32.8).attr('y', y);
      rm.attr('width', 25.9).attr('height', height).openEnd().close('rect');
    }
    rm.close('g').close('svg');
  },
};

/** A rectangle with rounded corners. */
function panel(left: number, top: number, right: number, bottom: number): string {
  // A quarter circle of radius 4, with its end given relative to its start. In the first panel the
  // top edge runs from 28.4 to 62.9, and the corner then leads to 66.9 and 28.
  const corner = (x: number, y: number) => `a4 4 0 0 1 ${x} ${y}`;
  return (
    `M${left} ${top}m4 0H${right - 4}${corner(4, 4)}V${bottom - 4}${corner(-4, 4)}` +
    `H${left + 4}${corner(-4, -4)}V${top + 4}${corner(4, -4)}z`
  );
}

export default GenericPlaceholderRenderer;
