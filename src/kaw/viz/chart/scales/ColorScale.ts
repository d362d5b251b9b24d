import deepClone from '../../../base/util/deepClone.ts';
import type { FieldMetadata, Tuple } from '../../framework/chartmodel/types.ts';
import ArrayUtils from '../../framework/common/util/ArrayUtils.ts';
import assignColors, { type ColorResult } from './assignColors.ts';
import { BaseScale } from './BaseScale.ts';
import MemberDomains from './MemberDomains.ts';
import { OrdinalMapping } from './OrdinalMapping.ts';

export type { ColorResult };

/** Which row of a feed has got which place in the palette. */
export interface RuntimeColorScale {
  feed: string;
  fields?: string[];
  results: ColorResult[];
}

/** What earlier charts have reported, for one list of fields or for several. */
export type SharedColorScale = RuntimeColorScale | { mappings: RuntimeColorScale[] };

export interface ColorScaleOption {
  /** The fields of the rows. */
  metaData?: FieldMetadata[];
  /** Values of hidden fields are dropped from the rows that `scale` is given. */
  respectHidden?: boolean;
  colorId?: string;
  needRuntimeColorScales?: boolean;
  sharedRuntimeColorScale?: SharedColorScale | null;
}

/**
 * Gives each series a colour of a palette; a series that an earlier chart has coloured keeps its
 * place there. The range holds one colour for each row, and may be changed by position.
 */
export class ColorScale extends BaseScale<Tuple, string, ColorScaleOption> {
  protected _runtimeColorScale: RuntimeColorScale | null = null;
  protected _mergedRuntimeColorScale: RuntimeColorScale | null = null;
  private readonly _colorId: string;
  private readonly _scale: OrdinalMapping<string>;

  constructor(domain: Tuple[], palette: readonly string[], option: ColorScaleOption = {}) {
    super(domain, palette.slice(0, 1));
    this._type = 'color';
    this._option = option;
    this._colorId = option.colorId ?? 'color';
    this._metaData = (option.metaData ?? []).map((field) => {
      const { hidden, ...shown } = deepClone(field);
      return option.respectHidden && hidden ? { ...shown, hidden } : shown;
    });

    const colors = this._assign(palette, option);
    this._range = colors.length > 0 ? colors : this._range;
    this._scale = new OrdinalMapping(domain.map(ArrayUtils.valuesToString), this._range);
  }

  /** Of several mappings the one for these fields; a single one fits any fields. */
  static findMatchRuntimeScale(
    shared: SharedColorScale | null | undefined,
    fields: readonly string[],
  ): RuntimeColorScale | null {
    if (shared && 'mappings' in shared) {
      return shared.mappings.find((mapping) => ArrayUtils.equal(mapping.fields, fields)) ?? null;
    }
    return shared ?? null;
  }

  /** A row that is not in the domain gets the next colour in turn. */
  scale(row?: unknown): string {
    const shown =
      Array.isArray(row) && this._option?.respectHidden
        ? row.filter((_, index) => !this._metaData?.[index]?.hidden)
        : row;
    return this._scale.map(ArrayUtils.valuesToString(shown));
  }

  hasDomain(row: Tuple | null | undefined): boolean {
    return Boolean(row?.length) && this._domain.some((own) => ArrayUtils.equal(own, row));
  }

  /** "color", or "color2" for the series of a second value axis. */
  getColorId(): string {
    return this._colorId;
  }

  /** The places that this scale has given out itself. */
  runtimeColorScale(): RuntimeColorScale | null {
    return this._runtimeColorScale;
  }

  /** The places of all rows: those taken over, then the new ones. */
  mergedRuntimeColorScale(): RuntimeColorScale | null {
    return this._mergedRuntimeColorScale;
  }

  override destroy(): void {
    super.destroy();
    this._runtimeColorScale = this._mergedRuntimeColorScale = null;
  }

  /** The colour of each row. */
  private _assign(palette: readonly string[], option: ColorScaleOption): string[] {
    const inTurn = () => this._domain.map((_, index) => palette[index % palette.length]);
    if (option.needRuntimeColorScales === false) {
      return inTurn();
    }

    const fields = (this._metaData ?? []).map(({ id }) => id);
    const rows = MemberDomains.shrinkedDomain(this._domain, this._metaData);
    const shared = ColorScale.findMatchRuntimeScale(option.sharedRuntimeColorScale, fields);
    const { colors, kept, added } = assignColors(rows, palette, shared?.results ?? []);

    const feed = this._colorId;
    this._runtimeColorScale = { feed, fields, results: added };
    this._mergedRuntimeColorScale = deepClone({ feed, fields, results: [...kept, ...added] });
    return rows.length === this._domain.length ? colors : inTurn();
  }
}

export default ColorScale;
