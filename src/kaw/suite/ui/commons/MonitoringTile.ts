/*
 * Provides a tile built around a MonitoringContent, which it creates itself. The icon source is
 * read from and written to that content, so the tile keeps no second copy that could differ. The
 * footer colour is for the renderer, which uses it as a style class.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { MonitoringContent } from './MonitoringContent.ts';
import MonitoringTileRenderer from './MonitoringTileRenderer.ts';
import { ValueTile } from './tiles/ValueTile.ts';

/** An older tile for a short value with an icon. Its content keeps value, icon, size and state. */
export class MonitoringTile extends ValueTile {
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

  /**
   * Declared without creating a field, which could otherwise reset to undefined what the base
   * constructor has put there.
   */
  declare _valueContent: MonitoringContent;

  constructor(...args: Arguments<MonitoringTile>) {
    super(...args);
  }

  override _createContent(): MonitoringContent {
    // The id derives from that of the tile, so the contents of two tiles do not clash.
    return new MonitoringContent(this.getId('monitoring-tile-cnt'));
  }

  getIconSrc(): string | null {
    return this._valueContent.getIconSrc();
  }

  setIconSrc(src: string | null | undefined): this {
    this._valueContent.setIconSrc(src);
    return this;
  }
}
export default MonitoringTile;
