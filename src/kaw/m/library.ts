/** The library of mobile controls, with the enumerations by which their properties are typed. */
import declareLibrary from '../ui/core/lib/declareLibrary.ts';

const settings = {
  name: 'kaw.m',
  noLibraryCSS: true,
  controls: ['kaw.m.FlexBox', 'kaw.m.Label', 'kaw.m.Text', 'kaw.m.VBox'],
  elements: ['kaw.m.FlexItemData'],
};

const library = declareLibrary(settings, {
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
});
export default library;
