import jQuery from '../../../../../ui/dom/jQuery.ts';
import CSSConst from '../../../common/constants/CSSConst.ts';

type Wrapped = JQuery<HTMLElement>;

export interface ViewSize {
  width: number;
  height: number;
}

/** The size that a chart needs, and how it scrolls where that is more than there is. */
export interface NeededSize extends ViewSize {
  'overflow-x'?: string;
  'overflow-y'?: string;
}

const { PREFIX, COMMON_PREFIX, CHART_PREFIX } = CSSConst;

/** The elements of a view: a holder that scrolls, in it the chart, and over it a text and an icon. */
export class ViewLayers {
  readonly holder$: Wrapped;
  readonly chart$: Wrapped;
  readonly description$: Wrapped;
  readonly loadingIcon$: Wrapped;

  constructor(host$: Wrapped) {
    const addTo = (parent$: Wrapped, className: string, styles: Record<string, string>) =>
      jQuery<HTMLElement>('<div></div>').addClass(className).css(styles).appendTo(parent$);

    this.holder$ = addTo(host$, `${PREFIX}chart-holder ${COMMON_PREFIX}scrollable`, {
      position: 'relative',
    });
    this.chart$ = addTo(this.holder$, `${CHART_PREFIX}layer`, { position: 'relative' });
    this.description$ = addTo(host$, `${CHART_PREFIX}description`, {
      position: 'absolute',
      display: 'none',
    });
    this.loadingIcon$ = addTo(this.holder$, `${CHART_PREFIX}loading-icon`, { display: 'none' });
  }

  /** A text takes the place of the chart, which stays behind it faintly. */
  describe(text: string | null | undefined, size: ViewSize): void {
    this.description$.text(text || '').css('display', text ? 'block' : 'none');
    this.holder$.css('opacity', text ? '.3' : '');
    // what stands behind a text may be placeholders, which nobody is to select or filter by
    this.chart$.css('pointer-events', text ? 'none' : '');
    if (text) {
      this.description$.css({
        color: 'var(--kawUiTextColor)',
        'font-size': '28px',
        'text-align': 'center',
        'word-wrap': 'break-word',
      });
      this.placeDescription(size);
    }
    this.loadingIcon$.hide();
  }

  placeDescription({ width, height }: ViewSize): void {
    this.description$.css({ width, height: height / 2 + 50, top: height / 2 - 50 });
  }

  resize(size: ViewSize, needed: NeededSize): void {
    const { width, height } = needed;
    this.chart$.css({ width, height, visibility: 'visible', display: '' });
    this.holder$.css({
      ...size,
      'overflow-x': needed['overflow-x'] ?? '',
      'overflow-y': needed['overflow-y'] ?? '',
    });
  }
}
export default ViewLayers;
