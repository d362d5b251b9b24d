/*
 * Builds the still frame of a plot and the groups that move within it. rebuild clears the root,
 * lays the background, then has the plot create its main groups and keeps them, so that scroll can
 * move them later. Before rebuild and after destroy there are no groups, and scroll does nothing.
 */
import type Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import Background from '../../background/Background.ts';
import type { Point } from '../../contracts.ts';
import type BasePlot from '../BasePlot.ts';

/** The groups of a plot that scroll. */
export interface MainNodes {
  plotMainNode: Selection;
  [name: string]: Selection;
}

/** The fixed nodes of a plot: its ground, its bound, and the clipped groups that scroll. */
export class PlotCanvas {
  clipPath: SVGClipPathElement | undefined;
  mainNodes: MainNodes | null = null;
  private readonly _plot: BasePlot;
  private readonly _background: Background;

  constructor(plot: BasePlot) {
    this._plot = plot;
    this._background = new Background(plot._runtime, {
      name: 'background',
      properties: plot._properties,
    });
  }

  /** Replaces all that is under the root. */
  rebuild(root: Selection): MainNodes {
    root.empty();
    this._background.setSize(this._plot._size).render(root);
    this.mainNodes = this._plot._createMainNode(root);
    // New groups start without a translation, so the plot's present offset has to be applied at
    // once.
    this.scroll();
    return this.mainNodes;
  }

  createMainNode(root: Selection): MainNodes {
    const plot = this._plot;
    const { width, height } = plot._size;
    // References by url(#id) are resolved across the whole document, so each plot needs an id of
    // its own.
    const id = `plot_main_clipPath_${plot._randomSuffix}`;
    const clip = plot._options.disableClipPath ? undefined : root.append('clipPath', { id });
    const zoom = plot._runtime.statusManager().get<Point | null>('plot.transform.scale');

    clip?.append('rect', plot._getClipPathAttribute(width, height, zoom, plot._data));
    this.clipPath = clip?.node;
    // A transparent fill still takes pointer events over its whole area, which a fill of none
    // would not by default.
    root.append('rect', {
      class: `v-plot-bound v-bound ${Constants.ZOOM_CONTAINER_CLASS}`,
      width,
      height,
      fill: 'transparent',
    });

    // The clip sits on the outer group and scrolling moves the inner one. On a single group the
    // clip would travel with the content. With _notNeedClippath the clip path still exists but is
    // not applied here.
    const plotMainNode = root
      .append('g', { 'clip-path': clip && !plot._notNeedClippath ? `url(#${id})` : null })
      .append('g', { class: 'v-plot-main', role: 'list' });
    return { plotMainNode };
  }

  /** Moves the groups by the plot's offset. A trellis moves its cells itself. */
  scroll(): void {
    const { _offset, _isInTrellis } = this._plot;

    for (const group of _isInTrellis ? [] : Object.values(this.mainNodes ?? {})) {
      group.translate(_offset.x, _offset.y);
    }
  }

  destroy(): void {
    this._background.destroy();
    this.clipPath = undefined;
    this.mainNodes = null;
  }
}

export default PlotCanvas;
