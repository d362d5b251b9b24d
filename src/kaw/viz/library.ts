/** The library of charts. Loading it starts nothing: the first chart control starts the environment. */
import declareLibrary from '../ui/core/lib/declareLibrary.ts';
import environment from './zt5/environment.ts';
import propertyTypes from './zt5/propertyTypes.ts';
import publishOldNames from './zt5/publishOldNames.ts';

const settings = {
  name: 'kaw.viz',
  dependencies: ['kaw.ui.core'],
  noLibraryCSS: true,
};

const types = { zt5: { types: propertyTypes } };
const library = Object.assign(declareLibrary(settings, types), environment);
publishOldNames();

export default library;
