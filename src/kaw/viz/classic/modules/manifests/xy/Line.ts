/*
 * Declares the line plot on top of the xy base, with line width, markers, animation, tooltip and
 * formatting rules.
 */
import Common from '../../../impls/Common.ts';
import Line from '../../line.ts';
import Base from './Base.ts';
import plotSettings from './plotSettings.ts';

const { animation, formatRules, lineWidth, marker, tooltip } = plotSettings;

/**
 * Markers default to size 6 here, against 8 for areas.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.line',
        name: 'line',
        base: 'kaw.viz.modules.xy.base',
        properties: {
          width: lineWidth,
          marker: marker(6),
          animation,
          tooltip,
          formatRules,
        },
        fn: Line,
      },
    ],
  },
  Base,
);
