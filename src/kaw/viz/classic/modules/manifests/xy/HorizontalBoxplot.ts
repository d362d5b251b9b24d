/*
 * Declares the horizontal box plot; base, properties, feeds and css come from the settings it
 * shares with the vertical one.
 */
import Common from '../../../impls/Common.ts';
import HorizontalBoxplot from '../../horizontalboxplot.ts';
import Base from './Base.ts';
import boxplotSettings from './boxplotSettings.ts';

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.horizontalboxplot',
        name: 'horizontal boxplot',
        ...boxplotSettings,
        fn: HorizontalBoxplot,
      },
    ],
  },
  Base,
);
