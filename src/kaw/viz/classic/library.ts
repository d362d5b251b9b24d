/**
 * The library of the classic chart engine, an older generation beside the one that cards use. It
 * builds on `kaw.viz`, which never imports from here. Loading it starts nothing.
 */
import declareLibrary from '../../ui/core/lib/declareLibrary.ts';
import '../library.ts';

const settings = {
  name: 'kaw.viz.classic',
  dependencies: ['kaw.ui.core', 'kaw.viz'],
  noLibraryCSS: true,
};

export default declareLibrary(settings, {});
