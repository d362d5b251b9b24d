/** The library of business controls, such as the timeline. It is loaded when a card needs it. */
import type { ValueOf } from '../../../base/util/enumOf.ts';
import '../../../m/library.ts';
import declareLibrary from '../../../ui/core/lib/declareLibrary.ts';

const settings = {
  name: 'kaw.suite.ui.commons',
  dependencies: ['kaw.ui.core', 'kaw.m'],
  noLibraryCSS: true,
};

const library = declareLibrary(settings, {
  /** The side of the axis on which the entries stand. */
  TimelineAlignment: ['Left', 'Right'],
  TimelineAxisOrientation: ['Vertical', 'Horizontal'],
  /** Range is the time range when it is cleared. */
  TimelineFilterKind: ['Data', 'Time', 'Search', 'Range'],
  TimelineGroupType: ['None', 'Year', 'Quarter', 'Month', 'Week', 'Day'],
  TimelineScrollingFadeout: ['None', 'Area', 'AreaWithButtons'],
});

export type TimelineAlignment = ValueOf<typeof library.TimelineAlignment>;
export type TimelineAxisOrientation = ValueOf<typeof library.TimelineAxisOrientation>;
export type TimelineFilterKind = ValueOf<typeof library.TimelineFilterKind>;
export type TimelineGroupType = ValueOf<typeof library.TimelineGroupType>;
export type TimelineScrollingFadeout = ValueOf<typeof library.TimelineScrollingFadeout>;

export default library;
