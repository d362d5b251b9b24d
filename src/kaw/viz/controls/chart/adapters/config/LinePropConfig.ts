/*
 * Ties colour, dash and width to one renderer; only the width also has a chart property to fall
 * back on.
 */
import propFields, { type PropConfig } from './propFields.ts';

const { line } = propFields.renderers;

/** Of the lines of series. */
const LinePropConfig = {
  instance: (): PropConfig => ({
    lineFill: propFields.parameter(line, 'color'),
    lineStyle: propFields.parameter(line, 'dash'),
    'plotArea.width': { vizPath: 'plotArea.width', ...propFields.parameter(line, 'width') },
  }),
};

export default LinePropConfig;
