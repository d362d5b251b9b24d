import './library.ts';
import type { List } from '../../../m/List.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { Icon } from '../../../ui/core/Icon.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import type { Context } from '../../../ui/model/Context.ts';
import type { Model } from '../../../ui/model/Model.ts';
import type { PropertyBinding } from '../../../ui/model/PropertyBinding.ts';
import type { TimelineAlignment } from './library.ts';
import type { Timeline } from './Timeline.ts';
import TimelineItemRenderer from './TimelineItemRenderer.ts';
import marks from './timeline/marks.ts';
import { BodyText } from './timelineItem/BodyText.ts';
import groupHeader from './timelineItem/groupHeader.ts';
import registerControls, { type ItemObjects } from './timelineItem/registerControls.ts';
import { SocialBar } from './timelineItem/SocialBar.ts';
import dates from './util/dates.ts';
import { ManagedObjectRegister } from './util/ManagedObjectRegister.ts';

/** Only a text with a time is shown as a date; a day alone stays as it was written. */
const WITH_TIME = /^(\d{4}-\d\d-\d\d)?[ T]\d\d:\d\d:\d\d/;
/** The properties by which the timeline sorts, groups and filters, and those that its axis shows. */
const DECIDE_ON_OUTPUT = new Set([
  'visible',
  'dateTime',
  'filterValue',
  'text',
  'title',
  'userName',
  'status',
  'icon',
  'iconTooltip',
]);
const COLOURED_STATUSES = ['Information', 'Success', 'Warning', 'Error'];

