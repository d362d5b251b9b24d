/** What the chart control adds to the properties of some chart types, unless the user has said otherwise. */
import ObjectPath from '../../../../../base/util/ObjectPath.ts';
import type { PropertyTree } from '../../../../framework/core/options.ts';
import type { Feeds } from '../../../../vizservices/common/feed/types.ts';
import FeedUtils from '../../../../vizservices/service/feed/ServiceFeedUtils.ts';

const TITLES = [
  'title',
  'categoryAxis.title',
  'valueAxis.title',
  'valueAxis2.title',
  'timeAxis.title',
];
const HUES = ['Hue1', 'Hue2', 'Hue3', 'Neutral'].map((hue) => `kawUiChartPaletteSequential${hue}`);
const BULLET_COLORS = ['colorPalette', 'actualColor', 'additionalColor', 'forecastColor'];
const WATERFALL_CHOICES = [
  'plotArea.dataLabel.showRecap',
  'plotArea.dataPoint.color.isSemanticColoring',
];

/** Each changes the tree that it is given first. A store holds the user's choices for its chart type. */
const RuntimeOptionsHelper = {
  /** That look hides titles, since a card has its header. One that is given a text is meant to be seen. */
  decorateNorva(properties: PropertyTree): void {
    for (const path of TITLES) {
      const title = ObjectPath.get<PropertyTree>(path, properties);
      if (title?.text) {
        title.visible ??= true;
      }
    }
  },

  /** Without a palette of the user's, the bullets take the theme's hues. */
  decorateBullet(properties: PropertyTree): void {
    if (!properties.plotArea?.colorPalette) {
      RuntimeOptionsHelper.decorateTimeBullet(properties);
    }
  },

  decorateTimeBullet(properties: PropertyTree): void {
    const plotArea = (properties.plotArea ??= {});
    plotArea.actualColor ||= [...HUES];
    plotArea.additionalColor ||= HUES.map((hue) => `${hue}Light2`);
  },

  /** Colours tell gains from losses, unless they are needed for several series. */
  decorateWaterfall(properties: PropertyTree, feeds: Feeds): void {
    const count = (id: string) => FeedUtils.getFeedValues(feeds, id).length;
    const hasSeries = count('valueAxis') > 1 || count('color') > 0;
    const [showRecap, isSemanticColoring] = WATERFALL_CHOICES;

    if (feeds.length > 0) {
      ObjectPath.set(showRecap, hasSeries, properties);
      ObjectPath.set(isSemanticColoring, !hasSeries, properties);
    }
  },

  namesBulletColors({ plotArea }: PropertyTree): boolean {
    return BULLET_COLORS.some((name) => plotArea?.[name] !== undefined);
  },

  /** All of them, with null for each that is not set. */
  bulletColorsOf({ plotArea }: PropertyTree): PropertyTree {
    return Object.fromEntries(BULLET_COLORS.map((name) => [name, plotArea?.[name] || null]));
  },

  /** A colour that is given without a value is no choice any more. */
  processBulletProperty(store: PropertyTree, { plotArea }: PropertyTree): void {
    for (const name of BULLET_COLORS.filter((key) => plotArea && Object.hasOwn(plotArea, key))) {
      store.plotArea[name] = plotArea[name] || undefined;
    }
  },

  /** Properties of the plot area that leave a choice out take it back. */
  processWaterfallProperty(store: PropertyTree, properties: PropertyTree): void {
    for (const path of properties.plotArea ? WATERFALL_CHOICES : []) {
      ObjectPath.set(path, ObjectPath.get(path, properties), store);
    }
  },
};

export default RuntimeOptionsHelper;
