/** The ways in which a view comes into being. */
import assert from '../../../../base/assert.ts';
import future from '../../../../base/future.ts';
import Log from '../../../../base/Log.ts';
import { ManagedObject } from '../../../base/ManagedObject.ts';
import classLoading from '../../classLoading.ts';
import owners from '../../component/owners.ts';
import retryable from '../../retryable.ts';
import type { View } from '../View.ts';
import type { ViewSettings } from './types.ts';
import viewClasses from './viewClasses.ts';

type ViewClass = Pick<typeof View, 'getMetadata'> & (new (settings: ViewSettings) => View);

/** An id and settings, or settings alone. A text in place of the settings is the name of the view. */
type FactoryArguments = [
  idOrSettings?: string | ViewSettings,
  settings?: string | ViewSettings,
  type?: string,
];

const viewFactories = {
  /**
   * The view belongs to whoever is the owner at the time of the call. What has failed can be tried again, with all
   * modules that could not be loaded.
   */
  async create(given: ViewSettings): Promise<View> {
    const settings = { ...given, async: true, viewContent: given.definition };
    const ownerId = ManagedObject._sOwnerId;
    return retryable(async () => {
      const path = viewClasses.ofSettings(settings, true);
      const found = await classLoading.load<ViewClass>(path, true);
      if (found.getMetadata().isA('kaw.ui.core.mvc.XMLView')) {
        settings.processingMode = 'Sequential';
      }
      return ManagedObject.runWithOwner(() => viewFactories.construct(settings), ownerId).loaded();
    });
  },

  /** Answers at once, also a view whose content is still to come. */
  construct(...args: FactoryArguments): View {
    const settings = toSettings(...args);
    assert(
      settings.async === undefined || typeof settings.async === 'boolean',
      "kaw.ui.view factory: Special setting async has to be of the type 'boolean'!",
    );
    if (settings.async && settings.type === 'XML') {
      settings.processingMode ??= 'SequentialLegacy';
    }
    applyReplacement(settings);

    const path = viewClasses.ofSettings(settings);
    if (!classLoading.isKnown(path)) {
      future.warningThrows(
        `The view class '${path}' needs to be required before an instance of the view can be created.`,
      );
      if (settings.async) {
        Log.warning('kaw.ui.view was called without requiring the according view class.');
      }
    }
    return new (kaw.ui.requireSync<ViewClass>(path))(settings);
  },

  /** The older global factory. */
  legacy(...args: FactoryArguments): View {
    const name = toSettings(...args).viewName;
    Log.warning(
      `Do not use deprecated view factory functions (View: ${name}). Use the static create function on the view module instead: [XML|HTML|JSON]View.create().`,
      'kaw.ui.view',
      null,
      () => ({ type: 'kaw.ui.view', name }),
    );
    return viewFactories.construct(...args);
  },
};

export default viewFactories;

function toSettings(...[first, second, type]: FactoryArguments): ViewSettings {
  const hasId = typeof first !== 'object' && second !== undefined;
  const given = hasId ? second : first;
  const settings = typeof given === 'string' ? { viewName: given } : given;
  return { ...settings, ...(hasId && first && { id: first }), ...(type && { type }) };
}

function applyReplacement(settings: ViewSettings): void {
  const { viewName: name } = settings;
  const owner = owners.current();
  if (!owner || !name) {
    return;
  }
  const found = owners.getCustomizing<ViewSettings>(owner, {
    type: 'kaw.ui.viewReplacements',
    name,
  });
  if (!found) {
    Log.debug(`Customizing: no View replacement found for view '${name}'.`);
    return;
  }
  const { async, ...replacement } = found;
  Log.info(
    `Customizing: View replacement for view '${name}' found and applied: ${found.viewName} (type: ${found.type})`,
  );
  Object.assign(settings, replacement);
}
