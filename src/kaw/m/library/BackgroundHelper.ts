/** Writes the element that shows an image behind a control's content. */
import type { Control } from '../../ui/core/Control.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import toCssUrl from '../imageUtils/toCssUrl.ts';

const BackgroundHelper = {
  renderBackgroundImageTag(
    rm: RendererInterface,
    control: Control,
    styleClasses: string | string[],
    url?: string | null,
    repeat = false,
    opacity = 1,
  ): void {
    rm.openStart('div', control.getId('BG'));
    // Flattening lets callers give one class or a list.
    for (const name of [styleClasses, 'kawUiGlobalBackgroundImage'].flat()) {
      rm.class(name);
    }
    // Without a URL the element is still written, just without image styles.
    if (url) {
      rm.style('display', 'block').style('background-image', toCssUrl(url));
      rm.style('background-repeat', repeat ? 'repeat' : 'no-repeat');
      // A tile scaled to cover the whole element would leave no repetition to see.
      if (!repeat) {
        rm.style('background-size', 'cover');
      }
      rm.style('background-position', repeat ? 'left top' : 'center');
    }
    // Full opacity is the CSS default and needs no style. Larger values are capped: 1.5 is written
    // as "1", 0.4 as "0.4".
    if (opacity !== 1) {
      // as text, since the number 0 writes nothing
      rm.style('opacity', String(Math.min(opacity, 1)));
    }
    rm.openEnd().close('div');
  },
};

export default BackgroundHelper;
