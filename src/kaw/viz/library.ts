/** The library of charts. Loading it starts nothing: the first chart control starts the environment. */
import declareLibrary from '../ui/core/lib/declareLibrary.ts';
import environment from './zt5/environment.ts';
import publishOldNames from './zt5/publishOldNames.ts';

const settings = {
  name: 'kaw.viz',
  dependencies: ['kaw.ui.core'],
  noLibraryCSS: true,
};

const library = Object.assign(declareLibrary(settings, {}), environment);
publishOldNames();

export default library;
