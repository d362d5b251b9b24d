/** The binding of a timeline's content: its order and groups, and the paths that its template binds. */
import type {
  AggregationBindingInfo,
  PropertyBindingInfo,
} from '../../../../ui/base/bindingRecords.ts';
import type { Event } from '../../../../ui/base/Event.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import type { Context } from '../../../../ui/model/Context.ts';
import { Filter } from '../../../../ui/model/Filter.ts';
import { JSONModel } from '../../../../ui/model/json/JSONModel.ts';
import type { ListBinding } from '../../../../ui/model/ListBinding.ts';
import type { SimpleType } from '../../../../ui/model/SimpleType.ts';
import type { Timeline } from '../Timeline.ts';
import { TimelineItem } from '../TimelineItem.ts';
import dates from '../util/dates.ts';
import serviceList from '../util/serviceList.ts';
import type { DateBounds } from './periods.ts';

export interface TimelineRecord {
  dateTime?: unknown;
  icon?: string;
  userName?: string;
  title?: string;
  text?: string;
  filterValue?: string;
  /** Shown in place of the text. */
  content?: Control;
}

export type EntryProperty = 'dateTime' | 'filterValue' | 'text' | 'title' | 'userName';

const RECORDS_MODEL = 'kawsuiteuicommonsTimelineInternalModel';

export class ContentBinding {
  private readonly timeline: Timeline;
  /** The caller's, which holds where the timeline neither sorts nor groups. */
  private givenSorter: AggregationBindingInfo['sorter'];

  constructor(timeline: Timeline) {
    this.timeline = timeline;
  }

  get(): ListBinding | undefined {
    return this.timeline.getBinding<ListBinding>('content');
  }

  /** Until a service has answered, nobody knows that there are no entries. A form may read them along. */
  get isWaiting(): boolean {
    const binding = this.get();
    return !!binding?.isResolved() && binding.isReading();
  }

  /** The caller's binding with the timeline's order, groups and page length. */
  complete(given: AggregationBindingInfo): AggregationBindingInfo {
    const info = { ...given };
    const date = info.template?.getBindingInfo('dateTime');
    if (date && !date.formatter && isTemporal(date.type)) {
      date.targetType ??= 'object';
    }
    this.givenSorter = given.sorter;
    this.arrange(info);
    this.timeline._growing.limit(info);
    return info;
  }

  listen(): void {
    const { timeline } = this;
    this.get()?.attachDataReceived((event: Event) => {
      timeline._growing.hasFailed = !!event.getParameter('error');
      if (timeline._growing.hasFailed) {
        timeline._growing.giveUp();
      }
      this.updateNoData();
    });
  }

  /** The text for no entries goes while some are being read. */
  updateNoData(): void {
    if (this.timeline.getContent().length === 0) {
      this.timeline.invalidate();
    }
  }

  /** Order or groups have changed: the binding follows, and so does one that another model makes. */
  rearrange(): void {
    const info = this.getInfo();
    if (info) {
      this.arrange(info);
      this.get()?.sort(info.sorter ?? []);
    }
  }

  bindRecords(records: TimelineRecord[]): void {
    const { timeline } = this;
    this.releaseEmbeddedControls();
    timeline.unbindAggregation('content');
    timeline.setModel(new JSONModel(records), RECORDS_MODEL);
    timeline.bindAggregation('content', {
      path: '/',
      model: RECORDS_MODEL,
      sorter: dates.createSorter('dateTime', !timeline._isAscending),
      factory: createEntry,
    });
  }

  updateEntries(): void {
    this.releaseEmbeddedControls();
    this.timeline.updateAggregation('content');
  }

  /** None where the template does not bind the property. */
  findPaths(property: EntryProperty, info = this.getInfo()): string[] {
    if (info?.model === RECORDS_MODEL) {
      return [property];
    }
    const parts = info?.template?.getBindingInfo(property)?.parts ?? [];
    // a part of another model, or with an absolute path, is no member of the entries
    const model = info?.model ?? /^([^>]+)>/.exec(info?.path ?? '')?.[1];
    return parts.flatMap(({ path, model: own }) =>
      path && !path.startsWith('/') && own === model ? [path] : [],
    );
  }

  findFormatter(property: EntryProperty): PropertyBindingInfo['formatter'] {
    return this.getInfo()?.template?.getBindingInfo(property)?.formatter;
  }

