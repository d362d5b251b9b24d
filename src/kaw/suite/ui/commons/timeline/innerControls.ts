/** The controls around a timeline's entries: header toolbar, info bar, message strip and the show-more button. */
import { Button } from '../../../../m/Button.ts';
import type { FlexBox } from '../../../../m/FlexBox.ts';
import type { Label } from '../../../../m/Label.ts';
import { MessageStrip } from '../../../../m/MessageStrip.ts';
import { OverflowToolbar } from '../../../../m/OverflowToolbar.ts';
import { OverflowToolbarLayoutData } from '../../../../m/OverflowToolbarLayoutData.ts';
import type { RangeSlider } from '../../../../m/RangeSlider.ts';
import { SearchField } from '../../../../m/SearchField.ts';
import type { Select } from '../../../../m/Select.ts';
import { Text } from '../../../../m/Text.ts';
import { ToolbarSpacer } from '../../../../m/ToolbarSpacer.ts';
import type { ViewSettingsDialog } from '../../../../m/ViewSettingsDialog.ts';
import { Icon } from '../../../../ui/core/Icon.ts';
import { InvisibleText } from '../../../../ui/core/InvisibleText.ts';
import type { Timeline } from '../Timeline.ts';
import type { TimelineRenderManagerTimestamp } from '../TimelineRenderManagerTimestamp.ts';
import getText from '../util/getText.ts';
import withTexts from '../util/withTexts.ts';
import marks from './marks.ts';

export type ScrollerSide = 'Top' | 'Bottom' | 'Left' | 'Right';

/**
 * The names under which timeline._objects holds the inner controls, with the type of each.
 * RangePage registers those for choosing a time range, the functions below those around the
 * entries.
 */
export interface TimelineObjects extends Record<`ScrollerIcon${ScrollerSide}`, Icon> {
  FilterIcon: Button;
  SortIcon: Button;
  SearchFieldLabel: InvisibleText;
  SearchField: SearchField;
  HeaderBar: OverflowToolbar;
  MessageStrip: MessageStrip;
  FilterMessageText: Text;
  FilterMessage: OverflowToolbar;
  AccessibilityTitle: InvisibleText;
  MoreButton: Button;
  FilterContent: ViewSettingsDialog;
  TimestampFilterPicker: TimelineRenderManagerTimestamp;
  TimeFilterSelect: Select;
  TimeRangeSlider: RangeSlider;
  RangeTypeLbl: Label;
  RangeTypePanel: FlexBox;
  RangePanel: FlexBox;
}

const innerControls = {
  // Stores functions that make the controls, not the controls themselves. Each runs when its
  // control is asked for, so the three groups may refer to one another in any order.
  register(timeline: Timeline): void {
    registerHeaderBar(timeline);
    registerMessages(timeline);
    registerScrollControls(timeline);
  },

  /** Brings the toolbar in line with the timeline. One that is neither shown nor asked for is never made. */
  updateHeaderBar(timeline: Timeline): void {
    const objects = timeline._objects;
    // Asks whether the toolbar exists instead of fetching it, since getObject() would make it. One
    // that exists already has to go on to the lines below, so that it gets hidden.
    if (!timeline.getShowHeaderBar() && !objects.isObjectInitialized('HeaderBar')) {
      return;
    }
    const { _isAscending, _hasChoice } = timeline;
    objects.getObject('HeaderBar').setVisible(timeline.getShowHeaderBar());
    objects.getObject('SearchField').setVisible(timeline.getShowSearch());
    // One button opens the dialog for both kinds of filter, so it stays as long as either is
    // offered.
    objects
      .getObject('FilterIcon')
      .setVisible(timeline.getShowItemFilter() || timeline.getShowTimeFilter())
      .setEnabled(_hasChoice);
    // Needs both settings: sorting itself and its button. Icon and tooltip tell the direction in
    // force, not the one a press would lead to.
    objects
      .getObject('SortIcon')
      .setVisible(timeline.getSort() && timeline.getShowSort())
      .setEnabled(_hasChoice)
      .setIcon(_isAscending ? 'kaw-icon://arrow-top' : 'kaw-icon://arrow-bottom')
      .setTooltip(getText(_isAscending ? 'TIMELINE_SORT_ASCENDING' : 'TIMELINE_SORT_DESCENDING'));
  },
};

export default innerControls;

