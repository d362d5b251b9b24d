/** The enumerations of the mobile controls, by which their properties are typed. */
import EnumRegistry from '../base/EnumRegistry.ts';

const library = {
  BackgroundDesign: { Solid: 'Solid', Transparent: 'Transparent', Translucent: 'Translucent' },

  /** Whether an empty text shows that it is empty. Auto leaves this to the container. */
  EmptyIndicatorMode: { On: 'On', Off: 'Off', Auto: 'Auto' },

  FlexAlignContent: {
    Start: 'Start',
    End: 'End',
    Center: 'Center',
    SpaceBetween: 'SpaceBetween',
    SpaceAround: 'SpaceAround',
    Stretch: 'Stretch',
    Inherit: 'Inherit',
  },
  FlexAlignItems: {
    Start: 'Start',
    End: 'End',
    Center: 'Center',
    Baseline: 'Baseline',
    Stretch: 'Stretch',
    Inherit: 'Inherit',
  },
  FlexAlignSelf: {
    Auto: 'Auto',
    Start: 'Start',
    End: 'End',
    Center: 'Center',
    Baseline: 'Baseline',
    Stretch: 'Stretch',
    Inherit: 'Inherit',
  },
  FlexDirection: {
    Row: 'Row',
    Column: 'Column',
    RowReverse: 'RowReverse',
    ColumnReverse: 'ColumnReverse',
  },
  FlexJustifyContent: {
    Start: 'Start',
    End: 'End',
    Center: 'Center',
    SpaceBetween: 'SpaceBetween',
    SpaceAround: 'SpaceAround',
    Inherit: 'Inherit',
  },
  /** How the items of a flexible box are written: wrapped in elements of their own, or bare. */
  FlexRendertype: { Div: 'Div', List: 'List', Bare: 'Bare' },
  FlexWrap: { NoWrap: 'NoWrap', Wrap: 'Wrap', WrapReverse: 'WrapReverse' },

  LabelDesign: { Standard: 'Standard', Bold: 'Bold' },
  WrappingType: { Normal: 'Normal', Hyphenated: 'Hyphenated' },
} as const;

for (const [name, values] of Object.entries(library)) {
  EnumRegistry.register(`kaw.m.${name}`, values);
}

export default library;