  /** As the entries show it: for V2, a day is midnight of universal time, and only its type knows. */
  toDate(value: unknown, info = this.getInfo()): unknown {
    const type = findDateType(info);
    return dates.parseDate(type ? type.formatValue(value, 'object') : value);
  }

  toData(date: Date): unknown {
    const type = findDateType(this.getInfo());
    return type ? type.parseValue(date, 'object') : date;
  }

  /** The least and the greatest date, also of what the binding has filtered out or not shown yet. */
  findDateBounds(): DateBounds | undefined {
    const [path] = this.findPaths('dateTime');
    const inData = (path && this.get()?.getDistinctValues(path)) || [];
    const inContent = this.timeline._getEntries().map((entry) => entry.getDateTime());
    return boundsOf([...inData.map((value) => this.toDate(value)), ...inContent]);
  }

  /** Those of all entries that a service has, where the binding knows only what was read. */
  async readDateBounds(): Promise<DateBounds | undefined> {
    const list = this.get();
    const [path] = this.findPaths('dateTime');
    if (!list || !path || list.getDistinctValues(path)) {
      return undefined;
    }
    const filters = [...list.aApplicationFilters, ...this.timeline._filters.model.getOthers()];
    const dated = [...filters, new Filter(path, 'NE', null)];
    const read = async (end: 'least' | 'greatest') => {
      const date = await serviceList.readOutermost(list, path, end, filters);
      // entries without a date may stand before all others
      return date === null ? serviceList.readOutermost(list, path, end, dated) : date;
    };
    const outermost = await Promise.all([read('least'), read('greatest')]);
    const ends = outermost.map((value) => this.toDate(value));
    return boundsOf([...ends, ...Object.values(this.findDateBounds() ?? {})]);
  }

  private getInfo(): AggregationBindingInfo | undefined {
    return this.timeline.getBindingInfo('content');
  }

  private arrange(info: AggregationBindingInfo): void {
    const { timeline } = this;
    info.sorter = this.createSorter(info);
    info.groupHeaderFactory = timeline._isGrouped()
      ? (group) => timeline._output.createHeader(group)
      : undefined;
  }

  private createSorter(info: AggregationBindingInfo): AggregationBindingInfo['sorter'] {
    const { timeline } = this;
    const isGrouped = timeline._isGrouped();
    const [shown] = this.findPaths('dateTime', info);
    const path = (isGrouped && timeline.getGroupBy()) || shown;
    const groupOf = (context: Context) => {
      const value = context.getProperty(path);
      return timeline._formatGroupBy(
        path === shown ? this.toDate(value, info) : dates.parseDate(value),
      );
    };
    return path && (isGrouped || timeline.getSort())
      ? dates.createSorter(path, !timeline._isAscending, isGrouped && groupOf)
      : this.givenSorter;
  }

  /** The controls of records outlive the entries, which are made anew at each update. */
  private releaseEmbeddedControls(): void {
    if (this.getInfo()?.model === RECORDS_MODEL) {
      for (const entry of this.timeline._getEntries()) {
        entry.setEmbeddedControl(null);
      }
    }
  }
}

export default ContentBinding;

/** By the setters: among settings, a text with braces would be a binding. */
function createEntry(id: string, context: Context): TimelineItem {
  const record: TimelineRecord = context.getObject();
  return new TimelineItem(id)
    .setDateTime(record.dateTime)
    .setIcon(record.icon)
    .setUserName(record.userName)
    .setTitle(record.title)
    .setText(record.text)
    .setFilterValue(record.filterValue)
    .setEmbeddedControl(record.content ?? null);
}

function isTemporal(type: PropertyBindingInfo['type']): type is SimpleType {
  return typeof type === 'object' && !!type?.isA('kaw.ui.model.odata.type.TemporalType');
}

/** None where the entries show a text, or what a formatter has made of the data. */
function findDateType(info: AggregationBindingInfo | undefined): SimpleType | undefined {
  const { type, targetType, formatter } = info?.template?.getBindingInfo('dateTime') ?? {};
  return isTemporal(type) && targetType === 'object' && !formatter ? type : undefined;
}

function boundsOf(values: unknown[]): DateBounds | undefined {
  const all = values.filter(dates.isDate).sort(dates.compare);
  return all.length > 0 ? { min: all[0], max: all[all.length - 1] } : undefined;
}
