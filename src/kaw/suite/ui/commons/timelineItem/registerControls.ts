/*
 * Holds a recipe for each inner control of an entry and enters them in the entry's _objects, from
 * which other code takes the controls by key. The recipes set ids, styles and fixed texts;
 * changing content, such as captions and the reply list, is filled in by classes like BodyText and
 * SocialBar. Presses go back to the entry, as its own events or to _body and _social. Some recipes
 * fetch another control through the same register.
 */
import { Avatar } from '../../../../m/Avatar.ts';
import { Button } from '../../../../m/Button.ts';
import { Link } from '../../../../m/Link.ts';
import type { Popover } from '../../../../m/Popover.ts';
import { Text } from '../../../../m/Text.ts';
import type { TextArea } from '../../../../m/TextArea.ts';
import { Toolbar } from '../../../../m/Toolbar.ts';
import { ToolbarSpacer } from '../../../../m/ToolbarSpacer.ts';
import { Icon } from '../../../../ui/core/Icon.ts';
import { InvisibleText } from '../../../../ui/core/InvisibleText.ts';
import type { TimelineItem } from '../TimelineItem.ts';
import marks from '../timeline/marks.ts';
import withTexts from '../util/withTexts.ts';

export interface ItemObjects {
  InfoText: Text;
  InfoBar: Toolbar;
  LineIcon: Icon;
  UserPictureControl: Avatar;
  UserNameLink: Link;
  GroupCollapseIcon: Icon;
  StatusText: InvisibleText;
  ExpandButton: Link;
  FullText: Text;
  FullTextPopover: Popover;
  SocialBar: Toolbar;
  ReplyLink: Link;
  ReplyInputArea: TextArea;
  ReplyPop: Popover;
}

/**
 * Ties each key to its control's type, so a key without a recipe, or with one for an unfitting
 * control, doesn't compile.
 */
type Factories = { [Key in keyof ItemObjects]: (item: TimelineItem) => ItemObjects[Key] };

/** Popovers and the text area are loaded when they are first opened. */
const FACTORIES: Factories = {
  InfoText: (item) => new Text(item.getId('infoText'), { maxLines: 1, width: '100%' }),

  InfoBar: (item) =>
    new Toolbar(item.getId('infoBar'), {
      content: item._objects.getObject('InfoText'),
      design: 'Info',
      visible: false,
    }).setParent(item, null, true),

  LineIcon: (item) =>
    new Icon(item.getId('icon')).addStyleClass(marks.of('BarIcon')).setParent(item, null, true),

  UserPictureControl: (item) =>
    withTexts(new Avatar(item.getId('userPictureControl')), { tooltip: 'TIMELINE_USER_PICTURE' })
      .addStyleClass(marks.of('ItemUserPicture'))
      .setParent(item, null, true),

  UserNameLink: (item) =>
    new Link(item.getId('userNameLink'), {
      press: (event) => item.fireUserNameClicked({ uiElement: event.getSource() }),
    })
      .addStyleClass('kawUiSelectable')
      .setParent(item, null, true),

  // Has no picture yet: groupHeader.getIcon sets the arrow that fits the group's state.
  GroupCollapseIcon: (item) =>
    new Icon(item.getId('groupCollapseIcon'), { decorative: true })
      .addStyleClass(marks.of('GroupHeaderPointer'))
      .setParent(item, null, true),

  StatusText: () => new InvisibleText().toStatic(),

  // Made without a caption, which BodyText sets by whether the text is expanded. The body is
  // looked up only at the press.
  ExpandButton: (item) =>
    new Link(item.getId('fullTextBtn'), { press: () => item._body.toggle() }).setParent(
      item,
      null,
      true,
    ),

  FullText: (item) => new Text(item.getId('fullText')).addStyleClass(marks.of('ItemPopoverText')),

  // BodyText reckons its offset from below the link, so the placement must stay 'Bottom' for the
  // popover to cover the cut text.
  FullTextPopover: (item) =>
    new (kaw.ui.requireSync('kaw/m/Popover'))({
      placement: 'Bottom',
      showArrow: false,
      showHeader: false,
      contentMinWidth: '300px',
      contentWidth: '450px',
      resizable: true,
      content: item._objects.getObject('FullText'),
    }).addStyleClass(marks.of('ItemShowMorePopover')),

  SocialBar: (item) =>
    new Toolbar(item.getId('socialBar'))
      .data('kaw-ui-fastnavgroup', null)
      .setParent(item, null, true),

  // Gets no parent here, as SocialBar puts it into its toolbar and adds the number of replies to
  // the text.
  ReplyLink: (item) =>
    withTexts(new Link(item.getId('replyLink'), { press: () => item._social.openReplies() }), {
      text: 'TIMELINE_REPLY',
    }).addStyleClass(marks.of('ItemActionLink')),

  ReplyInputArea: (item) =>
    new (kaw.ui.requireSync('kaw/m/TextArea'))(item.getId('replyInputArea'), {
      height: '4rem',
      width: '100%',
      // it holds what is typed at once, as the popover may close at any time
      liveChange: (event) => event.getSource().setValue(event.getParameter('value')),
    }),

  // Comes without content: SocialBar.openReplies adds the reply list and the input area, and makes
  // the popover a dependent of the entry. The area is already named here as the first focus.
  ReplyPop(item) {
    const button = withTexts(
      new Button(item.getId('replyButton'), {
        type: 'Emphasized',
        press: () => item._social.postReply(),
      }),
      { text: 'TIMELINE_REPLY' },
    );
    return withTexts(
      new (kaw.ui.requireSync('kaw/m/Popover'))(item.getId('replyPop'), {
        initialFocus: item._objects.getObject('ReplyInputArea'),
        placement: 'Vertical',
        contentHeight: '15rem',
        contentWidth: '20rem',
        footer: new Toolbar({ content: [new ToolbarSpacer(), button] }),
      }),
      { title: 'TIMELINE_REPLIES' },
    );
  },
};

/** Tells an entry's register how its inner controls are made. */
function registerControls(item: TimelineItem): void {
  for (const key of Object.keys(FACTORIES) as (keyof ItemObjects)[]) {
    // Hands over a function, not a control, so a recipe runs only when the register calls it.
    item._objects.register(key, () => FACTORIES[key](item));
  }
}

export default registerControls;
