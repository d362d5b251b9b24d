/** Fragments of the type "XML": "my.app.Form" names the file "my/app/Form.fragment.xml". */
import future from '../../../base/future.ts';
import Log from '../../../base/Log.ts';
import type { Element as ControlElement } from '../Element.ts';
import XMLTemplateProcessor from '../XMLTemplateProcessor.ts';
import type { FragmentSettings, FragmentType } from './types.ts';

/**
 * Turns the XML of a fragment into controls. `load` fetches the template of a name by promise,
 * while `init` takes the given content or else fetches the template itself, blocking. `init` then
 * sets the fields of the fragment before it hands the fragment to the parser, and answers a
 * promise of the content.
 */
const xmlFragment: FragmentType = {
  load: ({ fragmentName }) => XMLTemplateProcessor.loadTemplatePromise(fragmentName!, 'fragment'),

  init(settings) {
    const { containingView, fragmentName, fragmentContent, objectBindings = {} } = settings;
    this._xContent = readRoot(settings);
    // A fragment with an explicit id is its own containing view, even if one was given. Only then
    // is `oController` set here, and the controller of the given view goes before the one in the
    // settings.
    this._oContainingView = (!this._sExplicitId && containingView) || this;
    if (this._oContainingView === this) {
      this.oController = containingView?.oController ?? settings.oController;
    }
    this._fnSettingsPreprocessor = containingView?._fnSettingsPreprocessor;
    this._sProcessingMode = settings.processingMode;

    const parsing = XMLTemplateProcessor.parseTemplatePromise(this._xContent, this, this._bAsync);
    const content = parsing.then((controls) => {
      this._aContent = controls as ControlElement[];
      for (const control of this._aContent) {
        for (const binding of Object.values(objectBindings)) {
          // Each control gets its own copy of the binding, so none shares the record with another
          // or with the settings.
          control.bindObject?.({ ...binding });
        }
      }
      return this.getContent();
    });

    // Without async, a failure is known at this point and is reported with its cause; with async,
    // the caller finds it in the rejected promise.
    if (!this._bAsync && content.isRejected()) {
      content.caught();
      future.errorThrows(
        `${this.getMetadata().getName()}: An Error occured during XML processing of '${fragmentName ?? fragmentContent}' with id '${this.getId()}'`,
        { cause: content.getResult() },
      );
    }
    return content;
  },
};

export default xmlFragment;

function readRoot({ fragmentName = '', fragmentContent }: FragmentSettings): Element {
  if (fragmentContent) {
    return XMLTemplateProcessor.parseDefinition(fragmentContent, fragmentName || 'a fragment');
  }
  Log.warning(
    `Synchronous loading of fragment, due to Fragment.init() call for '${fragmentName}'. Use 'kaw/ui/core/Fragment' module with Fragment.load() instead.`,
    'SyncXHR',
    null,
    () => ({ type: 'SyncXHR', name: 'Fragment' }),
  );
  return XMLTemplateProcessor.loadTemplate(fragmentName, 'fragment');
}
