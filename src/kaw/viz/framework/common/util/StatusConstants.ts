export interface StatusChange {
  name: string;
  description: string;
}

/** The changes of its surroundings of which a chart view is told. */
const StatusConstants = {
  LOCALE_CHANGED: { name: 'localeChanged', description: 'Locale is changed.' },
} satisfies Record<string, StatusChange>;

export default StatusConstants;
