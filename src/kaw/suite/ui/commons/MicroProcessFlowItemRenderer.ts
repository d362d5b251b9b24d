/*
 * Draws a step as its content and, towards the next step, a separator. The content is the custom
 * control or the step's own focusable element with an icon, and the separator may carry an
 * intermediary or a mark for being on hold. The ids written here are the ones by which the item
 * and the flow find the parts later.
 */
import { Icon } from '../../../ui/core/Icon.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { MicroProcessFlowItem } from './MicroProcessFlowItem.ts';

const CLASS = 'kawSuiteUiCommonsMicroProcessFlowItem';

const MicroProcessFlowItemRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, item: MicroProcessFlowItem): void {
    const custom = item.getCustomControl();
    rm.openStart('div', item).class(`${CLASS}Wrapper`).openEnd();
    rm.openStart('div', item.getId('item')).class(`${CLASS}Content`);
    if (item.getTitle()) {
      rm.attr('title', item.getTitle());
    }
    rm.openEnd();
    if (custom) {
      rm.renderControl(custom);
    } else {
      writeStep(rm, item);
    }
    rm.close('div');
    // The last step needs no separator, except as the place for its intermediary.
    if (!item._isLast() || item.getShowIntermediary()) {
      writeSeparator(rm, item);
    }
    rm.close('div');
  },
};

export default MicroProcessFlowItemRenderer;

function writeStep(rm: RendererInterface, item: MicroProcessFlowItem): void {
  // The step's own icon wins over that of its state. With neither, no icon is made.
  const src = item.getIcon() || item._getIconByState();
  rm.openStart('div', item.getId('itemContent'))
    .class(CLASS)
    .class(CLASS + item.getState());
  rm.attr('tabindex', '0').attr('aria-label', item._getAriaText());
  rm.attr('role', 'option').attr('aria-selected', 'false').openEnd();
  if (src) {
    // Each rendering makes a new icon, so the former one is destroyed first and does not pile up.
    item.getAggregation('_icon')?.destroy();
    // through setters: braces in a text would be taken for a binding
    const icon = new Icon().setSrc(src).setTooltip(item.getTitle());
    item.setAggregation('_icon', icon.addStyleClass(`${CLASS}Icon`), true);
    rm.renderControl(icon);
  }
  rm.close('div');
}

function writeSeparator(rm: RendererInterface, item: MicroProcessFlowItem): void {
  rm.openStart('div', item.getId('separator')).class(`${CLASS}SeparatorWrapper`);
  // This is the width as set; the flow may replace a percentage by pixels once the heights are
  // known.
  if (item.getStepWidth()) {
    rm.style('width', item.getStepWidth());
  }
  rm.openEnd().openStart('div').class(`${CLASS}Separator`);
  // The line is hidden by a class while its element stays, also behind a last step that shows an
  // intermediary.
  if (!item.getShowSeparator() || item._isLast()) {
    rm.class(`${CLASS}HiddenSeparator`);
  }
  rm.openEnd().close('div');
  if (item.getShowIntermediary()) {
    const intermediary = item.getIntermediary();
    rm.openStart('div')
      .class(CLASS + (intermediary ? 'Intermediary' : 'OnHoldElement'))
      .openEnd();
    if (intermediary) {
      rm.renderControl(intermediary);
    }
    rm.close('div');
  }
  rm.close('div');
}
