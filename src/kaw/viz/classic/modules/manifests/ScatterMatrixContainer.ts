/*
 * Describes the container that lays out the subcharts of a scatter matrix and passes it to Common
 * with the ScatterMatrix feeds. Its one setting group decides whether the subcharts show titles,
 * which they do by default, while the look of those titles is set apart from it under css.
 */
import ScatterMatrix from '../../feeds/ScatterMatrix.ts';
import Common from '../../impls/Common.ts';
import GlobalConstants from '../GlobalConstants.ts';
import ScatterMatrixContainer from '../scattermatrixcontainer.ts';

/**
 * The events below take just the desc of these constants, keyed by the names showTooltip and
 * hideTooltip.
 */
const { Event, Type } = GlobalConstants;

/**
 * The css key joins two classes without a space, so it matches elements that carry both; a drawn
 * title with just one of them would miss this style.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.scattermatrixcontainer',
        type: Type.Container,
        name: 'Scatter Matrix Container',
        description: 'Settings for the layout of subcharts for scatter matrix charts.',
        properties: {
          plotTitle: {
            supportedValueType: 'Object',
            supportedValues: {
              visible: {
                supportedValueType: 'Boolean',
                defaultValue: true,
                description: 'Set the visibility of the sub plot title.',
              },
            },
            description: 'Settings for the plot title.',
          },
        },
        css: {
          '.viz-matrix-sub-title.v-subtitle': {
            description: 'Define style for the sub plot title.',
            value: {
              fill: '#000000',
              'font-family': "'Open Sans', Arial, Helvetica, sans-serif",
              'font-size': '12px',
              'font-weight': 'bold',
            },
          },
        },
        feeds: { id: 'scattermatrix' },
        events: { showTooltip: Event.TooltipShow.desc, hideTooltip: Event.TooltipHide.desc },
        fn: ScatterMatrixContainer,
      },
    ],
  },
  ScatterMatrix,
);
