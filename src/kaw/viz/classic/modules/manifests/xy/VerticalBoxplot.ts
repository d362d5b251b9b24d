/*
 * Declares the vertical box plot, which differs from the horizontal one in id, name and plot
 * function.
 */
import Common from '../../../impls/Common.ts';
import VerticalBoxplot from '../../verticalboxplot.ts';
import Base from './Base.ts';
import boxplotSettings from './boxplotSettings.ts';

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.verticalboxplot',
        name: 'vertical boxplot',
        ...boxplotSettings,
        fn: VerticalBoxplot,
      },
    ],
  },
  Base,
);
