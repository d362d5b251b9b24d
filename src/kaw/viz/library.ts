/** The library of charts. Loading it starts nothing: the first chart control starts the environment. */
import declareLibrary from '../ui/core/lib/declareLibrary.ts';
import environment from './zt5/environment.ts';
import publishOldNames from './zt5/publishOldNames.ts';

const settings = {
  name: 'kaw.viz',
  dependencies: ['kaw.ui.core'],
  controls: ['kaw.viz.zt5.controls.VizFrame'],
  elements: [
    'kaw.viz.zt5.controls.common.feeds.AnalysisObject',
    'kaw.viz.zt5.controls.common.feeds.FeedItem',
    'kaw.viz.zt5.data.CustomDataset',
    'kaw.viz.zt5.data.Dataset',
    'kaw.viz.zt5.data.DimensionDefinition',
    'kaw.viz.zt5.data.FlattenedDataset',
    'kaw.viz.zt5.data.MeasureDefinition',
  ],
  noLibraryCSS: true,
};

const library = Object.assign(declareLibrary(settings, {}), environment);
publishOldNames();

export default library;
