/**
 * Serves an application that starts another or is started by one: it saves and loads the application's
 * state, keeps the key of that state in the hash, and prepares what a link hands on.
 */
import Log from '../../base/Log.ts';
import isEmptyObject from '../../base/util/isEmptyObject.ts';
import { BaseObject } from '../../ui/base/BaseObject.ts';
import { declareClass } from '../../ui/base/declareClass.ts';
import type { Component } from '../../ui/core/Component.ts';
import type { Router } from '../../ui/core/routing/Router.ts';
import type { AppData } from './handler/AppData.ts';
import { AppStates, type LoadedAppData, type Saving } from './handler/AppStates.ts';
import inboundParameters, { type InboundFilters } from './handler/inboundParameters.ts';
import innerStateKey from './handler/innerStateKey.ts';
import library, { type Mode, type NavType, type ParamHandlingMode } from './library.ts';
import { NavError } from './NavError.ts';
import { SelectionVariant, type SelectionVariantJSON } from './SelectionVariant.ts';
import semanticAttributes, { type Attributes } from './semanticAttributes.ts';

/** A component may be embedded in that of the application. */
type OwnerComponent = Component & { getAppComponent?(): Component };
type Owner = OwnerComponent | { getOwnerComponent(): OwnerComponent | undefined };

/** The parameters of the event with which a link is about to open its popover. */
export interface SmartLinkEvent {
  semanticAttributes?: Attributes;
  setSemanticAttributes(attributes: Record<string, string>): void;
  setAppStateKey(key: string): void;
  open(): void;
}

/** The event; without one, what it would have been given. */
type SmartLinkResult = SmartLinkEvent | [parameters: Record<string, string>, appStateKey: string];

const NAME = 'kaw.qo.navigation.NavigationHandler';

export class NavigationHandler extends BaseObject {
  static {
    declareClass(this, 'kaw.qo.navigation.NavigationHandler');
  }

  readonly IAPP_STATE = innerStateKey.NAME;
  readonly oRouter: Router;
  readonly oComponent: Component;
  readonly sParamHandlingMode: ParamHandlingMode;
  /** Its data is a copy: callers change theirs and store it again. */
  readonly _oLastSavedInnerAppData = {
    sAppStateKey: '',
    oAppData: {},
    iCacheHit: 0,
    iCacheMiss: 0,
  };
  private readonly appStates: AppStates;

  /** Takes a controller or a component. Either must lead to a router. */
  constructor(owner: Owner, mode: Mode = 'ODataV4', paramHandlingMode?: ParamHandlingMode) {
    super();
    const found = findComponent(owner);
    const router = found?.getRouter?.();
    const component = found?.getAppComponent ? found.getAppComponent() : found;
    if (!router || typeof component?.getComponentData !== 'function') {
      throw new NavError('NavigationHandler.INVALID_INPUT');
    }

    this.oRouter = router;
    this.oComponent = component;
    this.sParamHandlingMode =
      Object.values(library.ParamHandlingMode).find((one) => one === paramHandlingMode) ??
      'SelVarWins';
    this.appStates = new AppStates(component, mode === 'ODataV2');
  }

  /**
   * Answers the key once the data is saved. The hash gets it as soon as it is known, or else only
   * then. Data that equals the last saved is not saved again, and its key always goes into the hash.
   */
  async storeInnerAppStateAsync(
    appData: AppData,
    immediateHashReplace = true,
    skipHashUpdate = false,
  ): Promise<string> {
    const known = this.lookUp(appData);
    if (known !== undefined) {
      return this.replaceHash(known);
    }

    const text = JSON.stringify(appData);
    const saving = await this.appStates.saveAsync(appData).catch((error) => {
      if (!(error instanceof NavError)) {
        Log.error('NavigationHandler._saveAppStateAsync failed');
      }
      throw error;
    });
    const moment = immediateHashReplace === false ? 'whenSaved' : 'atOnce';
    return this.follow(saving, text, skipHashUpdate ? 'never' : moment);
  }

  /** @deprecated Use `storeInnerAppStateAsync`. */
  async storeInnerAppState(appData: AppData, immediateHashReplace = true): Promise<string> {
    logDeprecation('storeInnerAppState');
    const known = this.lookUp(appData);
    if (known !== undefined) {
      return this.replaceHash(known);
    }
    const moment = immediateHashReplace === false ? 'whenSaved' : 'atOnce';
    return this.follow(this.appStates.save(appData), JSON.stringify(appData), moment);
  }

  /** @deprecated Use `storeInnerAppStateAsync`. */
  storeInnerAppStateWithImmediateReturn(appData: AppData, skipHashReplace = false): Saving {
    logDeprecation('storeInnerAppStateWithImmediateReturn');
    const known = this.lookUp(appData);
    if (known !== undefined) {
      return { appStateKey: known, promise: Promise.resolve(known) };
    }
    const saving = this.appStates.save(appData);
    const moment = skipHashReplace === true ? 'never' : 'whenSaved';
    return { ...saving, promise: this.follow(saving, JSON.stringify(appData), moment) };
  }

