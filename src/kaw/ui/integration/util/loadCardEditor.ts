import requireModule from '../../../base/util/requireModule.ts';
import includeScript from '../../dom/includeScript.ts';
import cardLog from './cardLog.ts';

const BUNDLE = 'kaw-ui-integration-cardEditor.js';
const FOLDER = 'kaw/ui/integration/designtime/';

/** Loads the card editor, which is no part of the runtime. Its bundle only spares single requests. */
async function loadCardEditor(): Promise<unknown> {
  await includeScript({ url: kaw.ui.require.toUrl(BUNDLE) }).catch((error) => {
    cardLog.info('The card editor is loaded without its bundle', error);
  });
  return requireEditor().catch(requireEditor);
}

/** The loader would answer with an earlier failure without asking again. */
function requireEditor(): Promise<unknown> {
  kaw.ui.loader._.forgetFailures(FOLDER);
  return requireModule(`${FOLDER}cardEditor/KRIEditor`);
}

export default loadCardEditor;
