import type { NumericContent } from '../../../../m/NumericContent.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import { InfoTile } from '../InfoTile.ts';
import type { InfoTileSize, LoadState } from '../library.ts';
import type { MonitoringContent } from '../MonitoringContent.ts';

/** A tile whose content keeps the value and all that goes with it. */
export abstract class ValueTile extends InfoTile {
  declare _valueContent: MonitoringContent | NumericContent;

  abstract _createContent(): MonitoringContent | NumericContent;

  override init(): void {
    this._valueContent = this._createContent();
    this.setAggregation('content', this._valueContent, true);
    super.init();
  }

  override exit(): void {
    this._valueContent.destroy();
    super.exit();
  }

  /** A copy of a tile gets a copy of the content, which takes the place of its own. */
  override setContent(content: Control | null | undefined): this {
    if (content !== this._valueContent && isLike(content, this._valueContent)) {
      this._valueContent.destroy();
      this._valueContent = content;
    }
    return this.setAggregation('content', content);
  }

  getValue(): string | null {
    return this._valueContent.getValue();
  }

  setValue(value: string | null | undefined): this {
    this._valueContent.setValue(value);
    return this;
  }

  getScale(): string | null {
    return this._valueContent.getScale();
  }

  setScale(scale: string | null | undefined): this {
    this._valueContent.setScale(scale);
    return this;
  }

  override getSize(): InfoTileSize {
    return this._valueContent.getSize();
  }

  override setSize(size: InfoTileSize | null | undefined): this {
    this._valueContent.setSize(size);
    this.invalidate();
    return this;
  }

  override getState(): LoadState {
    return this._valueContent.getState();
  }

  /** The tile shows the state, too, so both render. Its own property may have had the value before. */
  override setState(state: LoadState | null | undefined): this {
    this.setProperty('state', state, true);
    this._valueContent.setState(state);
    this.invalidate();
    return this;
  }
}
export default ValueTile;

function isLike<Content extends Control>(
  content: Control | null | undefined,
  other: Content,
): content is Content {
  return !!content?.isA(other.getMetadata().getName());
}
