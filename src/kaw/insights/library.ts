/** The library of the cards that are generated from the lists and charts of an application. */
import declareLibrary from '../ui/core/lib/declareLibrary.ts';
import '../f/library.ts';

const settings = {
  name: 'kaw.insights',
  dependencies: ['kaw.m', 'kaw.f', 'kaw.ui.core'],
  extensions: {},
  noLibraryCSS: true,
};

export default declareLibrary(settings, {});
