/** Fits the charts to the native app's document, which has neither layout nor style sheets. */
import Device from '../../ui/Device.ts';
import DOM from '../framework/common/util/DOM.ts';
import BaseApp from '../framework/core/BaseApp.ts';
import Util from '../zt5/theming/Util.ts';
import installTextMeasuring from './installTextMeasuring.ts';

const SIDES = ['width', 'height'] as const;
/**
 * Each name holds two property paths, the plot area's and the legend's, such as
 * "plotArea.scrollbar.track.fill" and "legend.scrollbar.track.fill".
 */
const [TRACKS, THUMBS, HOVERED_THUMBS] = ['track.fill', 'thumb.fill', 'thumb.hoverFill'].map(
  (part) => [`plotArea.scrollbar.${part}`, `legend.scrollbar.${part}`],
);

/** A chart without a size takes that of the element around it whose id begins with the prefix. */
function adaptCharts(rootPrefix: string): void {
  installTextMeasuring();
  // Without style sheets only inline styles can tell a value, so the lookup by name is replaced
  // for all users of DOM.
  DOM.getBrowserComputedStyle = inheritedInlineStyle;

  BaseApp.prototype._setDefaultSize = function (this: BaseApp, auto = true) {
    const [width, height] = findSize(this, rootPrefix).map((length) => length || 0);

    this._setCurrentSize({ width, height });
    // Only a chart without a size gets one stored here. From then on findSize returns the stored
    // lengths and no longer reads the surrounding element.
    if (!this._size) {
      this._autoResize(auto);
      this._size = { width, height, auto };
    }
  };

  if (Device.system.phone || Device.system.tablet) {
    mapScrollbarsForTouch();
  }
  // The values are read on the first call and shared by all chart types, so a later change to
  // their source has no effect.
  Util.readCSSParameters = (chartType) =>
    Util.toProperties((Util._mappingValue ??= Util.readValues(Util.lookUp)), chartType);
}

export default adaptCharts;

function inheritedInlineStyle(
  element: Element,
  name?: string,
): CSSStyleDeclaration | string | null {
  if (!name) {
    return window.getComputedStyle(element);
  }
  // The element itself comes first, then its ancestors; an empty value counts as unset. This holds
  // for every property, even those that CSS does not inherit.
  for (let holder: Element | null = element; holder; holder = holder.parentElement) {
    const value = Reflect.get(holder, 'style')?.[name];
    if (value) {
      return value;
    }
  }
  return null;
}

function findSize({ _size, _container }: BaseApp, rootPrefix: string): number[] {
  const toLength = (value: unknown) => Number.parseInt(String(value), 10);
  const asked = SIDES.map((side) => toLength(_size?.[side]));
  // A missing side parses to NaN and fails this test, so a width of 300 without a height is not
  // enough: both sides then come from the root element.
  if (asked.every((length) => length >= 0)) {
    return asked;
  }

  let root: Element | null | undefined = _container;
  while (root && !root.id.startsWith(rootPrefix)) {
    root = root.parentElement;
  }
  // Without a root, a negative length becomes 0, while NaN passes through Math.max and is turned
  // into 0 by the caller.
  return root
    ? SIDES.map((side) => toLength(root.getAttribute(side)))
    : asked.map((length) => Math.max(length, 0));
}

/** Tracks vanish in the background, and thumbs look as if they were hovered. */
function mapScrollbarsForTouch(): void {
  // The background entry may be one path or a list; flat() accepts both.
  Object.assign(Util._mapping, {
    kawUiChartBackgroundColor: [Util._mapping.kawUiChartBackgroundColor, TRACKS].flat(),
    kawUiChartScrollBarThumbColor: [],
    kawUiChartScrollBarTrackColor: [],
    kawUiChartScrollBarThumbHoverColor: [...HOVERED_THUMBS, ...THUMBS],
  });
}
