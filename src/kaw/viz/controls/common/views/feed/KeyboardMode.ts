import jQuery from '../../../../../ui/dom/jQuery.ts';
import CSSConst from '../../constants/CSSConst.ts';

const HIDE_CURSOR = `${CSSConst.COMMON_PREFIX}hide-cursor`;
/** Pointer moves that a scrolling list causes do not count. */
const [SETTLED, SCROLLED] = [200, 500];

/** While the user moves through a list by keys the pointer is hidden, until the mouse moves again. */
export class KeyboardMode {
  private _isOn = false;
  private _timer: ReturnType<typeof setTimeout> | undefined;
  private readonly _onEnd: () => void;

  constructor(onEnd: () => void) {
    this._onEnd = onEnd;
  }

  begin(): void {
    if (!this._isOn) {
      this._isOn = true;
      jQuery('*').addClass(HIDE_CURSOR);
      this._watchAfter(SETTLED);
    }
  }

  scroll(work: () => void): void {
    this._watchAfter(SCROLLED);
    work();
  }

  end(): void {
    clearTimeout(this._timer);
    document.removeEventListener('mousemove', this._onMove, true);
    jQuery(`.${HIDE_CURSOR}`).removeClass(HIDE_CURSOR);
    this._isOn = false;
  }

  private _watchAfter(milliseconds: number): void {
    clearTimeout(this._timer);
    document.removeEventListener('mousemove', this._onMove, true);
    this._timer = setTimeout(() => {
      document.addEventListener('mousemove', this._onMove, true);
    }, milliseconds);
  }

  private readonly _onMove = (): void => {
    this.end();
    this._onEnd();
  };
}
export default KeyboardMode;
