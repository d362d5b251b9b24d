import jQuery from '../../../../../ui/dom/jQuery.ts';
import Analyzer from '../../../../classic/base/utils/log/Analyzer.ts';
import CSSConst from '../../../common/constants/CSSConst.ts';
import VizMorpher from '../../morph/VizMorpher.ts';
import type ViewLayers from './ViewLayers.ts';
import type { ViewSize } from './ViewLayers.ts';

const DURATION = 800;
/** As long as a size still changes, a picture of the chart is out of date at once. */
const SETTLED = 500;

/** Lets each chart of a view grow out of the one that was there before. */
export class Morphing {
  private readonly _layer$: JQuery<HTMLElement>;
  private readonly _morpher: VizMorpher;
  private _timer: ReturnType<typeof setTimeout> | undefined;

  constructor({ holder$, chart$ }: ViewLayers) {
    this._layer$ = jQuery<HTMLElement>('<div></div>')
      .addClass(`${CSSConst.PREFIX}morphing-layer`)
      .css({ position: 'absolute', display: 'none' })
      .appendTo(holder$);
    this._morpher = new VizMorpher(chart$[0], this._layer$[0]);
  }

  /** Shows the old chart until the new one is drawn. */
  prepare(): void {
    this._morpher.showMorphing(true, false);
  }

  /** The new chart is drawn. */
  play(type: string): void {
    const label = 'VizControls:morphing';
    clearTimeout(this._timer);
    Analyzer.pnrProfiling(label);
    this._morpher.morphVizType(type, DURATION, () => Analyzer.pnrProfiling(label));
  }

  resize({ width, height }: ViewSize): void {
    this._layer$.css({ width, height, display: 'none' });
  }

  /** The chart looks different from now on, without having grown. The next one starts from this look. */
  refreshSoon(isWanted: () => boolean): void {
    clearTimeout(this._timer);
    this._timer = setTimeout(() => {
      if (this._morpher.isPlaying()) {
        this.refreshSoon(isWanted);
      } else if (isWanted()) {
        this._morpher.morphVizType(null, 0);
      }
    }, SETTLED);
  }

  destroy(): void {
    clearTimeout(this._timer);
    this._morpher.stop();
  }
}
export default Morphing;