  /** Puts the key of a state into the hash, and answers it. The empty key changes nothing. */
  replaceHash(key: string): string {
    if (key) {
      const hashChanger = this.oRouter.oHashChanger;
      hashChanger.replaceHash(innerStateKey.write(hashChanger.getHash(), key));
    }
    return key;
  }

  /**
   * Saves the inner state, if there is one, and then what the target gets. An attribute without a
   * value is an error, which is thrown where there is no inner state to wait for.
   */
  processBeforeSmartLinkPopoverOpens(
    event?: SmartLinkEvent,
    selectionVariant?: string,
    innerAppData?: AppData,
    externalAppData?: AppData | null,
  ): Promise<SmartLinkResult> {
    const { raiseErrorOnNull, raiseErrorOnUndefined } = library.SuppressionBehavior;
    const prepare = () => {
      const source = externalAppData?.selectionVariant || selectionVariant || '{}';
      const suppression = raiseErrorOnNull | raiseErrorOnUndefined;
      const mixed = semanticAttributes.mix(event?.semanticAttributes, source, suppression);
      return this.handOn({ ...externalAppData, selectionVariant: mixed.toJSONObject() }, event);
    };
    return innerAppData ? this.storeInnerAppStateAsync(innerAppData).then(prepare) : prepare();
  }

  /** A new variant, in which the attributes win. */
  mixAttributesAndSelectionVariant(
    attributes: Attributes | Attributes[],
    selectionVariant: string | SelectionVariantJSON | SelectionVariant,
    suppressionBehavior?: number,
  ): SelectionVariant {
    return semanticAttributes.mix(attributes, selectionVariant, suppressionBehavior);
  }

  _splitInboundNavigationParameters(
    variant: SelectionVariant,
    urlParameters: Record<string, unknown>,
    defaultedNames: string[],
  ): InboundFilters {
    return inboundParameters.split(variant, urlParameters, defaultedNames, this.sParamHandlingMode);
  }

  _loadAppState(key: string, navType: NavType): Promise<LoadedAppData> {
    return this.appStates.load(key, navType);
  }

  async _getAppSpecificHash(appSpecificRoute: string): Promise<string> {
    try {
      const service = await this.appStates.getService();
      if (!service) {
        throw new NavError('NavigationHandler.NO.XAPPSERVICE');
      }
      return await service.getHref({ appSpecificRoute });
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error);
      Log.error(`QO : Can not fetch App sepcific URL : ${message}`);
      throw new Error(message);
    }
  }

  /** The key of data that needs no saving: the empty one for no data. Counts hits and misses. */
  private lookUp(appData: AppData): string | undefined {
    const last = this._oLastSavedInnerAppData;
    if (isEmptyObject(appData)) {
      return '';
    }
    if (last.sAppStateKey && JSON.stringify(appData) === JSON.stringify(last.oAppData)) {
      last.iCacheHit++;
      return last.sAppStateKey;
    }
    last.iCacheMiss++;
    return undefined;
  }

  private async follow(
    { appStateKey, promise }: Saving,
    dataText: string,
    hashUpdate: 'atOnce' | 'whenSaved' | 'never',
  ): Promise<string> {
    if (hashUpdate === 'atOnce') {
      this.replaceHash(appStateKey);
    }
    await promise;
    if (hashUpdate === 'whenSaved') {
      this.replaceHash(appStateKey);
    }
    this._oLastSavedInnerAppData.oAppData = JSON.parse(dataText);
    this._oLastSavedInnerAppData.sAppStateKey = appStateKey;
    return appStateKey;
  }

  private async handOn(appData: AppData, event?: SmartLinkEvent): Promise<SmartLinkResult> {
    const outgoing = this.appStates.withhold(appData, true);
    const variant = new SelectionVariant(outgoing.selectionVariant);
    const parameters = semanticAttributes.toParameters(variant);
    const key = await (await this.appStates.saveAsync(outgoing)).promise;

    event?.setSemanticAttributes(parameters);
    event?.setAppStateKey(key);
    event?.open();
    return event ?? [parameters, key];
  }
}

export default NavigationHandler;

function findComponent(owner: Owner | undefined): OwnerComponent | undefined {
  if (BaseObject.isObjectA(owner, 'kaw.ui.core.UIComponent')) {
    return owner as OwnerComponent;
  }
  const isController = typeof owner === 'object' && owner && 'getOwnerComponent' in owner;
  return isController && typeof owner.getOwnerComponent === 'function'
    ? owner.getOwnerComponent()
    : undefined;
}

function logDeprecation(operation: string): void {
  Log.error(
    `Deprecated API call of '${NAME}.${operation}'. Please use 'storeInnerAppStateAsync' instead`,
    null,
    NAME,
  );
}
