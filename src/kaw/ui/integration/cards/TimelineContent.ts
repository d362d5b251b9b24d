import requireModule from '../../../base/util/requireModule.ts';
import { TimelinePlaceholder } from '../../../f/cards/loading/TimelinePlaceholder.ts';
import type { Timeline } from '../../../suite/ui/commons/Timeline.ts';
import type { TimelineItem } from '../../../suite/ui/commons/TimelineItem.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import { Lib } from '../../core/Lib.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import type { Bindable, CardAction, ContentSection, StaticConfiguration } from '../manifest.ts';
import applyManifestValues from '../util/applyManifestValues.ts';
import BindingHelper from '../util/BindingHelper.ts';
import { BaseListContent } from './BaseListContent.ts';
import TimelineContentRenderer from './TimelineContentRenderer.ts';

interface ValueSection {
  /** The value itself. */
  value?: Bindable<string>;
}

export interface TimelineItemSection {
  /** When it happened. The newest comes first. */
  dateTime?: ValueSection;
  /** The first line. */
  title?: ValueSection;
  /** The text below it. */
  description?: ValueSection;
  /** Who did it. */
  owner?: ValueSection;
  /** A picture of whoever did it. */
  ownerImage?: ValueSection;
  /** Stands on the line of time. */
  icon?: { src?: Bindable<string> };
  /** What a press does. */
  actions?: CardAction[];
}

export interface TimelineSection extends ContentSection {
  /** What is shown of each entry. */
  item?: TimelineItemSection;
}

// The timeline's library is a file of its own, so its modules are named and never imported.
const TIMELINE = 'kaw/suite/ui/commons/Timeline';
const ITEM = 'kaw/suite/ui/commons/TimelineItem';

/** The content of timeline cards: an entry for each item of the data, the newest first. */
export class TimelineContent extends BaseListContent {
  static {
    declareClass(this, 'kaw.ui.integration.cards.TimelineContent', {
      metadata: { library: 'kaw.ui.integration' },
      renderer: TimelineContentRenderer,
    });
  }

  declare _configuration: TimelineSection;
  declare _timeline: Timeline | undefined;
  declare _template: TimelineItem | undefined;

  constructor(...args: Arguments<TimelineContent>) {
    super(...args);
  }

  override exit(): void {
    super.exit();
    this._template?.destroy();
  }

  override async loadDependencies(): Promise<unknown> {
    await Lib.load('kaw.suite.ui.commons').catch(() =>
      Promise.reject('Timeline content type is not available with this distribution.'),
    );
    return requireModule(TIMELINE);
  }

  override createLoadingPlaceholder(section: TimelineSection): TimelinePlaceholder {
    return new TimelinePlaceholder({
      minItems: this._getMinItems() ?? 2,
      itemHeight: `${TimelineContentRenderer.getItemMinHeight(section)}rem`,
    }).setItem(section.item);
  }

  override getItemsLength(): number {
    return this._timeline?.getContent().length ?? 0;
  }

  override getStaticConfiguration(): StaticConfiguration {
    const { item = {} } = this.getParsedConfiguration();
    const entries = this._timeline?.getContent() ?? [];
    return { items: entries.map((entry) => this._describeEntry(item, entry)) };
  }

  /** The card decides how many entries there are, so the timeline does not grow by itself. */
  override _buildItems(): void {
    const { item } = this.getParsedConfiguration();
    this._timeline = new (kaw.ui.requireSync(TIMELINE))(this.getId('timeline'), {
      showHeaderBar: false,
      enableScroll: false,
      growingThreshold: 0,
      busyIndicator: false,
    });
    this.setAggregation('_content', this._timeline);

    if (item) {
      this._template = this._createTemplate(item);
      this._bindFirstItems('content', this._timeline, {
        template: this._template,
        templateShareable: true,
      });
    }
  }

  _createTemplate(item: TimelineItemSection): TimelineItem {
    const toUrl = (src: string) => this._toUrl(src);
    const Item = kaw.ui.requireSync(ITEM);
    const template = new Item();
    applyManifestValues(template, {
      dateTime: item.dateTime?.value,
      title: item.title?.value,
      text: item.description?.value,
      userName: item.owner?.value,
      userPicture: BindingHelper.formattedProperty(item.ownerImage?.value, toUrl),
      icon: BindingHelper.formattedProperty(item.icon?.src, toUrl),
    });
    this.getActions()?.attach({
      area: 'ContentItem',
      actions: item.actions,
      control: this,
      actionControl: template,
      eventName: 'select',
    });
    // an entry reports only clicks; each copy of the template takes the delegate along
    return template.addEventDelegate({
      onkawenter({ srcControl }: ControlEvent) {
        if (srcControl instanceof Item) {
          srcControl.fireSelect();
        }
      },
    });
  }

  _describeEntry(item: TimelineItemSection, entry: TimelineItem): object {
    const model = this._timeline?.getBindingInfo('content')?.model;
    const path = entry.getBindingContext(model)?.getPath();
    const described = this._withIconUrl(this._resolve(item, model ? `${model}>${path}` : path));
    if (typeof described.ownerImage?.value === 'string') {
      described.ownerImage.value = this._toUrl(described.ownerImage.value);
    }
    return described;
  }

  _toUrl(src: string): string {
    return this.getIconFormatter()?.formatSrc(src) ?? src;
  }
}

export default TimelineContent;
