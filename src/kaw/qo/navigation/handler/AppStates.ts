/** The states that a component saves and loads through the shell. Without a shell all of that fails. */
import Log from '../../../base/Log.ts';
import type { Component } from '../../../ui/core/Component.ts';
import type { NavType } from '../library.ts';
import { NavError } from '../NavError.ts';
import { SelectionVariant, type SelectionVariantJSON } from '../SelectionVariant.ts';
import type { AppData } from './AppData.ts';
import withheldData from './withheldData.ts';

export interface AppState {
  getKey(): string;
  getData(): AppData | undefined;
  setData(data: AppData): void;
  save(): PromiseLike<unknown>;
}

export interface NavigationService {
  createEmptyAppState(component: Component): AppState;
  getAppState(component: Component, key: string): Promise<AppState>;
  getHref(target: { appSpecificRoute: string }): Promise<string>;
}

/**
 * The asynchronous way is required and the other optional. Without getService, AppStates.save
 * fails even though saveAsync may work.
 */
export interface ShellContainer {
  getServiceAsync(name: 'Navigation'): Promise<NavigationService>;
  /** For those who need a key at once. */
  getService?(name: 'Navigation'): NavigationService;
}

/** The key is known before the state is saved. The promise answers it once that is done. */
export interface Saving {
  appStateKey: string;
  promise: Promise<string>;
}

export interface LoadedAppData extends AppData<string> {
  oSelectionVariant?: SelectionVariant;
}

const CONTAINER: string = 'kaw/hubtop/Container';

/** Beside the selection variant, all that is kept under OData V2. */
const V2_MEMBERS = [
  'tableVariantId',
  'customData',
  'presentationVariant',
  'valueTexts',
  'semanticDates',
];

/**
 * Saving runs in two steps: toRecord makes a reduced copy of the data, and saveIn hands it to the
 * service. The OData version decides which members are kept in saving and which defaults are
 * filled in on loading.
 */
export class AppStates {
  private readonly component: Component;
  private readonly isV2: boolean;

  constructor(component: Component, isV2: boolean) {
    this.component = component;
    this.isV2 = isV2;
  }

  /** Nothing where there is no shell. */
  async getService(): Promise<NavigationService | undefined> {
    try {
      // The await is needed for the catch to see a rejected promise. A missing container gives
      // undefined instead of an error, and the callers deal with that.
      return await getContainer()?.getServiceAsync('Navigation');
    } catch {
      Log.error('NavigationHandler: Navigation is not available.');
      throw failure('NO.XAPPSERVICE');
    }
  }

  /** Saves the data as it is at the call. */
  async saveAsync(appData: AppData): Promise<Saving> {
    // The record is made before waiting for the service, so changes that the caller makes
    // meanwhile are not saved.
    const record = this.toRecord(appData);
    // The inner promise travels inside an object. Returned bare, it would be awaited along with
    // this method, and the key would come only after the saving.
    return this.saveIn(await this.getService(), record);
  }

  /** Throws nothing: a failure gives the empty key, and a promise that rejects. */
  save(appData: AppData): Saving {
    try {
      // Both the missing service and data that can't be parsed throw here, and the catch turns
      // either into a rejected promise.
      return this.saveIn(getContainer()?.getService?.('Navigation'), this.toRecord(appData));
    } catch (error) {
      return { appStateKey: '', promise: Promise.reject(error) };
    }
  }

  async load(key: string, navType: NavType): Promise<LoadedAppData> {
    // A service that fails, one that is missing and a key that can't be loaded all end as
    // undefined, and so with one and the same error.
    const state = await this.getService()
      .then((service) => service?.getAppState(this.component, key))
      .catch(() => undefined);
    if (!state) {
      throw failure('_getAppNavigationServiceAsync.failed');
    }

    let result: LoadedAppData | undefined;
    try {
      const data = state.getData();
      // Building the SelectionVariant can throw as well, so a malformed variant is reported as
      // getAppState.failed. Under V4 the result is built from a copy, and callers can change it
      // without touching the data of the state.
      result = data && (this.isV2 ? toV2Result(data, key, navType) : withVariant(copyOf(data)));
    } catch {
      throw failure('getAppState.failed');
    }
    // Reached when the state exists but holds no data. It stands after the try, as the catch would
    // replace its reason.
    if (!result) {
      throw failure('getDataFromAppState.failed');
    }
    return result;
  }

