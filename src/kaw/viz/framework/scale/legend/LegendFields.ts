/*
 * Works out which fields a legend describes and cuts the labels of its rows to match. The
 * constructor settles the fields once from the domains of the colour and shape scales, and the
 * label methods then read the domain again for the feed they are given. Colour labels depend on
 * that first decision about the measure names, while shape labels are passed on whole.
 */
import type { DimensionValue, FieldMetadata, Tuple } from '../../chartmodel/types.ts';
import ArrayUtils from '../../common/util/ArrayUtils.ts';
import Constants from '../../common/util/Constants.ts';
import DataUtils from '../../common/util/DataUtils.ts';
import type { LegendFeed } from './types.ts';

const { MEASURE_NAMES } = Constants.BINDING;

/** The fields that a legend's labels describe. A measure that all series share is none of them. */
export class LegendFields {
  private readonly _colorFields: FieldMetadata[];
  private readonly _shapeFields: FieldMetadata[];

  constructor(colorFeeds: readonly LegendFeed[], shapeFeed: LegendFeed | null) {
    const given = colorFeeds.flatMap(fieldsOf);
    const measures = given.flatMap(({ id, values }) => (id === MEASURE_NAMES && values) || []);
    // Two colour feeds may both carry the measure names. They become one field with the values of
    // both: [a] and [b] give [a, b].
    const fields = ArrayUtils.unique(given, ({ id }) => id).map((field) =>
      field.id === MEASURE_NAMES ? { ...field, values: measures } : field,
    );

    const rows = colorFeeds.flatMap((feed) => feed.scale.getDomain());
    const { isOnlyOneMndValue, mndIndex } = DataUtils.checkMndStatus(fields, rows);
    this._colorFields = isOnlyOneMndValue ? fields.toSpliced(mndIndex, 1) : fields;
    this._shapeFields = shapeFeed ? fieldsOf(shapeFeed) : [];
  }

  all(): FieldMetadata[] {
    return [...this._colorFields, ...this._shapeFields];
  }

  /** For each row of a colour scale its members in the described fields. */
  colorLabels(feed: LegendFeed): DimensionValue[][] {
    const isDropped = (field: FieldMetadata | undefined) =>
      field?.id === MEASURE_NAMES && !this._colorFields.some(({ id }) => id === MEASURE_NAMES);
    // Columns are matched to metadata by index, and one without metadata stays. A row of nothing
    // but the dropped measure becomes [], which SeriesItems then labels from the value axis.
    return named(feed).map((row) => row.filter((_, index) => !isDropped(feed.metaData?.[index])));
  }

  shapeLabels(feed: LegendFeed): DimensionValue[][] {
    return named(feed);
  }
}

/** A domain may be less deep than its feed. */
function fieldsOf({ metaData = [], scale }: LegendFeed): FieldMetadata[] {
  // With a domain one level deep, only the first field counts. An empty domain gives an undefined
  // end, so slice keeps all fields.
  return metaData.slice(0, scale.getDomain()[0]?.length);
}

function named({ scale, metaData }: LegendFeed): Tuple[] {
  return [...DataUtils.getDomainArray(scale.getDomain(), metaData)];
}

export default LegendFields;
