/*
 * Describes the plot module for tree charts and hands it to Common with the Tree feeds. The
 * settings cover the shape of the links, the size of the points, whether they react to clicks, how
 * many levels are open at first and whether labels show. Colours are kept out of the properties
 * and given as css for the text, the links and the points.
 */
import Tree from '../../feeds/Tree.ts';
import Common from '../../impls/Common.ts';
import GlobalConstants from '../GlobalConstants.ts';
import TreeModule from '../tree.ts';

/**
 * Initialized is the one event this module declares, so selection and tooltip events are not part
 * of its manifest.
 */
const { Event, Type } = GlobalConstants;

/**
 * Just lineShape and showLevels are marked as exported; pointRadius, clickAble and label are
 * marked as not. The property names, including the spelling clickAble, are the keys under which
 * values are set, so renaming one breaks the charts that set it. With showLevels at 3, a deeper
 * tree starts with its lower levels closed.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.tree',
        type: Type.Chart,
        name: 'tree',
        properties: {
          lineShape: {
            supportedValueType: 'String',
            supportedValues: ['line', 'curve'],
            defaultValue: 'curve',
            isExported: true,
            description: 'Set line type.',
          },
          pointRadius: {
            supportedValueType: 'Number',
            defaultValue: 7,
            isExported: false,
            description: 'Set point radius.',
          },
          clickAble: {
            supportedValueType: 'Boolean',
            defaultValue: true,
            isExported: false,
            description: 'Set clickAble.',
          },
          showLevels: {
            supportedValueType: 'Number',
            defaultValue: 3,
            isExported: true,
            description: 'Set initial levels.',
          },
          label: {
            supportedValueType: 'Object',
            supportedValues: {
              visible: {
                supportedValueType: 'Boolean',
                defaultValue: true,
                description: 'Set the visibility of label',
              },
            },
            isExported: false,
            description: 'tree chart label',
          },
        },
        events: { initialized: Event.Initialized.desc },
        feeds: { id: 'tree' },
        css: {
          '.v-text': {
            description: 'Define style for the label text.',
            value: { fill: '#333333' },
          },
          '.v-link': {
            description: 'Define style for the link line.',
            value: { stroke: '#bfbfbf' },
          },
          '.v-pointItem': {
            description: 'Define style for the point item.',
            value: { fill: '#297cbe' },
          },
        },
        fn: TreeModule,
      },
    ],
  },
  Tree,
);
