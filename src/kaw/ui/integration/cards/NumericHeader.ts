import '../library.ts';
import { NumericHeader as NumericHeaderControl } from '../../../f/cards/NumericHeader.ts';
import NumericHeaderRenderer from '../../../f/cards/NumericHeaderRenderer.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { Control } from '../../core/Control.ts';
import type { IconFormatter } from '../formatters/IconFormatter.ts';
import type { DataSection, NumericHeaderSection, StaticConfiguration } from '../manifest.ts';
import type { CardServiceManager } from '../util/CardServiceManager.ts';
import type { Card } from '../widgets/Card.ts';
import applyNumbers from './header/applyNumbers.ts';
import { HeaderLink } from './header/HeaderLink.ts';

/** The numeric header of a card that is made from a manifest. It doesn't wait for its action. */
export class NumericHeader extends NumericHeaderControl {
  static {
    declareClass(this, 'kaw.ui.integration.cards.NumericHeader', {
      metadata: {
        library: 'kaw.ui.integration',
        aggregations: {
          _loadingProvider: {
            type: 'kaw.ui.integration.util.LoadingProvider',
            multiple: false,
            visibility: 'hidden',
          },
        },
      },
      renderer: NumericHeaderRenderer,
    });
  }

  declare _link: HeaderLink;

  constructor(...args: Arguments<NumericHeader>) {
    super(...args);
  }

  /** The section holds binding infos, except for its data. */
  static create(
    id: string,
    section: NumericHeaderSection = {},
    toolbar?: Control,
    iconFormatter?: IconFormatter,
  ): NumericHeader {
    const header = new NumericHeader(id, { toolbar });
    header._link.configure(section, iconFormatter);
    applyNumbers(header, section);
    return header;
  }

  override init(): void {
    super.init();
    this._link = new HeaderLink(this, ['_dataReady']);
  }

  override exit(): void {
    super.exit();
    this._link.destroy();
  }

  /** Starts loading the header's data, and attaches its action. */
  setCard(card: Card): void {
    this._link.connect(card);
  }

  getServiceManager(): CardServiceManager | undefined {
    return this._link.card?.getServiceManager();
  }

  /** Its bindings are left to whoever resolves the card. */
  getStaticConfiguration(): StaticConfiguration {
    return this._link.describe();
  }

  isReady(): boolean {
    return this._link.isReady();
  }

  override isLoading(): boolean {
    return this._link.isLoading();
  }

  showLoadingPlaceholders(): void {
    this._link.setLoading(true);
  }

  hideLoadingPlaceholders(): void {
    this._link.setLoading(false);
  }

  refreshData(): void {
    this._link.refreshData();
  }

  onDataRequestComplete(): void {
    this._link.completeRequest();
  }

  _setDataConfiguration(section: DataSection | undefined): void {
    this._link.setData(section);
  }
}

export default NumericHeader;
