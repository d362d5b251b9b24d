import type { SizeSetting } from '../contracts.ts';
import type { TextStyle } from '../util/StyleUtils.ts';
import type { LabelRenderer } from './renderer/LabelRenderer.ts';

/** The properties of one axis as a record, which is read once for each drawing. */
export interface AxisSettings {
  visible?: boolean;
  /** A list holds the colours for charts with one value axis and with two. */
  color?: string | string[];
  axisLine?: { visible?: boolean; size?: unknown };
  axisTick?: { visible?: boolean; shortTickVisible?: boolean | null };
  label?: {
    visible?: boolean;
    style?: TextStyle;
    parentStyle?: TextStyle;
    formatString?: string | null;
    unitFormatType?: string | null;
  };
  labelRenderer?: LabelRenderer | null;
  layout?: { width?: SizeSetting | null; height?: SizeSetting | null };
}
