import animation from '../../../../m/shared/animation.ts';
import Geometry from '../../../../ui/dom/Geometry.ts';
import jQuery from '../../../../ui/dom/jQuery.ts';

type Side = 'left' | 'right';

/**
 * Moves a page of rows out while the next one comes in. Rendering puts the new rows in the place of the
 * old, so what leaves is a picture of those.
 */
export class PageSlide {
  _picture: HTMLElement | undefined;
  _side: Side = 'left';
  _end: (() => void) | undefined;

  /** Before rendering. The side is the one to which the page leaves. */
  prepare(page: HTMLElement | null, side: Side): void {
    this.stop();
    this._side = side;
    this._picture = page && animation.isOn() ? takePicture(page) : undefined;
  }

  /** After rendering. */
  start(body: HTMLElement | null, onEnd: () => void): void {
    const picture = this._picture;
    const page = body?.firstElementChild as HTMLElement | null | undefined;
    this._picture = undefined;
    const { width, height } = page ? Geometry.boxOf(page) : { width: 0, height: 0 };
    if (!body || !picture || !page || !width) {
      onEnd();
      return;
    }

    body.append(picture);
    const heightBefore = Geometry.boxOf(picture).height;
    const parts = [body, page, picture];
    body.classList.add('suiteUiVrSliding');
    body.style.height = `${heightBefore}px`;
    page.style[this._side] = `${width}px`;
    picture.style[this._side] = '0px';

    this._end = () => {
      this._end = undefined;
      jQuery(parts).stop(true);
      picture.remove();
      page.style[this._side] = '';
      body.style.height = '';
      body.classList.remove('suiteUiVrSliding');
      onEnd();
    };
    jQuery(picture).animate({ [this._side]: -width }, 'slow');
    jQuery(page).animate({ [this._side]: 0 }, 'slow');
    jQuery(body).animate({ height }, 'slow', () => this._end?.());
  }

  /** The page stands where it belongs at once. */
  stop(): void {
    this._end?.();
  }
}
export default PageSlide;

/** No id or control of the page is found in it. */
function takePicture(page: HTMLElement): HTMLElement {
  const picture = page.cloneNode(true) as HTMLElement;
  for (const element of picture.querySelectorAll('[id]')) {
    element.removeAttribute('id');
    element.removeAttribute('data-kaw-ui');
  }
  picture.setAttribute('aria-hidden', 'true');
  return picture;
}
