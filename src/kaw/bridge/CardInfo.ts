/** What the bridge keeps of each card that the native app knows. */
import type { Element } from '../ui/core/Element.ts';
import type { Host } from '../ui/integration/Host.ts';
import type { ResolvedManifest } from '../ui/integration/manifest.ts';
import type { Card } from '../ui/integration/widgets/Card.ts';

export interface CardInfo {
  /** The id by which the app addresses the card. That of a child begins with its root's and "::". */
  cardId: string;
  rootCardId: string;
  /** Of child cards: the card that opened it. */
  openerId?: string;
  isChild: boolean;
  /** The cards that this one opened, in that order. */
  children: CardInfo[];

  /** One for a root card and all its descendants. */
  host: Host;
  /** Null once destroyed. */
  card: Card | null;
  /** What is destroyed with the card. */
  controls: Record<string, Element>;
  /** Null until the card has been answered. */
  resolvedManifest: ResolvedManifest | null;
  /** The app is not told of the card's manifest. */
  noNotify: boolean;
  isDestroyed?: boolean;

  svgRequested: SvgRequest | null;
  /** Empty while no request is in progress. */
  svgRequestQueue: SvgRequest[];
  /** The element in which the card's images are drawn. */
  domRef?: HTMLElement;
  /** Of the element in there that holds a widget. */
  widgetContainerId?: string;
}

export type ColorScheme = 'light' | 'dark';

export interface SvgRequest {
  /** The app's own name for the request; it comes back with the answer. */
  key: string;
  /** Who draws the image: "Viz" for the chart of an analytical card, "QEX" for a widget. */
  type: string;
  width: number;
  height: number;
  colorScheme: ColorScheme;
  options: {
    customStyles?: Record<string, string>;
    /** Of widgets: the image is followed by a text that sums it up. */
    enableWidgetSummary?: boolean;
    /** Of widgets: one that has been drawn in the same way may be exported again. */
    remember?: boolean;
  };
  /** When the work on it began. */
  start?: number;
}
