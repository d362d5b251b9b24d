import CalendarType from '../../base/i18n/date/CalendarType.ts';
import DataType from '../base/DataType.ts';

/** The calendar types under the name that properties of controls use. */
DataType.registerEnum('kaw.ui.core.CalendarType', CalendarType);

export default CalendarType;
