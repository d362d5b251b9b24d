import type { TextStyle } from '../util/StyleUtils.ts';

/** The settings of reference lines. */

export interface LineStyle {
  color?: string | null;
  type?: string | null;
  /** Pixels, or a text with its unit. */
  size?: number | string | null;
}

export interface LabelStyle extends TextStyle {
  background?: string | null;
}

export interface DefaultStyle extends LineStyle {
  label?: LabelStyle;
}

export interface LineSettings extends LineStyle {
  value?: number | string | Date | null;
  visible?: boolean;
  label?: {
    text?: string | null;
    visible?: boolean;
    background?: string | null;
    style?: TextStyle;
  };
}
