/** The width that a column needs for its header and for the values of its types. All widths are in rem. */
import Parameters from '../../ui/core/theming/Parameters.ts';
import Geometry, { type TextFont } from '../../ui/dom/Geometry.ts';
import type { SimpleType } from '../../ui/model/SimpleType.ts';
import themeFont from '../shared/themeFont.ts';
import widths from './widths.ts';

export interface TypeWidthSettings {
  /** For types whose values may have any length. */
  defaultWidth?: number;
  maxWidth?: number;
}

export interface ColumnWidthSettings extends TypeWidthSettings {
  minWidth?: number;
  /** The header may be narrower than its text where the content is narrower. */
  truncateLabel?: boolean;
  padding?: number;
  gap?: number;
  treeColumn?: boolean;
  /** Several values stand one below the other. */
  verticalArrangement?: boolean;
  required?: boolean;
  /** The header needs room for an icon. */
  headerGap?: boolean;
}

type TypeEntry = SimpleType | [type: SimpleType, settings?: TypeWidthSettings];

const DEFAULTS = {
  minWidth: 2,
  maxWidth: 19,
  defaultWidth: 8,
  truncateLabel: true,
  padding: 1.0625,
  gap: 0,
};
const TREE_INDENT = 3;
const VALUE_GAP = 0.5;
const HEADER_GAP_PIXELS = 22;

/** A wide value of each kind of type, by the end of the type's name. */
const SAMPLES: [name: RegExp, text: string][] = [
  [/Boolean$/, 'Nein'],
  [/DateTime\w*$/, 'Sep 28, 2088, 10:48:48 PM'],
  [/Date$/, 'Sep 28, 2088'],
  [/Time(OfDay)?$/, '10:48:48 PM'],
];

const columnWidths = {
  measureText(text?: string | null, font: TextFont = themeFont('Medium')): number {
    return (text ? Geometry.textWidth(text, font) : 0) / widths.baseFontSize() + 0.05;
  },

  calcTypeWidth(type: SimpleType, settings: TypeWidthSettings = {}): number {
    const { defaultWidth, maxWidth } = { ...DEFAULTS, ...settings };
    const { maxLength, precision } = type.getConstraints();
    const name = type.getMetadata().getName();
    const length = Math.min(Number(maxLength ?? precision) || 0, 100);
    const sample = SAMPLES.find(([pattern]) => pattern.test(name))?.[1] ?? '0'.repeat(length);
    return Math.min(sample ? this.measureText(sample) : defaultWidth, maxWidth);
  },

  /** A header may widen narrow content, but the less the wider that is already. */
  calcHeaderWidth(
    text: string,
    contentWidth?: number,
    maxWidth?: number,
    minWidth?: number,
    required?: boolean,
  ): number {
    const max = maxWidth || DEFAULTS.maxWidth;
    const min = minWidth || DEFAULTS.minWidth;
    if (contentWidth && contentWidth > max) {
      return max;
    }
    if (min > text.length) {
      return min;
    }
    const mark = required ? 0.125 + this.measureText('*', themeFont('Large')) : 0;
    const full = this.measureText(
      text,
      themeFont('Medium', Parameters.get('kawUiColumnHeaderFontWeight')),
    );
    if (!contentWidth) {
      return full + mark;
    }

    const label = Math.min(full, max * 0.7);
    const content = Math.max(contentWidth, min);
    const granted =
      content * Math.max(1, 2 - Math.log(Math.max(content - 1.7, 0.2)) / Math.log(max * 0.5));
    const overflow = Math.max(0, label - granted);
    return (overflow < 0.15 ? label : granted + (overflow * (1 - 1 / content)) / Math.E) + mark;
  },

  /** As a width of CSS. */
  calcColumnWidth(
    types: SimpleType | TypeEntry[],
    header?: string | null,
    given: ColumnWidthSettings = {},
  ): string {
    const settings = { ...DEFAULTS, ...given };
    const min = Math.max(1, settings.minWidth);
    const max = Math.max(min, settings.maxWidth);
    const { defaultWidth, maxWidth } = settings;

    const each = (Array.isArray(types) ? types : [types]).map((entry) => {
      const [type, own] = Array.isArray(entry) ? entry : [entry];
      return this.calcTypeWidth(type, own ?? { defaultWidth, maxWidth });
    });
    const values = settings.verticalArrangement
      ? Math.max(0, ...each)
      : each.reduce((sum, width, index) => sum + width + (index ? VALUE_GAP : 0), 0);
    const content = settings.gap + (settings.treeColumn ? TREE_INDENT : 0) + values;

    const headerGap = settings.headerGap ? HEADER_GAP_PIXELS / widths.baseFontSize() : 0;
    const headerWidth = header
      ? this.calcHeaderWidth(
          header,
          settings.truncateLabel ? content : 0,
          max,
          min,
          settings.required,
        ) + headerGap
      : 0;
    const hundredths = Math.min(Math.max(min, content, headerWidth), max) * 100;
    // 4.4 * 100 is a trace more than 440
    const width = Math.ceil(Number(hundredths.toFixed(6))) / 100;
    return `${Number((width + settings.padding).toFixed(4))}rem`;
  },
};

export default columnWidths;
