/**
 * The library of the classic chart engine, an older generation beside the one that cards use. It
 * builds on `kaw.viz`, which never imports from here. Loading it does not start the engine, but from
 * then on outside code can register charts; `startEngine` makes them available.
 */
import declareLibrary from '../../ui/core/lib/declareLibrary.ts';
import '../library.ts';
import registrationQueue from './registrationQueue.ts';

const settings = {
  name: 'kaw.viz.classic',
  dependencies: ['kaw.ui.core', 'kaw.viz'],
  noLibraryCSS: true,
};

registrationQueue.install();

export default declareLibrary(settings, {});
