import '../library.ts';
import { Header as HeaderControl } from '../../../f/cards/Header.ts';
import HeaderRenderer from '../../../f/cards/HeaderRenderer.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { Control } from '../../core/Control.ts';
import type { IconFormatter } from '../formatters/IconFormatter.ts';
import type { DataSection, HeaderSection, StaticConfiguration } from '../manifest.ts';
import type { CardServiceManager } from '../util/CardServiceManager.ts';
import type { Card } from '../widgets/Card.ts';
import { HeaderLink } from './header/HeaderLink.ts';

/** The default header of a card that is made from a manifest. */
export class Header extends HeaderControl {
  static {
    declareClass(this, 'kaw.ui.integration.cards.Header', {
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
      renderer: HeaderRenderer,
    });
  }

  declare _link: HeaderLink;

  constructor(...args: Arguments<Header>) {
    super(...args);
  }

  /** The section holds binding infos, except for its data. */
  static create(
    id: string,
    section: HeaderSection = {},
    toolbar?: Control,
    iconFormatter?: IconFormatter,
  ): Header {
    const header = new Header(id, { toolbar });
    header._link.configure(section, iconFormatter);
    return header;
  }

  override init(): void {
    super.init();
    this._link = new HeaderLink(this, ['_dataReady', '_actionHeaderReady']);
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

export default Header;
