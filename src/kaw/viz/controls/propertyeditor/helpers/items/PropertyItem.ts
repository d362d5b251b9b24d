import type CSSHelper from '../CSSHelper.ts';
import type ItemType from './ItemType.ts';

/** A property that can be edited, or a heading above some. */
export interface PropertyItem {
  path: string;
  type: (typeof ItemType)[keyof typeof ItemType] | 'list';
  /** The key of its caption. */
  text?: string;
  /** The texts that it styles. It is then no property but a style. */
  cssClass?: string;
  cssProperties?: typeof CSSHelper.FontCSSProperties;
  /** They show while this one is on. */
  children?: PropertyItem[];
  /** What can be chosen. */
  items?: { key: string; value: string }[];
  // biome-ignore lint/suspicious/noExplicitAny: each property has values of its own kind
  value?: any;
}
