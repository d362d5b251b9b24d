/** Writes an entry of a timeline, or the header of a group. */
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { Timeline } from './Timeline.ts';
import type { TimelineItem } from './TimelineItem.ts';
import marks from './timeline/marks.ts';
import dateText from './timelineItem/dateText.ts';
import groupHeader from './timelineItem/groupHeader.ts';
import type { HtmlElement } from './util/HtmlElement.ts';

const { div, element, hiddenIf } = marks;

const TimelineItemRenderer = {
  apiVersion: 2,

  // Builds the whole entry as a tree of elements first and writes it to the render manager only in
  // the last call.
  render(rm: RendererInterface, item: TimelineItem): void {
    // An entry needs its timeline as parent: the functions below ask it for icons, grouping and
    // writing direction without a check.
    const timeline = item.getParent<Timeline>()!;
    const createEntry = item._orientation === 'V' ? createVertical : createHorizontal;
    const create = item._isGroupHeader ? createGroupHeader : createEntry;
    // The control data goes on the outermost element, which for a vertical entry in a group is the
    // list around it, not the li.
    create(item, timeline).addControlData(item).getRenderer().render(rm);
  },
};

export default TimelineItemRenderer;

function createVertical(item: TimelineItem, timeline: Timeline): HtmlElement {
  const hasIcon = timeline.getShowIcons();
  const status = item._getStatusColorClass();
  // With icons, a status without a colour falls back to the neutral mark: "Success" gives the mark
  // of StatusSuccess, while "Open" gives an empty string and so NoStatus. Without icons there is
  // no such fallback.
  const marker = hasIcon
    ? div('ItemBarIconWrapperV')
        .addClass(status || marks.of('NoStatus'))
        .addChild(item._getLineIcon())
    : div('ItemNoIconWrapper').addChild(div('ItemNoIcon').addClass(status));
  const bar = div('ItemBarV', !hasIcon && 'ItemBarNoIcon').addClass(item._additionalBarClass);

  const wrapper = div('ItemWrapperV', sideOf(item)).addChildren(
    div('ItemBubble').addChildren(div('ItemArrow'), createOutline(item, timeline)),
    div('ItemBarWrapperV').addChildren(marker, bar),
  );
  const entry = listItem('Item', item._isLast && 'LastItem')
    .setAttribute('aria-labelledby', item.getAriaLabelledBy(), true)
    .addChild(wrapper);
  // Compared with undefined, as in _isGroupCollapsed, so an empty string would still count as a
  // group.
  if (item._groupID === undefined) {
    return entry;
  }
  entry.setAttribute('groupid', item._groupID).setAttribute('aria-level', 2);
  // Each grouped entry gets a list of its own, and collapsing the group hides that list with the
  // entry in it. The role none keeps these many small lists from being announced.
  const list = element('ul', 'ItemUlWrapper').setAttribute('role', 'none').addChild(entry);
  return hiddenIf(item._isGroupCollapsed(), list);
}

function createHorizontal(item: TimelineItem, timeline: Timeline): HtmlElement {
  const isTop = item._placementLine === 'top';
  const parts = [div('ItemArrow'), createOutline(item, timeline)];
  // On the top side the outline comes before the arrow, on the bottom side after it. The reversal
  // changes the array in place, which nothing reads afterwards.
  const bubble = div('ItemBubble').addChildren(...(isTop ? parts.reverse() : parts));

  const entry = listItem('ItemLiWrapperV', isTop ? 'ItemHTop' : 'ItemHBottom')
    .setAttribute('groupid', item._groupID)
    .setAttribute('firstgroupevenitem', item._isFirstGroupEvenItem || undefined)
    .addChild(
      div('ItemWrapperH', 'ItemBaseLength').addChild(div('ItemBubbleSpacer').addChild(bubble)),
    );
  // The index counts from 0, so this is the second entry. It is moved 100px away from the side
  // where reading starts: the left, or the right in right-to-left mode.
  if (item._index === 1 && timeline.getEnableDoubleSided() && !timeline._isGrouped()) {
    entry.addStyle(timeline._bRtlMode ? 'margin-right' : 'margin-left', '100px');
  }
  return hiddenIf(item._isGroupCollapsed(), entry);
}

