/*
 * Bundles two abstract chart types with the modules they are built from. The first extends
 * `zol/base` with a table at `root.main`, which has category axes along its top and left and an XY
 * container as its plot. The second extends the first one level deeper: it adds a background and
 * data labels inside that container, and marks two colour palettes of the inner plot as not
 * exported. Its nodes carry only what is added, since a derived manifest is merged with what its
 * bases write. The keys on the way down, `root`, `main` and `plot`, must therefore match those of
 * the first.
 */
import Common from '../impls/Common.ts';
import Axis from '../modules/manifests/Axis.ts';
import Background from '../modules/manifests/Background.ts';
import Rotate from '../modules/manifests/controller/Rotate.ts';
import DataLabel from '../modules/manifests/DataLabel.ts';
import ScatterMatrixContainer from '../modules/manifests/ScatterMatrixContainer.ts';
import TableContainer from '../modules/manifests/TableContainer.ts';
import XYContainer from '../modules/manifests/XYContainer.ts';
import BaseChart from './BaseChart.ts';
import interactive from './interactive.ts';
import type { ModuleNode } from './types.ts';

/**
 * Makes a category axis for one edge of the table, a new node at each call. The two uses differ in
 * property category, so the top axis is set up under `columnAxis` and the left one under
 * `rowAxis`. No data axis is bound here. The keys they get below, `xAxis2` and `yAxis`, are also
 * those that the scatter matrix in builtInTypes.ts sets to null, so a new name here needs the same
 * change there.
 */
const header = (propertyCategory: string, position: string): ModuleNode => ({
  id: 'kaw.viz.modules.axis',
  configure: { propertyCategory, properties: { type: 'category', position } },
});

/** The frames of charts that repeat a plot for the members of some dimensions. */
export default Common(
  {
    viz: [
      {
        id: 'zol/base/multiple',
        base: 'zol/base',
        name: 'IDS_BASEMULTIPLECHART',
        isBuiltIn: true,
        abstract: true,
        modules: {
          root: {
            modules: {
              main: {
                id: 'kaw.viz.modules.tablecontainer',
                configure: {
                  propertyCategory: 'multiLayout',
                  properties: { layout: { position: 'center', priority: 10 } },
                },
                modules: {
                  xAxis2: header('columnAxis', 'top'),
                  yAxis: header('rowAxis', 'left'),
                  plot: { id: 'kaw.viz.modules.xycontainer' },
                },
              },
              ...interactive.modules,
            },
          },
        },
      },
      {
        id: 'zol/base/multiple/xy',
        base: 'zol/base/multiple',
        name: 'IDS_BASEMULTIPLEXYCHART',
        isBuiltIn: true,
        abstract: true,
        modules: {
          root: {
            modules: {
              main: {
                modules: {
                  plot: {
                    modules: {
                      plot: {
                        configure: {
                          propertiesOverride: {
                            primaryValuesColorPalette: { isExported: false },
                            secondaryValuesColorPalette: { isExported: false },
                          },
                        },
                      },
                      background: {
                        id: 'kaw.viz.modules.background',
                        configure: {
                          propertyCategory: 'background',
                          properties: { direction: 'vertical' },
                        },
                      },
                      dataLabel: {
                        id: 'kaw.viz.modules.datalabel',
                        configure: {
                          propertyCategory: 'dataLabel',
                          properties: {
                            paintingMode: 'rectCoordinate',
                            visible: false,
                            position: 'inside',
                            automaticInOutside: true,
                            showZero: true,
                            isStackMode: false,
                            isPercentMode: false,
                            outsideVisible: true,
                          },
                        },
                      },
                    },
                  },
                },
              },
            },
          },
        },
      },
    ],
  },
  BaseChart,
  TableContainer,
  ScatterMatrixContainer,
  Rotate,
  XYContainer,
  Axis,
  DataLabel,
  Background,
  interactive.bundle,
);
