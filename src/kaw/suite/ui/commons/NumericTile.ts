import { NumericContent } from '../../../m/NumericContent.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { InfoTile } from './InfoTile.ts';
import type { DeviationIndicator, InfoTileSize, InfoTileValueColor, LoadState } from './library.ts';
import NumericTileRenderer from './NumericTileRenderer.ts';

/** An older tile for a key figure. Its content keeps all that belongs to the number, but for the unit. */
export class NumericTile extends InfoTile {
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

  declare _numericContent: NumericContent;

  constructor(...args: Arguments<NumericTile>) {
    super(...args);
  }

  override init(): void {
    this._numericContent = new NumericContent(this.getId('numeric-tile-cnt'));
    this.setContent(this._numericContent);
    super.init();
  }

  override exit(): void {
    this._numericContent.destroy();
    super.exit();
  }

  getValue(): string {
    return this._numericContent.getValue();
  }

  setValue(value: string | null | undefined): this {
    this._numericContent.setValue(value);
    this.invalidate();
    return this;
  }

  getScale(): string {
    return this._numericContent.getScale();
  }

  setScale(scale: string | null | undefined): this {
    this._numericContent.setScale(scale);
    return this;
  }

  getValueColor(): InfoTileValueColor {
    return this._numericContent.getValueColor();
  }

  setValueColor(color: InfoTileValueColor | null | undefined): this {
    this._numericContent.setValueColor(color);
    return this;
  }

  getIndicator(): DeviationIndicator {
    return this._numericContent.getIndicator();
  }

  setIndicator(indicator: DeviationIndicator | null | undefined): this {
    this._numericContent.setIndicator(indicator);
    return this;
  }

  override getSize(): InfoTileSize {
    return this._numericContent.getSize();
  }

  override setSize(size: InfoTileSize | null | undefined): this {
    this._numericContent.setSize(size);
    return this;
  }

  override getState(): LoadState {
    return this._numericContent.getState();
  }

  override setState(state: LoadState | null | undefined): this {
    this.setProperty('state', state);
    this._numericContent.setState(state);
    return this;
  }
}
export default NumericTile;
