import Constants from '../../../framework/common/util/Constants.ts';

const { ActualColor, AdditionalColor } = Constants.COLOR.BULLET;

const common = {
  legend: { label: { text: { positiveGap: null, negativeGap: null } } },
  plotArea: {
    actualColor: ActualColor,
    additionalColor: AdditionalColor,
    target: { valueColor: '#333333' },
    dataLabel: { position: 'outside' },
    gap: {
      groupSpacing: 2 / 3,
      barSpacing: 2 / 3,
      visible: false,
      type: 'both',
      positiveColor: '#3a9c5a',
      negativeColor: '#cf4a3c',
    },
  },
};

/** Bullets over time have no forecast. */
const forecast = { plotArea: { forecastColor: Constants.COLOR.BULLET.ForecastColor } };

/** The defaults of bullet charts. Each list has a colour for each series. */
const bulletPlot = { common, forecast };

export default bulletPlot;
