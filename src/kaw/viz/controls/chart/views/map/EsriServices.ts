/*
 * Handles the log-on to the map service, lists the user's feature services and swaps the map's
 * base map for one that carries the chosen service as a layer. A choice comes from the selector's
 * event or from a saved map, and is kept with a flag that says whether it is shown. Looking up a
 * chosen id needs the list from the last request, so a loaded choice can be laid over the map once
 * a listing has arrived. The map, the status text and the messages to the map builder are all
 * reached through the MapHost that the constructor receives.
 */
import Log from '../../../../../base/Log.ts';
import fetch from '../../../../../base/util/fetch.ts';
import ObjectPath from '../../../../../base/util/ObjectPath.ts';
import Resource from '../../../../api/env/Resource.ts';
import type { PropertyTree } from '../../../../framework/core/options.ts';
import CSSConst from '../../../common/constants/CSSConst.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import createPart from '../../../common/utils/createPart.ts';
import ChartEvent from '../ChartEvent.ts';
import EsriNoSerive from './EsriNoSerive.ts';
import EsriServiceSelector, { type MapService, type ServiceChoice } from './EsriServiceSelector.ts';
import geoLibrary, { type Credential, type GeoMap, type SavedMap } from './geoLibrary.ts';

type Wrapped = JQuery<HTMLElement>;

/** What the services need of the map's view. */
export interface MapHost {
  host$: Wrapped;
  /**
   * May be undefined while there is no map. A base map change is then dropped, though the choice
   * itself is kept.
   */
  map(): GeoMap | undefined;
  describe(text: string): void;
  /** Tells the map builder. */
  tell(record: PropertyTree): void;
}

type ServiceItem = MapService & { type: string };

/** Where the host's page says that the service of maps is, as `kaw.viz.api.env.Resource` has it. */
const SERVICE_ROOT = 'kaw.viz.geo.basemap.esri.serviceRoot';

/** Signs the user in to the service that maps come from, and lays his own services over a map. */
export class EsriServices {
  private readonly _view: MapHost;
  private readonly _selector: EsriServiceSelector;
  private readonly _noService: EsriNoSerive;
  /**
   * The feature services of the last listing that succeeded. Choices hold an id, and the URL for
   * it is looked up here.
   */
  private _services: MapService[] = [];
  private _selected: ServiceChoice = {};
  private _isEnabled = false;
  /**
   * Requests cannot be called back, so this makes answers that arrive after destroy go unused.
   */
  private _isEnded = false;

  constructor(view: MapHost) {
    const holder = (name: string) =>
      createPart(CSSConst.CHART_PREFIX + name)
        .css('position', 'absolute')
        .appendTo(view.host$);

    this._view = view;
    const selector$ = holder('map-service-selector');
    this._noService = new EsriNoSerive(holder('map-no-service')).hide();
    this._selector = new EsriServiceSelector(selector$).hide();
    this._selector.addEventListener(ChartEvent.ESRI_CUSTOMIZED_SERVICE_CHANGED, ({ data }) =>
      this._pick(data),
    );
  }

  destroy(): void {
    this._isEnded = true;
  }

  logOn(onDone: () => void, onFail: () => void): void {
    const authentication = geoLibrary.get('basemap.esri.Authentication');
    // A missing credential counts as an empty one: not disabled and without a token, which leads
    // to the login below.
    const { disabled, description = '', accessToken } = authentication.credential() ?? {};
    const describe = (key: string, more = '') => this._view.describe(LangManager.get(key) + more);
    // Given an error text, the description ends in a colon and that text. For null, undefined or
    // an empty text it says that the services cannot be reached. Either way onFail is called after
    // the description is set.
    const fail = (error?: string | null) => {
      if (error) {
        describe('VIZ_CHART_ESRI_MAP_AUTHENTICATION_FAIL', `: ${error}`);
      } else {
        describe('VIZ_CHART_ESRI_SERVICES_UNACCESSIBLE');
      }
      onFail();
    };

    // A disabled credential brings its own description for the user, and neither the token check
    // nor the login is tried.
    if (disabled) {
      this._view.describe(description);
      onFail();
      return;
    }
    describe('VIZ_CHART_ESRI_MAP_LOG_ON');
    // A token that is already there is checked instead of asking for a new login. On this path
    // onDone is called without the loading text that the login path sets first.
    if (accessToken) {
      authentication.checkLoginStatus(accessToken, onDone, fail);
    } else {
      const loadMap = () => {
        describe('VIZ_CHART_ESRI_MAP_LOADING');
        onDone();
      };
      authentication.login({ credential: {} }, loadMap, fail);
    }
  }

  /** Offers the user his services. */
  choose(): void {
    this._list((services, accessToken) => {
      // Both panels are hidden first, since the last call may have left the other one open: a user
      // whose list was empty then may have services now.
      this._noService.hide();
      this._selector.hide();
      if (services.length > 0) {
        this._selector.show(services, accessToken, this._selected.serviceId);
        this._centre(this._selector._dom$);
      } else {
        this._noService.show();
        this._centre(this._noService._dom$);
      }
    });
  }

