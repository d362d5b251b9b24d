import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import type Scrollbar from '../scrollbar/Scrollbar.ts';

/** Turns the wheel and the arrow keys into steps of the plot's or the legend's scroll bar. */

export interface ScrollInput {
  name: string;
  data: { wheelDelta?: number; originalEvent?: Event };
}

/** In thumb sizes. */
const WHEEL_STEP = 0.1;
const KEY_STEPS = new Map([
  ['leftarrow', { key: 'x', step: -0.06 } as const],
  ['rightarrow', { key: 'x', step: 0.06 } as const],
  ['uparrow', { key: 'y', step: -0.06 } as const],
  ['downarrow', { key: 'y', step: 0.06 } as const],
]);

const ScrollbarUtil = {
  /** On a touch screen they fade again after a while. */
  showScrollbar(service: InteractionService, force?: boolean): void {
    const container = service.getModule('main');

    container?.getVScrollbar()?.show(undefined, force);
    container?.getHScrollbar()?.show(undefined, force);
  },

  /** The wheel scrolls up and down. Open details close, since their data points move away. */
  onScrollKeyboardHandler(event: ScrollInput, service: InteractionService): void {
    const container = service.getModule('main');
    const key = event.name === 'wheelmove' ? 'y' : KEY_STEPS.get(event.name)?.key;
    if (!container || !key) {
      return;
    }
    const bar = key === 'y' ? container.getVScrollbar() : container.getHScrollbar();

    scrollByStep(event, bar, (pixels) => {
      const offset = container.getOffset();

      container.scroll({ ...offset, [key]: offset[key] - pixels });
      service.fireEvent('hideDetail', { mode: 'actionMode' });
    });
  },

  /** Only a legend at the side of the chart follows the wheel. */
  onLegendScrollWheelHandler(event: ScrollInput, service: InteractionService): void {
    const legend = service.getModule('legendGroup.legend');
    const position = legend?.getPosition();

    if (legend && (position === 'left' || position === 'right')) {
      scrollByStep(event, legend.getScrollbar(), (pixels) => legend.scroll(pixels));
    }
  },
};

/** Where the thumb is at the end already, the event is left to the page, which then scrolls. */
function scrollByStep(
  event: ScrollInput,
  bar: Scrollbar | null | undefined,
  scroll: (contentPixels: number) => void,
): void {
  const move = scrollStep(event) * (bar?.getThumbSize() ?? 0);

  if (bar && !bar.isThumbOverTrack(move)) {
    event.data.originalEvent?.preventDefault();
    scroll(move * (bar.getThumbRatio() || 1));
  }
}

function scrollStep({ name, data }: ScrollInput): number {
  if (name === 'wheelmove') {
    return (data.wheelDelta ?? 0) > 0 ? -WHEEL_STEP : WHEEL_STEP;
  }
  return KEY_STEPS.get(name)?.step ?? 0;
}

export default ScrollbarUtil;
