import type { Control } from '../../ui/core/Control.ts';
import type { LoadState } from '../library.ts';

/** What contents use of the tile that holds them. */
export interface Tile extends Control {
  getState(): LoadState;
  getMode(): string;
  _applyCssStyle(content: Control): void;
  _setupResizeClassHandler(): void;
}
