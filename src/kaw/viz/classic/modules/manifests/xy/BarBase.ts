/*
 * Declares the abstract manifest that the bar, column, bullet and mekko manifests name as their
 * base, itself resting on the xy base.
 */
import Common from '../../../impls/Common.ts';
import Base from './Base.ts';
import plotSettings from './plotSettings.ts';

/** What all plots of bars and columns have in common. */

const { animation, isRoundCorner, tooltip } = plotSettings;

/**
 * It has no fn, since each concrete manifest brings its own.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.xy.bar.base',
        name: 'bar',
        base: 'kaw.viz.modules.xy.base',
        abstract: true,
        properties: {
          tooltip,
          isRoundCorner,
          animation,
        },
        css: {},
      },
    ],
  },
  Base,
);
