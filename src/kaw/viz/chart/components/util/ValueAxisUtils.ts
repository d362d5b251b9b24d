import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import ScalesFactory from '../../scales/ScalesFactory.ts';
import type ValueScale from '../../scales/ValueScale.ts';
import ValueScaleUtil from '../../scales/ValueScaleUtil.ts';

/** The thinning of a value axis' labels, and the domains and scales that such an axis derives. */

export interface AxisLabel {
  value: number;
  text: string;
  width: number;
  height: number;
  /** Its extent along the axis. */
  start: number;
  end: number;
}

type Collision = (before: AxisLabel, label: AxisLabel) => boolean;
type Extent = [lowest: number, highest: number];

/** Numbers in lists of any depth. A list may carry its extent, once that is known. */
export interface ValueList extends Array<number | ValueList | null | undefined> {
  _minmax?: Extent;
}

export interface DomainRecord {
  domain: number[];
  domainFixed: boolean[];
}

const DEFAULT_DOMAIN = [0, 1];

const ValueAxisUtils = {
  /**
   * Every k-th label and the last, for the smallest k at which they do not overlap. With `keepZero`
   * the label of zero stays even where it overlaps. A single label gives none. `collide` says which
   * labels before the last overlap.
   */
  calculateLabelsToDrawHelper<Label extends AxisLabel>(
    labels: readonly Label[],
    keepZero = false,
    collide: Collision = overlap,
  ): Label[] {
    const stays = (label: Label) => keepZero && label.value === 0;

    for (let step = 1; step < labels.length; step++) {
      const kept = everyStep(labels, step, stays, collide);
      if (kept) {
        const [previous, last] = [kept.at(-1)!, labels.at(-1)!];
        const yields = ValueAxisUtils.isOverLapped(previous, last) && !stays(previous);
        return [...(yields ? kept.slice(0, -1) : kept), last];
      }
    }
    return [];
  },

  /**
   * Thins the labels of an axis. Those on both sides of zero are thinned side by side first, so that
   * zero and both ends stay.
   */
  calculateLabelsToDraw<Label extends AxisLabel>(
    labels: Label[],
    keepZero = false,
    collide?: Collision,
  ): Label[] {
    const thin = (part: Label[], keepsZero = false) =>
      ValueAxisUtils.calculateLabelsToDrawHelper(part, keepsZero, collide);

    if (labels.length === 0 || !(labels[0].value * labels.at(-1)!.value < 0)) {
      return thin(labels);
    }
    const ascending = labels.toSorted((a, b) => a.value - b.value);
    const kept = new Set([
      ascending[0],
      ...thin(labels.filter(({ value }) => value <= 0)),
      ...thin(labels.filter(({ value }) => value >= 0)),
      ascending.at(-1),
    ]);
    const joined = ascending.filter((label) => kept.has(label));

    return thin(joined[0].start > joined.at(-1)!.start ? joined.reverse() : joined, keepZero);
  },

  isOverLapped: overlap,

  /** From infinity to minus infinity for a list without values. */
  getValueExtent(values: ValueList, extent: Extent = [Infinity, -Infinity]): Extent {
    for (const value of values._minmax ?? values) {
      if (Array.isArray(value)) {
        ValueAxisUtils.getValueExtent(value, extent);
      } else if (value !== null && value !== undefined && Number.isFinite(Number(value))) {
        extent[0] = Math.min(extent[0], value);
        extent[1] = Math.max(extent[1], value);
      }
    }
    return extent;
  },

  /** The scale's fixed ends, and for its free ones those of the values. */
  getValueDomain(scale?: ValueScale | null, values?: ValueList | null): DomainRecord | null {
    if (!scale || !values) {
      return null;
    }
    const own = scale.getDomain().length > 0 ? scale.getDomain() : DEFAULT_DOMAIN;
    const domainFixed = [...scale.getDomainFixed()];

    if (domainFixed.every(Boolean)) {
      return { domain: own.map(Number), domainFixed };
    }
    values._minmax = ValueAxisUtils.getValueExtent(values);
    const candidate = scale.getDomainChanged() ? own : values._minmax;

    return candidate[0] > candidate[1]
      ? { domain: [...candidate], domainFixed: [false, false] }
      : {
          domain: candidate.map((end, side) => (domainFixed[side] ? Number(own[side]) : end)),
          domainFixed,
        };
  },

  /** Moves the free ends outwards by a share of themselves, or one that faces zero onto it. */
  extendValueDomain(
    { domain, domainFixed }: DomainRecord,
    ratio: number,
    snapToZero = false,
  ): DomainRecord {
    const widened = domain.map((end, side) => {
      const facesAway = side === 0 ? end < 0 : end >= 0;

      if (domainFixed[side]) {
        return end;
      }
      return facesAway ? end * (1 + ratio) : snapToZero ? 0 : end * (1 - ratio);
    });
    return { domain: ValueScaleUtil.correctNoValueDomain(widened), domainFixed };
  },

  /** A value scale that has the template's options and flags. */
  createValueScale(
    domain: readonly number[],
    range: readonly number[],
    domainFixed: readonly boolean[],
    template?: ValueScale | null,
    chartType?: string,
  ): ValueScale {
    const Scale = ScalesFactory.getScale(chartType, 'value') as typeof ValueScale;
    const scale = new Scale([...domain], [...range], [...domainFixed], {
      maximizedDomain: template?.maximizedDomain,
      mekkoValue: template?.getOption()?.mekkoValue,
    });

    if (template) {
      scale.setDomainChanged(template.getDomainChanged());
      scale.setZeroAdjusted(template.getZeroAdjusted());
      scale.setAllowDecimals(template.getAllowDecimals());
    }
    return scale;
  },
};

/** Labels that only touch do not overlap. */
function overlap(a: AxisLabel, b: AxisLabel): boolean {
  return NumberUtils.round(Math.min(a.end, b.end) - Math.max(a.start, b.start)) > 0;
}

/** The labels before the last at this step; nothing where they overlap after the second. */
function everyStep<Label extends AxisLabel>(
  labels: readonly Label[],
  step: number,
  stays: (label: Label) => boolean,
  collide: Collision,
): Label[] | undefined {
  const kept = [labels[0]];

  for (let index = step; index < labels.length - 1; index += step) {
    const label = labels[index];

    if (!collide(kept.at(-1)!, label) || stays(label)) {
      kept.push(label);
    } else if (kept.length > 1) {
      return undefined;
    }
  }
  return kept;
}

export default ValueAxisUtils;