  /** Shows the chosen service, or hides it. */
  enable(isEnabled: boolean): void {
    // The choice outlives switching off: passing an empty choice takes the layer away, while the
    // selected id and colour stay for the next time.
    this._isEnabled = isEnabled;
    this._changeBaseMap(isEnabled ? this._selected : {});
  }

  /** A loaded map brings its service along, which the builder can switch as soon as it is listed. */
  restore(): void {
    if (this._selected.serviceId) {
      this._list((services) => {
        if (services.length > 0) {
          this._tellBuilder(this._isEnabled);
        }
      });
    }
  }

  save(): ServiceChoice & { enabled: boolean } {
    return { ...this._selected, enabled: this._isEnabled };
  }

  load({ esriServices }: SavedMap): void {
    // Takes the first saved entry. A map without one resets the choice to no service, and anything
    // but a literal true counts as switched off.
    const { serviceId, color, enabled } = esriServices?.[0] ?? {};
    this._selected = { serviceId, color };
    this._isEnabled = enabled === true;
  }

  private _pick(choice: ServiceChoice): void {
    this._isEnabled = true;
    // The builder is told at the first choice, when no service was selected before, so this test
    // must come before the new choice is stored. Changing from one service to another sends
    // nothing.
    if (!this._selected.serviceId) {
      this._tellBuilder(true);
    }
    this._selected = choice;
    this._changeBaseMap(choice);
  }

  private _changeBaseMap({ serviceId, color }: ServiceChoice): void {
    const map = this._view.map();
    // An id that is undefined or not in the list finds nothing, and the map then gets a plain base
    // map without a layer.
    const service = this._services.find(({ id }) => id === serviceId);
    if (!map) {
      return;
    }
    const Provider = geoLibrary.get('basemap.esri.Provider');
    // The present basemap is read out and handed to the new provider, so that adding or removing a
    // service keeps the background the user sees.
    const { basemap } = map.baseMap().toJSON().options;

    if (!service) {
      map.baseMap(new Provider({ basemap }));
      return;
    }
    const layer = {
      type: Provider.ARCGIS_SERVICE_TYPE_FEATURE,
      url: service.url,
      options: { outFields: ['*'] },
      color,
    };
    map.baseMap(new Provider({ extent: createExtent(), basemap }, [layer]));
  }

  /** What cannot be listed leaves all as it is. */
  private _list(onListed: (services: MapService[], accessToken?: string) => void): void {
    const credential = geoLibrary.get('basemap.esri.Authentication').credential();
    if (!credential) {
      return;
    }
    requestContent(credential).then(
      (items) => {
        // The items are undefined when the request was refused, and then the last list stays and
        // the callback is not called. An empty array does pass, which is how choose comes to show
        // the panel for no services.
        if (Array.isArray(items) && !this._isEnded) {
          this._services = items.filter(({ type }) => type === 'Feature Service');
          onListed(this._services, credential.accessToken);
        }
      },
      (error) => Log.warning('The services for maps could not be listed', String(error)),
    );
  }

  private _tellBuilder(checked: boolean): void {
    this._view.tell({ mapBuilder: { mapservice: { showRadio: true, checked } } });
  }

  /**
   * Needs a panel that is already shown, as its size is measured. In a host 600 high, a panel 200
   * high gets top 200.
   */
  private _centre(panel$: Wrapped): void {
    const { host$ } = this._view;
    panel$.css({
      top: ((host$.height() ?? 0) - (panel$.height() ?? 0)) / 2,
      left: ((host$.width() ?? 0) - (panel$.width() ?? 0)) / 2,
    });
  }
}
export default EsriServices;

async function requestContent(credential: Credential): Promise<ServiceItem[] | undefined> {
  const { username = '', accessToken = '' } = credential;
  const root = Resource.path(SERVICE_ROOT);
  if (!root) {
    throw new Error(`the path "${SERVICE_ROOT}" is not set`);
  }
  // Encoding keeps the user name within one segment of the path: "a b" becomes "a%20b", and a
  // slash cannot start a new segment. The token travels in the body, not in the URL.
  const answer = await fetch(`${root}/sharing/rest/content/users/${encodeURIComponent(username)}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    body: new URLSearchParams({ token: accessToken, f: 'json' }).toString(),
  });
  // A refusal gives undefined, while a network failure or unreadable JSON rejects and is logged by
  // the caller.
  return answer.ok ? (await answer.json()).items : undefined;
}

/** The part of the world that a map with a service shows first. */
function createExtent(): unknown {
  const Extent = ObjectPath.get<new (...edges: number[]) => unknown>('esri.geometry.Extent')!;
  return new Extent(-115, -34, 115, 7);
}
