import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { InfoTile } from './InfoTile.ts';
import type { InfoTileSize, LoadState } from './library.ts';
import { MonitoringContent } from './MonitoringContent.ts';
import MonitoringTileRenderer from './MonitoringTileRenderer.ts';

/** An older tile for a short value with an icon. Its content keeps value, icon, size and state. */
export class MonitoringTile extends InfoTile {
  static {
    const text = { type: 'string', defaultValue: null };
    declareClass(this, 'kaw.suite.ui.commons.MonitoringTile', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          value: text,
          scale: text,
          iconSrc: text,
          footerColor: {
            type: 'kaw.suite.ui.commons.InfoTileTextColor',
            defaultValue: 'Positive',
          },
        },
      },
      renderer: MonitoringTileRenderer,
    });
  }

  declare _monitoringContent: MonitoringContent;

  constructor(...args: Arguments<MonitoringTile>) {
    super(...args);
  }

  override init(): void {
    this._monitoringContent = new MonitoringContent(this.getId('monitoring-tile-cnt'));
    this.setContent(this._monitoringContent);
    super.init();
  }

  getValue(): string | null {
    return this._monitoringContent.getValue();
  }

  setValue(value: string | null | undefined): this {
    this._monitoringContent.setValue(value);
    return this;
  }

  getScale(): string | null {
    return this._monitoringContent.getScale();
  }

  setScale(scale: string | null | undefined): this {
    this._monitoringContent.setScale(scale);
    return this;
  }

  getIconSrc(): string | null {
    return this._monitoringContent.getIconSrc();
  }

  setIconSrc(src: string | null | undefined): this {
    this._monitoringContent.setIconSrc(src);
    return this;
  }

  override getSize(): InfoTileSize {
    return this._monitoringContent.getSize();
  }

  override setSize(size: InfoTileSize | null | undefined): this {
    this._monitoringContent.setSize(size);
    return this;
  }

  override getState(): LoadState {
    return this._monitoringContent.getState();
  }

  override setState(state: LoadState | null | undefined): this {
    this._monitoringContent.setProperty('state', state, true);
    return this.setProperty('state', state);
  }
}
export default MonitoringTile;
