/*
 * Shows a key figure in a tile whose inner numeric content holds the colour and the indicator of
 * the number. The setters and getters for those two go straight to that content, and the tile
 * keeps no copy. The value takes the way through the base class, and the unit is drawn by the
 * tile's renderer together with the footer.
 */
import { NumericContent } from '../../../m/NumericContent.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import type { DeviationIndicator, InfoTileValueColor } from './library.ts';
import NumericTileRenderer from './NumericTileRenderer.ts';
import { ValueTile } from './tiles/ValueTile.ts';

/** An older tile for a key figure. Its content keeps all that belongs to the number, but for the unit. */
export class NumericTile extends ValueTile {
  static {
    const text = { type: 'string', defaultValue: null };
    declareClass(this, 'kaw.suite.ui.commons.NumericTile', {
      metadata: {
        deprecated: true,
        library: 'kaw.suite.ui.commons',
        properties: {
          value: text,
          scale: text,
          unit: text,
          valueColor: { type: 'kaw.suite.ui.commons.InfoTileValueColor', defaultValue: null },
          indicator: { type: 'kaw.suite.ui.commons.DeviationIndicator', defaultValue: 'None' },
        },
      },
      renderer: NumericTileRenderer,
    });
  }

  declare _valueContent: NumericContent;

  constructor(...args: Arguments<NumericTile>) {
    super(...args);
  }

  /**
   * The id is derived from that of the tile, so the contents of two tiles on one page do not
   * clash.
   */
  override _createContent(): NumericContent {
    return new NumericContent(this.getId('numeric-tile-cnt'));
  }

  override setValue(value: string | null | undefined): this {
    super.setValue(value).invalidate();
    return this;
  }

  getValueColor(): InfoTileValueColor {
    return this._valueContent.getValueColor();
  }

  /**
   * Null is handed on as it is, and the getter then answers with what the content makes of it.
   */
  setValueColor(color: InfoTileValueColor | null | undefined): this {
    this._valueContent.setValueColor(color);
    return this;
  }

  getIndicator(): DeviationIndicator {
    return this._valueContent.getIndicator();
  }

  setIndicator(indicator: DeviationIndicator | null | undefined): this {
    this._valueContent.setIndicator(indicator);
    return this;
  }
}
export default NumericTile;
