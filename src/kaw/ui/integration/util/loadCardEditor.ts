import requireModule from '../../../base/util/requireModule.ts';
import includeScript from '../../dom/includeScript.ts';
import cardLog from './cardLog.ts';

const BUNDLE = 'kaw-ui-integration-cardEditor.js';
const EDITOR = 'kaw/ui/integration/designtime/cardEditor/KRIEditor';

/** Loads the card editor, which is no part of the runtime. Its bundle only spares single requests. */
async function loadCardEditor(): Promise<unknown> {
  await includeScript({ url: kaw.ui.require.toUrl(BUNDLE) }).catch((error) => {
    cardLog.info('The card editor is loaded without its bundle', error);
  });
  return requireModule(EDITOR).catch(() => requireModule(EDITOR));
}

export default loadCardEditor;
