/** The library of controls that serve mouse and touch alike, such as the popup menu and the calendar. */
import type { ValueOf } from '../../base/util/enumOf.ts';
import declareLibrary from '../core/lib/declareLibrary.ts';
import '../core/library.ts';
import FileUploaderHttpRequestMethod from './FileUploaderHttpRequestMethod.ts';

const settings = {
  name: 'kaw.ui.unified',
  dependencies: ['kaw.ui.core'],
  interfaces: ['kaw.ui.unified.IMenuItem'],
  noLibraryCSS: true,
};

const library = declareLibrary(settings, {
  /** The numbered types have a colour each, and mean what a legend says. */
  // biome-ignore format: the numbers read best in rows
  CalendarDayType: [
    'None', 'NonWorking',
    'Type01', 'Type02', 'Type03', 'Type04', 'Type05', 'Type06', 'Type07', 'Type08', 'Type09', 'Type10',
    'Type11', 'Type12', 'Type13', 'Type14', 'Type15', 'Type16', 'Type17', 'Type18', 'Type19', 'Type20',
  ],
  FileUploaderHttpRequestMethod,
  StandardCalendarLegendItem: ['Today', 'Selected', 'WorkingDay', 'NonWorkingDay'],
});

export type CalendarDayType = ValueOf<typeof library.CalendarDayType>;
export type StandardCalendarLegendItem = ValueOf<typeof library.StandardCalendarLegendItem>;

export default library;
