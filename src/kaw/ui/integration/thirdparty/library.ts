/** The open packages behind adaptive content. They are a file of their own, which only such a card loads. */
import declareLibrary from '../../core/lib/declareLibrary.ts';

const settings = {
  name: 'kaw.ui.integration.thirdparty',
  dependencies: ['kaw.ui.core'],
  noLibraryCSS: true,
};

export default declareLibrary(settings, {});
