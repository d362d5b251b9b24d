import isPlainObject from '../../../../base/util/isPlainObject.ts';
import type {
  DataContext,
  DimensionObject,
  DimensionValue,
  FieldMetadata,
  PlainValue,
} from '../../chartmodel/types.ts';
import LangManager from '../lang/LangManager.ts';
import Constants from './Constants.ts';
import setMember from './setMember.ts';

/** The members of dimensions: their values, their texts, and how they enter a context. */

export interface MetaDataInfo {
  id: string;
  name: string;
  /** Of the measure-names field: its measures by id. */
  data?: Map<unknown, { id: unknown; name: unknown }>;
}

/** What the converter reads of a field. */
interface DisplayField {
  id?: string;
  hidden?: boolean;
  data?: MetaDataInfo['data'];
  values?: FieldMetadata['values'] | Record<string, string>;
}

/** With `strict`, a member without any value has no text, instead of the text for "no value". */
export type DisplayTextsConverter = (
  values?: readonly DimensionValue[] | null,
  strict?: boolean,
) => (PlainValue | undefined)[];

type Domain = readonly (number | readonly number[])[];

const { MEASURE_NAMES } = Constants.BINDING;
const VALUE_FEEDS = ['valueAxis', 'valueAxis2', 'actualValues'] as const;

