/*
 * Declares the network chart: its settings, its events for selection and the feed through which it
 * gets data. Two imports have similar names: Network is the declaration of the feeds and is passed
 * to Common beside the module, while NetworkModule is the class that implements the chart.
 */
import Network from '../../feeds/Network.ts';
import Common from '../../impls/Common.ts';
import type { PropertyDefinition } from '../../manifests/types.ts';
import GlobalConstants from '../GlobalConstants.ts';
import NetworkModule from '../network.ts';

const { Event, Type } = GlobalConstants;

/**
 * Every flag starts as true. Without the second argument the key isExported is left out
 * altogether, as for the visibility of labels, which differs from an explicit false, as for
 * draggable.
 */
const flag = (description: string, isExported?: boolean): PropertyDefinition => ({
  supportedValueType: 'Boolean',
  defaultValue: true,
  ...(isExported !== undefined && { isExported }),
  description,
});

export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.network',
        type: Type.Chart,
        name: 'network',
        properties: {
          label: {
            supportedValueType: 'Object',
            supportedValues: { visible: flag('Set the visibility of the labels.') },
            isExported: true,
            description: 'Setting for labels in the network chart.',
          },
          style: {
            supportedValueType: 'String',
            supportedValues: ['basic', 'enhanced'],
            defaultValue: 'enhanced',
            isExported: false,
            description: 'Set the style of the nodes and links.',
          },
          relayoutWhenDragging: flag(
            'Set whether the other nodes make room for one that is dragged.',
            true,
          ),
          draggable: flag('Set whether nodes can be dragged.', false),
        },
        events: {
          initialized: Event.Initialized.desc,
          selectData: Event.SelectData.desc,
          deselectData: Event.DeSelectData.desc,
        },
        feeds: { id: 'network' },
        css: null,
        fn: NetworkModule,
      },
    ],
  },
  Network,
);
