/** The library of controls that only arrange others: flows, grids and forms. */
import declareLibrary from '../core/lib/declareLibrary.ts';
import '../core/library.ts';

const settings = {
  name: 'kaw.ui.layout',
  dependencies: ['kaw.ui.core'],
  noLibraryCSS: true,
};

const library = declareLibrary(settings, { SimpleFormLayout: ['ResponsiveGridLayout'] });

export default library;
