/** The library of controls that serve mouse and touch alike, such as the popup menu. */
import declareLibrary from '../core/lib/declareLibrary.ts';
import '../core/library.ts';

const settings = {
  name: 'kaw.ui.unified',
  dependencies: ['kaw.ui.core'],
  interfaces: ['kaw.ui.unified.IMenuItem'],
  controls: ['kaw.ui.unified.Menu'],
  elements: [
    'kaw.ui.unified.MenuItem',
    'kaw.ui.unified.MenuItemBase',
    'kaw.ui.unified.MenuItemGroup',
  ],
  noLibraryCSS: true,
};

const library = declareLibrary(settings, {});

export default library;
