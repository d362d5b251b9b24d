import FormatManager from '../../../../framework/common/format/FormatManager.ts';
import LangManager from '../../../../framework/common/lang/LangManager.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import TimeUtil, { type TimeValue } from '../../../../framework/common/util/TimeUtil.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import TimeBodyRenderer from '../../../components/axis/renderer/TimeBodyRenderer.ts';
import type TimeAxisBody from '../../../components/axis/sub/TimeAxisBody.ts';
import MBCLegend from '../../../components/legend/MBCLegend.ts';
import type { DomainItem } from '../../../components/legend/types.ts';
import Zones, { type ZoneNumber } from './Zones.ts';

type Entry = [key: string, value: unknown];
type Selectability = Partial<Record<string, unknown>>;

const { MEASURE_NAMES, CONTEXT_ID_NAME } = Constants.BINDING;

/** By a word in the render type: the keys of a context that are no fields of the data. */
const PLOT_NOTES: [type: string, keys: string[]][] = [
  ['treemap', ['level', 'levelNum']],
  ['waterfall', ['isCumulative']],
];

/** By zone: the setting that lets it select, and the behaviour that a single selection must have. */
const SELECTING: Record<ZoneNumber, [setting: string, behavior?: string]> = {
  [Zones.DATA_POINTS]: ['plotStdSelection'],
  [Zones.AXIS]: ['axisLabelSelection', 'CATEGORY'],
  [Zones.LEGEND]: ['legendSelection', 'SERIES'],
  [Zones.SECOND_AXIS]: ['axisLabelSelection', 'CATEGORY'],
};

/** What is read aloud for an element. Every part of it ends with a blank. */
function composeScreenReaderText(
  service: InteractionService,
  element: Element,
  zone: ZoneNumber,
  isInteractive = false,
): string {
  const hint = isInteractive && isKindSelectable(service, zone);
  const parts = [
    ...partsOf(service, element, zone),
    ...(hint ? [LangManager.get('IDS_SELECT_HINT')] : []),
  ];

  return parts.map((part) => `${spoken(part)} `).join('');
}

function partsOf(service: InteractionService, element: Element, zone: ZoneNumber): unknown[] {
  if (zone === Zones.LEGEND) {
    return legendTextsOf(service, element);
  }
  if (zone === Zones.AXIS && service.getModule('main.timeAxis')) {
    return timeLabelTextsOf(service, element);
  }
  // a tree map's group holds the context of its label area
  const datum = DataGraphics.getContext(element) ?? DataGraphics.getContext(element.parentNode);
  const record = zone === Zones.DATA_POINTS ? datum : datum?.ctx;
  if (!record || typeof record !== 'object') {
    return [null];
  }
  return entriesOf(service, inSpokenOrder(service, Object.entries(record)));
}

/**
 * Without what the plot has noted for itself. Over time the measures come last, so that the date
 * does not take their place.
 */
function inSpokenOrder(service: InteractionService, all: Entry[]): Entry[] {
  const type = service._getRenderType();
  const [, notes] = PLOT_NOTES.find(([name]) => type.includes(name)) ?? [];
  const entries = all.filter(([key]) => !notes?.includes(key));
  const measures = service.getDataModel()?._rawData._FlatTableD?.getMeasures() ?? [];
  const isLast = ([key]: Entry) => Number(type.includes('timeseries') && measures.includes(key));

  return entries.sort((a, b) => isLast(a) - isLast(b));
}

function legendTextsOf(service: InteractionService, element: Element): unknown[] {
  const item = DataGraphics.getContext<DomainItem>(element);
  const legend = service.getModule('legendGroup.legend');

  if (item && item.text === undefined && legend instanceof MBCLegend) {
    return legend.getBoundTexts(item.id);
  }
  return [item && [item.text].flat().join('')];
}

/** A label of the lowest row shows too little of its time to be understood alone. */
function timeLabelTextsOf(service: InteractionService, element: Element): unknown[] {
  const axis = service.getModule('main.timeAxis.axisBody');
  const id = element.getAttribute('timelabel-id');

  // a chart that is not interactive has only the texts, each of which holds its time
  if (axis && !id) {
    return axis.getTimeValueFormat(DataGraphics.getContext<number>(element)!).filter(Boolean);
  }
  for (const label of axis?.getActiveLabels() ?? []) {
    const row = label.layers.findIndex((layer) => TimeBodyRenderer.idOf(label, layer) === id);
    if (row >= 0) {
      return row > 0
        ? [label.layers[row].text]
        : axis!.getTimeValueFormat(label.value).filter(Boolean);
    }
  }
  return [null];
}

/** A date takes the place of all that comes before it. */
function entriesOf(service: InteractionService, entries: Entry[]): unknown[] {
  const units =
    service.getStatusManager().get<Record<string, string> | undefined>('data.unit') ?? {};
  const timeAxis = service.getModule('main.timeAxis.axisBody');
  let parts: unknown[] = [];

  for (const [key, value] of entries) {
    if (key === MEASURE_NAMES || key === CONTEXT_ID_NAME || key.endsWith('.parsedValue')) {
      continue;
    }
    if (timeAxis && key.toLowerCase() === 'date' && TimeUtil.isDateValid(value)) {
      parts = datePartsOf(service, timeAxis, value as TimeValue);
    } else {
      parts.push(key, spoken(value) + (Object.hasOwn(units, key) ? ` ${units[key]}` : ''));
    }
  }
  return parts;
}

function datePartsOf(service: InteractionService, axis: TimeAxisBody, value: TimeValue): unknown[] {
  const properties = service.getProperties();
  const [day, time] = axis.getTimeValueFormat(value);

  if (
    properties.get('tooltip.applyTimeAxisFormat') &&
    properties.get('interaction.behaviorType') !== 'noHoverBehavior'
  ) {
    return time ? [time, day] : [day];
  }
  const date = TimeUtil.createDateInstance(TimeUtil.timeGiven(value));
  return [
    day,
    date.getHours(),
    'hours',
    date.getMinutes(),
    'minutes',
    date.getSeconds(),
    'senconds',
  ];
}

function isKindSelectable(service: InteractionService, zone: ZoneNumber): boolean {
  const settings = service
    .getProperties()
    .get<Selectability | undefined>('interaction.selectability');
  const word = (name: string) => String(settings?.[name] ?? '').toUpperCase();
  const [setting, behavior] = SELECTING[zone];
  const fitsMode = word('mode') !== 'SINGLE' || !behavior || word('behavior') === behavior;

  return word('mode') !== 'NONE' && Boolean(settings?.[setting]) && fitsMode;
}

/** Decimals stand as the user writes them: a German would hear 1.234 as a thousand times as much. */
function spoken(value: unknown): string {
  const hasDecimals = typeof value === 'number' && !Number.isInteger(value);
  return String(
    hasDecimals
      ? FormatManager.format(value, '0.###############')
      : (value ?? LangManager.get('IDS_ISNOVALUE')),
  );
}

export default composeScreenReaderText;
