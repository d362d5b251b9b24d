/*
 * Declares the area plot on top of the xy base, adding the stacking mode, markers, animation,
 * tooltip and formatting rules.
 */
import Common from '../../../impls/Common.ts';
import Area from '../../area.ts';
import Base from './Base.ts';
import plotSettings from './plotSettings.ts';

const { animation, formatRules, marker, mode, tooltip } = plotSettings;

/**
 * With no shape given, marker(8) takes one 'circle' for all series, so its shape is a String.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.area',
        name: 'area',
        base: 'kaw.viz.modules.xy.base',
        properties: {
          mode: mode('area charts'),
          marker: marker(8),
          animation,
          tooltip,
          formatRules,
        },
        fn: Area,
      },
    ],
  },
  Base,
);
