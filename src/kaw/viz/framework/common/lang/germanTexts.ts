/*
 * Supplies the German wording that LangManager keeps under "de" from the start, so it is there
 * without a load folder. The import serves the type alone and brings in no English text at run
 * time. A lookup for "de_CH" tries that name, then "de", then "en", so a key left out here, such
 * as IDS_PIE_CHART, shows its English text.
 */
import type englishTexts from './englishTexts.ts';

/** What a chart says to its user. Names of chart types and messages for developers are English only. */
const germanTexts: Partial<Record<keyof typeof englishTexts, string>> = {
  // in the picture
  IDS_DEFAULTCHARTTITLE: 'Diagrammtitel',
  IDS_DEFAULTMND: 'Alle Kennzahlen',
  IDS_ISNOVALUE: 'Kein Wert',
  IDS_LEGEND_TITLE: 'Legende',
  IDS_TRENDLINE_LINEAR: 'Linear',
  IDS_END_OF_PERIOD: 'Ende des Zeitraums',
  IDS_SEMANTIC_RANGE: 'Semantischer Bereich {0}',
  IDS_SEMANTIC_OTHERS: 'Sonstige',
  IDS_AUTOBINNINGOTHERS: 'Sonstige',
  IDS_SEMANTICTOTAL: 'Summe',
  IDS_INCREASING: 'Zunahme',
  IDS_DECREASING: 'Abnahme',
  IDS_ABOVE_IS_GOOD: 'Darüber ist gut',
  IDS_BELOW_IS_BAD: 'Darunter ist schlecht',

  // in tooltips
  IDS_TIME_FROM: 'Von',
  IDS_TIME_TO: 'Bis',
  IDS_INVALID_DATE: 'Ungültiges Datum',
  IDS_VALUE_SELECTED: 'Wert ausgewählt',
  IDS_VALUES_SELECTED: 'Werte ausgewählt',

  // the chart control
  IDS_CURRENT_SELECTION: 'Aktuelle Auswahl',
  IDS_SELECT_HINT: 'Zum Auswählen Leertaste oder Eingabetaste drücken',
  IDS_ITEM_SELECTED: 'Element ausgewählt',
  IDS_ITEMS_SELECTED: 'Elemente ausgewählt',
  IDS_ERROR_ISNODATA: 'Keine Daten',
  IDS_ERROR_INVALIDE_DATA: 'Ungültige Daten',
  IDS_ERROR_INVALIDE_DATA_DESCRIPTION: 'Einige Daten passen nicht zu dieser Art von Diagramm.',
  IDS_ERROR_INVALIDE_DATA_MULTIPLEUNITS: 'Die Werte einer Kennzahl haben verschiedene Einheiten.',
};

/**
 * The entries are copied into a map when LangManager is first evaluated, so a later change to this
 * object would not reach the charts. A language file loaded for "de" writes into that map and wins
 * over the same key here.
 */
export default germanTexts;
