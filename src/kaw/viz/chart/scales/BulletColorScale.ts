import type { DimensionResult, FieldMetadata, Tuple } from '../../framework/chartmodel/types.ts';
import Constants from '../../framework/common/util/Constants.ts';
import type PropertyManager from '../../framework/property/PropertyManager.ts';
import type { ScaleOptions } from '../../framework/scale/types.ts';
import type { ColorResult } from './assignColors.ts';
import ColorScale, { type RuntimeColorScale, type SharedColorScale } from './ColorScale.ts';

/** In the order in which the kinds of a series are numbered among the entries without value. */
const COLOR_PATHS = {
  actualValues: 'plotArea.actualColor',
  additionalValues: 'plotArea.additionalColor',
  forecastValues: 'plotArea.forecastColor',
  targetValues: 'plotArea.target.valueColor',
};

export type BulletKind = keyof typeof COLOR_PATHS;

export interface BulletColorOptions extends Pick<ScaleOptions, 'mnds' | 'noValueIndex'> {
  sharedRuntimeColorScale?: SharedColorScale | null;
}

type Feed = Partial<Pick<DimensionResult, 'rowArray' | 'metaData'>>;
type KindResult = ColorResult & { type?: string };

const KINDS = Object.keys(COLOR_PATHS) as BulletKind[];

/**
 * The colours of a bullet chart. Its rows are a series' colour members followed by a measure's id. Each
 * kind of value has a list of colours, and a series has the same place in all of them.
 */
export class BulletColorScale extends ColorScale {
  private readonly _scaleMap: ReadonlyMap<string, ColorScale>;

  constructor(feed: Feed, properties: PropertyManager, options: BulletColorOptions) {
    const metaData: FieldMetadata[] = [
      ...(feed.metaData ?? []),
      { id: Constants.BINDING.MEASURE_NAMES },
    ];
    const fields = metaData.map(({ id }) => id);
    const earlier: KindResult[] =
      ColorScale.findMatchRuntimeScale(options.sharedRuntimeColorScale, fields)?.results ?? [];
    const scales = (Object.keys(options.mnds ?? {}) as BulletKind[]).map((kind) => {
      const colors = [properties.get<string | string[]>(COLOR_PATHS[kind])].flat();
      const results = earlier.filter(({ type = 'actualValues' }) => type === kind);
      const { rows, palette } = entriesOf(kind, feed, options, colors, results);
      return [
        kind,
        new ColorScale(rows, palette, {
          metaData,
          sharedRuntimeColorScale: { feed: 'color', results },
        }),
      ] as const;
    });

    super(
      scales.flatMap(([, scale]) => scale.getDomain()),
      scales.flatMap(([, scale]) => scale.getDomain().map((row) => scale.scale(row))),
      { metaData, needRuntimeColorScales: false },
    );

    const joined = (read: (scale: ColorScale) => RuntimeColorScale | null) => ({
      feed: 'color',
      fields,
      results: scales.flatMap(([type, scale]) =>
        read(scale)!.results.map((result) => ({ ...result, type })),
      ),
    });
    this._scaleMap = new Map(scales);
    this._runtimeColorScale = joined((scale) => scale.runtimeColorScale());
    this._mergedRuntimeColorScale = joined((scale) => scale.mergedRuntimeColorScale());
  }

  /** A kind must be one that the chart has. */
  override scale(row?: unknown, kind?: BulletKind): string {
    return kind ? this._scaleMap.get(kind)!.scale(row) : super.scale(row);
  }

  /** Empty for a kind that the chart does not have. */
  override getDomain(kind?: BulletKind): Tuple[] {
    return kind ? (this._scaleMap.get(kind)?.getDomain() ?? []) : super.getDomain();
  }
}

/** The rows of one kind, and a palette that begins with the colours that earlier charts have given out. */
function entriesOf(
  kind: BulletKind,
  { rowArray = [[]] }: Feed,
  { mnds = {}, noValueIndex }: BulletColorOptions,
  colors: readonly string[],
  earlier: readonly ColorResult[],
): { rows: Tuple[]; palette: string[] } {
  const lacking = new Set(noValueIndex);
  const slots = earlier.map(({ scaleResult }) => scaleResult.index % colors.length);
  const palette = colors.slice(0, Math.max(-1, ...slots) + 1);
  const rows: Tuple[] = [];
  let position = (slots.at(-1) ?? -1) + 1;

  const series = rowArray.flatMap((row) =>
    mnds.actualValues.map((_, measure) => ({ row, id: mnds[kind][measure] })),
  );
  for (const [index, { row, id }] of series.entries()) {
    const has = (one: BulletKind) => !lacking.has(index * KINDS.length + KINDS.indexOf(one));
    if (id !== undefined && has(kind)) {
      rows.push([...row, id]);
      palette.push(colors[position % colors.length]);
    }
    position += Number(KINDS.some(has));
  }
  return { rows, palette };
}

export default BulletColorScale;
