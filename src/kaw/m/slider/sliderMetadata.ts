/** The settings and events of a slider. */
import ariaAssociations from '../shared/ariaAssociations.ts';

const ofValue = {
  parameters: {
    value: { type: 'float' },
    /** Of range sliders. */
    range: { type: 'float[]' },
  },
};

const sliderMetadata = {
  library: 'kaw.m',
  interfaces: ['kaw.m.IToolbarInteractiveControl'],
  properties: {
    /** A value outside the limits or off the steps is moved there when the slider renders. */
    value: { type: 'float', group: 'Data', defaultValue: 0 },
    min: { type: 'float', group: 'Data', defaultValue: 0 },
    max: { type: 'float', group: 'Data', defaultValue: 100 },
    step: { type: 'float', group: 'Data', defaultValue: 1 },
    enabled: { type: 'boolean', defaultValue: true },
    name: { type: 'string', defaultValue: '' },
    width: { type: 'kaw.ui.core.CSSSize', defaultValue: '100%' },
    progress: { type: 'boolean', defaultValue: true },
    enableTickmarks: { type: 'boolean', defaultValue: false },
    /** The value is the title of its handle. */
    showHandleTooltip: { type: 'boolean', defaultValue: true },
    /** The value stands above its handle while that has the focus. */
    showAdvancedTooltip: { type: 'boolean', defaultValue: false },
    /** It can be typed there. */
    inputsAsTooltips: { type: 'boolean', defaultValue: false },
    handlePressed: { type: 'boolean', defaultValue: false, visibility: 'hidden' as const },
  },
  aggregations: {
    scale: { type: 'kaw.m.ResponsiveScale', multiple: false },
    /** One for each handle, in place of the advanced tooltips. */
    customTooltips: {
      type: 'kaw.m.SliderTooltipBase',
      multiple: true,
      singularName: 'customTooltip',
    },
    _defaultScale: {
      type: 'kaw.m.ResponsiveScale',
      multiple: false,
      visibility: 'hidden' as const,
    },
    _handlesLabels: {
      type: 'kaw.ui.core.InvisibleText',
      multiple: true,
      visibility: 'hidden' as const,
    },
  },
  associations: { ariaLabelledBy: ariaAssociations.ariaLabelledBy },
  events: {
    /** A handle is moving. */
    liveChange: ofValue,
    /** It has come to rest at another value. */
    change: ofValue,
  },
};

export default sliderMetadata;
