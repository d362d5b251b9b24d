import Common from '../../../impls/Common.ts';
import Scatter from './Scatter.ts';

/** The scatter plot without feeds, since the container of the charts has them. */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.scatterInMatrix',
        base: 'kaw.viz.modules.scatter',
        name: 'scatterInMatrix',
        feeds: null,
      },
    ],
  },
  Scatter,
);
