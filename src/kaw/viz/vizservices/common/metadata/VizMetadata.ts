/*
 * Reads the manifests of the classic engine and brings their feeds and properties into the form
 * that the base class hands out. A manifest is looked up by type first and then wrapped in an
 * instance. When the bindings are first asked for, each feed turns into two, one or no records,
 * and each record into a definition.
 */
import FeedConst from '../feed/FeedConst.ts';
import { BindingDef, type BindingDefRecord } from './BindingDef.ts';
import { MetadataBase } from './MetadataBase.ts';

export interface ClassicFeed {
  id: string;
  name?: string;
  type: string;
  min?: number;
  max?: number;
  /** The larger, the earlier it takes the measure names; -1 and false stand for never. */
  acceptMND?: number | boolean;
  minStackedDims?: number;
  maxStackedDims?: number;
  /** Its analysis axis or its measure group, counted from 1. */
  aaIndex?: number;
  mgIndex?: number;
}

export interface ClassicManifest {
  allFeeds(): ClassicFeed[];
  allProperties(): object;
  name?: string;
  isBuiltIn?: boolean;
  dataType?: string;
  dataScale?: unknown;
  categoryAxis?: unknown;
  valueAxis?: unknown;
}

const TRELLIS_DEPTH = 3;

/** A chart type of the classic engine, whose id begins with "viz/". */
export class VizMetadata extends MetadataBase<ClassicManifest> {
  constructor(raw: ClassicManifest) {
    super(raw, 'CrossTableDataset');
  }

  /** Nothing for an unknown type, and while the classic engine is not loaded. */
  static manifestOf(chartType: string): ClassicManifest | undefined {
    // The optional chaining covers a partly loaded namespace. The catch is needed for an
    // undeclared global and for a lookup that returns nothing to index.
    try {
      return kaw.viz?.api?.manifest?.Viz.get(chartType)[0];
    } catch {
      return undefined;
    }
  }

  getName(): string | undefined {
    return this._raw.name;
  }

  dataScale(): unknown {
    return this._raw.dataScale;
  }

  getCategoryAxis(): unknown {
    return this._raw.categoryAxis;
  }

  getValueAxis(): unknown {
    return this._raw.valueAxis;
  }

  getRawPropertiesDef(): object {
    return this._raw.allProperties();
  }

  /**
   * A definition with a "name" key is a property, so {title: {visible: {name: 'x'}}} adapts to
   * {title: {visible: null}}. A group therefore cannot have an entry called "name".
   */
  protected _membersOf(definition: object): object | undefined {
    return 'name' in definition ? undefined : definition;
  }

  protected _adaptBindingDefs(): BindingDef[] {
    return this._raw
      .allFeeds()
      .flatMap(toRecords)
      .map((record) => new BindingDef(record));
  }
}

export default VizMetadata;

function toRecords(feed: ClassicFeed): BindingDefRecord[] {
  const { id, name, type, min, max } = feed;

  // One multiplier feed becomes both trellis feeds, each with its own limit of 3. The manifest's
  // max still decides the rule for measure names.
  if (id === 'multiplier') {
    const shared = { name, type: 'Dimension', max: TRELLIS_DEPTH, ...measureNamesRule(feed) };
    return [
      { ...shared, id: FeedConst.ID_TRELLIS_ROW },
      { ...shared, id: FeedConst.ID_TRELLIS_COLUMN },
    ];
  }
  if (type === 'Dimension') {
    // A minStackedDims of 0 overrides min, as only a missing value falls back. The upper limit has
    // no such fallback to max.
    const limits = { min: feed.minStackedDims ?? min, max: feed.maxStackedDims };
    return [{ id, name, type, ...limits, bvrPriority: feed.aaIndex, ...measureNamesRule(feed) }];
  }
  return type === 'Measure'
    ? [{ id, name, type, min, max, mndEnumerable: true, bvrPriority: feed.mgIndex }]
    : [];
}

function measureNamesRule({ acceptMND = false, max }: ClassicFeed): Partial<BindingDefRecord> {
  if (acceptMND === false || acceptMND === -1) {
    return {};
  }
  // The sign is turned so that a larger number sorts earlier in ascending order: 2 gives -2, ahead
  // of -1 for 1. True counts as 1.
  return { mndMode: max === 1 ? 'supportExclusively' : 'support', bvrMNDPriority: -acceptMND };
}
