/*
 * Writes a card header as a focusable wrapper with the texts, followed by the toolbar. The wrapper
 * holds either an error or the main part with icon, titles, banner and timestamp, plus a lower
 * part that is empty here. The parts in the object are called through this, so a renderer that
 * spreads it can replace them. Inner controls are filled by the header before rendering, so here
 * they are merely placed.
 */
import type { Control } from '../../ui/core/Control.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import type { BaseHeader } from './BaseHeader.ts';

const BaseHeaderRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, header: BaseHeader): void {
    const error = header.getAggregation('_error');

    rm.openStart('div', header).class('kawFCardHeader');
    this.renderClasses(rm, header);
    rm.openEnd();

    rm.openStart('div', header.getId('focusable')).class('kawFCardHeaderWrapper');
    if (header.getFocusable()) {
      rm.attr('tabindex', '0');
    }
    // An interactive header is announced as a button, any other as a group, with the label built
    // from the ids of its texts.
    rm.accessibilityState(null, {
      role: header.getInteractive() ? 'button' : 'group',
      labelledby: header._getAriaLabelledBy(),
    });
    rm.openEnd();
    if (error) {
      rm.renderControl(error);
    } else {
      this.renderMainPart(rm, header);
      this.renderLowerPart(rm, header);
    }
    rm.close('div');

    // Outside the wrapper, so that the toolbar is not nested in an element with the role of a
    // button and does not count as part of the pressable area.
    rm.renderControl(header.getToolbar()).close('div');
  },

  renderClasses(rm: RendererInterface, header: BaseHeader): void {
    if (header.isLoading()) {
      rm.class('kawFCardHeaderLoading');
    }
    if (header.getInteractive()) {
      rm.class('kawFCardHeaderClickable');
    }
  },

  renderMainPart(rm: RendererInterface, header: BaseHeader): void {
    rm.openStart('div').class('kawFCardHeaderMainPart').openEnd();
    if (header._hasIcon() && header.getIconVisible()) {
      this.renderItem(rm, header._getAvatar(), header.isBound('iconSrc'));
    }

    rm.openStart('div').class('kawFCardHeaderText').openEnd();
    renderTitleLine(rm, header);
    rm.openStart('div').class('kawFCardHeaderTextSecondLine').openEnd();
    this.renderSecondLine(rm, header);
    rm.close('div').close('div');

    renderBanner(rm, header);
    // Read straight from the aggregation, so that no text is created for a header without a
    // timestamp.
    rm.renderControl(header.getAggregation('_dataTimestamp')).close('div');
  },

  renderSecondLine(rm: RendererInterface, header: BaseHeader): void {
    // A bound subtitle is rendered even while it is empty, as its element serves as the
    // placeholder during loading.
    if (header.getSubtitle() || header.isBound('subtitle')) {
      this.renderItem(rm, header._getSubtitle(), header.isBound('subtitle'));
    }
  },

  /** What a kind of header has below the titles. */
  renderLowerPart(_rm: RendererInterface, _header: BaseHeader): void {},

  /** What is bound is marked, and so becomes a placeholder while the header loads. */
  renderItem(rm: RendererInterface, item: Control, isBound: boolean): void {
    // Toggling with a flag also takes the class off again once the property is no longer bound.
    rm.renderControl(item.toggleStyleClass('kawFCardHeaderItemBinded', isBound));
  },
};

export default BaseHeaderRenderer;

function renderTitleLine(rm: RendererInterface, header: BaseHeader): void {
  rm.openStart('div').class('kawFCardHeaderTextFirstLine').openEnd();
  if (header.getTitle() || header.isBound('title')) {
    rm.openStart('div').attr('role', 'heading').attr('aria-level', '3').openEnd();
    // Called on the object by name, since this function stands outside it and has no this to go
    // through.
    BaseHeaderRenderer.renderItem(rm, header._getTitle(), header.isBound('title'));
    rm.close('div');
  }
  // Unlike title and subtitle, an empty status is left out even where it is bound.
  if (header.getStatusText() && header.getStatusVisible()) {
    rm.openStart('span', header.getId('status')).class('kawFCardStatus');
    if (header.isBound('statusText')) {
      rm.class('kawFCardHeaderItemBinded');
    }
    rm.openEnd().text(header.getStatusText()).close('span');
  }
  rm.close('div');
}

function renderBanner(rm: RendererInterface, header: BaseHeader): void {
  const lines = header.getBannerLines();
  // One visible line is enough for the banner; with none there is no empty element to take up
  // space.
  if (lines.some((line) => line.getVisible())) {
    rm.openStart('div').class('kawFCardHeaderBanner').openEnd();
    for (const line of lines) {
      rm.renderControl(line);
    }
    rm.close('div');
  }
}
