/** Writes a tab: into the strip, or as a row of a popover list. */
import Localization from '../../base/i18n/Localization.ts';
import Renderer from '../../ui/core/Renderer.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import type { IconTabBarSelectList } from '../IconTabBarSelectList.ts';
import type { IconTabFilter } from '../IconTabFilter.ts';
import getText from '../shared/getText.ts';
import writeTooltip from '../shared/writeTooltip.ts';

/** The place of a tab among its likes; the index counts from 0. */
export interface SetPosition {
  index: number;
  size: number;
}

/**
 * Marks what a badge can sit on: in the strip the box around the image, in a list the icon of a
 * row that shows nothing else, and in both the text.
 */
const BADGE_HOLDER = 'kawMITBBadgeHolder';
/** The icon colours that mean something, and so are read out. */
const STATES = ['Positive', 'Critical', 'Negative'];

/**
 * Both methods open their element, add what only they know, and leave the rest of the start tag to
 * `finishStartTag`, which also closes it. Classes, styles and attributes of the outer element must
 * therefore come before that call, and children after it.
 */
const renderTab = {
  /** An overflow button has no position, and is hidden until the strip needs it. */
  inStrip(rm: RendererInterface, tab: IconTabFilter, position?: SetPosition): void {
    const isButton = !!tab._overflowSide;
    const hasList = tab._hasList();
    const isAll = tab.getShowAll();
    const image = isAll ? undefined : tab._getImageControl(['kawMITBFilterIcon']);
    const isInline = !!tab._getIconTabHeader()?._isDrawnInline();
    // An inline tab has its count within the text. With the text "Mail" and the count "3", a tab
    // that is not inline gets an element for "3" and the text "Mail"; an inline one gets only
    // "Mail (3)". A tab that shows all keeps the separate element even inline.
    const hasCount = !!tab.getCount() && (!isInline || isAll);

    rm.openStart('div', tab)
      .class('kawMITBItem')
      .class(isAll ? 'kawMITBAll' : 'kawMITBFilter');
    rm.class(`kawMITB${tab.getDesign()}`).class(hasList ? 'kawMITBFilterWithItems' : '');
    if (isButton) {
      rm.attr('hidden', '');
    }
    rm.accessibilityState({
      role: isButton ? 'button' : 'tab',
      selected: isButton ? undefined : false,
      haspopup: hasList ? 'menu' : undefined,
      controls: isButton ? undefined : tab._getIconTabHeader()?._getBar()?.getId('content'),
    });
    // The order is that in which the parts are read out. A part may be named only if its element
    // is written too, hence the same conditions as further down.
    finishStartTag(rm, tab, position, [hasCount && 'count', 'text', !!image && 'icon']);

    rm.openStart('div', tab.getId('tab')).class('kawMITBTab');
    rm.class(image ? BADGE_HOLDER : '').openEnd();
    if (image) {
      rm.renderControl(image);
    }
    if (hasCount) {
      rm.openStart('span', tab.getId('count')).class('kawMITBCount').openEnd();
      rm.text(tab.getCount()).close('span');
    }
    rm.close('div');
    // The count stands either in its own element or in the text, never in both.
    writeText(rm, tab, hasCount ? tab.getText() : textWithCount(tab));
    if (hasList) {
      rm.renderControl(tab._getExpandIcon()).renderControl(tab._badges.getExpandBadge());
    }
    rm.openStart('div').class('kawMITBContentArrow').openEnd().close('div');
    rm.close('div');
  },

  /** The padding is in rem. */
  inList(
    rm: RendererInterface,
    row: IconTabFilter,
    list: IconTabBarSelectList,
    position: SetPosition | undefined,
    padding: number,
  ): void {
    const { isIconOnly, isTextOnly } = list._look;

    rm.openStart('li', row).class('kawMITBSelectItem').attr('role', 'menuitem');
    if (padding) {
      rm.style('padding-left', `${padding}rem`);
    }
    if (row === list.getSelectedItem()) {
      rm.class('kawMITBSelectItemSelected').attr('aria-selected', 'true');
    }
    // A row has no element for its count, so there is no such label: the count is read out as part
    // of the text.
    finishStartTag(rm, row, position, [!isIconOnly && 'text', !!row.getIcon() && 'icon']);
    if (!isTextOnly) {
      writeRowIcon(rm, row, isIconOnly);
    }
    if (!isIconOnly) {
      writeText(rm, row, textWithCount(row));
    }
    rm.close('li');
  },
};