function registerHeaderBar(timeline: Timeline): void {
  const objects = timeline._objects;

  objects.register('FilterIcon', () =>
    withTexts(
      new Button(timeline.getId('filterIcon'), {
        type: 'Transparent',
        icon: 'kaw-icon://add-filter',
        layoutData: new OverflowToolbarLayoutData({ priority: 'NeverOverflow' }),
        press: () => timeline._openFilterDialog(),
      }),
      { tooltip: 'TIMELINE_FILTER_BY' },
    ),
  );
  objects.register('SortIcon', () =>
    withTexts(
      new Button(timeline.getId('sortIcon'), {
        type: 'Transparent',
        icon: 'kaw-icon://arrow-bottom',
        layoutData: new OverflowToolbarLayoutData({ priority: 'High' }),
        press: () => timeline._sortClick(),
      }),
      { tooltip: 'TIMELINE_SORT' },
    ),
  );
  objects.register('SearchFieldLabel', () =>
    withTexts(new InvisibleText(timeline.getId('searchFieldLabel')), {
      text: 'TIMELINE_ACCESSIBILITY_SEARCH',
    }),
  );
  objects.register(
    'SearchField',
    () =>
      new SearchField(timeline.getId('searchField'), {
        width: '14rem',
        ariaLabelledBy: objects.getObject('SearchFieldLabel'),
        layoutData: new OverflowToolbarLayoutData({ priority: 'Low' }),
        search: (event) => timeline._filters.search(event.getSource().getValue()),
      }),
  );
  // The sort and filter buttons, the search field and its label get their place in the tree
  // through this toolbar; the toolbar itself has the timeline as its parent.
  objects.register('HeaderBar', () => {
    // Also the order on the screen, with the spacer in front pushing them to the far end. The
    // label is invisible but has to be rendered, as the search field refers to it by
    // ariaLabelledBy.
    const keys = ['SearchFieldLabel', 'SearchField', 'SortIcon', 'FilterIcon'] as const;
    const content = [new ToolbarSpacer(), ...keys.map((key) => objects.getObject(key))];
    return new OverflowToolbar(timeline.getId('headerBar'), { content })
      .addStyleClass(marks.of('HeaderBar'))
      .setParent(timeline, null, true);
  });
}

function registerMessages(timeline: Timeline): void {
  const objects = timeline._objects;

  objects.register('AccessibilityTitle', () =>
    withTexts(new InvisibleText(timeline.getId('accessibilityTitle')), {
      text: 'TIMELINE_ACCESSIBILITY_TITLE',
    }),
  );
  objects.register('MessageStrip', () =>
    new MessageStrip(timeline.getId('messageStrip'), {
      showCloseButton: true,
      // The message is emptied before the event is fired, so handlers run after the change.
      close: () => timeline.setCustomMessage('').fireCustomMessageClosed(),
    }).setParent(timeline, null, true),
  );
  // May shrink in a narrow bar, but does not move into the overflow menu.
  objects.register(
    'FilterMessageText',
    () =>
      new Text(timeline.getId('filterMessageText'), {
        layoutData: new OverflowToolbarLayoutData({ priority: 'NeverOverflow', shrinkable: true }),
      }),
  );
  objects.register('FilterMessage', () => {
    // Not registered by a name of its own, as nothing but this bar uses it. It can be pressed, so
    // it is not marked as decorative and has a tooltip for assistive technology.
    const clearIcon = withTexts(
      new Icon(`${timeline.getId()}filterMessageIcon`, {
        src: 'kaw-icon://decline',
        decorative: false,
        press: () => timeline._clearFilter(),
      }),
      { tooltip: 'TIMELINE_CLEAR_ICN_TOOLTIP' },
    );
    // The spacer between them keeps the text at the start and the icon at the far end.
    const content = [objects.getObject('FilterMessageText'), new ToolbarSpacer(), clearIcon];
    return new OverflowToolbar(timeline.getId('filterMessage'), {
      design: 'Info',
      height: 'auto',
      content,
    })
      .addStyleClass(marks.of('FilterInfoBar'))
      .setParent(timeline, null, true);
  });
}

function registerScrollControls(timeline: Timeline): void {
  const objects = timeline._objects;

  objects.register('MoreButton', () => {
    // Asks for more entries by the same call that Scrolling makes when the end comes into view,
    // but without its conditions.
    const button = withTexts(new Button({ press: () => timeline._loadMore() }), {
      tooltip: 'TIMELINE_MORE',
    });
    // Set after each rendering, since an attribute written straight to the element is lost when
    // the element is replaced.
    button.addEventDelegate({
      onAfterRendering: () => button.getDomRef()?.setAttribute('tabindex', '0'),
    });
    return button.setParent(timeline, null, true);
  });
  // The number is the sign of each scroll step: -1 goes back to the start, 1 away from it. With
  // steps of 90 pixels every 50 milliseconds, the first at once, holding Bottom for a little over
  // 100 milliseconds moves about 270 pixels.
  for (const [side, direction] of [
    ['Top', -1],
    ['Left', -1],
    ['Bottom', 1],
    ['Right', 1],
  ] as const) {
    objects.register(`ScrollerIcon${side}`, () => {
      const icon = new Icon({ src: 'kaw-icon://step' });
      // Looks up timeline._scrolling when the touch ends, not when the icon is registered.
      const release = () => timeline._scrolling.release();
      // hold() repeats itself by a timer until release() stops it. A cancelled touch therefore has
      // to release as well, or the content would scroll on with no finger on the icon.
      icon.addEventDelegate({
        ontouchstart: () => timeline._scrolling.hold(direction),
        ontouchend: release,
        ontouchcancel: release,
      });
      return icon.setParent(timeline, null, true);
    });
  }
}
