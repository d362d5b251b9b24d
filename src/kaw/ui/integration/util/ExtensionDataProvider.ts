import { declareClass } from '../../base/declareClass.ts';
import type { Settings } from '../../base/declared.ts';
import type { Extension } from '../Extension.ts';
import { DataProvider } from './DataProvider.ts';

/** Gets its data from a function of the card's extension. */
export class ExtensionDataProvider extends DataProvider {
  static {
    declareClass(this, 'kaw.ui.integration.util.ExtensionDataProvider', {
      metadata: { library: 'kaw.ui.integration' },
    });
  }

  declare _oExtension: Extension | null | undefined;

  constructor(settings: Settings<DataProvider>, extension?: Extension | null) {
    super(settings);
    this._oExtension = extension;
  }

  override exit(): void {
    super.exit();
    this._oExtension = undefined;
  }

  /** The function may ask for something else each time, as for the month in view: what came before mends no failure. */
  override _asksAnew(): boolean {
    return true;
  }

  override async getData(): Promise<unknown> {
    const { method, args = [] } = this.getResolvedConfiguration().extension!;
    if (!this._oExtension) {
      throw "The extension module is not loaded properly or doesn't export a correct value.";
    }

    const load: unknown = Reflect.get(this._oExtension, method);
    if (typeof load !== 'function') {
      throw `Extension doesn't implement ${method} method.`;
    }
    return load.apply(this._oExtension, args);
  }

  override getDetails(): string {
    return `Load data from Extension. Method: ${this.getResolvedConfiguration().extension?.method}`;
  }
}

export default ExtensionDataProvider;
