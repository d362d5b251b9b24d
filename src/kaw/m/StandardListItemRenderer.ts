/*
 * Fills the frame that the base renderer writes for a list row. The picture comes first, then a
 * div with the title and the description, then the info text. What is shown of a long text and how
 * wide the info must be is asked of the item, so a rendering gives the same result as the item's
 * own updates of the page.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import ListItemBaseRenderer from './ListItemBaseRenderer.ts';
import type { StandardListItem, TextPart } from './StandardListItem.ts';
import writeTextDirection from './shared/writeTextDirection.ts';

const StandardListItemRenderer = ListItemBaseRenderer.extend('kaw.m.StandardListItemRenderer', {
  renderLIAttributes(rm: RendererInterface, item: StandardListItem): void {
    rm.class('kawMSLI').class(item.getDescription() ? 'kawMSLIWithDescription' : '');
    rm.class(item.getWrapping() ? 'kawMSLIWrapping' : '');
    rm.class(item.getIconInset() ? '' : 'kawMSLIThumbnail');
  },

  renderLIContent(rm: RendererInterface, item: StandardListItem): void {
    const hasDescription = !!item.getDescription();

    // An avatar wins, and the image for the icon is then not even made.
    rm.renderControl(item._getAvatar() ?? item._getImage());
    rm.openStart('div').class('kawMSLIDiv').openEnd();
    renderText(rm, item, 'title', hasDescription ? 'kawMSLITitle' : 'kawMSLITitleOnly');
    if (hasDescription) {
      renderText(rm, item, 'description', 'kawMSLIDescription');
    }
    rm.close('div');
    if (item.getInfo()) {
      renderInfo(rm, item);
    }
  },
});

function renderText(
  rm: RendererInterface,
  item: StandardListItem,
  part: TextPart,
  styleClass: string,
): void {
  // Undefined means that the text fits or doesn't wrap; the full property is then written, without
  // dots or button.
  const cut = item._getCutText(part);

  rm.openStart('div').class(styleClass).openEnd();
  rm.openStart('span', item.getId(`${part}Text`));
  writeTextDirection(rm);
  rm.openEnd()
    .text(cut?.Text ?? item.getProperty(part))
    .close('span');
  // The ids of these spans are a contract with the item: it recognises a toggle by the id of the
  // event's target and replaces the texts of all three spans by id.
  if (cut) {
    rm.openStart('span', item.getId(`${part}ThreeDots`))
      .openEnd()
      .text(cut.ThreeDots)
      .close('span');
    rm.openStart('span', item.getId(`${part}Button`)).class('kawMSLIExpandCollapse');
    // A span can't be reached by keyboard by itself, so it needs the tabindex, and the role tells
    // assistive technology what it is.
    rm.attr('tabindex', '0').attr('role', 'button').openEnd().text(cut.Button).close('span');
  }
  rm.close('div');
}

function renderInfo(rm: RendererInterface, item: StandardListItem): void {
  const width = item._measureInfoTextWidth();

  rm.openStart('div', item.getId('info'))
    .class('kawMSLIInfo')
    .class(`kawMSLIInfo${item.getInfoState()}`);
  rm.class(item.getInfoStateInverted() ? 'kawMSLIInfoStateInverted' : '');
  // A measured width of 0 sets no minimum. Otherwise the item works out the value, by the same
  // method as after a change of theme.
  rm.style('min-width', width ? item._getInfoTextMinWidth(width) : null).openEnd();
  rm.openStart('span', item.getId('infoText'));
  writeTextDirection(rm);
  rm.openEnd().text(item.getInfo()).close('span');
  rm.close('div');
}

export default StandardListItemRenderer;
