/*
 * Draws lying bars through the base class and then paints them with image tiles. Whether the tiles
 * fade in is settled from the properties and options before the bars are drawn. Tiling has to come
 * after that drawing, because the size of a tile is read from the height of the bars.
 */
import type NodeSelection from '../svg/NodeSelection.ts';
import type Transition from '../svg/Transition.ts';
import BaseHorizontalBar from './BaseHorizontalBar.ts';
import type { RenderOptions } from './plot/BasePlot.ts';
import directions, { type Direction } from './plot/directions.ts';
import imageFills from './plot/imageFills.ts';

/** Bars that lie, whatever `orientation` says. They can be tiled with images. */
export class Bar extends BaseHorizontalBar {
  readonly look = {
    groupClass: 'v-bar',
    pointClass: (place: number) => `v-datapoint v-morphable-datapoint series-${place}`,
  };

  override get direction(): Direction {
    return directions.LYING;
  }

  /** Tiles would crawl along with a bar that changes, so those fade in at its new size. */
  override draw(options: RenderOptions): Transition[] {
    const { imageFill, imagePalette } = this._props;
    const images = imageFill ? imageFills.safe(imagePalette) : [];
    const isFading = images.length > 0 && !this.isNewDrawing() && this.isAnimated(options);
    const movements = super.draw(isFading ? { isPinching: true } : options);
    const bars = this._datashapesgroup!.selectAll('.v-bar').selectAll('.v-datapoint');

    this._tile(bars, images);
    bars.attr('opacity', isFading ? 0.3 : null);
    return isFading
      ? [...movements, bars.transition().duration(500).attr('opacity', 1)]
      : movements;
  }

  private _tile(bars: NodeSelection, images: string[]): void {
    const size = Number(bars.attr('height'));
    const fills = imageFills.draw(this._rootSelection!, images, size, this._suffix);

    if (fills.length > 0) {
      // Fills repeat in turn: with three of them, the bar at place 3 gets the first again. Without
      // fills the bars keep the paint from the base class.
      bars.attr('fill', (_point, place) => fills[place % fills.length]);
    }
  }
}

export default Bar;
