/**
 * The look that the renderer writes into the styles of its elements. Its colours are the custom
 * properties of the theme's style sheet, so what is drawn follows a change of the theme.
 */
import type { HostConfig } from 'adaptivecards';
import AdaptiveCards from '../../thirdparty/adaptivecards.ts';

const BACKGROUNDS = {
  default: 'kawUiSurfaceColor',
  emphasis: 'kawUiShadeBackground',
  accent: 'kawUiAccentBackground',
  good: 'kawPositiveBackground',
  warning: 'kawCriticalBackground',
  attention: 'kawNegativeBackground',
};

function createHostConfig(): HostConfig {
  const foregroundColors = {
    default: textColor('kawUiTextColor', 'kawUiLabelColor'),
    light: textColor('kawUiOnImageColor'),
    accent: textColor('kawUiAccentColor'),
    good: textColor('kawPositiveTextColor'),
    warning: textColor('kawCriticalTextColor'),
    attention: textColor('kawNegativeTextColor'),
  };
  const containerStyles = Object.entries(BACKGROUNDS).map(([style, background]) => [
    style,
    { backgroundColor: `var(--${background})`, foregroundColors },
  ]);

  return new AdaptiveCards.HostConfig({
    fontFamily: 'inherit',
    spacing: { small: 4, default: 12, medium: 20, large: 28, extraLarge: 36, padding: 16 },
    separator: { lineThickness: 1, lineColor: 'var(--kawUiLineColor)' },
    containerStyles: Object.fromEntries(containerStyles),
    inputs: { label: { inputSpacing: 'small' } },
    // the style sheet sets the buttons apart, in as many lines as they need
    actions: {
      maxActions: Number.POSITIVE_INFINITY,
      allowTitleToWrap: true,
      buttonSpacing: 0,
      actionAlignment: 'left',
    },
    factSet: { title: { isSubtle: true, weight: 'default' }, spacing: 12 },
  });
}

function textColor(parameter: string, subtle = parameter) {
  return { default: `var(--${parameter})`, subtle: `var(--${subtle})` };
}

export default createHostConfig;