export default renderTab;

/** Also writes the meaning of the colour, which labels the tab after the named parts. */
function finishStartTag(
  rm: RendererInterface,
  tab: IconTabFilter,
  position: SetPosition | undefined,
  labels: (string | false)[],
): void {
  const color = tab.getIconColor();
  // The colour of a disabled tab is neither read out nor, further down, given as a class.
  const isState = tab.getEnabled() && STATES.includes(color);
  // Parts that are `false` drop out. With `[false, 'text', 'icon']` and the colour "Critical", the
  // ids are those of the text, the icon and the colour, in this order.
  const ids = [...labels, isState && 'iconColor'].flatMap((part) => (part ? tab.getId(part) : []));

  rm.attr('tabindex', -1).attr('aria-labelledby', ids.join(' '));
  writeTooltip(rm, tab);
  if (position) {
    // ARIA counts from 1: the first of five tabs, with index 0, gets 1 and 5.
    rm.attr('aria-posinset', position.index + 1).attr('aria-setsize', position.size);
  }
  // A tab without a header counts as unselectable too.
  if (!tab._getIconTabHeader()?._isSelectable(tab)) {
    rm.class('kawMITHUnselectable');
  }
  if (tab.getEnabled()) {
    rm.class(`kawMITBFilter${color}`);
  } else {
    rm.class('kawMITBDisabled').attr('aria-disabled', 'true');
  }
  rm.openEnd();

  // Has to wait for the end of the start tag, as it is a child of the tab. Its id is the last one
  // in `aria-labelledby`.
  if (isState) {
    rm.openStart('span', tab.getId('iconColor')).class('kawUiInvisibleText').openEnd();
    rm.text(getText(`ICONTABFILTER_COLOR_${color}`)).close('span');
  }
}

function textWithCount(tab: IconTabFilter): string {
  // An empty text or count leaves no stray space or brackets: a count of "3" alone gives "(3)".
  // From right to left, the count comes first, as in "(3) Mail".
  const parts = [tab.getText(), tab.getCount() && `(${tab.getCount()})`].filter(Boolean);
  return (Localization.getRTL() ? parts.reverse() : parts).join(' ');
}

function writeText(rm: RendererInterface, tab: IconTabFilter, text: string): void {
  const direction = tab.getTextDirection();

  rm.openStart('span', tab.getId('text')).class('kawMText').class('kawMTextNoWrap');
  rm.class('kawMITBText').class(BADGE_HOLDER);
  // With "auto" the browser takes the direction from the text itself.
  rm.attr('dir', direction === 'Inherit' ? 'auto' : direction.toLowerCase());
  rm.style('text-align', Renderer.getTextAlign('Begin', direction));
  rm.openEnd().text(text).close('span');
}

/** A row without one keeps the place, so that the texts stand in line. */
function writeRowIcon(rm: RendererInterface, row: IconTabFilter, isIconOnly: boolean): void {
  const icon = row.getIcon();
  if (!icon) {
    rm.openStart('span').class('kawUiIcon').openEnd().close('span');
    return;
  }

  const classes = [
    'kawMITBSelectItemIcon',
    isIconOnly ? BADGE_HOLDER : '',
    row._getIconTabHeader()?.isInlineMode() ? 'kawMITBInlineIcon' : '',
  ];
  // The id is the one that `finishStartTag` names as a label. An element can label another by its
  // id even though it is hidden from screen readers.
  const attributes = { id: row.getId('icon'), 'aria-hidden': true, 'aria-label': null };
  rm.icon(icon, classes.filter(Boolean), attributes);
}
