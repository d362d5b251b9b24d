import { Event as BaseEvent } from '../../../base/Event.ts';
import Formatting, { type FormattingChanges } from '../../../base/i18n/Formatting.ts';
import Localization, { type LocalizationChanges } from '../../../base/i18n/Localization.ts';
import Log from '../../../base/Log.ts';
import capitalize from '../../../base/strings/capitalize.ts';
import attempt from '../../../base/util/attempt.ts';
import { BaseObject } from '../../base/BaseObject.ts';
import accessorsOf from '../../base/metadata/accessorsOf.ts';
import createEvent, { type ControlEvent } from '../../events/ControlEvent.ts';

/**
 * Carries each change of the language, the formats or the time zone into the document, and to all
 * models, bindings and elements, so that every text is formatted again. For a new language the elements are
 * also rendered again, but for those that prevent this default of their event.
 */

type Changes = Partial<LocalizationChanges & FormattingChanges>;

interface Localizable {
  /** A model whose texts have yet to be loaded answers a promise. */
  _handleLocalizationChange?(): unknown;
}

/** What registered objects may have; who lacks something is left out there. */
interface Listener {
  oModels?: Record<string, Localizable>;
  mBindingInfos?: Record<string, BindingInfo>;
  invalidate?(): void;
  isDestroyed?(): boolean;
  _handleEvent?(event: ControlEvent): void;
}

interface BindingInfo {
  parts?: { type?: Localizable }[];
  mergedParts?: { type?: Localizable }[];
  type?: Localizable;
  /** While the property is bound; a model may have given them types that nobody has named. */
  aBindings?: { getType(): Localizable | null | undefined }[];
  binding?: { oDataState?: { getInvalidValue(): unknown } };
  modelChangeHandler?(): void;
}

type ObjectGetter = () => Record<string, Listener>;

const COMPONENT = 'kaw/ui/core/util/_LocalizationHelper';

const getters = new Map<string, ObjectGetter>();

const _LocalizationHelper = {
  /** Gives the document its language and direction. */
  init(): void {
    const direction = setDirection(Localization.getRTL());
    Log.info(`Content direction set to '${direction}'`, null, COMPONENT);
    document.documentElement.lang = Localization.getLanguageTag().toString();
  },

  /** At each change the getter is asked for the objects of that kind that there are. */
  registerForUpdate(kind: string, getter: ObjectGetter): void {
    getters.set(kind, getter);
  },
};

function handleChange(change: BaseEvent): void {
  const changes: Changes = BaseEvent.getParameters(change);

  Log.info(
    `localization settings changed: ${Object.keys(changes).join(',')}`,
    null,
    'kaw/ui/core/util/LocalizationHelper',
  );
  if (changes.rtl !== undefined) {
    setDirection(changes.rtl);
    Log.info(`RTL mode ${changes.rtl ? 'activated' : 'deactivated'}`);
  }
  if (changes.language !== undefined) {
    document.documentElement.lang = changes.language;
  }

  // bindings ask models, so these come first
  const answers: unknown[] = [];
  for (const { oModels = {} } of getObjects()) {
    for (const model of Object.values(oModels)) {
      inform(model, () => answers.push(model._handleLocalizationChange?.()));
    }
  }
  updateObjects(changes);

  // formatters and controls may have read texts from a model that had only the former ones
  const loading = answers.filter((answer) => answer instanceof Promise);
  if (loading.length > 0) {
    Promise.allSettled(loading).then(() => updateObjects(changes));
  }
}

function getObjects(): Listener[] {
  return [...getters.values()].flatMap((getter) => Object.values(getter()));
}

function updateObjects(changes: Changes): void {
  for (const object of getObjects()) {
    for (const [name, info] of Object.entries(object.mBindingInfos ?? {})) {
      inform(object, () => updateBinding(object, name, info));
    }
    if (changes.rtl !== undefined && isA(object, 'kaw.ui.core.UIArea')) {
      object.invalidate?.();
    }
    // one before it may have destroyed it
    if (isA(object, 'kaw.ui.core.Element') && !object.isDestroyed?.()) {
      const event = createEvent('localizationChanged', { changes });
      event._bNoReturnValue = true;
      inform(object, () => object._handleEvent?.(event));
      if (changes.language !== undefined && !event.isDefaultPrevented()) {
        // many texts of its own are read as it is rendered
        inform(object, () => object.invalidate?.());
      }
    }
  }
}

/** Whoever fails keeps nobody else in the old language. */
function inform(receiver: object, action: () => void): void {
  attempt(action, `${receiver} could not follow the localization settings`, COMPONENT);
}

function updateBinding(object: Listener, name: string, info: BindingInfo): void {
  const { parts, mergedParts = [], type, aBindings = [], binding, modelChangeHandler } = info;
  if (parts) {
    const types = [...parts, ...mergedParts].map((part) => part.type);
    for (const each of new Set([...types, type, ...aBindings.map((part) => part.getType())])) {
      each?._handleLocalizationChange?.();
    }
    const refused = binding?.oDataState?.getInvalidValue();
    modelChangeHandler?.();
    if (refused !== undefined) {
      // what was typed is in the field alone, perhaps in the way of the new language
      accessorsOf(object)[`set${capitalize(name)}`](refused);
    }
  }
}

function setDirection(rtl: boolean): string {
  const direction = rtl ? 'rtl' : 'ltr';
  document.documentElement.dir = direction;
  return direction;
}

/** Elements and UI areas know this module, so it doesn't know them. */
function isA(object: Listener, className: string): boolean {
  return BaseObject.isObjectA(object, className);
}

Formatting.attachChange(handleChange);
Localization.attachChange(handleChange);

export default _LocalizationHelper;