function createGroupHeader(header: TimelineItem, timeline: Timeline): HtmlElement {
  const isVertical = header._orientation === 'V';
  const isCollapsed = header._isGroupCollapsed();
  const title = element('span', 'GroupHeaderTitle').addChildEscaped(header.getTitle());
  // A header shares the focus handling of entries, so it also gets the outline id, by which a
  // click on it is recognised and toggles the group.
  const main = makeFocusable(div('GroupHeaderMainWrapper'), header, timeline)
    .setAttribute('aria-expanded', !isCollapsed)
    .setAttribute('aria-label', groupHeader.getLabel(header))
    .addChildren(groupHeader.getIcon(header), title);
  // Only a vertical header has a piece of the axis. It is hidden while the group is expanded,
  // because the entries then show their own bars.
  const bar =
    isVertical && div('GroupHeaderBarWrapper').addChildren(header._getLineIcon(), div('ItemBarV'));

  return element(
    'li',
    'GroupHeader',
    isCollapsed ? 'GroupCollapsed' : 'GroupExpanded',
    isVertical && sideOf(header),
  )
    .setAttribute('groupid', header._groupID)
    .setAttribute('nodeType', 'GroupHeader')
    .setAttribute('aria-expanded', !isCollapsed)
    .addChildren(main, bar && hiddenIf(!isCollapsed, bar));
}

/** To a screen reader, what the list holds are the outlines, which take the focus. */
function listItem(...names: (string | false)[]): HtmlElement {
  return element('li', ...names).setAttribute('role', 'none');
}

/**
 * Anything but "Left" counts as right, also a position that has not been set yet.
 */
function sideOf(item: TimelineItem): string {
  return item._position === 'Left' ? 'ItemWrapperVLeft' : 'ItemWrapperVRight';
}

function createOutline(item: TimelineItem, timeline: Timeline): HtmlElement {
  return makeFocusable(div('ItemOutline'), item, timeline).addChild(
    div('ItemBox').addChild(createShell(item)),
  );
}

function makeFocusable(outline: HtmlElement, item: TimelineItem, timeline: Timeline): HtmlElement {
  // TimelineItem finds its focus element by this id, so the two must stay in step.
  outline.setId(item.getId('outline')).setAttribute('tabindex', '0');
  outline.setAttribute(
    'role',
    timeline._isGrouped() && timeline._isVertical() ? 'option' : 'listitem',
  );
  // Any status that is not empty is described, also one that has no colour of its own.
  if (item.getStatus()) {
    const text = item._objects.getObject('StatusText').setText(`status ${item.getStatus()}`);
    outline.setAttribute('aria-describedby', text.getId());
  }
  // The test is for undefined because 0 is a valid index. ARIA positions start at 1: index 0 of 5
  // items gives position 1 and size 5.
  if (item._index !== undefined) {
    outline
      .setAttribute('aria-posinset', item._index + 1)
      .setAttribute('aria-setsize', timeline._output.items.length);
  }
  return outline;
}

/** The info bar starts invisible, so one that nobody has asked for is not made. */
function createShell(item: TimelineItem): HtmlElement {
  const objects = item._objects;
  const embedded = item.getEmbeddedControl();
  // An embedded control wins over the text, whose elements are created only if there is no such
  // control and the text is not empty.
  const body = embedded || !item.getText() ? [embedded] : item._body.createElements();

  return div('ItemShell')
    .setId(item.getId('shell'))
    .addChildren(
      objects.isObjectInitialized('InfoBar') && objects.getObject('InfoBar'),
      div('ItemHeaderWrapper').addChildren(
        !!item.getUserPicture() && getAvatar(item),
        createHeading(item),
      ),
      div('ItemShellBody').addChildren(...body),
      item._social.isShown() && div('ItemShellBottom').addChild(objects.getObject('SocialBar')),
    );
}

/**
 * Called only for an entry with a picture, so initials alone bring no avatar. The registered
 * control is reused and gets its values again at each rendering.
 */
function getAvatar(item: TimelineItem) {
  return item._objects
    .getObject('UserPictureControl')
    .setSrc(item.getUserPicture())
    .setInitials(item.getIconInitials())
    .setDisplayShape(item.getIconDisplayShape())
    .setDisplaySize(item.getIconSize());
}

function createHeading(item: TimelineItem): HtmlElement {
  // Takes the value as stored, not the parsed one that sorting and grouping use, so a day given as
  // text reaches the formatting as it was written.
  const { text, label } = dateText(item.getDateTimeWithoutStringParse());
  const user = element('span', 'ItemShellUser').setId(item.getId('username'));
  if (item.getUserNameClickable()) {
    user.addChild(item._objects.getObject('UserNameLink').setText(item.getUserName()));
  } else {
    selectable(user, item.getUserName());
  }
  // The title starts with a space, which separates it from the user name before it.
  return div('ItemHeader', 'ItemTextLineClamp')
    .setId(item.getId('header'))
    .addChildren(
      user,
      selectable(element('span', 'ItemShellHdr'), ` ${item.getTitle()}`),
      selectable(div('ItemShellDateTime'), text).setAttribute('aria-label', label),
    );
}

/**
 * Names, titles and dates come from application data, so they are escaped and cannot turn into
 * markup.
 */
function selectable(target: HtmlElement, text: string): HtmlElement {
  return target.addClass('kawUiSelectable').addChildEscaped(text);
}