const DataUtils = {
  DIMENSION_VALUE: Constants.DIMENSION_VALUE,
  DIMENSION_VALUE_SUFFIX: Constants.DIMENSION_VALUE_SUFFIX,
  DIMENSION_DISPLAYNAME_SUFFIX: Constants.DIMENSION_DISPLAYNAME_SUFFIX,
  DIMENSION_PARSED_VALUE_SUFFIX: '.parsedValue',

  isPlainValue(value: unknown): value is PlainValue {
    return !isDimensionObject(value);
  },

  getDimensionValue(value: DimensionValue | undefined): PlainValue | undefined {
    return isDimensionObject(value) ? value.v : value;
  },

  /** The display text, or the value where there is none. */
  getDimensionDisplayName(value: DimensionValue | undefined): PlainValue | undefined {
    return isDimensionObject(value) ? (value.d ?? value.v) : value;
  },

  getDimensionParsedValue(value: DimensionValue | undefined): PlainValue | undefined {
    return isDimensionObject(value) ? (value.parsedValue ?? value.v) : value;
  },

  /** What a member is called in the picture. */
  getLabelText(value: DimensionValue | undefined): string {
    return String(DataUtils.getDimensionDisplayName(value) ?? noValueText());
  },

  getMNDIndex(metaData: readonly { id?: string }[] | null | undefined): number {
    return metaData?.findIndex((field) => field?.id === MEASURE_NAMES) ?? -1;
  },

  /** A member's display text and parsed time get keys of their own; a measure is stored whole. */
  setContextValue(context: DataContext, field: string, value: unknown, isMeasure?: boolean): void {
    if (isMeasure || !isDimensionObject(value)) {
      setMember(context, field, value);
      return;
    }
    const { v, d, parsedValue } = value;

    setMember(context, field, v);
    if (parsedValue === undefined || (d !== undefined && d !== null)) {
      context[field + DataUtils.DIMENSION_DISPLAYNAME_SUFFIX] = d;
    }
    if (parsedValue !== undefined) {
      context[field + DataUtils.DIMENSION_PARSED_VALUE_SUFFIX] = parsedValue;
    }
  },

  /** Visits every cell of a feed, and of a cell that is a list every element. */
  iterateValues<Receiver>(
    feed: { values?: readonly unknown[] } | null | undefined,
    visit: (this: Receiver, value: unknown, field: number, row: number, element?: number) => void,
    receiver?: Receiver,
  ): void {
    feed?.values?.forEach((cells, field) => {
      for (const [row, cell] of Array.isArray(cells) ? cells.entries() : []) {
        if (Array.isArray(cell)) {
          for (const [index, element] of cell.entries()) {
            visit.call(receiver!, element, field, row, index);
          }
        } else {
          visit.call(receiver!, cell, field, row);
        }
      }
    });
  },

  /** The names of a feed's fields, in a form from which the converter can name the measures. */
  buildMetaDataInfo(
    feed: { metaData?: readonly FieldMetadata[]; values?: readonly unknown[] } | null | undefined,
  ): MetaDataInfo[] | null {
    const infos = feed?.metaData?.map(({ id, name, values }, index) => {
      const info: MetaDataInfo = { name: name || id, id };
      if (id === MEASURE_NAMES) {
        const cells = feed.values?.[index];
        const measures =
          values ?? (Array.isArray(cells) ? cells : []).map((id) => ({ id, name: id }));
        info.data = new Map(
          measures.toReversed().map(({ id, name }) => [id, { id, name: name || id }]),
        );
      }
      return info;
    });
    return infos ?? null;
  },

  /** Turns a tuple of the feed into its texts; hidden fields are left out. */
  getDisplayTextsConverter(
    metaData: readonly DisplayField[] | null | undefined,
    mndIndex: number = DataUtils.getMNDIndex(metaData),
  ): DisplayTextsConverter {
    return (values, strict) =>
      (values ?? [])
        .map((value, index) =>
          index === mndIndex ? measureName(metaData?.[index], value) : displayText(value, strict),
        )
        .filter((_text, index) => !metaData?.[index]?.hidden);
  },

  /** Whether all tuples show one and the same measure beside a visible field, so that it says nothing. */
  checkMndStatus(
    metaData: readonly FieldMetadata[] | null | undefined,
    rows: readonly (readonly unknown[])[] | null | undefined,
  ): { isOnlyOneMndValue: boolean; mndIndex: number } {
    const index = DataUtils.getMNDIndex(metaData);
    const isOnlyOneMndValue =
      index >= 0 &&
      metaData!.some((field, other) => other !== index && !field.hidden) &&
      Boolean(rows?.length && rows.every((row) => row[index] === rows[0][index]));

    return { isOnlyOneMndValue, mndIndex: isOnlyOneMndValue ? index : -1 };
  },

  /** The domain with the names of the measures in place of their ids. */
  getDomainArray<Entry extends DimensionValue | readonly DimensionValue[]>(
    domain: readonly Entry[] | null | undefined,
    metaData?: readonly FieldMetadata[] | null,
  ): readonly (Entry | DimensionValue[])[] {
    if (!domain || !metaData?.some((field) => field.values)) {
      return domain ?? [];
    }
    return domain.map((entry) =>
      (Array.isArray(entry) ? entry : [entry]).map(
        (member, index) => metaData[index]?.values?.find(({ id }) => id === member)?.name || member,
      ),
    );
  },

  domainWithNegativeValue(domain: Domain | null | undefined): boolean {
    return (domain ?? []).flat().some((value) => value < 0);
  },

  /** Whether the scale of a value axis reaches below zero. */
  hasNegativeValue(
    data: Partial<
      Record<(typeof VALUE_FEEDS)[number], { scale?: { getDomain(): Domain } | null } | null>
    >,
  ): boolean {
    return VALUE_FEEDS.some((feed) =>
      DataUtils.domainWithNegativeValue(data[feed]?.scale?.getDomain()),
    );
  },
};

function isDimensionObject(value: unknown): value is DimensionObject {
  return (
    typeof value === 'object' && value !== null && !Array.isArray(value) && !(value instanceof Date)
  );
}

function displayText(value: DimensionValue | undefined, strict?: boolean): PlainValue | undefined {
  if (!isDimensionObject(value)) {
    return value === null ? noValueText() : value;
  }
  return strict && value.v === undefined ? undefined : (value.d ?? value.v ?? noValueText());
}

function measureName(
  field: DisplayField | undefined,
  member: DimensionValue,
): PlainValue | undefined {
  const id = DataUtils.getDimensionValue(member);
  const { data, values } = field ?? {};

  if (data?.has(id)) {
    return data.get(id)!.name as PlainValue;
  }
  if (Array.isArray(values)) {
    return values.find((measure) => measure.id === id)?.name || id;
  }
  return (isPlainObject(values) && Object.hasOwn(values, String(id)) && values[String(id)]) || id;
}

function noValueText(): string {
  return LangManager.get('IDS_ISNOVALUE');
}

export default DataUtils;