/** One dated entry of a timeline, or the header of a group of them. */
export class TimelineItem extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.TimelineItem', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** A date, or a text that names one. */
          dateTime: { type: 'any' },
          title: { type: 'string' },
          text: { type: 'string' },
          userName: { type: 'string' },
          userNameClickable: { type: 'boolean', defaultValue: false },
          userPicture: { type: 'kaw.ui.core.URI' },
          iconInitials: { type: 'string' },
          iconDisplayShape: { type: 'kaw.m.AvatarShape', defaultValue: 'Circle' },
          iconSize: { type: 'kaw.m.AvatarSize', defaultValue: 'XS' },
          /** Stands on the axis. */
          icon: { type: 'string' },
          iconTooltip: { type: 'string' },
          useIconTooltip: { type: 'boolean', defaultValue: true },
          filterValue: { type: 'string' },
          replyCount: { type: 'int', defaultValue: 0 },
          status: { type: 'string' },
        },
        aggregations: {
          /** Shown in place of the text. */
          embeddedControl: { type: 'kaw.ui.core.Control', multiple: false },
          replyList: { type: 'kaw.m.List', multiple: false },
          /** Opens in place of the reply popover, by its `openBy`. */
          customReply: { type: 'kaw.ui.core.Control', multiple: false },
          /** A link for each, with the value as its text. */
          customAction: {
            type: 'kaw.ui.core.CustomData',
            multiple: true,
            singularName: 'customAction',
          },
        },
        associations: {
          ariaLabelledBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaLabelledBy',
          },
        },
        events: {
          /** A link in the entry was clicked. */
          press: {},
          select: {},
          userNameClicked: { parameters: { uiElement: 'kaw.m.Link' } },
          replyListOpen: {},
          replyPost: { parameters: { value: 'string' } },
          customActionClicked: {
            parameters: { value: 'string', key: 'string', linkObj: 'kaw.m.Link' },
          },
        },
      },
      renderer: TimelineItemRenderer,
    });
  }

  declare _objects: ManagedObjectRegister<ItemObjects>;
  declare _body: BodyText;
  declare _social: SocialBar;

  /** The mark decides, not the text "GroupHeader", which data may hold as well. */
  declare _isGroupHeader: boolean;
  // where the timeline has put the entry
  declare _groupID: string | undefined;
  declare _orientation: 'V' | 'H';
  declare _index: number | undefined;
  declare _isLast: boolean;
  declare _position: TimelineAlignment;
  declare _placementLine: 'top' | 'bottom';
  declare _isFirstGroupEvenItem: boolean;
  declare _additionalBarClass: string;

  constructor(...args: Arguments<TimelineItem>) {
    super(...args);
  }

  override init(): void {
    this._objects = new ManagedObjectRegister();
    this._body = new BodyText(this);
    this._social = new SocialBar(this);
    this._isGroupHeader = false;
    this._orientation = 'V';
    registerControls(this);
  }

  override exit(): void {
    if (!this.getParent()?._bIsBeingDestroyed) {
      this._social.giveBackText();
    }
    this._objects.destroyAll();
  }

  override setProperty(...args: Parameters<Control['setProperty']>): this {
    const [name, , suppressInvalidate] = args;
    const former = this.getProperty(name);
    super.setProperty(...args);
    if (!suppressInvalidate && DECIDE_ON_OUTPUT.has(name) && this.getProperty(name) !== former) {
      this._getTimeline()?.invalidate();
    }
    return this;
  }

  setDateTime(value: unknown): this {
    const hasTime = typeof value === 'string' && WITH_TIME.test(value);
    return this.setProperty('dateTime', hasTime ? dates.parseDate(value) : value);
  }

  /** For sorting, grouping and filtering. Where a formatter has made a text of it, the bound value counts. */
  getDateTime(): unknown {
    const date = dates.parseDate(this.getDateTimeWithoutStringParse());
    const binding =
      typeof date === 'string' ? this.getBinding<PropertyBinding>('dateTime') : undefined;
    const bound: unknown = binding?.getValue();
    return binding ? dates.parseDate(Array.isArray(bound) ? bound[0] : bound) : date;
  }

  getDateTimeWithoutStringParse(): unknown {
    return this.getProperty('dateTime');
  }

  setReplyList(list: List | null): this {
    if (list) {
      this.setAggregation('replyList', list, true);
      list.attachUpdateFinished(() =>
        document.getElementById(this.getId('replyInputArea-inner'))?.focus(),
      );
    }
    return this;
  }

  override getFocusDomRef(): HTMLElement | null {
    return this.getDomRef('outline');
  }

  /** Who writes a reply keeps the entry. */
  override _findTypedEntry(modelName?: string, model?: Model): Context | undefined {
    return super._findTypedEntry(modelName, model) ?? this._social.findWritten(model);
  }

  override onBeforeRendering(): void {
    this._social.update();
  }

  /** Rendered alone, the entry has lost its side. */
  override onAfterRendering(): void {
    const timeline = this._getTimeline();
    if (timeline?._bRendered && timeline._renderDblSided) {
      timeline._performUiChanges(true);
    }
  }

  override onclick({ target, srcControl }: ControlEvent): void {
    if (this._isGroupHeader && this.getFocusDomRef()?.contains(target)) {
      this._performExpandCollapse();
    }
    if (
      srcControl?.isA(['kaw.ui.core.Icon', 'kaw.m.Avatar']) ||
      srcControl?.getId().includes('userNameLink')
    ) {
      return;
    }
    if (srcControl?.isA('kaw.m.Link')) {
      this.firePress();
    } else {
      this.fireSelect();
    }
  }

  override onkeyup({ target }: ControlEvent): void {
    if (target.id === this.getId('groupCollapseIcon')) {
      this._performExpandCollapse();
    }
  }

  /** Of a header: toggles its group, and settles when the timeline shows that. */
  _performExpandCollapse(): Promise<void> {
    return groupHeader.toggle(this);
  }

  _getTimeline(): Timeline | undefined {
    const parent = this.getParent<Timeline>();
    return parent?.isA('kaw.suite.ui.commons.Timeline') ? parent : undefined;
  }

  _isGroupCollapsed(groupId = this._groupID): boolean {
    return groupId !== undefined && !!this._getTimeline()?._collapsedGroups.has(groupId);
  }

  _getLineIcon(): Icon {
    const source = this._isGroupHeader
      ? 'kaw-icon://circle-task'
      : this.getIcon() || 'kaw-icon://activity-items';
    return this._objects
      .getObject('LineIcon')
      .setSrc(source)
      .setUseIconTooltip(this.getUseIconTooltip())
      .setTooltip(this.getIconTooltip());
  }

  _getStatusColorClass(): string {
    return COLOURED_STATUSES.includes(this.getStatus())
      ? marks.of(`Status${this.getStatus()}`)
      : '';
  }
}

export default TimelineItem;
