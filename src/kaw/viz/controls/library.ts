/**
 * The library of chart authoring: controls with which users compose charts of both engines. They work
 * on elements of the document and are no managed objects. Loading the library makes them available.
 */
import declareLibrary from '../../ui/core/lib/declareLibrary.ts';
import '../classic/library.ts';
import startControls from './startControls.ts';

const settings = {
  name: 'kaw.viz.controls',
  dependencies: ['kaw.ui.core', 'kaw.viz', 'kaw.viz.classic'],
  noLibraryCSS: true,
};

const library = declareLibrary(settings, {});

startControls();

export default library;
