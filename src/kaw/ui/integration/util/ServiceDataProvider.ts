/*
 * Looks up a named card service, listens to it for changes and asks it for data on request.
 * createServiceInstances has to run before getData, which otherwise throws at once; both share the
 * pending lookup, so a load may start before the service is there. Changes that the service
 * reports go to _deliver without passing through getData.
 */
import { declareClass } from '../../base/declareClass.ts';
import type { Data } from '../services/Data.ts';
import type { CardServiceManager } from './CardServiceManager.ts';
import { DataProvider } from './DataProvider.ts';

/** Gets its data from a data service of the card, which may also report changes by itself. */
export class ServiceDataProvider extends DataProvider {
  static {
    declareClass(this, 'kaw.ui.integration.util.ServiceDataProvider', {
      metadata: {
        library: 'kaw.ui.integration',
        interfaces: ['kaw.ui.integration.util.IServiceDataProvider'],
      },
    });
  }

  /** Fulfilled with nothing where the service is not to be had. */
  declare _service: Promise<Data | undefined> | undefined;
  declare _detach: (() => void) | undefined;

  override exit(): void {
    super.exit();
    this._detach?.();
    this._service = undefined;
  }

  createServiceInstances(manager: CardServiceManager | null | undefined): void {
    const { service } = this.getResolvedConfiguration();
    if (service) {
      // A plain "sales" gives the name "sales" and no parameters. The parameters serve only the
      // listener; getData passes none.
      const { name, parameters = undefined } =
        typeof service === 'string' ? { name: service } : service;
      this._service = this._connect(manager, name, parameters).catch(() => undefined);
    }
  }

  override async getData(): Promise<unknown> {
    if (!this._service) {
      throw 'Could not get card data.';
    }
    const service = await this._service;
    if (!service) {
      throw 'Card data service unavailable.';
    }

    try {
      // Without the await, a rejected promise would leave the try block and skip the fixed message
      // below.
      return await service.getData();
    } catch {
      throw 'Card data service failed to get data.';
    }
  }

  override getDetails(): string {
    return 'Load data from a card data service.';
  }

  async _connect(
    manager: CardServiceManager | null | undefined,
    name: string,
    parameters?: Record<string, unknown>,
  ): Promise<Data | undefined> {
    const service = await manager?.getService<Data>(name);

    // The provider may be destroyed during the lookup, when exit found no _detach to call; a
    // listener attached now would stay on the service.
    if (service && !this.isDestroyed()) {
      const onChange = ({ data }: { data: unknown }) => this._deliver(data);
      service.attachDataChanged(onChange, parameters);
      this._detach = () => service.detachDataChanged(onChange);
    }
    return service;
  }
}

export default ServiceDataProvider;