  /** A copy with the variant as a record, and without what is sensitive. Throws where that is no JSON. */
  withhold(appData: AppData, removeMeasures: boolean): AppData<SelectionVariantJSON> {
    // Copied first because the removal below works on the record in place, and the caller's data
    // must stay whole.
    const { selectionVariant, ...others } = copyOf(appData);
    const record = selectionVariant
      ? { ...others, selectionVariant: parse(selectionVariant) }
      : others;
    const model = this.component.getModel();

    // With any other model, or none, the record is returned complete.
    if (withheldData.isServiceModel(model)) {
      withheldData.remove(record, model, removeMeasures);
    }
    return record;
  }

  private toRecord(appData: AppData): AppData {
    if (!this.isV2) {
      return this.withhold(appData, false);
    }
    const selectionVariant = appData.selectionVariant || {};
    // Under V2 these three members are always saved. { tableVariantId: "T1", other: 1 } becomes {
    // selectionVariant: {}, tableVariantId: "T1", customData: {} }.
    const defaults = { selectionVariant, tableVariantId: '', customData: {} };
    return this.withhold({ ...defaults, ...pickV2Members(appData) }, false);
  }

  private saveIn(service: NavigationService | undefined, record: AppData): Saving {
    if (!service) {
      throw failure('NO.XAPPSERVICE');
    }
    const state = service.createEmptyAppState(this.component);
    // The key is known before anything is saved, which lets callers put it into the hash at once.
    const appStateKey = state.getKey();

    state.setData(record);
    // The service may return any thenable, and Promise.resolve makes a real promise of it. Its own
    // reason for a failure is replaced by AppStateSave.failed.
    const promise = Promise.resolve(state.save()).then(
      () => appStateKey,
      () => Promise.reject(failure('AppStateSave.failed')),
    );
    return { appStateKey, promise };
  }
}

export default AppStates;

function getContainer(): ShellContainer | undefined {
  // Looked up anew at each call; no reference to the container is kept.
  return kaw.ui.require(CONTAINER);
}

function failure(reason: string): NavError {
  return new NavError(`NavigationHandler.${reason}`);
}

function copyOf(appData: AppData): AppData {
  // Going through JSON drops functions and members that are undefined, and turns dates into texts.
  return JSON.parse(JSON.stringify(appData));
}

function parse(variant: SelectionVariantJSON | string): SelectionVariantJSON {
  try {
    return typeof variant === 'string' ? JSON.parse(variant) : variant;
  } catch {
    throw failure('AppStateSave.parseError');
  }
}

function pickV2Members(appData: AppData): AppData<never> {
  // Members with an empty value are left out too, so that they don't overwrite the defaults of the
  // caller.
  return Object.fromEntries(
    V2_MEMBERS.filter((name) => appData[name]).map((name) => [name, appData[name]]),
  );
}

function toV2Result(data: AppData, appStateKey: string, navType: NavType): LoadedAppData {
  // The defaults come first and what was saved is spread over them. Only in hybrid navigation does
  // data carry the whole saved record, including members that V2 doesn't keep.
  return {
    selectionVariant: '{}',
    oSelectionVariant: new SelectionVariant(),
    oDefaultedSelectionVariant: new SelectionVariant(),
    bNavSelVarHasDefaultsOnly: false,
    tableVariantId: '',
    customData: {},
    presentationVariant: {},
    valueTexts: {},
    semanticDates: {},
    appStateKey,
    data: navType === 'hybrid' ? data : {},
    ...withVariant({ ...pickV2Members(data), selectionVariant: data.selectionVariant }),
  };
}

/** The variant as a text, and as an object beside that. */
function withVariant({ selectionVariant: given, ...others }: AppData): LoadedAppData {
  // The member is left out and not set to undefined, which would overwrite the default "{}" in
  // toV2Result.
  if (!given) {
    return others;
  }
  const selectionVariant = typeof given === 'string' ? given : JSON.stringify(given);
  // The object is built from the text, so it shares no ranges with the saved record.
  return { ...others, selectionVariant, oSelectionVariant: new SelectionVariant(selectionVariant) };
}
