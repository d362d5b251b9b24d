/*
 * Writes the frame with all tiles at once, each in a wrapper of its own, and after them either the
 * scope buttons, the slide controls or neither. Wrappers and indicators carry the index of their
 * tile in their ids, so wrapper-2 and indicatorTap-2 belong together. The hidden state of the
 * tiles is not written here.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { SlideTile } from './SlideTile.ts';
import getText from './shared/getText.ts';
import writeTooltip from './shared/writeTooltip.ts';

const SlideTileRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, slides: SlideTile): void {
    const description = slides._description.text;

    rm.openStart('div', slides).class('kawMST').class(`kawMSTScope${slides.getScope()}`);
    rm.class(slides._isInActionScope() && showsNews(slides) ? 'kawMSTDarkBackground' : '');
    // The description is named by its id here and rendered as the last child of the frame, so the
    // two have to stay together for screen readers.
    rm.attr('tabindex', '0').accessibilityState({
      role: 'group',
      roledescription: getText('SLIDETILE_ROLE_DESCRIPTION'),
      describedby: description.getId(),
    });
    writeTooltip(rm, slides);
    rm.openEnd();

    for (const [index, tile] of slides.getTiles().entries()) {
      rm.openStart('div', slides.getId(`wrapper-${index}`))
        .class('kawMSTWrapper')
        .openEnd();
      rm.renderControl(tile).close('div');
    }
    if (slides._isInActionScope()) {
      // Scope buttons and slide controls exclude each other, as _canSlide is false in the scope
      // Actions.
      rm.renderControl(slides._scopeButtons.more).renderControl(slides._scopeButtons.remove);
    } else if (slides._canSlide()) {
      renderControls(rm, slides);
    }
    rm.renderControl(description).close('div');
  },
};

function showsNews(slides: SlideTile): boolean {
  const contents = slides._getShownTile()?.getTileContent() ?? [];
  // One news content in the shown tile is enough. Without a shown tile the list is empty and the
  // answer is false.
  return contents.some((each) => each.getContent()?.isA('kaw.m.NewsContent'));
}

function renderControls(rm: RendererInterface, slides: SlideTile): void {
  const { pauseIcon, previous, next } = slides._controls;

  rm.renderControl(pauseIcon).renderControl(previous);
  rm.openStart('div').class('kawMSTIndicatorWindow').openEnd();
  rm.openStart('div', slides.getId('indicators')).class('kawMSTIndicators').openEnd();
  for (const index of slides.getTiles().keys()) {
    rm.openStart('span', slides.getId(`indicatorTap-${index}`)).class('kawMSTIndicator');
    rm.openEnd().close('span');
  }
  rm.close('div').close('div').renderControl(next);
}

export default SlideTileRenderer;
